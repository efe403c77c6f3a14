/*
 * Holds the button that opens the trade settings and the tip that points up at it. Both read the
 * shared trade: one field puts a badge on the button, another carries the tip's text. Presses are
 * passed on to handlers with the trade, so neither component keeps state of its own.
 */
import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image, Triangle } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { dismissPopover, handleClickConfigIcon } from './options';
import { useTrade, useTradeField } from './trade';

/** Opens the settings of trades. */
export function SettingsButton() {
  const trade = useTrade();
  const showBadge = useTradeField('showBadge');
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('quandrel_config_modal_title')}
      testID="tradeSettings"
      onPress={() => handleClickConfigIcon(trade)}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Image source={icon.configBtn} style={styles.sign} />
      {showBadge ? <View testID="settingsBadge" style={styles.badge} /> : null}
    </Pressable>
  );
}

/** A word about the settings, below their button. */
export function SettingsTip() {
  const trade = useTrade();
  // The field holds the text itself rather than a flag, so an empty value means there is no tip.
  const tip = useTradeField('showPopover');
  if (!tip) return null;
  // The whole tip is the button, and the cross is only a picture in it, so a press anywhere on it
  // dismisses the tip.
  return (
    <Pressable
      accessibilityRole="button"
      testID="settingsTip"
      onPress={() => dismissPopover(trade)}
      style={styles.popover}
    >
      <Triangle direction="up" width={12} height={6} color={color.b1} style={styles.arrow} />
      <View style={styles.bubble}>
        <Text style={styles.text}>{tip}</Text>
        <Image source={icon.closeGray} style={styles.cross} />
      </View>
    </Pressable>
  );
}

/**
 * The arrow starts at 16 and is 12 wide, so its tip is at 22, the middle of the 44 wide button
 * above. Move both together.
 */
const styles = StyleSheet.create({
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    backgroundColor: color.t9,
  },
  pressed: { opacity: 0.6 },
  sign: { width: 22, height: 22 },
  badge: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: color.red,
  },
  popover: { alignSelf: 'flex-start', maxWidth: 300, marginTop: 2 },
  arrow: { marginLeft: 16 },
  bubble: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 10,
    borderRadius: 6,
    backgroundColor: color.b1,
  },
  text: { flexShrink: 1, color: color.white, fontSize: 13, lineHeight: 18 },
  cross: { width: 12, height: 12 },
});
