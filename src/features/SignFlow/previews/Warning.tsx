import { Text, View } from 'react-native';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

/** Tells of a danger that the rows of a request don't show. */
export const Warning = ({ text }: { text: string }) => (
  <View accessibilityRole="alert" style={styles.box}>
    <Image source={icon.redWarn} style={styles.icon} />
    <Text style={styles.text}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    marginTop: 8,
    padding: 10,
    borderRadius: 6,
    backgroundColor: 'rgba(229, 76, 46, 0.1)',
  },
  icon: { width: 16, height: 16, marginRight: 8 },
  text: { flex: 1, color: color.red, fontSize: 12, lineHeight: 17 },
});
