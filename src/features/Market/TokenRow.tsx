import isEqual from 'fast-deep-equal';
import { memo } from 'react';
import { Text } from 'react-native';
import { formatLocaleMoney } from './formatMarket';
import { HighlightTouchable } from './HighlightTouchable';
import { QuotationRowFrame, rowStyles, useMoneyFormat } from './QuotationRowFrame';
import type { QuotationRow } from './quotationRow';

interface Props {
  pair: QuotationRow;
  onPress: (pair: QuotationRow) => void;
}

/** A token with its rank and market capitalisation. */
export const TokenRow = memo(function TokenRow({ pair, onPress }: Props) {
  useMoneyFormat();
  const rank = pair.rank ? `#${pair.rank} ` : '';
  return (
    <HighlightTouchable testID="marketRow" onPress={() => onPress(pair)} style={rowStyles.item}>
      <QuotationRowFrame
        pair={pair}
        title={
          <Text numberOfLines={1} style={rowStyles.symbol}>
            {pair.tokenIn}
          </Text>
        }
        subtitle={`${rank} ${formatLocaleMoney(pair.cap, true, true)}`}
      />
    </HighlightTouchable>
  );
}, isEqual);
