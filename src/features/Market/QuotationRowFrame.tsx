import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { toBN } from '@/base/math';
import { selectCurrencyWithUnit, selectLocale } from '@/store/deviceSelectors';
import { color, StyleSheet, size } from '@/ui/style';
import { selectExchangeRates } from './exchangePairStore';
import { formatChange, formatPrice, getChangeColor } from './formatMarket';
import type { QuotationRow } from './quotationRow';

/** In points of the device, with the line below. */
export const ROW_HEIGHT = StyleSheet.getScaledValue('height', 64) + Math.max(size.pixel, 0.5);

export const getRowLayout = (_rows: unknown, index: number) => ({
  length: ROW_HEIGHT,
  offset: ROW_HEIGHT * index,
  index,
});

/** Draws the component anew when its amounts get another currency, rate or notation. */
export function useMoneyFormat(): void {
  useSelector(selectCurrencyWithUnit);
  useSelector(selectExchangeRates);
  useSelector(selectLocale);
}

export const PriceText = ({ price }: Pick<QuotationRow, 'price'>) =>
  toBN(price).isGreaterThan(0) ? (
    <Text testID="marketPrice" numberOfLines={1} style={styles.price}>
      {formatPrice(price)}
    </Text>
  ) : null;

const ChangeBadge = ({ change }: Pick<QuotationRow, 'change'>) => (
  <View style={[styles.badge, { backgroundColor: getChangeColor(change) }]}>
    <Text testID="marketChange" numberOfLines={1} style={styles.change}>
      {formatChange(change)}
    </Text>
  </View>
);

interface Props {
  pair: QuotationRow;
  title: ReactNode;
  subtitle: string;
}

/** What the rows of the market lists have in common: a name and a figure, the price and its change. */
export const QuotationRowFrame = ({ pair, title, subtitle }: Props) => (
  <View style={styles.row}>
    <View style={styles.name}>
      <View style={styles.title}>{title}</View>
      <Text numberOfLines={1} style={styles.subtitle}>
        {subtitle}
      </Text>
    </View>
    <PriceText price={pair.price} />
    <ChangeBadge change={pair.change} />
  </View>
);

export const rowStyles = {
  item: { height: ROW_HEIGHT, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  ...StyleSheet.create({
    symbol: { flexShrink: 1, color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
  }),
};

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  name: { flex: 1, marginRight: 8 },
  title: { flexDirection: 'row', alignItems: 'baseline' },
  subtitle: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17 },
  price: { maxWidth: 150, color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
  badge: {
    minWidth: 76,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    marginLeft: 12,
    paddingHorizontal: 6,
    borderRadius: 4,
  },
  change: { color: color.white, fontSize: 14, lineHeight: 20, fontWeight: 'bold' },
});
