import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { formatNumHelper } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { Tooltips } from '@/features/Exchange/parts/Tooltips';
import { isAMM, TOKEN_AMOUNT_PRECISION } from '@/features/Exchange/rules/orderMath';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { LiveText } from '@/ui/LiveText';
import { color, icon, StyleSheet } from '@/ui/style';

interface ExchangeTokenProps {
  /** What the user sells. */
  makerTokenAmount: string;
  makerTokenSymbol: string;
  takerTokenAmount: string;
  takerTokenSymbol: string;
  /** Beside a symbol that doesn't tell which token it is. */
  makerTokenAddress?: string;
  takerTokenAddress?: string;
  minTakerTokenAmount: string;
  orderProtocol?: string;
  slippage: Numeric;
}

/** What is given and what is received for it. */
export function ExchangeToken(props: ExchangeTokenProps) {
  const { orderProtocol, minTakerTokenAmount, slippage } = props;
  return (
    <View>
      {isAMM(orderProtocol) && <MinimalReceived amount={minTakerTokenAmount} slippage={slippage} />}
      <View style={styles.amounts}>
        <Amount
          amount={props.makerTokenAmount}
          symbol={props.makerTokenSymbol}
          address={props.makerTokenAddress}
        />
        <Image source={icon.exchangeRight} style={styles.arrow} />
        <Amount
          amount={props.takerTokenAmount}
          symbol={props.takerTokenSymbol}
          address={props.takerTokenAddress}
          isRight
        />
      </View>
    </View>
  );
}

/** Pools let the price slip: a tap tells how far. */
function MinimalReceived({ amount, slippage }: { amount: string; slippage: Numeric }) {
  const [isExplained, setIsExplained] = useState(false);
  return (
    <View style={styles.minimum}>
      <Pressable
        accessibilityRole="button"
        accessibilityHint={t('current_slippgae_$value_tips', { value: slippage })}
        onPress={() => setIsExplained(true)}
        style={styles.minimumLine}
      >
        <Text testID="orderMinimum" style={styles.minimumText}>{`≥ ${amount}`}</Text>
        <Image source={icon.helpGrayMin} style={styles.minimumIcon} />
      </Pressable>
      <Tooltips
        tips={t('current_slippgae_$value_tips', { value: slippage })}
        toolTipVisible={isExplained}
        setToolTipVisible={setIsExplained}
      />
    </View>
  );
}

const LONG_AMOUNT = 10;

interface AmountProps {
  amount: string;
  symbol: string;
  address?: string;
  isRight?: boolean;
}

function Amount({ amount, symbol, address, isRight }: AmountProps) {
  const side = isRight && styles.right;
  return (
    <View style={styles.side}>
      <Text
        testID={isRight ? 'orderReceived' : 'orderSold'}
        style={[styles.amount, amount.length > LONG_AMOUNT && styles.longAmount, side]}
      >
        {amount}
      </Text>
      <Text style={[styles.symbol, side]}>{symbol}</Text>
      {address && <Text style={[styles.address, side]}>{address}</Text>}
    </View>
  );
}

const SMALL_RATE = 1e-8;
const SMALL_RATE_PLACES = 12;

const formatRate = (rate: Numeric): string =>
  formatNumHelper(toBN(rate).isLessThan(SMALL_RATE) ? SMALL_RATE_PLACES : TOKEN_AMOUNT_PRECISION)(rate);

interface ExchangeRateProps {
  makerTokenSymbol: string;
  takerTokenSymbol: string;
  rate: Numeric;
  isExpire?: boolean;
}

export const ExchangeRate = ({ makerTokenSymbol, takerTokenSymbol, rate, isExpire }: ExchangeRateProps) => (
  <Row label={t('rate')}>
    {isExpire ? (
      <LiveText style={[styles.value, styles.expired]}>{t('order_expired')}</LiveText>
    ) : (
      <Text style={styles.value}>{`1 ${makerTokenSymbol} = ${formatRate(rate)} ${takerTokenSymbol}`}</Text>
    )}
  </Row>
);

export const ExchangeFee = ({ fee }: { fee: string }) => (
  <Row label={t('charge')}>
    <Text style={styles.value}>{fee}</Text>
  </Row>
);

/** A label, with its value on the right. */
export const Row = ({ label, children }: { label: string; children: React.ReactNode }) => (
  <View style={styles.row}>
    <Text style={styles.label}>{label}</Text>
    <View style={styles.content}>{children}</View>
  </View>
);

const styles = StyleSheet.create({
  minimum: { zIndex: 1, alignItems: 'flex-end' },
  minimumLine: { flexDirection: 'row', alignItems: 'center', paddingVertical: 4 },
  minimumText: { color: color.t4, fontSize: 13, lineHeight: 18 },
  minimumIcon: { width: 14, height: 14, marginLeft: 4 },
  amounts: { flexDirection: 'row', alignItems: 'center', paddingBottom: 16 },
  side: { flex: 1 },
  right: { textAlign: 'right' },
  arrow: { width: 20, height: 20, marginHorizontal: 12 },
  amount: { color: color.t2, fontSize: 21, lineHeight: 28, fontWeight: '500' },
  longAmount: { fontSize: 14 },
  symbol: { marginTop: 2, color: color.t4, fontSize: 13, lineHeight: 18 },
  address: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 16 },
  row: { flexDirection: 'row', alignItems: 'flex-start', paddingVertical: 10 },
  label: { marginRight: 16, color: color.t4, fontSize: 14, lineHeight: 20 },
  content: { flex: 1, alignItems: 'flex-end' },
  value: { color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  expired: { color: color.red },
});
