import { LinearGradient } from 'expo-linear-gradient';
import type { Ref } from 'react';
import {
  type LayoutChangeEvent,
  type StyleProp,
  Text,
  type TextStyle,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  /** The name of one of the kit's gradients. */
  type?: string;
  text?: string;
  onPress?: () => void;
  onLayout?: (event: LayoutChangeEvent) => void;
  /** Receives the outer element. */
  onRef?: Ref<View>;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

const gradientOf = (type: string) =>
  color.gradient[Object.hasOwn(color.gradient, type) ? (type as keyof typeof color.gradient) : 'normal'];

/** A small pill of white text. */
export function Label({ type = 'default', text, onPress, onLayout, onRef, style, textStyle }: Props) {
  const pill = (
    <LinearGradient colors={gradientOf(type)} style={[styles.pill, style]}>
      <Text style={[styles.text, textStyle]}>{text}</Text>
    </LinearGradient>
  );
  return onPress ? (
    <TouchableOpacity accessibilityRole="button" ref={onRef} onLayout={onLayout} onPress={onPress}>
      {pill}
    </TouchableOpacity>
  ) : (
    <View ref={onRef} onLayout={onLayout}>
      {pill}
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 4,
  },
  text: { color: color.white, fontSize: 12, textAlign: 'center' },
});
