import { Pressable, ScrollView, Text, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { setting } from '@/platform/settings';
import { track } from '@/services/analytics/analytics';
import { Modal } from '@/ui';
import { color, StyleSheet } from '@/ui/style';
import { CloseButton } from './CloseButton';

const SUPPORT_EMAIL = setting('SUPPORT_EMAIL', 'support@velmora.invalid');

interface Props {
  visible: boolean;
  onClosed: () => void;
}

function writeToSupport() {
  track('wallet_data_managed_contact');
  openUrl(`mailto:${SUPPORT_EMAIL}`).catch(() => {
    // Not every device has a mail program.
  });
}

const Section = ({ heading, lines }: { heading: TextKey; lines: TextKey[] }) => (
  <View style={styles.section}>
    <Text style={styles.heading}>{t(heading)}</Text>
    {lines.map((line) => (
      <Text key={line} style={styles.line}>
        {t(line)}
      </Text>
    ))}
  </View>
);

/** Tells that the keys of the identity are no longer on the device. */
export const DataDamagedModal = ({ visible, onClosed }: Props) => (
  <Modal
    isVisible={visible}
    backdropPressToClose={false}
    swipeToClose={false}
    backButtonClose={false}
    onModalHide={onClosed}
    accessibilityLabel={t('security_warning')}
  >
    <View style={styles.card}>
      <CloseButton onPress={onClosed} style={styles.close} />
      <Text accessibilityRole="header" style={styles.title}>
        {t('security_warning')}
      </Text>
      <ScrollView showsVerticalScrollIndicator={false} style={styles.texts}>
        <Text style={styles.heading}>{t('your_wallet_data_damaged')}</Text>
        <Section
          heading="possible_causes_of_this_error"
          lines={['incomplete_data_recovery', 'corrupted_data_stored_in_device']}
        />
        <Section
          heading="official_advice"
          lines={['export_imported_keys_first', 'please_reinstall', 'use_mnemonic_recovery_identity']}
        />
        <View style={styles.foot}>
          <Text style={styles.small}>{t('unsupport_backup_from_icloud_or_itunes')}</Text>
          <View style={styles.divider} />
          <Text style={styles.small}>{t('if_you_have_any_questions')}</Text>
          <Pressable accessibilityRole="link" hitSlop={10} onPress={writeToSupport}>
            <Text style={[styles.small, styles.link]}>{t('send_email')}</Text>
          </Pressable>
        </View>
      </ScrollView>
    </View>
  </Modal>
);

const styles = StyleSheet.create({
  card: { width: 315, padding: 24, borderRadius: 16, backgroundColor: color.white },
  close: { top: 16, right: 16 },
  title: {
    marginBottom: 16,
    fontSize: 18,
    lineHeight: 25,
    fontWeight: '600',
    color: color.t2,
    textAlign: 'center',
  },
  texts: { maxHeight: 420 },
  section: { marginTop: 14 },
  heading: { fontSize: 15, lineHeight: 22, fontWeight: '500', color: color.t2 },
  line: { marginTop: 4, fontSize: 14, lineHeight: 21, color: color.t4 },
  foot: { marginTop: 24 },
  divider: { marginVertical: 10, borderTopWidth: 1, borderStyle: 'dashed', borderColor: color.t7 },
  small: { fontSize: 12, lineHeight: 18, color: color.t4 },
  link: { marginTop: 2, color: color.blueText },
});
