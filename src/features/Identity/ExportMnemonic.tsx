/*
 * Shows the words of a recovery phrase in a numbered grid and leads on to the screen that checks
 * them. A warning opens shortly after the page, and the confirm button stays disabled until that
 * warning is closed. The phrase arrives in the params and travels on to MnemonicValid together
 * with comeFrom and callback. The value of comeFrom also decides how far back leads and whether
 * this page stays in the stack.
 */
import { useEffect, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { BottomBar } from '@/features/Common/FormPage';
import { splitWords } from '@/features/Common/mnemonicWords';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { DottedLine, PageTitle } from '@/features/Common/pageParts';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { RouteTarget } from '@/ui/navigation/navTarget';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet, size } from '@/ui/style';
import { getPhraseHeader, openBackupHelp, type PhraseParams } from './mnemonicBackup';
import { ScreenshotWarning } from './ScreenshotWarning';

const WARNING_DELAY = 500;

/**
 * A missing phrase becomes an empty string, which keeps the confirm button disabled even after the
 * warning has been read.
 */
function ExportMnemonicScreen({ mnemonic = '', comeFrom, callback, route }: PhraseParams & ScreenProps) {
  useSecretParams({ route });
  // Moves one way, from coming through open to read. Nothing sets it back, so the warning shows
  // once for each time the page is mounted.
  const [warning, setWarning] = useState<'coming' | 'open' | 'read'>('coming');

  // The empty list starts the timer once, on mount. The cleanup stops it when the page goes within
  // the 500 ms, so the warning is not opened for a page that has left.
  useEffect(() => {
    const timer = setTimeout(() => setWarning('open'), WARNING_DELAY);
    return () => clearTimeout(timer);
  }, []);

  // The identity guide passes identityBackup and lies directly below, so one pop returns to it.
  // For other values two pops take away this page and the one beneath it.
  useScreenHandlers({
    // Past the guide, where another screen has opened it.
    goBack: () => NavigationService.pop(comeFrom === 'identityBackup' ? 1 : 2),
    goHelp: openBackupHelp,
  });

  const closeWarning = () => setWarning('read');

  const confirm = () => {
    const target: RouteTarget = { screen: 'MnemonicValid', passProps: { mnemonic, comeFrom, callback } };
    // A push keeps the phrase page below the check, so going back from there shows the words
    // again. The replace further down takes this page out of the stack instead.
    if (comeFrom === 'WalletCreateStep') {
      NavigationService.push(target);
      return;
    }
    if (comeFrom === 'identityBackup') track('mnemonic_backup_phrase$confirm');
    NavigationService.replace(target);
  };

  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={styles.content} style={styles.scroll}>
        <PageTitle title={t('backup_mnemonic')} text={t('copy_mnemonic_first_will_valid_then')} />
        <View testID="phrase" style={styles.grid}>
          {splitWords(mnemonic).map((word, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the words never change places
            <View key={index} style={styles.cell}>
              <Text style={styles.number}>{index + 1}</Text>
              <Text numberOfLines={1} adjustsFontSizeToFit style={styles.word}>
                {word}
              </Text>
            </View>
          ))}
        </View>
        <DottedLine>{t('backup_mnemonic_to_safe_place')}</DottedLine>
        <DottedLine>{t('backup_mnemonic_no_sharing_and_storing_online')}</DottedLine>
      </ScrollView>
      <BottomBar style={styles.bar}>
        <PrimaryActionButton
          testID="confirmBackedUp"
          title={t('confirm_backuped')}
          disabled={warning !== 'read' || !mnemonic}
          onPress={confirm}
        />
      </BottomBar>
      <ScreenshotWarning
        visible={warning === 'open'}
        description={t('do_not_sharing_it_causing_loss_new')}
        onClose={closeWarning}
        rightButton={{ title: t('ok'), onPress: closeWarning }}
      />
    </View>
  );
}

ExportMnemonicScreen.navigationOptions = getPhraseHeader;

/**
 * Callers have to pass the mnemonic by type, although the screen itself copes with an empty one.
 */
export const ExportMnemonic = withScreenComponent<PhraseParams & { mnemonic: string }>(ExportMnemonicScreen);

/**
 * Three cells of 33.333% fit in a row, so 12 words fill four rows of 60, or 240 in height. The
 * grid draws the top and left lines and each cell its right and bottom ones, so that neighbours do
 * not double a line.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  scroll: { flex: 1 },
  content: { paddingHorizontal: 20, paddingTop: 8, paddingBottom: 24 },
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    marginBottom: 16,
    borderTopWidth: size.pixel,
    borderLeftWidth: size.pixel,
    borderColor: color.t7,
    borderRadius: 12,
    overflow: 'hidden',
    backgroundColor: color.t10,
  },
  cell: {
    width: '33.333%',
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderRightWidth: size.pixel,
    borderBottomWidth: size.pixel,
    borderColor: color.t7,
  },
  number: { position: 'absolute', top: 5, right: 8, color: color.t4, fontSize: 11 },
  word: { color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
  bar: { paddingTop: 12, borderTopWidth: 0 },
});
