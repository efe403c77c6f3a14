import type { Ref } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { color, StyleSheet } from '@/ui/style';

interface Props extends TextInputProps {
  ref?: Ref<TextInput>;
}

/** The platform's field in the app's colours. Keyboard, capitals and autofill are up to each place. */
export const TextField = ({ style, ...field }: Props) => (
  <TextInput
    accessibilityLabel={field.placeholder}
    placeholderTextColor={color.t5}
    selectionColor={color.main}
    underlineColorAndroid="transparent"
    {...field}
    style={[styles.field, style]}
  />
);

const styles = StyleSheet.create({ field: { outlineStyle: 'solid', outlineWidth: 0 } });
