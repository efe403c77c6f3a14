import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { TouchPause } from '@/ui/modal/TouchPause';
import { color, StyleSheet } from '@/ui/style';

/** Ends the connection with the peer that has opened the sheet. */
export const DisconnectLink = ({ onPress }: { onPress: () => void }) => (
  <View>
    <Pressable accessibilityRole="button" testID="disconnect" onPress={onPress} style={styles.link}>
      <Text style={styles.text}>{t('disconnect')}</Text>
    </Pressable>
    <TouchPause />
  </View>
);

const styles = StyleSheet.create({
  link: { alignSelf: 'center', justifyContent: 'center', minHeight: 44, paddingHorizontal: 20 },
  text: { color: color.red, fontSize: 15 },
});
