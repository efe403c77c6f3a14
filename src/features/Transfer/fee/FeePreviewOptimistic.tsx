import { View } from 'react-native';
import { formatFeeValue, formatFiatValue } from '@/base/format/fees';
import { fromDecimalToUnit } from '@/base/format/numbers';
import type { Numeric } from '@/base/math';
import { t } from '@/i18n/translate';
import { StyleSheet } from '@/ui/style';
import { Formula } from './FeeDetail';
import { FeePreview } from './FeePreview';
import type { FeeToken } from './FeePreviewEIP1559';
import { RangeItem } from './FeeSingle';

export interface FeePreviewOptimisticProps {
  /** The sum of both layers. */
  fee: Numeric;
  l1Fee: Numeric;
  l2Fee: Numeric;
  feeToken: FeeToken;
  fiatSymbol?: string;
  isLoading?: boolean;
}

/** The fee of a layer-2 network, which also pays for publishing the transaction on layer 1. */
export function FeePreviewOptimistic({
  fee,
  l1Fee,
  l2Fee,
  feeToken,
  fiatSymbol,
  isLoading,
}: FeePreviewOptimisticProps) {
  const { decimal, symbol, price } = feeToken;
  const format = (value: Numeric) => formatFeeValue({ value, decimal, symbol });
  const totalFee = format(fee);
  return (
    <FeePreview isLoading={isLoading}>
      <View style={styles.content}>
        <RangeItem
          name="fiat"
          text={formatFiatValue({ value: fromDecimalToUnit(fee, decimal), price, fiatSymbol })}
        />
        <Formula
          align="left"
          tokenFee={totalFee}
          formula={t('optimistic_fee_$formula', { totalFee, l1Fee: format(l1Fee), l2Fee: format(l2Fee) })}
        />
      </View>
    </FeePreview>
  );
}

const styles = StyleSheet.create({ content: { flex: 1 } });
