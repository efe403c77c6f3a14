import isEqual from 'fast-deep-equal';
import { memo, useEffect, useRef } from 'react';
import { Animated, Easing, Platform, type StyleProp, Text, type TextStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';
import { formatLocaleMoney } from './formatMarket';
import { HighlightTouchable } from './HighlightTouchable';
import { QuotationRowFrame, rowStyles, useMoneyFormat } from './QuotationRowFrame';
import type { QuotationRow } from './quotationRow';

interface ContentProps {
  pair: QuotationRow;
  /** Of the venue. */
  marketStyle?: StyleProp<TextStyle>;
}

/** "ETH/USDT" or, for a single token, "ETH". */
export const PairName = ({ pair: { tokenIn, tokenOut } }: Pick<ContentProps, 'pair'>) => (
  <Text numberOfLines={1} style={rowStyles.symbol}>
    {tokenIn}
    {tokenOut ? <Text style={styles.quote}>{`/${tokenOut}`}</Text> : null}
  </Text>
);

function Content({ pair, marketStyle }: ContentProps) {
  useMoneyFormat();
  const title = (
    <>
      <PairName pair={pair} />
      <Text numberOfLines={1} style={[styles.market, marketStyle]}>
        {pair.market || t('globe')}
      </Text>
    </>
  );
  return <QuotationRowFrame pair={pair} title={title} subtitle={formatLocaleMoney(pair.qv, true, true)} />;
}

interface PairRowProps extends ContentProps {
  onPress: (pair: QuotationRow) => void;
}

/** A pair or a token with its venue and the volume of a day. */
export const PairRow = memo(function PairRow({ onPress, ...content }: PairRowProps) {
  return (
    <HighlightTouchable testID="marketRow" onPress={() => onPress(content.pair)} style={rowStyles.item}>
      <Content {...content} />
    </HighlightTouchable>
  );
}, isEqual);

const lifted = Platform.select({
  android: { scale: 1.07, shadow: { elevation: [2, 6] } },
  default: { scale: 1.1, shadow: { shadowRadius: [2, 10] } },
});

interface ReorderPairRowProps extends ContentProps {
  /** It is being dragged. */
  active: boolean;
}

/** The same content in a list whose rows are dragged: the dragged one rises above the others. */
export function ReorderPairRow({ active, ...content }: ReorderPairRowProps) {
  const progress = useRef(new Animated.Value(0)).current;
  useEffect(() => {
    Animated.timing(progress, {
      toValue: active ? 1 : 0,
      duration: 300,
      easing: Easing.bounce,
      useNativeDriver: false,
    }).start();
  }, [active, progress]);

  const between = (outputRange: number[]) => progress.interpolate({ inputRange: [0, 1], outputRange });
  const shadow = Object.entries(lifted.shadow).map(([name, range]) => [name, between(range)]);
  return (
    <Animated.View
      style={[
        rowStyles.item,
        styles.reorder,
        Object.fromEntries(shadow),
        { transform: [{ scale: between([1, lifted.scale]) }] },
      ]}
    >
      <Content {...content} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  quote: { color: color.t4, fontSize: 12, fontWeight: '400' },
  market: { flexShrink: 1, marginLeft: 6, color: color.t4, fontSize: 11, lineHeight: 16 },
  reorder: {
    backgroundColor: color.white,
    shadowColor: color.black,
    shadowOpacity: 0.2,
    shadowOffset: { width: 0, height: 0 },
  },
});
