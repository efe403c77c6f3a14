import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';

interface Props {
  text: string;
  textStyle: StyleProp<TextStyle>;
  style?: StyleProp<ViewStyle>;
}

export const BulletLine = ({ text, textStyle, style }: Props) => (
  <View style={[styles.line, style]}>
    <Text style={textStyle}>· </Text>
    <Text style={[textStyle, styles.text]}>{text}</Text>
  </View>
);

const styles = { line: { flexDirection: 'row' }, text: { flex: 1, minWidth: 0 } } as const;
