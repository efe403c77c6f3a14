import { useEffect, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { Numeric } from '@/base/math';
import { storage } from '@/base/storage';
import { formatFeeRange } from '@/chains/fees/eip1559';
import { t } from '@/i18n/translate';
import type { AssetTokenRecord } from '@/store/models/types';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { FeePreview } from './FeePreview';
import { FeeRange } from './FeeRange';

/** The coin that pays the fee. */
export type FeeToken = Pick<AssetTokenRecord, 'symbol' | 'decimal' | 'price'>;

export interface FeePreviewEIP1559Props {
  gas: Numeric;
  baseFeePerGas?: Numeric;
  maxFeePerGas?: Numeric;
  maxPriorityFeePerGas?: Numeric;
  feeToken: FeeToken;
  fiatSymbol?: string;
  /** The word for the chosen level, in the user's language. */
  speed?: string;
  isLoading?: boolean;
  paused?: boolean;
  /** Fetches fresh fee levels; called every seven seconds while not paused. */
  onRefresh: () => unknown;
  onPress: () => void;
}

const SEEN_KEY = storage.KEYS.EIP1559_FEE_RANGE_STORAGE_KEY;

/** What the two ends of the range mean, until the user has seen it once. */
function useRangeTips() {
  const [isVisible, setIsVisible] = useState(false);
  useEffect(() => {
    let isOver = false;
    storage.getItem(SEEN_KEY).then(
      (seen) => {
        if (!isOver && !seen) setIsVisible(true);
      },
      () => {},
    );
    return () => {
      isOver = true;
    };
  }, []);

  const hide = () => {
    setIsVisible(false);
    storage.setItem(SEEN_KEY, '1').catch(() => {});
  };
  return { isVisible, hide };
}

/** The fee of an EVM network with priority fees: from what it would be now to what it can become. */
export function FeePreviewEIP1559({
  gas,
  baseFeePerGas,
  maxFeePerGas,
  maxPriorityFeePerGas,
  feeToken,
  fiatSymbol,
  speed,
  isLoading,
  paused,
  onRefresh,
  onPress,
}: FeePreviewEIP1559Props) {
  const tips = useRangeTips();
  const { decimal, symbol, price } = feeToken;
  const fees = formatFeeRange({
    gas,
    baseFeePerGas,
    maxFeePerGas,
    maxPriorityFeePerGas,
    decimal,
    symbol,
    price,
    fiatSymbol,
  });

  const handlePress = () => {
    tips.hide();
    onPress();
  };

  return (
    <View>
      <FeePreview isLoading={isLoading} onPress={handlePress}>
        <FeeRange {...fees} speed={speed} paused={paused} onRefresh={onRefresh} />
      </FeePreview>
      {tips.isVisible && !isLoading ? (
        <View style={styles.bubble}>
          <View style={styles.arrow} />
          <View style={styles.lines}>
            <Text style={styles.text}>{t('min_fee_is_real_time_cost')}</Text>
            <Text style={styles.text}>{t('max_fee_is_estimated_max_cost')}</Text>
          </View>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            hitSlop={10}
            onPress={tips.hide}
          >
            <Image source={icon.closeGray} style={styles.close} />
          </Pressable>
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    marginTop: 10,
    paddingVertical: 10,
    paddingLeft: 15,
    paddingRight: 10,
    borderRadius: 8,
    backgroundColor: color.line,
  },
  arrow: {
    position: 'absolute',
    top: -5,
    left: 32,
    width: 12,
    height: 12,
    borderRadius: 2,
    backgroundColor: color.line,
    transform: [{ rotate: '45deg' }],
  },
  lines: { flex: 1, marginRight: 10 },
  text: { color: color.t13, fontSize: 12, lineHeight: 18 },
  close: { width: 16, height: 16 },
});
