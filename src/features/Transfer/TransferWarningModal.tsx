/*
 * Shows a warning sheet before a transfer and reports the user's answer as a promise. A form asks
 * `shouldEmitTransactionWarning` first, then uses the handle: `check` opens the sheet and starts
 * the countdown, `process` waits for the answer. The buttons don't resolve that promise directly;
 * they emit app-wide events to which each pending `process` call listens. Confirming also stores a
 * mark, after which the warning is no longer asked for. Call `process` before the user can answer,
 * as an event without a listener is lost.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, useWindowDimensions, View } from 'react-native';
import { eventBus } from '@/base/eventBus';
import { storage } from '@/base/storage';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { Button } from '@/ui/buttons/Button';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { Modal } from '@/ui/modal/Modal';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet } from '@/ui/style';

/**
 * Adds the two events to the bus's type, so that names and arguments are checked. Neither carries
 * a value: the answer lies in which one is emitted.
 */
declare module '@/base/eventBus' {
  interface AppEvents {
    onTransferWarningConfirm: [];
    onTransferWarningClose: [];
  }
}

const ARTICLE = '900003102126';
/**
 * The confirm button stays disabled, with the seconds left in its title, until this has counted
 * down to zero.
 */
const SECONDS_TO_READ = 5;
const CONFIRM = 'onTransferWarningConfirm';
const CLOSE = 'onTransferWarningClose';

/**
 * Nothing is stored under this key until the first confirmation. The check looks only for null, so
 * whatever value is stored counts as seen.
 */
const { TRANSFER_WARNING_STORAGE_KEY } = storage.KEYS;

/** Whether the user still has to confirm the warning on this device. */
export const shouldEmitTransactionWarning = (): Promise<boolean> =>
  storage.getItem(TRANSFER_WARNING_STORAGE_KEY).then(
    (seen) => seen === null,
    () => false,
  );

export interface TransferWarningHandle {
  /** Opens the sheet. */
  check: () => void;
  /** Resolves true when the user confirms, false when the sheet is closed or its form goes away. */
  process: () => Promise<boolean>;
}

/** One answer for one question, whichever comes first. */
function useAnswers() {
  // Holds the refusals of questions still open. The ref keeps the same set across renders, so the
  // cleanup below sees calls made at any time.
  const pending = useRef(new Set<() => void>()).current;
  useEffect(
    () => () => {
      // Without this, a form that goes away would leave its caller waiting forever and its
      // listeners on the bus. Each `refuse` deletes itself from the set during the loop, which a
      // JavaScript Set allows.
      for (const refuse of pending) refuse();
    },
    [pending],
  );
  return () =>
    new Promise<boolean>((resolve) => {
      // Both listeners go away with the first answer, so a later event can't reach this question.
      // The events name no question: if two are pending, one press answers both.
      const settle = (answer: boolean) => {
        eventBus.removeListener(CONFIRM, accept);
        eventBus.removeListener(CLOSE, refuse);
        pending.delete(refuse);
        resolve(answer);
      };
      const accept = () => settle(true);
      const refuse = () => settle(false);
      pending.add(refuse);
      eventBus.on(CONFIRM, accept);
      eventBus.on(CLOSE, refuse);
    });
}

/** Seconds until the sheet may be confirmed; they run on while it is hidden. */
function useReadingTime() {
  // Never goes back to false, so closing the sheet doesn't stop or reset the countdown. Reopened
  // after three seconds, it shows 2.
  const [isStarted, setIsStarted] = useState(false);
  const [seconds, setSeconds] = useState(SECONDS_TO_READ);
  useEffect(() => {
    // Each tick changes `seconds`, which runs the effect again and sets the next timer: 5, 4, 3,
    // 2, 1, 0. At zero no timer follows, and the button stays enabled while the component is
    // mounted.
    if (!isStarted || seconds === 0) return;
    const timer = setTimeout(() => setSeconds(seconds - 1), 1000);
    return () => clearTimeout(timer);
  }, [isStarted, seconds]);
  return { seconds, start: () => setIsStarted(true) };
}

const Rule = ({ source, text }: { source: ImageSource; text: string }) => (
  <View style={styles.rule}>
    <View style={styles.ruleIcon}>
      <Image source={source} tintColor={color.main} style={styles.glyph} />
    </View>
    <Text style={styles.ruleText}>{text}</Text>
  </View>
);

/** What to know before the first transfer; it asks until the user has confirmed it once. */
export function TransferWarningModal({ ref }: { ref?: Ref<TransferWarningHandle> }) {
  const [isVisible, setIsVisible] = useState(false);
  const { seconds, start } = useReadingTime();
  const { height } = useWindowDimensions();
  const process = useAnswers();
  // Adds the device's inset to the style's 20 points; an inset of 34 gives 54.
  const paddingBottom = styles.confirm.paddingBottom + useBottomInset();

  useImperativeHandle(ref, () => ({
    check: () => {
      setIsVisible(true);
      start();
    },
    process,
  }));

  // The close button, the modal's decline and the help link all end here, so each of them counts
  // as a refusal.
  const close = () => {
    setIsVisible(false);
    eventBus.emit(CLOSE);
  };
  // Closes first, so the waiting transfer is refused before the help page opens.
  const openHelp = () => {
    close();
    toHelpCenter('', ARTICLE);
  };
  const confirm = () => {
    setIsVisible(false);
    // Emitted before the mark is written, so the transfer doesn't wait for storage.
    eventBus.emit(CONFIRM);
    // Should it fail, the warning shows once more next time.
    storage.setItem(TRANSFER_WARNING_STORAGE_KEY, '1').catch(() => {});
  };

  const title = t('transfer_warning_btn_text');
  return (
    <Modal
      isVisible={isVisible}
      position="bottom"
      animationInTiming={300}
      animationOutTiming={300}
      swipeToClose={false}
      backButtonClose={false}
      onDecline={close}
      accessibilityLabel={t('transfer_warning_title')}
    >
      <View style={[styles.sheet, { height: height * SHARE_OF_SCREEN }]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          testID="closeTransferWarning"
          hitSlop={10}
          onPress={close}
          style={styles.close}
        >
          <Image source={icon.close} />
        </Pressable>
        <ScrollView contentContainerStyle={styles.content}>
          <Text accessibilityRole="header" style={styles.title}>
            {t('transfer_warning_title')}
          </Text>
          <Rule source={icon.tabMe} text={t('transfer_warning_desc_1')} />
          <Rule source={icon.sortUp} text={t('transfer_warning_desc_2')} />
          <Rule source={icon.greenShied} text={t('transfer_warning_desc_3')} />
          <Text accessibilityRole="link" onPress={openHelp} style={styles.link}>
            {t('transfer_warning_link_text')}
          </Text>
        </ScrollView>
        <Button
          size="large"
          testID="confirmTransferWarning"
          title={seconds > 0 ? `${title} (${seconds})` : title}
          disabled={seconds > 0}
          onPress={confirm}
          containerStyle={[styles.confirm, { paddingBottom }]}
        />
      </View>
    </Modal>
  );
}

/**
 * On a window 800 points high the sheet takes 680. The height follows the window, so it adapts
 * when the device is rotated.
 */
const SHARE_OF_SCREEN = 0.85;

const styles = StyleSheet.create({
  sheet: {
    paddingHorizontal: 24,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    backgroundColor: color.white,
  },
  close: { alignSelf: 'flex-end', marginTop: 18, marginRight: -4 },
  content: { flexGrow: 1, paddingBottom: 20 },
  title: {
    marginTop: 12,
    marginBottom: 28,
    color: color.t2,
    fontSize: 24,
    lineHeight: 32,
    fontWeight: '600',
  },
  rule: { flexDirection: 'row', alignItems: 'center', marginBottom: 24 },
  ruleIcon: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    marginRight: 16,
    borderRadius: 22,
    backgroundColor: color.shallowBlue,
  },
  glyph: { width: 24, height: 24 },
  ruleText: { flex: 1, color: color.t2, fontSize: 15, lineHeight: 22 },
  link: { alignSelf: 'flex-start', paddingVertical: 8, color: color.main, fontSize: 14 },
  confirm: { paddingTop: 12, paddingBottom: 20 },
});
