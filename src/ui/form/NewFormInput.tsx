/*
 * Stacks an optional label, a boxed text field with room for an element after it, and an optional
 * message. Props it does not use itself go to the text field, the ref among them.
 */
import type { ReactNode, Ref } from 'react';
import {
  type StyleProp,
  Text,
  type TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { LiveText } from '@/ui/LiveText';
import { color, StyleSheet } from '@/ui/style';
import { TextField } from './TextField';

/**
 * Unlike the prompt of FormInput, this one is a plain string, with no flag to show it: an empty
 * string draws nothing.
 */
export interface NewFormInputProps extends TextInputProps {
  ref?: Ref<TextInput>;
  label?: string;
  labelStyle?: StyleProp<TextStyle>;
  wrapperStyle?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  /** After the field. */
  sideAction?: ReactNode;
  sideActionStyle?: StyleProp<ViewStyle>;
  /** Below the box. */
  prompt?: string;
  promptStyle?: StyleProp<TextStyle>;
}

/** A field in a white box under its name. */
export function NewFormInput({
  label,
  labelStyle,
  wrapperStyle,
  containerStyle,
  inputStyle,
  sideAction,
  sideActionStyle,
  prompt,
  promptStyle,
  ...field
}: NewFormInputProps) {
  // The field is named after its label, or after its placeholder when the label is missing or
  // empty. As the remaining props come last, a caller's accessibilityLabel or autoCapitalize wins,
  // and a plain style would replace both the default and inputStyle.
  return (
    <View style={[styles.wrapper, wrapperStyle]}>
      {label ? <Text style={[styles.label, labelStyle]}>{label}</Text> : null}
      <View style={[styles.box, containerStyle]}>
        <TextField
          accessibilityLabel={label || field.placeholder}
          autoCapitalize="none"
          style={[styles.input, inputStyle]}
          {...field}
        />
        <View style={sideActionStyle}>{sideAction}</View>
      </View>
      {prompt ? <LiveText style={[styles.prompt, promptStyle]}>{prompt}</LiveText> : null}
    </View>
  );
}

/**
 * The input fills the box's height, so a press above or below the text still lands on it.
 */
const styles = StyleSheet.create({
  wrapper: { marginBottom: 20 },
  label: { marginBottom: 10, paddingLeft: 10, color: color.label, fontSize: 13, fontWeight: '500' },
  box: {
    height: 55,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  input: {
    flex: 1,
    minWidth: 0,
    height: '100%',
    paddingVertical: 0,
    color: color.label,
    fontSize: 15,
    fontWeight: '500',
  },
  prompt: { marginTop: 10, paddingLeft: 7, color: color.main, fontSize: 10, lineHeight: 16 },
});
