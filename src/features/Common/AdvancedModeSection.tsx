/*
 * Folds a group of settings under a header row that opens and closes it. The open state lives
 * here, and the caller only hears of changes through onSwitch. The children are mounted from the
 * start and merely hidden with display none, which is how their state survives closing.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  /** Open at first. */
  advanceMode: boolean;
  /**
   * Called with the new state on each tap, but not for the state the section starts in.
   */
  onSwitch?: (isOpen: boolean) => void;
  children?: ReactNode;
  wrapperStyle?: StyleProp<ViewStyle>;
  touchStyle?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  rowStyle?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
}

/** Settings that most users never open; closed, it keeps what was chosen inside. */
export function AdvancedModeSection({
  advanceMode,
  onSwitch,
  children,
  wrapperStyle,
  touchStyle,
  containerStyle,
  rowStyle,
  labelStyle,
}: Props) {
  // Read on the first render only; changing advanceMode later neither opens nor closes the
  // section.
  const [isOpen, setIsOpen] = useState(advanceMode);
  const toggle = () => {
    onSwitch?.(!isOpen);
    setIsOpen(!isOpen);
  };

  // The closed style comes after containerStyle, so a display set by the caller can't keep a
  // closed section visible. In the header row the caller's rowStyle comes last and may override
  // the open border.
  return (
    <View style={wrapperStyle}>
      <Pressable
        accessibilityRole="button"
        aria-expanded={isOpen}
        testID="advancedMode"
        onPress={toggle}
        style={touchStyle}
      >
        <View style={[styles.row, isOpen && styles.openRow, rowStyle]}>
          <Text style={[styles.label, labelStyle]}>{t('advanced_mode')}</Text>
          <Image source={isOpen ? icon.arrowTopGray : icon.arrowDownGray} style={styles.arrow} />
        </View>
      </Pressable>
      <View style={[containerStyle, !isOpen && styles.closed]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 20,
    backgroundColor: color.white,
  },
  openRow: { borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  label: { color: color.t2, fontSize: 15 },
  arrow: { width: 16, height: 16 },
  closed: { display: 'none' },
});
