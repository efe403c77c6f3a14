/*
 * Shows a single transaction from the `tx` and `token` it is given, without loading anything about
 * it. `Content` is drawn twice from the same data: on the page, and with `isShare` in the picture
 * to be shared. The header's button lies outside the component, so it reaches it through the
 * handler registered as `handleShare`, which sets `isShared` and so opens the picture.
 */
import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { chainTypes } from '@/base/chainTypes';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { ShareImageView } from '@/features/Common/ShareImageView';
import { AddressDetail, Row, RowValue, Separator, TxBottom, TxTop } from '@/features/TxHistory/detail/parts';
import { t } from '@/i18n/translate';
import { toPostView } from '@/services/support/pages';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { WalletRecord } from '@/store/models/types';
import { useCurrentNetwork } from '@/store/storeHooks';
import { Image } from '@/ui/icon/Image';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import type { ZksyncTxItem } from './historyItems';
import { getZkConfig } from './zkConfig';

interface Props {
  tx: ZksyncTxItem;
  token: ZksyncToken;
}

/**
 * Callers such as the history pass the wallet along. It is accepted here, while the page itself
 * works with `Props` alone.
 */
interface Params extends Props {
  /** Whose transaction it is, which the page doesn't show. */
  wallet?: WalletRecord;
}

/**
 * Turns the fee from base units into a text with its token. `toFixed` without an argument keeps
 * all decimals and avoids the exponent that very small fees would otherwise get.
 */
function describeFee({ fee, feeToken }: ZksyncTxItem, { id, address, decimal, symbol }: ZksyncToken): string {
  // Token 0 is ETH with its 18 decimals, whatever token the page is about: a fee of
  // 1000000000000000 becomes '0.001 ETH'.
  if (feeToken === 0) return `${fromDecimalToUnit(fee, 18).toFixed()} ETH`;
  // The decimals of a third token aren't known.
  const isOwn = feeToken === id || feeToken === address;
  // The fee's token may be named by its ID or its address, so either match will do. For any other
  // token the fee stays in base units with the token's number: 250 paid in token 7 gives '250
  // (#7)'.
  return isOwn ? `${fromDecimalToUnit(fee, decimal).toFixed()} ${symbol}` : `${fee} (#${feeToken})`;
}

/**
 * The explorer belongs to the network selected at present, not to one stored with the transaction.
 * In the shared picture the row stays visible but is neither pressable nor announced as a link.
 */
function Footer({ hash, isShare }: { hash: string; isShare: boolean }) {
  const { chainId } = useCurrentNetwork();
  const url = `${getZkConfig(chainId).explorer}/explorer/transactions/${hash}`;
  return (
    <View style={styles.card}>
      <TxBottom txHash={hash} isShare={isShare} />
      <Pressable
        accessibilityRole={isShare ? undefined : 'link'}
        disabled={isShare}
        onPress={() => toPostView(url, '')}
        style={styles.link}
      >
        <Text style={styles.linkText}>{t('find_detail_info')}</Text>
        <Image source={icon.arrowRightGray} style={styles.arrow} />
      </Pressable>
    </View>
  );
}

/**
 * `isShare` has to be handed to each part, as none of them can tell by itself where it is drawn.
 * The amount is printed as it comes and must already be in whole tokens, unlike the fee, which
 * `describeFee` converts. The fee's row is left out without a fee, and the addresses are shown
 * only if both ends are known.
 */
function Content({ tx, token, isShare = false }: Props & { isShare?: boolean }) {
  const { status, timestamp, failedReason, amount, symbol, fee, from, to, type, hash } = tx;
  return (
    <>
      <TxTop tx={{ status, timestamp }} isShare={isShare} />
      {failedReason ? <Text style={styles.failure}>{failedReason}</Text> : null}
      <View style={styles.card}>
        <Row
          label="amount"
          isShare={isShare}
          textComponent={<RowValue value={`${amount} ${symbol}`} isShare={isShare} />}
        />
        <Text style={styles.network}>zkSync Network</Text>
      </View>
      <View style={styles.card}>
        {fee ? (
          <Row
            label="miner_fee"
            isShare={isShare}
            textComponent={<RowValue value={describeFee(tx, token)} isShare={isShare} />}
          />
        ) : null}
        {from && to ? (
          <AddressDetail from={from} to={to} chainType={chainTypes.ETHEREUM} isShare={isShare} />
        ) : null}
        <Separator />
        <Row
          label="tx_detail_type"
          isShare={isShare}
          textComponent={<RowValue value={type} isShare={isShare} />}
        />
      </View>
      <Footer hash={hash} isShare={isShare} />
    </>
  );
}

/** One transaction of a zkSync account. */
function TxDetail({ tx, token }: Props) {
  const [isShared, setIsShared] = useState(false);
  useScreenHandlers({ handleShare: () => setIsShared(true) });
  // Stands below the hooks, because React needs them called in the same order on each render, also
  // when there is no transaction to show.
  if (!tx) return null;
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <Content tx={tx} token={token} />
      <ShareImageView
        visible={isShared}
        title={t('share_$tx_hash', { txHash: tx.hash })}
        Content={
          <View style={styles.share}>
            <Content tx={tx} token={token} isShare />
          </View>
        }
        onCancel={() => setIsShared(false)}
      />
    </ScrollView>
  );
}

// A function, since the button needs the `route` of the page it is on. The texts are also
// translated only when it is called, not when the module loads.
TxDetail.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('detail'),
  // The `id` must equal the key given to `useScreenHandlers` in `TxDetail`; otherwise pressing the
  // button wouldn't find its handler.
  headerRight: () => renderHeaderButtons(route, { id: 'handleShare', icon: icon.share, label: t('share') }),
});

export const ZkTxDetail = withScreenComponent<Params>(TxDetail);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingBottom: 30 },
  share: { padding: 10, backgroundColor: color.t9 },
  failure: { marginBottom: 12, paddingHorizontal: 20, color: color.red, fontSize: 13, textAlign: 'center' },
  card: {
    marginHorizontal: 15,
    marginBottom: 12,
    paddingHorizontal: 15,
    paddingVertical: 6,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  network: { marginTop: -6, paddingBottom: 8, color: '#8C8DFC', fontSize: 12, textAlign: 'right' },
  link: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', paddingVertical: 12 },
  linkText: { color: color.t4, fontSize: 14, lineHeight: 20 },
  arrow: { width: 16, height: 16 },
});
