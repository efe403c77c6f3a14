import { Text, View } from 'react-native';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { formatGas, formatGasPrice, formatTokenFee } from '@/base/format/fees';
import { calcTotal, formatNumHelper } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { DeedRows } from './DeedRows';
import { type MeasuredRow, MeasuredRows } from './MeasuredRows';
import { PreviewFrame } from './PreviewFrame';

type Order = NonNullable<PreviewProps['simpleOrder']>;

const format = (value: Numeric) => formatNumHelper(8)(value, false);

function getTotal({ total, price, amount }: Order): string {
  const given = toBN(total);
  return given.isNaN() || given.isZero() ? calcTotal(price, amount) : given.toFixed();
}

function describeFee({ gas, gasPrice }: PreviewProps): MeasuredRow[] {
  if (!gas || !gasPrice) return [];
  return [
    {
      label: t('miner_fee'),
      value: formatTokenFee({ gas, feePerGas: gasPrice, ...DEFAULT_TOKEN_LIST.ETHEREUM }),
      detail: `= Gas (${formatGas(gas)}) * Gas Price (${formatGasPrice(gasPrice)} GWEI)`,
    },
  ];
}

/** An order at the exchange. */
export function PreviewDex(preview: PreviewProps) {
  const { simpleOrder: order = {}, base, quote } = preview;
  const ofBase = { symbol: base?.symbol, text: `${format(order.amount)} ${base?.symbol}` };
  const ofQuote = { symbol: quote?.symbol, text: `${getTotal(order)} ${quote?.symbol}` };
  const [paid, received] = order.side === 'buy' ? [ofQuote, ofBase] : [ofBase, ofQuote];
  return (
    <PreviewFrame title={t('trade_detail')} preview={preview}>
      {preview.facts?.deeds.map((deed, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: deeds have their places
        <DeedRows key={index} deed={deed} chainType={preview.chainType} />
      ))}
      <View style={styles.pair}>
        <Text style={styles.symbol}>{paid.symbol}</Text>
        <Image source={icon.approveArrowRight} style={styles.arrow} />
        <Text style={styles.symbol}>{received.symbol}</Text>
      </View>
      <MeasuredRows
        rows={[
          { label: t('payment_amount'), value: paid.text },
          { label: t('return'), value: received.text },
          { label: t('price'), value: format(order.price) },
          { label: t('payer_address'), value: toChecksumAddress(preview.from ?? '', preview.chainType) },
          ...describeFee(preview),
        ]}
      />
    </PreviewFrame>
  );
}

const styles = StyleSheet.create({
  pair: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', paddingBottom: 12 },
  symbol: { color: color.t2, fontSize: 20, lineHeight: 28 },
  arrow: { width: 20, height: 20, marginHorizontal: 12 },
});
