import type { ReactNode } from 'react';
import { type StyleProp, type TextInputProps, View, type ViewStyle } from 'react-native';
import { TextField } from '@/ui/form/TextField';
import { color, StyleSheet } from '@/ui/style';

interface Props extends TextInputProps {
  /** Drawn before and after the text. */
  before?: ReactNode;
  after?: ReactNode;
  rowStyle?: StyleProp<ViewStyle>;
}

/** A row for a text that no keyboard learns and no bystander reads. */
export const SecretInput = ({ before, after, rowStyle, ...input }: Props) => (
  <View style={[styles.row, rowStyle]}>
    {before}
    <TextField
      secureTextEntry
      autoCapitalize="none"
      autoComplete="off"
      autoCorrect={false}
      spellCheck={false}
      textContentType="none"
      {...input}
      style={styles.input}
    />
    {after}
  </View>
);

const styles = StyleSheet.create({
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    backgroundColor: color.white,
  },
  input: {
    flex: 1,
    minWidth: 0,
    height: 54,
    padding: 0,
    color: color.t2,
    fontSize: 15,
  },
});
