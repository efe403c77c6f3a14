/*
 * Draws one transaction in an account's history: type and counterparty on the first line, time and
 * open status on the second. Below them come the progress of an open payment, the reason of a
 * failure and the token movements. That lower part lies outside the touchable of TxRowFrame, so
 * its boxes get the row's press handler again, while the buttons in it keep their own. List rows
 * are recycled, so state kept here is tied to the transaction's id.
 */
import { useRecyclingState } from '@shopify/flash-list';
import { memo, type ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { CacheImage } from '@/features/Common/CacheImage';
import { type TextKey, t } from '@/i18n/translate';
import type { ChainRecord } from '@/store/models/types';
import { TxType } from '@/store/transactions/historyTx';
import { txStatus } from '@/store/transactions/statuses';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { assembleFlow } from '../detail/tokenFlows';
import { translateErrorMsg, translateTxType } from '../detail/txTexts';
import { getCounterparty } from './counterparty';
import type { ListedTx } from './historyRecords';
import { toTransactionDetail } from './openTransaction';
import { TxProgress } from './TxProgress';
import { TxLine, TxRowFrame } from './TxRowFrame';

interface Props {
  accountTx: ListedTx;
  /** The account's next nonce. */
  nonce?: number;
  /** Without it the row tells of no progress. */
  currentChain?: ChainRecord;
}

/**
 * With 7 movements the row shows 5 and an arrow; with exactly 5 there is no arrow.
 */
const SHOWN_FLOWS = 5;

/**
 * Statuses that are not listed, and a missing one, find no key and leave the right end of the
 * second line empty.
 */
const STATUS_KEYS = new Map<string | undefined, TextKey>([
  [txStatus.unsubmit, 'unsubmit'],
  [txStatus.pending, 'pending'],
  [txStatus.confirming, 'confirming'],
]);

/** Belongs to the row, which screen readers and keys press as a whole. */
const Box = ({ onPress, children }: { onPress: () => void; children: ReactNode }) => (
  <Pressable accessible={false} tabIndex={-1} onPress={onPress}>
    {children}
  </Pressable>
);

function Flows({ tx, onPress }: { tx: ListedTx; onPress: () => void }) {
  // Falls back to false when the recycled row gets another transaction; otherwise the next one
  // would appear expanded. Nothing in the row folds the list again.
  const [isExpanded, setIsExpanded] = useRecyclingState(false, [tx.id]);
  // A failed transaction shows its error instead of movements. Of the local records just those of
  // type SEND show theirs.
  const isHidden = tx.status === txStatus.failed || (tx.isLocal && tx.txType !== TxType.SEND);
  // The hidden case becomes an empty list, so one check below covers both it and a transaction
  // without movements, and no empty grey box is drawn.
  const flows = isHidden ? [] : assembleFlow(tx, true);
  if (flows.length === 0) return null;
  const shown = isExpanded ? flows : flows.slice(0, SHOWN_FLOWS);
  return (
    <View style={styles.box}>
      <Box onPress={onPress}>
        {shown.map(({ flow, flowSymbol }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the order never changes, and the same may move twice
          <Text key={index} numberOfLines={1} style={styles.flow}>
            {flowSymbol}
            {flow}
          </Text>
        ))}
      </Box>
      {shown.length < flows.length && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('tx_detail_view_more')}
          hitSlop={8}
          onPress={() => setIsExpanded(true)}
          style={styles.expand}
        >
          <Image source={icon.arrowDownGray} style={styles.arrow} />
        </Pressable>
      )}
    </View>
  );
}

/** A row of an account's history. */
export const AccountTxItem = memo(function AccountTxItem({ accountTx: tx, nonce = 0, currentChain }: Props) {
  // memo compares the props one by one, so a changed transaction has to arrive as a new object to
  // be drawn again.
  const { name, logoUrl } = getCounterparty(tx);
  const statusKey = STATUS_KEYS.get(tx.status);
  // Shared by the row and the boxes under it, so a press on either opens the same detail, with the
  // nonce this row was given.
  const open = () => NavigationService.navigate(toTransactionDetail(tx, nonce));
  return (
    <TxRowFrame
      tx={tx}
      onPress={open}
      below={
        <>
          {currentChain ? <TxProgress tx={tx} nonce={nonce} chain={currentChain} /> : null}
          {tx.status === txStatus.failed && (
            <View style={styles.box}>
              <Box onPress={open}>
                <Text numberOfLines={2} style={styles.failure}>
                  {translateErrorMsg(tx.return?.msg)}
                </Text>
              </Box>
            </View>
          )}
          <Flows tx={tx} onPress={open} />
        </>
      }
    >
      <TxLine
        left={translateTxType(tx.txType)}
        right={
          <View style={styles.party}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            {logoUrl ? (
              <CacheImage source={{ uri: logoUrl }} defaultSource={icon.dappIcon} style={styles.logo} />
            ) : null}
          </View>
        }
      />
      <TxLine isMinor left={tx.dateTime} right={statusKey ? t(statusKey) : ''} />
    </TxRowFrame>
  );
});

/**
 * party and name may both shrink, so a long name is cut to one line while the logo keeps its 16
 * points.
 */
const styles = StyleSheet.create({
  party: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', marginLeft: 12 },
  name: { flexShrink: 1, color: color.t2, fontSize: 14, lineHeight: 21 },
  logo: { width: 16, height: 16, marginLeft: 4, borderRadius: 4 },
  box: {
    marginTop: 4,
    marginBottom: 4,
    paddingHorizontal: 10,
    paddingVertical: 7,
    borderRadius: 6,
    backgroundColor: color.t9,
  },
  flow: { color: color.t2, fontSize: 13, lineHeight: 20 },
  failure: { color: color.riskToken, fontSize: 12, lineHeight: 18 },
  expand: { alignItems: 'center' },
  arrow: { width: 14, height: 14 },
});
