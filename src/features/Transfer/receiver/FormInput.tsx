import {
  type StyleProp,
  Text,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { TextField } from '@/ui/form/TextField';
import { color, StyleSheet } from '@/ui/style';

export interface FormInputProps
  extends Pick<
    TextInputProps,
    'testID' | 'placeholder' | 'defaultValue' | 'editable' | 'multiline' | 'maxLength' | 'onChangeText'
  > {
  title: string;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
}

/** A plain field under its title; it keeps its own text. */
export const FormInput = ({
  title,
  containerStyle,
  inputStyle,
  editable = true,
  ...field
}: FormInputProps) => (
  <View style={containerStyle}>
    <View style={styles.header}>
      <Text style={styles.title}>{title}</Text>
    </View>
    <TextField
      accessibilityLabel={title}
      autoCapitalize="none"
      autoCorrect={false}
      {...field}
      editable={editable}
      style={[styles.input, { color: editable ? color.t2 : color.t5 }, inputStyle]}
    />
  </View>
);

const styles = StyleSheet.create({
  header: { height: 45, justifyContent: 'center' },
  title: { color: color.label, fontSize: 13, fontWeight: '500' },
  input: { minHeight: 36, padding: 0, fontSize: 15 },
});
