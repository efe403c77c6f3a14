import { Text, View } from 'react-native';
import { color, StyleSheet } from '@/ui/style';

export const DevicePageHeader = ({ title, description }: { title: string; description?: string }) => (
  <View style={styles.head}>
    <Text accessibilityRole="header" style={styles.title}>
      {title}
    </Text>
    {description ? <Text style={styles.description}>{description}</Text> : null}
  </View>
);

/** One line of advice. */
export const DeviceTipLine = ({ text }: { text: string }) => (
  <View style={styles.tip}>
    <View style={styles.bullet} />
    <Text style={styles.tipText}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  head: { alignItems: 'center', paddingHorizontal: 30, paddingTop: 16, paddingBottom: 20 },
  title: { color: color.t2, fontSize: 24, lineHeight: 32, fontWeight: '600', textAlign: 'center' },
  description: { marginTop: 8, color: color.t4, fontSize: 14, lineHeight: 21, textAlign: 'center' },
  tip: { flexDirection: 'row', marginTop: 6 },
  bullet: {
    width: 5,
    height: 5,
    marginTop: 8,
    marginRight: 10,
    borderRadius: 2.5,
    backgroundColor: color.t5,
  },
  tipText: { flex: 1, color: color.t4, fontSize: 13, lineHeight: 20 },
});
