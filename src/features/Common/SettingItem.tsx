import { type ComponentProps, memo } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View } from 'react-native';
import { SettingItem as KitSettingItem } from '@/ui/list/SettingItem';
import { color, StyleSheet, size } from '@/ui/style';

/** The kit's setting row for screens that place the lines between their rows themselves. */
export const SettingItem = memo(function SettingItem(props: ComponentProps<typeof KitSettingItem>) {
  return <KitSettingItem {...props} />;
});

interface ButtonProps {
  title: string;
  onPress?: () => void;
  border?: boolean;
  style?: StyleProp<TextStyle>;
  testID?: string;
}

/** A row that does something in place of leading somewhere. */
export function SettingButtonItem({ title, onPress, border = true, style, testID }: ButtonProps) {
  const text = <Text style={[styles.text, style]}>{title}</Text>;
  const row = [styles.button, border && styles.border];
  if (!onPress) {
    return (
      <View testID={testID} style={row}>
        {text}
      </View>
    );
  }
  return (
    <Pressable
      accessibilityRole="button"
      testID={testID}
      android_ripple={{ color: color.underlayColor }}
      onPress={onPress}
      style={({ pressed }) => [row, pressed && styles.pressed]}
    >
      {text}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { height: 54, alignItems: 'center', justifyContent: 'center', backgroundColor: color.white },
  border: { borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  pressed: { backgroundColor: color.t9 },
  text: { color: color.main, fontSize: 15 },
});
