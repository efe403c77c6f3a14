/*
 * Lets the user pick a slippage percentage on a slider and save it. The limits and the starting
 * value are read from the store once, the choice lives in local state while the thumb moves, and
 * only confirming writes it back. Going back therefore drops the choice.
 */
import Slider from '@react-native-community/slider';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import {
  selectQuandrelLatestOrUserUpdatedSlippageConfig,
  updateQuandrelSlippageValue,
  updateTokenSlippageConfig,
} from '@/services/exchange/quandrelStore';
import { dispatch } from '@/store/storeAccessor';
import { Button, Image, Toast } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  back: () => void;
  close: () => void;
}

/**
 * Steps added up in floating point leave tails: 0.30000000000000004 becomes "0.30" and then the
 * number 0.3. Without this the tail would be saved and tracked.
 */
const toTwoPlaces = (value: number) => Number(value.toFixed(2));

/** How far the price may move while a trade is made. */
export function SlippagePage({ back, close }: Props) {
  // The initializer runs on the first render only and there is no subscription, so a store change
  // while the page is open moves neither the limits nor the thumb.
  const [config] = useState(() => selectQuandrelLatestOrUserUpdatedSlippageConfig());
  const [value, setValue] = useState(config.default);

  // The value is saved in two places: on its own, and as the default of the token config, where
  // the spread keeps min, max and step as they were read. Both writes come before the page closes.
  // If the slider was not touched, the old default is saved again.
  const confirm = () => {
    dispatch(updateQuandrelSlippageValue(value));
    dispatch(updateTokenSlippageConfig({ ...config, default: value }));
    close();
    Toast.info(t('setting_slippage_toast'));
    track('quandrel_iex_setting_slide$confirm', { status: value });
  };

  return (
    <>
      <SheetHeader
        left={
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('back')}
            testID="slippageBack"
            hitSlop={20}
            onPress={back}
          >
            <Image source={icon.back} style={size.icon} />
          </Pressable>
        }
      >
        <SheetTitle text={t('slippage_title')} />
      </SheetHeader>
      <View style={styles.body}>
        <Text testID="slippageValue" style={styles.value}>{`${value.toFixed(2)}%`}</Text>
        <Slider
          testID="slippage"
          accessibilityLabel={t('slippage_title')}
          minimumValue={config.min}
          maximumValue={config.max}
          step={config.step}
          value={value}
          onValueChange={(next) => setValue(toTwoPlaces(next))}
          tapToSeek
          minimumTrackTintColor={color.main}
          maximumTrackTintColor={color.t7}
          thumbTintColor={color.main}
          style={styles.slider}
        />
        <View style={styles.range}>
          <Text style={styles.end}>{`${config.min}%`}</Text>
          <Text style={styles.end}>{`${config.max}%`}</Text>
        </View>
        <Text style={styles.tip}>{t('slippage_normal_tips')}</Text>
        <Button
          size="large"
          color={color.main}
          title={t('confirm')}
          testID="saveSlippage"
          onPress={confirm}
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  body: { paddingHorizontal: 20, paddingTop: 20 },
  value: { color: color.t2, fontSize: 28, lineHeight: 36, fontWeight: '600', textAlign: 'center' },
  slider: { height: 40, marginTop: 16 },
  range: { flexDirection: 'row', justifyContent: 'space-between' },
  end: { color: color.t4, fontSize: 13 },
  tip: { marginTop: 20, marginBottom: 24, color: color.t4, fontSize: 13, lineHeight: 19 },
});
