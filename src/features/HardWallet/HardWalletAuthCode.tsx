import { ScrollView, Text, View } from 'react-native';
import { DottedLine } from '@/features/Common/pageParts';
import { t } from '@/i18n/translate';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';

function Screen({ authCode = '', ...place }: ScreenProps & { authCode?: string }) {
  useSecretParams(place);
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.body}>
      <View style={styles.card}>
        <Text style={styles.label}>{t('auth_code')}</Text>
        <Text testID="authCode" selectable style={styles.code}>
          {authCode.toUpperCase()}
        </Text>
      </View>
      <Text accessibilityRole="header" style={styles.title}>
        {t('auth_code_instruction')}
      </Text>
      <DottedLine>{t('one_to_one_binding_between_torvi_and_velmora')}</DottedLine>
      <DottedLine>{t('if_replacement_of_phone_need_to_binding_again')}</DottedLine>
      <DottedLine>{t('reset_torvi_binding_code_regenerate_please_backup')}</DottedLine>
    </ScrollView>
  );
}

Screen.displayName = 'HardWalletAuthCode';
Screen.navigationOptions = () => ({ title: t('auth_code') });

/** Shows the code that ties a device to this phone. */
export const HardWalletAuthCode = withScreenComponent<{ authCode: string }>(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  body: { padding: 20 },
  card: { alignItems: 'center', paddingVertical: 28, borderRadius: 12, backgroundColor: color.t9 },
  label: { color: color.t4, fontSize: 14 },
  code: {
    marginTop: 8,
    color: color.t2,
    fontSize: 28,
    lineHeight: 38,
    fontWeight: '600',
    letterSpacing: 3,
  },
  title: { marginTop: 28, marginBottom: 4, color: color.t2, fontSize: 16, fontWeight: '500' },
});
