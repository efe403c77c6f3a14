/*
 * Draws a title above a smaller, paler paragraph; both strings are shown as given, so a caller
 * passes them already translated.
 */
import { Text, View } from 'react-native';
import { color, StyleSheet } from '@/ui/style';

export const SafetyNote = ({ title, text }: { title: string; text: string }) => (
  <View style={styles.note}>
    <Text style={styles.title}>{title}</Text>
    <Text style={styles.text}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  note: { marginBottom: 14 },
  title: { color: color.main, fontSize: 14, lineHeight: 20, fontWeight: '500' },
  text: { marginTop: 4, color: color.t4, fontSize: 13, lineHeight: 19 },
});
