/*
 * Shows a row of shortcuts for the focused field and a button that closes the keyboard. The focus
 * kept in the trade decides whether the row exists and what it offers. A press hands the trade and
 * the raw shortcut to the handler, which means a number for a part of the balance and a text for
 * the payee.
 */
import { Pressable, Text, View } from 'react-native';
import { keepFocus } from '@/features/Transfer/fee/keepFocus';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { dismissKeyboard, handleShortcutPress } from './amountInput';
import { useTrade, useTradeField } from './trade';

const PARTS_OF_BALANCE = [0.25, 0.5, 0.75, 1];

/**
 * Quarters are exact in floating point, so 0.75 gives "75%". A part such as 0.07 would show as
 * "7.000000000000001%" and need rounding. The title is also part of the testID.
 */
const getTitle = (shortcut: number | string) =>
  typeof shortcut === 'number' ? `${shortcut * 100}%` : shortcut;

/** Lies on the keyboard and fills in the field in use. */
export function ShortcutBar() {
  const trade = useTrade();
  const field = useTradeField('inputFocus');
  if (!field) return null;
  // Any focus other than the payee gets the parts of the balance. The values serve as keys as
  // well, so they must differ from one another.
  const shortcuts = field === 'payee' ? [t('current_address')] : PARTS_OF_BALANCE;
  return (
    <View style={styles.bar}>
      {shortcuts.map((shortcut) => (
        <Pressable
          key={shortcut}
          accessibilityRole="button"
          testID={`shortcut-${getTitle(shortcut)}`}
          {...keepFocus}
          onPress={() => handleShortcutPress(trade, shortcut)}
          style={({ pressed }) => [styles.item, pressed && styles.pressed]}
        >
          <Text numberOfLines={1} style={styles.text}>
            {getTitle(shortcut)}
          </Text>
        </Pressable>
      ))}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        testID="closeKeyboard"
        onPress={() => dismissKeyboard(trade)}
        style={styles.close}
      >
        <Image source={icon.down} style={styles.sign} />
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingLeft: 15,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    backgroundColor: color.white,
  },
  item: {
    minWidth: 60,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 15,
    backgroundColor: color.shallowBlue,
  },
  pressed: { opacity: 0.6 },
  text: { color: color.main, fontSize: 14 },
  close: { width: 50, height: 44, marginLeft: 'auto', alignItems: 'center', justifyContent: 'center' },
  sign: { width: 20, height: 20 },
});
