import { Text } from 'react-native';
import { fitFontSize } from '@/base/format/fitText';
import { color, StyleSheet } from '@/ui/style';

const FONT_SIZE = 28;
const LINE_HEIGHT = 36;
/** What a small phone leaves between the margins. */
const WIDTH = 320;

/** What a transaction moves, in large figures. */
export function AmountLine({ amount, symbol }: { amount: string; symbol?: string }) {
  const fontSize = StyleSheet.getScaledValue('fontSize', fitFontSize(amount, FONT_SIZE, WIDTH));
  return (
    <Text style={[styles.amount, { fontSize }]}>
      {amount} <Text style={styles.symbol}>{symbol}</Text>
    </Text>
  );
}

const styles = StyleSheet.create({
  amount: { marginBottom: 10, color: color.t2, lineHeight: LINE_HEIGHT, textAlign: 'center' },
  symbol: { color: color.t4, fontSize: 16 },
});
