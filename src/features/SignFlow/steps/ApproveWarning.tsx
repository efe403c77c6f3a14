import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

/** What an allowance means for the user's tokens. */
export const ApproveWarning = ({ style }: { style?: StyleProp<ViewStyle> }) => (
  <View style={[styles.box, style]}>
    <Image source={icon.warningTriangle} style={styles.icon} />
    <Text style={styles.text}>{t('approve_warning')}</Text>
  </View>
);

const styles = StyleSheet.create({
  box: { flexDirection: 'row', padding: 12, borderRadius: 8, backgroundColor: '#FFF8E6' },
  icon: { width: 18, height: 18, marginRight: 8 },
  text: { flex: 1, color: color.t2, fontSize: 13, lineHeight: 19 },
});
