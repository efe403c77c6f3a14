/*
 * Prepares the user for writing down the recovery phrase, then passes the phrase on to the screen
 * that shows it. The origin in comeFrom splits the page in two. After a new identity there is no
 * header, back leads nowhere and the backup can be put off through an alert; from elsewhere it is
 * an ordinary page with a header and a way back. The phrase, the origin and the callback travel on
 * together, since the later steps choose their ending by them.
 */
import { useEffect } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BottomBar } from '@/features/Common/FormPage';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { DottedLine, getPlainHeader, PageTitle } from '@/features/Common/pageParts';
import { t } from '@/i18n/translate';
import { addBackListener } from '@/platform/backButton';
import { track } from '@/services/analytics/analytics';
import { Button, Image } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { enterMainStack } from './enterMainStack';
import type { BackupOrigin } from './mnemonicBackup';

interface Params {
  data?: string;
  comeFrom?: BackupOrigin;
  callback?: () => void;
}

/**
 * A missing origin counts as not new, so the page then keeps its header and offers no skipping.
 * Both the screen and its navigation options ask here, which keeps the two in step.
 */
const isNewIdentity = (comeFrom?: BackupOrigin) => comeFrom === 'identityBackup';

function MnemonicGuideScreen({ data = '', comeFrom, callback, navigation, route }: Params & ScreenProps) {
  useSecretParams({ route });
  const { top } = useSafeAreaInsets();
  const isNew = isNewIdentity(comeFrom);

  // It also holds for the screens that show and confirm the phrase above this one.
  useEffect(
    () =>
      addBackListener(() => {
        // For a new identity the press is swallowed: the ways on are the backup button and the
        // confirmed skip.
        if (!isNew) NavigationService.back();
        return true;
      }),
    [isNew],
  );

  // The phrase arrives as data and leaves as mnemonic, the name the next screens read. A new
  // identity sends two events, other origins only the first.
  const backUp = () => {
    track('mnemonic_backup$now');
    if (isNew) track('mnemonic_backup$understood');
    NavigationService.navigate({
      screen: 'ExportMnemonic',
      passProps: { mnemonic: data, comeFrom, callback },
    });
  };

  // Enters the app without touching isBackup, so an identity that had no backup is still shown as
  // lacking one.
  const skip = () => {
    track('mnemonic_backup$later');
    enterMainStack(navigation);
  };

  // Only the destructive button runs skip; going back just closes the alert and leaves the user on
  // the guide.
  const askToSkip = () =>
    showAlert(t('skip_backup_mnemonic_alert_title'), t('skip_backup_mnemonic_alert_desc'), [
      { text: t('go_back'), style: 'cancel' },
      { text: t('skip_backup'), style: 'destructive', onPress: skip },
    ]);

  // Without a header nothing keeps the content clear of the status bar, so the top inset is added
  // for a new identity only.
  return (
    <View style={[styles.page, isNew && { paddingTop: top }]}>
      <ScrollView contentContainerStyle={styles.content} style={styles.scroll}>
        <Image source={icon.backupMnemonic} style={styles.picture} />
        <PageTitle title={t('backup_mnemonic_title')} text={t('backup_mnemonic_desc')} />
        <View style={styles.notice}>
          <Text style={styles.noticeTitle}>{t('Important_with_colon')}</Text>
          <Text style={styles.noticeText}>{t('backup_mnemonic_important_note')}</Text>
        </View>
        <Text style={styles.heading}>{t('backup_mnemonic_step_title')}</Text>
        <DottedLine>{t('backup_mnemonic_step_1')}</DottedLine>
        <DottedLine>{t('backup_mnemonic_step_2')}</DottedLine>
      </ScrollView>
      <BottomBar style={styles.bar}>
        <PrimaryActionButton
          testID="backUp"
          title={t('back_up_mnemonic')}
          onPress={backUp}
          style={isNew && styles.upper}
        />
        {isNew && (
          <Button
            type="ghost"
            size="large"
            testID="notNow"
            title={t('not_now')}
            onPress={askToSkip}
            textStyle={styles.later}
            style={styles.lower}
          />
        )}
      </BottomBar>
    </View>
  );
}

// The options are worked out from the route, outside the component, and the params may be missing
// there. Turning the gesture off closes the swipe back, which the back listener does not cover.
MnemonicGuideScreen.navigationOptions = ({ route }: Required<ScreenProps>) =>
  isNewIdentity((route.params as Params | undefined)?.comeFrom)
    ? { headerShown: false, gestureEnabled: false }
    : getPlainHeader(color.white);

/**
 * Callers must pass data, though the screen itself falls back to an empty string.
 */
export const MnemonicGuide = withScreenComponent<Params & { data: string }>(MnemonicGuideScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  scroll: { flex: 1 },
  content: { paddingHorizontal: 20, paddingTop: 20, paddingBottom: 24 },
  picture: { alignSelf: 'center', marginBottom: 20 },
  notice: { marginBottom: 24, padding: 16, borderRadius: 12, backgroundColor: '#FFF6E5' },
  noticeTitle: { color: color.t2, fontSize: 14, lineHeight: 21, fontWeight: '600' },
  noticeText: { marginTop: 4, color: color.t4, fontSize: 14, lineHeight: 21 },
  heading: { color: color.t2, fontSize: 15, lineHeight: 22, fontWeight: '600' },
  bar: { paddingTop: 12, borderTopWidth: 0 },
  upper: { marginBottom: 4 },
  lower: { marginHorizontal: 20, marginBottom: 8 },
  later: { color: color.t4, fontSize: 15 },
});
