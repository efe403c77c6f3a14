/*
 * Explains why and how to back up the recovery phrase, then leads to the page that shows it. The
 * next button opens a warning; once the user has understood it, a short delay passes and
 * exportPhrase runs with the password from the params or one that is typed. The later button skips
 * the backup and enters the main stack.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BottomBar } from '@/features/Common/FormPage';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { PageTitle } from '@/features/Common/pageParts';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { type Page, usePage } from '@/ui/navigation/usePage';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { enterMainStack } from './enterMainStack';
import { exportPhrase } from './exportPhrase';
import { ScreenshotWarning } from './ScreenshotWarning';

/**
 * In milliseconds; gives the closing warning time to go before a prompt or another screen comes
 * up.
 */
const EXPORT_DELAY = 500;

/**
 * The mnemonic passes straight from exportPhrase into the params of the next screen and is not
 * kept in any state here. The comeFrom value makes going back from ExportMnemonic return to this
 * guide.
 */
const openPhrase = (password: string, page: Page) =>
  exportPhrase(password, page, (mnemonic) => ({
    screen: 'ExportMnemonic',
    passProps: { mnemonic, comeFrom: 'identityBackup' },
  }));

function IdentityBackupGuideScreen({ password, navigation, route }: { password?: string } & ScreenProps) {
  useSecretParams({ route });
  const { top } = useSafeAreaInsets();
  const [isWarning, setIsWarning] = useState(false);
  const page = usePage();
  // A ref keeps the timer across renders without causing one, and lets the cleanup see the latest
  // timer instead of the one from the first render.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Stops an export that is still waiting when the page unmounts. Once the timer has fired, this
  // no longer holds anything back.
  useEffect(() => () => clearTimeout(timer.current), []);
  const name = t('mnemonic');

  // True reports the system's back press as handled, so it does not leave the page; the ways on
  // are the later and next buttons.
  useScreenHandlers({ onBackHandlerEvent: () => true });

  const startExport = () => {
    setIsWarning(false);
    // Leaves one timer at most. With presses at 0 and 200 ms the first timer is dropped, and the
    // export starts once, at 700 ms.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      // An empty password counts as a missing one, so both lead to the prompt.
      if (password) void openPhrase(password, page);
      else passwordPrompt(t('type_password_please'), '', (typed) => void openPhrase(typed, page));
    }, EXPORT_DELAY);
  };

  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <Pressable
        accessibilityRole="button"
        testID="later"
        hitSlop={8}
        onPress={() => enterMainStack(navigation)}
        style={styles.later}
      >
        <Text style={styles.laterText}>{t('later_to_backup')}</Text>
      </Pressable>
      <ScrollView contentContainerStyle={styles.content} style={styles.scroll}>
        <PageTitle
          title={t('backup_warning')}
          text={t('obtain_$name_equals_owning_the_wallet_asset', { name })}
        />
        <Image source={icon.backup} style={styles.picture} />
        <Tip
          title={t('backup_$name', { name })}
          lines={[
            t('use_a_pen_and_paper_copy_$name', { name }),
            t('if_your_phone_lost_$name_restore', { name }),
          ]}
        />
        <Tip
          title={t('offline_storage')}
          lines={[t('keep_isolate_network'), t('do_not_sharing_$name', { name })]}
        />
      </ScrollView>
      <BottomBar style={styles.bar}>
        <PrimaryActionButton testID="next" title={t('next')} onPress={() => setIsWarning(true)} />
      </BottomBar>
      <ScreenshotWarning
        visible={isWarning}
        description={t('do_not_sharing_it_causing_loss')}
        leftButton={{ title: t('cancel'), onPress: () => setIsWarning(false) }}
        rightButton={{ title: t('understood'), onPress: startExport }}
      />
    </View>
  );
}

/**
 * The lines serve as their own keys, so the lines of one tip have to differ from each other. The
 * dot sits level with the middle of the title's first line: 8 of margin plus half its height of 6
 * gives 11, half of the line height of 22.
 */
const Tip = ({ title, lines }: { title: string; lines: string[] }) => (
  <View style={styles.tip}>
    <View style={styles.dot} />
    <View style={styles.tipTexts}>
      <Text style={styles.tipTitle}>{title}</Text>
      {lines.map((line) => (
        <Text key={line} style={styles.tipText}>
          {line}
        </Text>
      ))}
    </View>
  </View>
);

// Turning the gesture off closes the swipe back, which the back handler in the screen does not
// cover. Without a header the page has to keep clear of the status bar itself, hence the top inset
// in its padding.
IdentityBackupGuideScreen.navigationOptions = { headerShown: false, gestureEnabled: false };

export const IdentityBackupGuide = withScreenComponent(IdentityBackupGuideScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  later: { alignSelf: 'flex-end', justifyContent: 'center', height: 44, marginRight: 20 },
  laterText: { color: color.main, fontSize: 15 },
  scroll: { flex: 1 },
  content: { paddingHorizontal: 20, paddingTop: 8, paddingBottom: 24 },
  picture: { alignSelf: 'center', marginBottom: 20 },
  tip: { flexDirection: 'row', marginTop: 16 },
  dot: { width: 6, height: 6, marginTop: 8, marginRight: 12, borderRadius: 3, backgroundColor: color.main },
  tipTexts: { flex: 1 },
  tipTitle: { color: color.t2, fontSize: 15, lineHeight: 22, fontWeight: '600' },
  tipText: { marginTop: 4, color: color.t4, fontSize: 14, lineHeight: 21 },
  bar: { paddingTop: 12, borderTopWidth: 0 },
});
