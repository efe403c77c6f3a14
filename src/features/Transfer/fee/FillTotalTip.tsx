import { type ReactNode, useRef } from 'react';
import { Pressable, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { useIsKeyboardOpen } from '@/features/Common/keyboard';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { keepFocus } from './keepFocus';

interface KeyProps {
  testID: string;
  label: string;
  onTouch: () => void;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Acts as soon as it is touched; a screen reader presses without a touch. */
function BarKey({ testID, label, onTouch, style, children }: KeyProps) {
  const wasTouched = useRef(false);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      testID={testID}
      {...keepFocus}
      onPressIn={() => {
        wasTouched.current = true;
        onTouch();
      }}
      onPress={() => {
        if (!wasTouched.current) onTouch();
        wasTouched.current = false;
      }}
      style={style}
    >
      {children}
    </Pressable>
  );
}

export interface FillTotalTipProps {
  /** The amount field is in use. */
  focused: boolean;
  /** The form can't send the whole balance. */
  disableFillTotal?: boolean;
  onFill: () => void;
  onDismiss: () => void;
}

/**
 * The bar above the keyboard that offers to send the whole balance. It belongs into the footer of a `FormPage`,
 * which stays clear of the keyboard.
 */
export function FillTotalTip({ focused, disableFillTotal = false, onFill, onDismiss }: FillTotalTipProps) {
  const isKeyboardOpen = useIsKeyboardOpen();
  if (!focused || (disableFillTotal && !isKeyboardOpen)) return null;
  return (
    <View style={styles.bar}>
      {disableFillTotal ? null : (
        <BarKey testID="fillTotal" label={t('fill_total')} onTouch={onFill} style={styles.fill}>
          <Text style={styles.fillText}>{t('fill_total')}</Text>
        </BarKey>
      )}
      <BarKey testID="dismissKeyboard" label={t('close')} onTouch={onDismiss} style={styles.dismiss}>
        <Image source={icon.arrowDownGray} />
      </BarKey>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 50,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    backgroundColor: color.white,
  },
  fill: { height: 50, justifyContent: 'center', paddingHorizontal: 20 },
  fillText: { color: color.main, fontSize: 15, fontWeight: '500' },
  dismiss: { width: 64, height: 50, marginLeft: 'auto', alignItems: 'center', justifyContent: 'center' },
});
