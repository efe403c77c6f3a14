/*
 * Renders a single text centred both ways on a white page that fills the room its parent gives,
 * with padding that keeps long text off the edges.
 */
import { Text, View } from 'react-native';
import { color, StyleSheet } from '@/ui/style';

/** One sentence in the middle of an otherwise empty screen. */
export const ScreenMessage = ({ text }: { text: string }) => (
  <View style={styles.page}>
    <Text style={styles.text}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 32,
    backgroundColor: color.white,
  },
  text: { fontSize: 15, lineHeight: 22, textAlign: 'center', color: color.t4 },
});
