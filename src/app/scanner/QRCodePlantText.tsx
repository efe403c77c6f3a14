import { Pressable, ScrollView, Text } from 'react-native';
import { t } from '@/i18n/translate';
import { setString } from '@/platform/clipboard';
import { color, Image, icon, StyleSheet, Toast } from '@/ui';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';

interface Params {
  text?: string;
  title?: string;
}

async function copy(text: string): Promise<void> {
  await setString(text);
  Toast.success(t('copy_success'));
}

function QRCodePlantTextScreen({ text = '' }: Params) {
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <Pressable
        accessibilityRole="button"
        accessibilityHint={t('copy')}
        style={({ pressed }) => [styles.box, pressed && styles.pressed]}
        onPress={() => copy(text)}
      >
        <Text style={styles.text}>{text}</Text>
        <Image source={icon.copyGray} style={styles.icon} />
      </Pressable>
    </ScrollView>
  );
}

QRCodePlantTextScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: (route.params as Params | undefined)?.title ?? t('scan_result'),
});

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  content: { padding: 20 },
  box: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    padding: 16,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: color.t8,
    backgroundColor: color.t10,
  },
  pressed: { backgroundColor: color.t9 },
  text: { flex: 1, minWidth: 0, fontSize: 15, lineHeight: 22, color: color.t2 },
  icon: { marginLeft: 12, width: 20, height: 20 },
});

/** Shows a scanned text that the app can do nothing else with. */
export const QRCodePlantText = withScreenComponent<Params & { text: string }>(QRCodePlantTextScreen);
