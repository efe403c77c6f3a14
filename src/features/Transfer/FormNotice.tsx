import { Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

/** What the user has to know before a transfer. */
export const FormNotice = ({ text }: { text: string }) => (
  <View style={styles.notice}>
    <Image source={icon.warningBlue} style={styles.icon} />
    <Text style={styles.text}>{text}</Text>
  </View>
);

/** Stands on a form whose token the chain can't transfer yet. */
export const NonTransferable = ({ visible, chain }: { visible: boolean; chain: string }) =>
  visible ? (
    <Text style={styles.nonTransferable}>{t('waitting_$chain_for_enable_transfer_function', { chain })}</Text>
  ) : null;

const styles = StyleSheet.create({
  notice: { flexDirection: 'row', marginTop: 10, paddingHorizontal: 10 },
  icon: { width: 16, height: 16, marginTop: 1, marginRight: 6 },
  text: { flex: 1, color: color.t4, fontSize: 12, lineHeight: 18 },
  nonTransferable: { color: color.t4, fontSize: 12, lineHeight: 18, textAlign: 'center' },
});
