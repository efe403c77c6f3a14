/*
 * Shows the two amount fields of a trade, with a row of hints above them. The texts live in the
 * shared trade, not in the fields: typing, focus and blur go to handlers that receive the trade,
 * and the fields show what the trade then holds. Long amounts get a smaller font and then a second
 * line.
 */
import { useRef } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { formatAmount } from '@/base/format/numbers';
import type { OperateInputMode } from '@/features/Exchange/rules/types';
import { t } from '@/i18n/translate';
import { getSourceTokenBalanceBN } from '@/store/tokens/tokenSelectors';
import { Image } from '@/ui';
import { TextField } from '@/ui/form/TextField';
import { color, icon, StyleSheet } from '@/ui/style';
import { handleInputBlur, handleInputChange, handleInputFocus } from './amountInput';
import { MinimalReceived } from './MinimalReceived';
import { useTrade, useTradeField } from './trade';
import { getTrader } from './trader';

const LONG = 10;
const SHORT = 8;
const TWO_LINES = 16;

/** Live amounts end in a zero now and then: the text must not grow and shrink with each of them. */
function useIsLong(length: number): boolean {
  // A ref is enough because the result is used in the same render. An amount turns long at 11
  // characters and stays so at 10 and 9; at 8 it turns short, and 9 or 10 then leave it short.
  // Rendering twice with one length gives the same answer.
  const wasLong = useRef(false);
  wasLong.current = length > (wasLong.current ? SHORT : LONG);
  return wasLong.current;
}

function AmountInput({ mode }: { mode: OperateInputMode }) {
  const trade = useTrade();
  const isSold = mode === 'maker';
  // The mode decides which side of the trade this field shows, and with it the ref, the hint text
  // and the alignment.
  const amount = useTradeField(isSold ? 'makerTokenAmountUnit' : 'takerTokenAmountUnit');
  const placeholder = t(isSold ? 'amount_for_sell' : 'amount_for_buy');
  const isLong = useIsLong(amount.length);
  return (
    <TextField
      ref={trade.parts[`${mode}Input`]}
      testID={`${mode}-input`}
      placeholder={placeholder}
      keyboardType="decimal-pad"
      returnKeyType="next"
      autoCapitalize="none"
      autoComplete="off"
      autoCorrect={false}
      multiline
      value={amount}
      onFocus={() => handleInputFocus(trade, mode)}
      onBlur={() => handleInputBlur(trade, mode)}
      onChangeText={(text) => handleInputChange(trade, mode, text)}
      style={[
        styles.input,
        isSold ? styles.sold : styles.bought,
        isLong && styles.long,
        amount.length >= TWO_LINES && styles.twoLines,
      ]}
    />
  );
}

/** What the user has of the token to sell, while typing how much of it. */
function WalletBalance() {
  const isShown = useTradeField('inputFocus') === 'maker';
  const token = useTradeField('makerToken');
  // The selector returns a formatted string, so the row renders again only when the visible text
  // differs, not on other store changes. Wallet and chain are read afresh on each run. Without a
  // token the text is empty.
  const balance = useSelector(() => {
    const { currentWallet, chainId } = getTrader();
    return token ? formatAmount(getSourceTokenBalanceBN(token.contractAddress, currentWallet, chainId)) : '';
  });
  // This return must stay below the hooks, which have to run in the same order whether the balance
  // shows or not.
  if (!isShown) return null;
  return (
    <View style={styles.balance}>
      <Image source={icon.quandrelWallet} style={styles.sign} />
      <Text numberOfLines={1} testID="sellBalance" style={styles.balanceText}>
        {balance}
      </Text>
    </View>
  );
}

/** What the user sells, and what comes of it. */
export function AmountInputs() {
  return (
    <View>
      <View style={styles.hints}>
        <WalletBalance />
        <MinimalReceived />
      </View>
      <View style={styles.inputs}>
        <AmountInput mode="maker" />
        <AmountInput mode="taker" />
      </View>
    </View>
  );
}

/**
 * The hint row keeps its height of 24 when it is empty, so the fields do not jump as the balance
 * comes and goes. The field widths, 148 and 160, add up to 308.
 */
const styles = StyleSheet.create({
  // The bubble of the least amount lies over the fields.
  hints: { height: 24, flexDirection: 'row', alignItems: 'center', zIndex: 1 },
  balance: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 4 },
  balanceText: { flexShrink: 1, color: color.t4, fontSize: 12 },
  sign: { width: 14, height: 14 },
  inputs: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'flex-start' },
  input: {
    height: 40,
    paddingHorizontal: 0,
    paddingVertical: 6,
    color: color.t2,
    fontSize: 21,
  },
  sold: { width: 148, textAlign: 'left' },
  bought: { width: 160, textAlign: 'right' },
  // On the line of the other amount.
  long: { paddingTop: 10, fontSize: 16 },
  twoLines: { height: 60 },
});
