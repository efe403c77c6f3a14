import { memo, type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import {
  type StyleProp,
  Text,
  type TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native';
import { useSelector } from 'react-redux';
import { formatMoney } from '@/base/format/numbers';
import { formatTokenBalance } from '@/base/format/tokens';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import { t } from '@/i18n/translate';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { AssetTokenRecord } from '@/store/models/types';
import { TextField } from '@/ui/form/TextField';
import { color, StyleSheet, size } from '@/ui/style';
import { getDecimalKeyboard, withDecimalPoint } from './decimalKeyboard';

export interface AmountFieldHandle {
  focus: () => void;
  blur: () => void;
}

export interface NewFormAmountPartialProps extends Omit<TextInputProps, 'value'> {
  ref?: Ref<AmountFieldHandle>;
  /** In whole units, as the form holds it. */
  amount?: string | number;
  /** Hears the raw text of every change. */
  onChangeText?: (text: string) => void;
  /** The look of the field's box. */
  inputWrap?: StyleProp<ViewStyle>;
}

export interface NewFormAmountProps extends NewFormAmountPartialProps {
  selectedAssetToken: AssetTokenRecord;
}

const LARGE = { longest: 6, fontSize: 35 };
const MEDIUM = { longest: 20, fontSize: 25 };
const SMALLEST_FONT = 13;

/** An amount is never cut off: the digits of the longest ones get narrower. */
export function getAmountFontSize(length: number): number {
  if (length <= LARGE.longest) return LARGE.fontSize;
  const fitting = Math.floor((MEDIUM.fontSize * MEDIUM.longest) / length);
  return Math.max(SMALLEST_FONT, Math.min(MEDIUM.fontSize, fitting));
}

function AmountField({ ref, amount = '', ...field }: Omit<NewFormAmountPartialProps, 'inputWrap'>) {
  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
  }));
  const text = String(amount);
  const fontSize = StyleSheet.getScaledValue('fontSize', getAmountFontSize(text.length));
  return (
    <TextField
      accessibilityLabel={t('amount')}
      autoCapitalize="none"
      autoComplete="off"
      autoCorrect={false}
      keyboardType={getDecimalKeyboard()}
      placeholder="0"
      {...field}
      ref={input}
      value={text}
      style={[styles.input, { fontSize }]}
    />
  );
}

/** What the amount is worth; nothing for what is no amount, or has no price. */
export function describeFiatValue(typed: string | number, price: Numeric, fiatSymbol: string): string {
  const amount = withDecimalPoint(String(typed)).trim();
  const number = toBN(amount || 0);
  if ((amount && !is.numberLike(amount)) || number.isNegative()) return '';
  const value = number.times(toBN(price || 0));
  const text = value.isFinite() ? formatMoney(value) : '0';
  return text === '0' ? '' : `${fiatSymbol}${text}`;
}

function FiatLine({ amount = '', price }: { amount?: string | number; price: Numeric }): ReactNode {
  const { symbol } = useSelector(selectCurrencyWithUnit);
  const text = describeFiatValue(amount, price, symbol);
  return (
    <Text testID="fiatValue" numberOfLines={1} style={styles.fiat}>
      {text}
    </Text>
  );
}

/** The amount to send, with the balance above and its worth below. */
export const NewFormAmount = memo(function NewFormAmount({
  selectedAssetToken,
  inputWrap,
  ...field
}: NewFormAmountProps) {
  const { balance, decimal, chainType, symbol, price } = selectedAssetToken;
  const available = `${formatTokenBalance({ balance, decimal, chainType })} ${symbol}`;
  return (
    <View>
      <View style={styles.header}>
        <Text style={styles.label}>{t('amount')}</Text>
        <Text
          testID="balance"
          accessibilityLabel={`${t('balance')}: ${available}`}
          numberOfLines={1}
          style={styles.balance}
        >
          {available}
        </Text>
      </View>
      <View style={[styles.box, inputWrap]}>
        <AmountField {...field} />
        <FiatLine amount={field.amount} price={price} />
      </View>
    </View>
  );
});

/** The amount alone, for things without a price. */
export const NewFormAmountPartial = memo(function NewFormAmountPartial({
  inputWrap,
  ...field
}: NewFormAmountPartialProps) {
  return (
    <View style={[styles.box, styles.partial, inputWrap]}>
      <AmountField {...field} />
    </View>
  );
});

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginBottom: 10,
    paddingHorizontal: 10,
  },
  label: { color: color.label, fontSize: 13, fontWeight: '500' },
  balance: { flexShrink: 1, marginLeft: 16, color: color.t13, fontSize: 13 },
  box: {
    paddingHorizontal: 20,
    paddingTop: 14,
    paddingBottom: 12,
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: color.white,
  },
  partial: { borderTopWidth: size.pixel, borderTopColor: color.t8 },
  input: {
    height: 48,
    padding: 0,
    color: color.t2,
    fontWeight: '500',
  },
  fiat: { height: 20, marginTop: 2, color: color.t13, fontSize: 13, lineHeight: 20 },
});
