/*
 * Lays out a text field in a row with optional elements on both sides and a prompt below. Props it
 * does not use itself go on to the text field, the ref among them.
 */
import type { ReactNode, Ref } from 'react';
import {
  type StyleProp,
  type TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { color, StyleSheet, size } from '@/ui/style';
import { FormPrompt, type Prompt } from './FormPrompt';
import { TextField } from './TextField';

export interface FormInputProps extends TextInputProps {
  ref?: Ref<TextInput>;
  wrapperStyle?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  /** Before the field. */
  leftSideAction?: ReactNode;
  leftSideActionStyle?: StyleProp<ViewStyle>;
  /** After the field. */
  sideAction?: ReactNode;
  sideActionStyle?: StyleProp<ViewStyle>;
  prompt?: Prompt;
}

/** A line of text over a thin rule. */
export function FormInput({
  wrapperStyle,
  containerStyle,
  inputStyle,
  leftSideAction,
  leftSideActionStyle,
  sideAction,
  sideActionStyle,
  prompt,
  ...field
}: FormInputProps) {
  // The remaining props are spread last on the field: a caller's autoCapitalize replaces "none",
  // and a plain style replaces the whole style list, inputStyle included. inputStyle is the one
  // that adds to the defaults.
  return (
    <View style={wrapperStyle}>
      <View style={[styles.row, containerStyle]}>
        {leftSideAction ? <View style={leftSideActionStyle}>{leftSideAction}</View> : null}
        <TextField autoCapitalize="none" style={[styles.input, inputStyle]} {...field} />
        <View style={sideActionStyle}>{sideAction}</View>
      </View>
      <FormPrompt prompt={prompt} />
    </View>
  );
}

/**
 * Flex with a minWidth of 0 lets the field shrink, so that long text does not push the side
 * element out of the row.
 */
const styles = StyleSheet.create({
  row: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  input: {
    flex: 1,
    minWidth: 0,
    height: 36,
    paddingVertical: 0,
    color: '#3A3942',
    fontSize: 14,
  },
});
