/*
 * Shows the least amount of the bought token for orders whose protocol is an AMM, next to a sign
 * that explains the slippage behind it. The figure is worked out anew on render from the order,
 * the token and the saved slippage. A press opens the explanation, and the tooltip gets the setter
 * so that it can close itself.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { formatNumHelper, fromDecimalToUnit } from '@/base/format/numbers';
import { Tooltips } from '@/features/Exchange/parts/Tooltips';
import {
  calcMinimalReceivedAmount,
  isAMM,
  TOKEN_AMOUNT_PRECISION,
} from '@/features/Exchange/rules/orderMath';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectQuandrelLatestOrUserUpdatedSlippageConfig } from '@/services/exchange/quandrelStore';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { useTradeField } from './trade';

/** The least that a pool gives, since its price moves on until the trade is done. */
export function MinimalReceived() {
  const order = useTradeField('order');
  const takerToken = useTradeField('takerToken');
  const mode = useTradeField('operateInputMode');
  // The same figure goes into the calculation and the tooltip, so the two agree.
  const slippage = useSelector(selectQuandrelLatestOrUserUpdatedSlippageConfig).default;
  const [isExplained, setIsExplained] = useState(false);
  if (!order || !takerToken || !isAMM(order.protocol)) return null;

  const places = mode === 'maker' ? TOKEN_AMOUNT_PRECISION : takerToken.precision;
  // The slippage is applied first, and the result is then brought to whole tokens by the token's
  // decimals: 1500000 with 6 decimals is 1.5.
  const least = fromDecimalToUnit(calcMinimalReceivedAmount(order, slippage), takerToken.decimal);
  const explain = () => {
    setIsExplained(true);
    track('quandrel_iex$slide');
  };
  // The touch area grows only upwards and to the right, because the amount fields lie right below
  // and the balance to the left.
  return (
    <Pressable
      accessibilityRole="button"
      testID="minimalReceived"
      hitSlop={{ top: 20, right: 20 }}
      onPress={explain}
      style={styles.row}
    >
      <Text numberOfLines={1} style={styles.text}>{`≥ ${formatNumHelper(places)(least)}`}</Text>
      <View>
        <Image source={icon.greenShied} style={styles.sign} />
        <Tooltips
          tips={t('current_slippgae_$value_tips', { value: slippage })}
          toolTipVisible={isExplained}
          setToolTipVisible={setIsExplained}
        />
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 4, marginLeft: 'auto' },
  text: { flexShrink: 1, color: color.t4, fontSize: 12 },
  sign: { width: 14, height: 14 },
});
