/*
 * Draws a labelled field for a decimal amount, and a variant for RAM that adds an estimate below
 * it. The typed text belongs to the caller: it comes in as amount and goes out through onChange
 * after readTyped has normalised it. The estimate is worked out from that same text on each
 * render, so it needs no state.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { formatAmount } from '@/base/format/numbers';
import { getDecimalKeyboard, readTyped } from '@/features/Transfer/inputs/decimalKeyboard';
import { TextField } from '@/ui/form/TextField';
import { readAmount } from './amounts';
import { fieldStyles as styles } from './fieldStyles';
import { formatRam } from './units';

interface Props {
  label: string;
  /** At the right of the label. */
  balance?: string;
  /** As typed. */
  amount: string;
  placeholder: string;
  /**
   * Receives the text after readTyped: on an iPhone with a decimal comma, "1," arrives as "1.".
   */
  onChange: (text: string) => void;
  /** Below the field. */
  estimate?: ReactNode;
  testID?: string;
  style?: StyleProp<ViewStyle>;
}

export const ResourceAmountInput = (props: Props) => (
  <View style={[styles.field, props.style]}>
    <View style={styles.header}>
      <Text style={styles.label}>{props.label}</Text>
      <Text style={styles.aside}>{props.balance}</Text>
    </View>
    <TextField
      testID={props.testID}
      accessibilityLabel={props.label}
      autoCapitalize="none"
      autoComplete="off"
      autoCorrect={false}
      keyboardType={getDecimalKeyboard()}
      returnKeyType="done"
      placeholder={props.placeholder}
      value={props.amount}
      onChangeText={(text) => props.onChange(readTyped(text))}
      style={styles.input}
    />
    {props.estimate}
  </View>
);

interface RamProps extends Omit<Props, 'estimate'> {
  /** Bytes per EOS; 0 until it is known. */
  price: number;
  isSell: boolean;
}

/** What the typed amount gives in return: the bytes for EOS, or the EOS for bytes. */
function estimateRam({ amount, price, isSell }: RamProps): string {
  // An empty or unreadable text becomes NaN, for which gt(0) is false, so it gives no estimate. At
  // 20480 bytes per EOS, buying for 2 EOS gives 2 × 20480 = 40960 bytes, and selling 40960 bytes
  // gives 40960 / 20480 = 2 EOS. The price is tested before the division, as it may still be 0.
  const given = readAmount(amount);
  if (!given.gt(0)) return '';
  if (price <= 0) return '≈ -';
  return isSell ? `≈ ${formatAmount(given.div(price))} EOS` : `≈ ${formatRam(given.times(price).toNumber())}`;
}

/**
 * price and isSell are spread along as well, but the plain input reads neither of them.
 */
export const RamAmountInput = (props: RamProps) => (
  <ResourceAmountInput
    {...props}
    estimate={
      <Text testID="ramEstimate" style={styles.note}>
        {estimateRam(props)}
      </Text>
    }
  />
);
