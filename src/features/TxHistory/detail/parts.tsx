import type { ReactNode } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { toChecksumAddressEllipsis } from '@/base/addresses/addresses';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { isAddress } from '@/base/chains';
import { type ChainType, chainTypes, isBitcoinCash, isEthereum } from '@/base/chainTypes';
import { dateLib } from '@/base/date';
import { type TextKey, t, tt } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import type { TxRecord } from '@/store/models/types';
import { txStatus } from '@/store/transactions/statuses';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { CopyText } from './CopyText';
import { getTxStatus } from './txTexts';

// What the pages about a transaction are made of. In the picture that a user shares, nothing can be pressed.

const HELP = new Map<string | undefined, { title: TextKey; article: string }>([
  [txStatus.unsubmit, { title: 'unsubmit', article: '360035116414' }],
  [txStatus.confirming, { title: 'confirming', article: '10113333416473' }],
  [txStatus.replaced, { title: 'tx_replaced', article: '360035116514' }],
  [txStatus.failed, { title: 'failed', article: '360035116474' }],
  [txStatus.timeout, { title: 'timeout', article: '360039939673' }],
]);

type StatusSource = ReturnType<typeof getTxStatus>['source'];

export const TxStatusIcon = ({ source }: { source: StatusSource }) => (
  <Image source={icon[source]} style={styles.statusIcon} />
);

export const TxStatusText = ({ text, textStyle }: { text: string; textStyle?: StyleProp<TextStyle> }) => (
  <Text style={[styles.statusText, textStyle]}>{text}</Text>
);

interface DateProps {
  timestamp?: number;
  format?: string;
  textStyle?: StyleProp<TextStyle>;
}

export const TxStatusDate = ({ timestamp, format = 'll HH:mm ZZ', textStyle }: DateProps) =>
  timestamp ? <Text style={[styles.date, textStyle]}>{dateLib(timestamp * 1000).format(format)}</Text> : null;

interface TopProps {
  tx: Partial<TxRecord>;
  isShare?: boolean;
}

export function TxTop({ tx, isShare = false }: TopProps) {
  const { text, textStyle, source } = getTxStatus(tx);
  const help = isEthereum(tx.chainType) && !isShare ? HELP.get(tx.status) : undefined;
  return (
    <View style={styles.top}>
      <TxStatusIcon source={source} />
      <Pressable
        accessibilityRole={help ? 'button' : undefined}
        disabled={!help}
        hitSlop={8}
        onPress={() => help && toHelpCenter(t(help.title), help.article)}
        style={styles.status}
      >
        <TxStatusText text={text} textStyle={[textStyle, isShare && styles.smallStatus]} />
        {help && <Image source={icon.helpGray} style={styles.help} />}
      </Pressable>
      <TxStatusDate timestamp={tx.timestamp} textStyle={isShare && styles.small} />
    </View>
  );
}

/** A text, or words that read the same in every language. */
export type TxLabel = TextKey | 'Token ID' | 'action';

interface RowProps {
  label: TxLabel;
  textComponent: ReactNode;
  isShare?: boolean;
  children?: ReactNode;
}

export const Row = ({ label, textComponent, isShare = false, children }: RowProps) => (
  <View style={styles.row}>
    <Text style={[styles.label, isShare && styles.small]}>{tt(label)}</Text>
    {children}
    <View style={[styles.value, isShare && styles.shareValue]}>{textComponent}</View>
  </View>
);

/** The value of a row: copied by a touch where the page itself is on the screen. */
export const RowValue = ({
  value,
  children = value,
  isShare = false,
}: {
  value: string;
  children?: ReactNode;
  isShare?: boolean;
}) => (
  <CopyText value={value} hasIcon={false} disabledCopy={isShare} style={isShare && styles.small}>
    {children}
  </CopyText>
);

export const TxBottom = ({ txHash, isShare }: { txHash?: string; isShare?: boolean }) => (
  <Row
    label="tx_id"
    isShare={isShare}
    textComponent={
      txHash ? (
        <RowValue value={txHash} isShare={isShare} />
      ) : (
        <Text style={styles.valueText}>{t('not_available')}</Text>
      )
    }
  />
);

export const Separator = () => <View style={styles.separator} />;

function formatPartyAddress(address: string, chainType: ChainType): string {
  if (isBitcoinCash(chainType)) return cashPrefix(address);
  return isAddress(address, chainType) ? toChecksumAddressEllipsis(address, chainType) : address;
}

interface AddressProps {
  from?: string;
  to?: string;
  chainType?: ChainType;
  style?: StyleProp<ViewStyle>;
  isShare?: boolean;
}

/** Who was paid, and who paid. */
export const AddressDetail = ({
  from,
  to,
  chainType = chainTypes.ETHEREUM,
  style,
  isShare,
}: AddressProps) => (
  <View style={style}>
    {(
      [
        { label: 'payee_address', address: to },
        { label: 'payer_address', address: from },
      ] as const
    ).map(({ label, address }) =>
      address ? (
        <Row
          key={label}
          label={label}
          isShare={isShare}
          textComponent={
            <RowValue value={address} isShare={isShare}>
              {formatPartyAddress(address, chainType)}
            </RowValue>
          }
        />
      ) : null,
    )}
  </View>
);

const styles = StyleSheet.create({
  top: { alignItems: 'center', paddingTop: 20, paddingBottom: 16 },
  statusIcon: { width: 45, height: 45 },
  status: { flexDirection: 'row', alignItems: 'center', marginTop: 8 },
  statusText: { fontSize: 17, lineHeight: 25, fontWeight: '500' },
  smallStatus: { fontSize: 16 },
  help: { width: 14, height: 14, marginLeft: 4 },
  date: { marginTop: 2, color: color.t4, fontSize: 13, lineHeight: 19 },
  small: { fontSize: 13 },
  row: { flexDirection: 'row', justifyContent: 'space-between', paddingVertical: 10 },
  label: { flexShrink: 0, maxWidth: 130, marginRight: 12, color: color.t4, fontSize: 14, lineHeight: 20 },
  value: { flexShrink: 1, maxWidth: 240 },
  shareValue: { maxWidth: 204 },
  valueText: { color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  separator: { height: size.pixel, marginVertical: 8, backgroundColor: color.t7 },
});
