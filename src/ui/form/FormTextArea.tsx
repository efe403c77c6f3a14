/*
 * Draws a boxed field for several lines that can grow with its text. The measured text height goes
 * from useTextHeight to grow, which sets the height state, and that is applied only when autoGrow
 * is on.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import {
  type StyleProp,
  type TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { color, StyleSheet, size } from '@/ui/style';
import { TextField } from './TextField';
import { useTextHeight } from './useTextHeight';

const { ratio } = StyleSheet;

export interface FormTextAreaHandle {
  readonly input: TextInput | null;
}

export interface FormTextAreaProps extends TextInputProps {
  ref?: Ref<FormTextAreaHandle>;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  /** The field grows with its text. */
  autoGrow?: boolean;
  minHeight?: number;
  /** Room below the text of a growing field. */
  extraHeight?: number;
}

/** A field for several lines. */
export function FormTextArea({
  ref,
  containerStyle,
  inputStyle,
  autoGrow = false,
  minHeight = 80 * ratio,
  extraHeight = 20,
  ...field
}: FormTextAreaProps) {
  const input = useRef<TextInput>(null);
  const [height, setHeight] = useState(minHeight);
  // The getter reads the ref at each access, so a handle kept by the parent gives the current
  // input, or null once it is gone.
  useImperativeHandle(ref, () => ({
    get input() {
      return input.current;
    },
  }));

  // At a ratio of 1 with the defaults, a text 40 high would need 60 and stays at 80, while one of
  // 100 gives 120. The field also shrinks again, but not below minHeight.
  const grow = (textHeight: number) => setHeight(Math.max(minHeight, textHeight + extraHeight * ratio));
  const heightProps = useTextHeight(input, autoGrow ? grow : undefined);

  return (
    <View style={[styles.box, containerStyle]}>
      <TextField
        autoCapitalize="none"
        autoCorrect={false}
        multiline
        textAlignVertical="top"
        selectionColor={color.blueText}
        {...heightProps}
        style={[styles.input, inputStyle, autoGrow && { height }]}
        {...field}
        ref={input}
      />
    </View>
  );
}

/**
 * The fixed input height holds for a field that does not grow; otherwise the height state, later
 * in the list, replaces it.
 */
const styles = StyleSheet.create({
  box: {
    minHeight: 72,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderWidth: size.pixel,
    borderColor: '#D5DCE0',
    borderRadius: 4,
  },
  input: {
    height: 80,
    padding: 0,
    color: color.label,
    fontSize: 15,
    lineHeight: 20,
    fontWeight: '500',
  },
});
