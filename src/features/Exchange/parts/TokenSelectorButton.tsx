/*
 * Draws one token of a trade as a pressable row: its logo, its symbol and, where a choice is
 * offered, a small downward triangle. The row keeps no state of its own; a press hands back the
 * mode and token it was last drawn with, and the parent decides what follows. Without a token the
 * logo is left out and the symbol is empty, yet the row can still be pressed.
 */
import { memo } from 'react';
import { Text, TouchableOpacity, View } from 'react-native';
import type { OperateInputMode } from '@/features/Exchange/rules/types';
import type { TradableToken } from '@/services/exchange/types';
import { Image, Triangle } from '@/ui';
import { formatLogo } from '@/ui/icon/logos';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  token?: TradableToken;
  /** "maker" for the sold token, "taker" for the bought one. */
  mode: OperateInputMode;
  /** Marks it as a choice. */
  isExchange?: boolean;
  /**
   * `token` is undefined when the row is pressed before a token is set, so a handler must accept
   * that.
   */
  onPress: (mode: OperateInputMode, token?: TradableToken) => void;
}

/** One side of the pair. */
export const TokenSelectorButton = memo(function TokenSelectorButton({
  token,
  mode,
  isExchange,
  onPress,
}: Props) {
  return (
    <TouchableOpacity
      accessibilityRole="button"
      testID={`${mode}-token`}
      onPress={() => onPress(mode, token)}
      style={[styles.row, mode === 'taker' && styles.taker]}
    >
      {token ? <Image source={formatLogo(token.logo)} style={styles.logo} /> : null}
      <Text numberOfLines={1} style={styles.symbol}>
        {token?.symbol ?? ''}
      </Text>
      {isExchange ? (
        <View style={styles.triangle}>
          <Triangle direction="down" width={8} height={4} color={color.t2} />
        </View>
      ) : null}
    </TouchableOpacity>
  );
});

/**
 * `symbol` may shrink, so a long one is cut to its single line instead of pushing the triangle out
 * of the row.
 */
const styles = StyleSheet.create({
  row: { minWidth: 120, flexDirection: 'row', alignItems: 'center' },
  taker: { justifyContent: 'flex-end' },
  logo: { width: 40, height: 40, borderRadius: 20 },
  symbol: { flexShrink: 1, marginLeft: 8, color: color.t2, fontSize: 22, lineHeight: 30 },
  triangle: { marginLeft: 6 },
});
