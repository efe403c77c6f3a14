/*
 * Builds the title row of a sheet from three places: a left slot, the children and a right slot.
 * Both slots are laid out even when empty, which keeps the title in the middle. The title and the
 * close button are separate parts, so a sheet can put its own in their place.
 */
import type { ReactNode } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  left?: ReactNode;
  right?: ReactNode;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A title row inside the sheet, where the keyboard's focus finds its buttons. */
export const SheetHeader = ({ left, right, style, children }: Props) => (
  <View style={[styles.header, style]}>
    <View style={styles.left}>{left}</View>
    {children}
    <View style={styles.right}>{right}</View>
  </View>
);

export const SheetTitle = ({ style, text }: { style?: StyleProp<TextStyle>; text: string }) => (
  <Text accessibilityRole="header" allowFontScaling={false} numberOfLines={1} style={[styles.title, style]}>
    {text}
  </Text>
);

interface CloseProps {
  onPress: () => void;
  source?: (typeof icon)['close'];
}

export const SheetClose = ({ onPress, source = icon.close }: CloseProps) => (
  <Pressable
    testID="sheetClose"
    accessibilityRole="button"
    accessibilityLabel={t('close')}
    hitSlop={20}
    onPress={onPress}
  >
    <Image source={source} style={size.icon} />
  </Pressable>
);

/**
 * The slots share the room the title leaves in equal halves: in a row 375 wide, the padding leaves
 * 345, and a title of 100 gives each slot 122.5.
 */
const styles = StyleSheet.create({
  header: {
    height: 53,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    backgroundColor: color.white,
  },
  left: { flex: 1, alignItems: 'flex-start' },
  right: { flex: 1, alignItems: 'flex-end' },
  title: { flexShrink: 1, maxWidth: 230, fontSize: 17, fontWeight: '500', color: color.t2 },
});
