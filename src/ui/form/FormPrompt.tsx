/*
 * Shows a message under a field, or nothing at all when it is not switched on.
 */
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { LiveText } from '@/ui/LiveText';
import { color, StyleSheet } from '@/ui/style';

export interface Prompt {
  display?: boolean;
  text?: string;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

/** The line under a field that tells what is wrong with it. */
export function FormPrompt({ prompt }: { prompt?: Prompt }) {
  // A text alone is not enough: display must be exactly true, and a missing prompt or flag draws
  // nothing.
  if (prompt?.display !== true) return null;
  return (
    <View style={prompt.containerStyle}>
      <LiveText style={[styles.text, prompt.textStyle]}>{prompt.text}</LiveText>
    </View>
  );
}

const styles = StyleSheet.create({
  text: { marginBottom: 10, color: color.main, fontSize: 11, lineHeight: 16 },
});
