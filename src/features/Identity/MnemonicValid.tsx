/*
 * Has the user tap the shuffled words of the phrase back into order, and ends the backup once they
 * are right. Each tap builds a new list of picks; comparing it with the phrase gives the crosses,
 * the warning and the state of the button. The picks refer to places among the options, not to
 * texts, as a phrase may hold a word twice. After confirmation a success message comes first, then
 * finish records the backup where it belongs to the identity and leaves by a way that depends on
 * the origin. A new wallet skips all that and goes to its callback.
 */
import { useState } from 'react';
import { Pressable, type PressableProps, ScrollView, Text, View } from 'react-native';
import { BottomBar } from '@/features/Common/FormPage';
import { splitWords } from '@/features/Common/mnemonicWords';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { PageTitle } from '@/features/Common/pageParts';
import { useFirstPress } from '@/features/Common/useFirstPress';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { updateIdentity } from '@/store/identityActions';
import { dispatch } from '@/store/storeAccessor';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { enterMainStack } from './enterMainStack';
import { getPhraseHeader, openBackupHelp, type PhraseParams } from './mnemonicBackup';
import { findWrongPick, type PickedWord, shuffle } from './mnemonicOrder';
import { useOrderWarning } from './useOrderWarning';

function MnemonicValidScreen(params: PhraseParams & ScreenProps) {
  const { mnemonic = '', comeFrom, callback, navigation } = params;
  useSecretParams(params);
  const words = splitWords(mnemonic);
  // Shuffled once, on the first render. A new order later would break the picks, which remember
  // the index of their option.
  const [options] = useState(() => shuffle(words));
  const [picked, setPicked] = useState<PickedWord[]>([]);
  // Never goes back to false, so a corrected mistake is still reported with is_success false.
  const [hasFailed, setHasFailed] = useState(false);
  const [isConfirmed, setIsConfirmed] = useState(false);
  const warning = useOrderWarning();

  // The area has the height of the whole phrase from the start: else it would push the options away while they
  // are tapped.
  const [widths, setWidths] = useState<Record<string, number>>({});
  // Zero until the area has been laid out; up to then no words are measured and the least height
  // holds.
  const [areaWidth, setAreaWidth] = useState(0);
  // Words that share a text share a width, and one not laid out yet counts as 0, so the height
  // settles as the layouts come in.
  const phraseHeight = measureWords(areaWidth ? words.map((word) => widths[word] ?? 0) : [], areaWidth);

  const wrongPlace = findWrongPick(picked, words);
  // Both parts are needed: three right picks out of four have no wrong place, but are not yet the
  // phrase.
  const isValid = wrongPlace < 0 && picked.length === words.length;

  useScreenHandlers({
    // To the phrase, to the guide, or past it.
    goBack: () =>
      NavigationService.pop(comeFrom === 'WalletCreateStep' || comeFrom === 'identityBackup' ? 1 : 2),
    goHelp: openBackupHelp,
    // The way out has begun.
    onBackHandlerEvent: () => isConfirmed,
  });

  // Takes the whole new list, for adding and taking back alike. The check uses next, because
  // picked still holds the old list until the next render.
  const change = (next: PickedWord[]) => {
    setPicked(next);
    if (findWrongPick(next, words) < 0) {
      warning.hide();
    } else {
      setHasFailed(true);
      warning.show();
    }
  };

  // The backup is recorded only for the two identity origins. An identity that was already backed
  // up, or the phrase of another wallet, just returns to the top of the stack.
  const finish = () => {
    if (comeFrom === 'identityDetail') {
      if (!selectIdentity().isBackup) dispatch(updateIdentity({ isBackup: true }));
      NavigationService.pop(2);
    } else if (comeFrom === 'identityBackup' && !selectIdentity().isBackup) {
      // Recorded before the main stack opens, so that its screens do not start out with the backup
      // missing.
      dispatch(updateIdentity({ isBackup: true }));
      enterMainStack(navigation);
    } else {
      NavigationService.popToTop();
    }
  };

  // Behind useFirstPress, so that quick presses neither call the callback twice nor start finish
  // twice.
  const goOn = useFirstPress(() => {
    if (comeFrom === 'WalletCreateStep') {
      callback?.();
      return;
    }
    if (comeFrom === 'identityBackup') track('mnemonic_backup_confirm$next', { is_success: !hasFailed });
    // Set before the message appears: from here on the button is disabled and the back handler
    // answers true, so the user cannot leave while finish is still to come.
    setIsConfirmed(true);
    showSuccess(t('valid_mnemonic_order'), finish);
  });

  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={styles.content} style={styles.scroll}>
        <PageTitle title={t('confirm_mnemonic')} text={t('confirm_mnemonic_order')} />
        <View
          testID="picked"
          style={[styles.picked, { minHeight: Math.max(phraseHeight, styles.picked.minHeight) }]}
          onLayout={({ nativeEvent }) => setAreaWidth(nativeEvent.layout.width)}
        >
          {picked.map(({ value, index }, place) => (
            <Word
              key={index}
              word={value}
              isWrong={wrongPlace >= 0 && place >= wrongPlace}
              style={styles.pickedWord}
              onPress={() => change(picked.filter((other) => other.index !== index))}
            />
          ))}
        </View>
        <View testID="options" style={styles.options}>
          {options.map((value, index) => (
            <Word
              // biome-ignore lint/suspicious/noArrayIndexKey: the options never change places
              key={index}
              word={value}
              isUsed={picked.some((other) => other.index === index)}
              onPress={() => change([...picked, { value, index }])}
              onLayout={({ nativeEvent: { layout } }) =>
                setWidths((known) => ({ ...known, [value]: layout.width }))
              }
            />
          ))}
        </View>
      </ScrollView>
      <BottomBar style={styles.bar}>
        <PrimaryActionButton
          testID="next"
          title={t('next')}
          disabled={!isValid || isConfirmed}
          onPress={goOn}
        />
      </BottomBar>
    </View>
  );
}

/** The height that the words take side by side, in lines as wide as the area. */
function measureWords(widths: number[], areaWidth: number): number {
  // Read from the style itself, so the reckoning follows when the gap or padding changes.
  const { gap, padding } = styles.picked;
  const room = areaWidth - 2 * padding;
  let lines = 1;
  // Starts one gap below zero, since the first word of a line has no gap before it. With a room of
  // 307 and widths 60, 70, 80 and 90, end runs 60, 140, 230, 330; the last is too much, so a
  // second line starts at 90.
  let end = -gap;
  for (const width of widths) {
    end += gap + width;
    if (end > room) {
      lines += 1;
      end = width;
    }
  }
  // Two lines give 2 * 36 + 10 + 28 = 110, and the area keeps its least height of 176. Four lines
  // give 202, and the area grows.
  return lines * styles.word.height + (lines - 1) * gap + 2 * padding;
}

interface WordProps {
  word: string;
  isUsed?: boolean;
  isWrong?: boolean;
  style?: object;
  onPress: () => void;
  onLayout?: PressableProps['onLayout'];
}

/**
 * Serves both areas. A used option stays in its place, dashed and disabled, so the others do not
 * move under the finger.
 */
const Word = ({ word, isUsed = false, isWrong = false, style, onPress, onLayout }: WordProps) => (
  <Pressable
    onLayout={onLayout}
    accessibilityRole="button"
    aria-disabled={isUsed}
    disabled={isUsed}
    onPress={onPress}
    style={({ pressed }) => [styles.word, style, isUsed && styles.used, pressed && styles.pressed]}
  >
    <Text style={[styles.wordText, isUsed && styles.usedText]}>{word}</Text>
    {isWrong && <Image testID="wrong" source={icon.closeRed} style={styles.cross} />}
  </Pressable>
);

MnemonicValidScreen.navigationOptions = getPhraseHeader;

/**
 * The phrase is required from callers, although the screen's own type allows it to be missing.
 */
export const MnemonicValid = withScreenComponent<PhraseParams & { mnemonic: string }>(MnemonicValidScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  scroll: { flex: 1 },
  content: { paddingHorizontal: 20, paddingTop: 8, paddingBottom: 24 },
  picked: {
    minHeight: 176,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'flex-start',
    gap: 10,
    padding: 14,
    borderRadius: 12,
    backgroundColor: color.t9,
  },
  options: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 20 },
  word: {
    height: 36,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderWidth: 1,
    borderColor: color.t7,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  pickedWord: { borderColor: color.white },
  used: { borderStyle: 'dashed', backgroundColor: color.t10 },
  pressed: { opacity: 0.6 },
  wordText: { color: color.t2, fontSize: 15, lineHeight: 20, fontWeight: '500' },
  usedText: { color: color.t6 },
  cross: { position: 'absolute', top: -7, right: -7, width: 16, height: 16 },
  bar: { paddingTop: 12, borderTopWidth: 0 },
});
