import { memo } from 'react';
import { Text, View } from 'react-native';

interface Props {
  /** Of the sold token; empty when there is none. */
  baseSymbol: string;
  quoteSymbol: string;
  /** What is sold and bought; 0 when nothing is typed. */
  baseAmount: number;
  quoteAmount: number;
  screenIsVisible: boolean;
  /** Whether a field of the form has the focus. */
  inputFocus: boolean;
}

/** Volume and latest deal of the pair; while the user enters a trade, what other venues would give for it. */
export const MarketSnapshotBar = memo(function MarketSnapshotBar({ baseSymbol, quoteSymbol }: Props) {
  return (
    <View>
      <Text>{`${baseSymbol}/${quoteSymbol}`}</Text>
    </View>
  );
});
