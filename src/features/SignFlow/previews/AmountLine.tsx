import { Text } from 'react-native';
import { color, StyleSheet } from '@/ui/style';

const LONG_AMOUNT = 16;

/** What a transaction moves, in large figures. */
export const AmountLine = ({ amount, symbol }: { amount: string; symbol?: string }) => (
  <Text style={[styles.amount, amount.length > LONG_AMOUNT && styles.longAmount]}>
    {amount} <Text style={styles.symbol}>{symbol}</Text>
  </Text>
);

const styles = StyleSheet.create({
  amount: { marginBottom: 10, color: color.t2, fontSize: 28, lineHeight: 36, textAlign: 'center' },
  longAmount: { fontSize: 20, lineHeight: 28 },
  symbol: { color: color.t4, fontSize: 16 },
});
