/*
 * Shows a sheet that runs a list of stages in order, handing the result of each to the next, and
 * draws a row with the status of each. Opening starts the run, and a failure ends it and swaps the
 * warning for a quit button. Leaving closes the sheet, which tells the parent through onClose, and
 * the state is cleared once the sheet has gone from view.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { toFailureText } from '@/chains/failures/failureText';
import { t } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import { Image } from '@/ui/icon/Image';
import { Modal } from '@/ui/modal/Modal';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { StageItem, StageStatus } from '../kit/StageItem';
import type { Stage } from './signStages';

interface Props {
  visible: boolean;
  stages: Stage[];
  onClose?: () => void;
  onQuit?: () => void;
  onError?: (error: unknown) => void;
}

interface Progress {
  status: StageStatus;
  additionText?: string;
}

const MOVE_MS = 300;

const WAITING: Progress = { status: StageStatus.WAIT_FOR_EXEC };

/** Runs the stages one after the other as soon as it opens; it can be left only when one has failed. */
export function SignModal({ visible, stages, onClose, onQuit, onError }: Props) {
  // A copy of visible, so that leave can close the sheet at once without waiting for the parent to
  // change its prop.
  const [isOpen, setIsOpen] = useState(false);
  const [progress, setProgress] = useState<Progress[]>([]);
  const [canQuit, setCanQuit] = useState(false);
  // Kept in a ref because nothing drawn depends on it; leave reads whatever was stored last.
  const quitCallback = useRef<(() => void) | undefined>(undefined);

  // Rebuilds the whole list from the stages and fills gaps with WAITING: with three stages and
  // nothing known, showing index 1 gives waiting, the new state, waiting.
  const show = (index: number, state: Progress) =>
    setProgress((known) => stages.map((_, place) => (place === index ? state : (known[place] ?? WAITING))));

  const run = async () => {
    // Lets a running stage allow leaving before any failure. Called without a callback, it keeps
    // the one given earlier.
    const quit = (callback?: () => void) => {
      quitCallback.current = callback ?? quitCallback.current;
      setCanQuit(true);
    };
    let previous: unknown;
    for (const [index, { handler }] of stages.entries()) {
      show(index, { status: StageStatus.IN_PROGRESS });
      try {
        previous = await handler({ quit }, previous);
        show(index, { status: StageStatus.SUCCESS });
      } catch (error) {
        show(index, { status: StageStatus.ERROR, additionText: toFailureText(error) });
        setCanQuit(true);
        onError?.(error);
        // Later stages build on the result of this one, so none of them may start after a failure.
        return;
      }
    }
  };

  // The effect below depends on isOpen alone. Through this ref it reaches the run and onClose of
  // the newest render, and new props do not start the stages a second time.
  const latest = useRef({ run, onClose });
  latest.current = { run, onClose };

  useEffect(() => setIsOpen(visible), [visible]);
  useEffect(() => {
    if (!isOpen) return;
    void latest.current.run();
    // Runs when isOpen turns false and also when an open sheet is unmounted, so the parent hears
    // of both.
    return () => {
      latest.current.onClose?.();
    };
  }, [isOpen]);

  // Called after the closing animation: cleared any sooner, the rows would fall back to waiting
  // while still in view.
  const reset = () => {
    setCanQuit(false);
    setProgress([]);
    quitCallback.current = undefined;
  };
  // The callback of a stage runs before onQuit, which may take the whole page away.
  const leave = () => {
    setIsOpen(false);
    quitCallback.current?.();
    onQuit?.();
  };

  return (
    <Modal
      isVisible={isOpen}
      backdropPressToClose={false}
      swipeToClose={false}
      backButtonClose={false}
      animationInTiming={MOVE_MS}
      animationOutTiming={MOVE_MS}
      onModalHide={reset}
      accessibilityLabel={t('confirm_pay')}
      testID="signStages"
    >
      <View style={styles.panel}>
        <ScrollView bounces={false} contentContainerStyle={styles.stages}>
          {stages.map(({ config }, index) => {
            // Before the first stage reports, the list is empty and each row counts as waiting.
            const { status, additionText } = progress[index] ?? WAITING;
            return (
              <View key={config.text}>
                {index > 0 && status !== StageStatus.WAIT_FOR_EXEC && (
                  <View style={styles.dots}>
                    <View style={styles.dot} />
                    <View style={styles.dot} />
                    <View style={styles.dot} />
                  </View>
                )}
                <StageItem {...config} status={status} additionText={additionText} />
              </View>
            );
          })}
        </ScrollView>
        <View style={styles.footer}>
          {canQuit ? (
            <Button
              size="large"
              testID="quitStages"
              title={t('quit')}
              color={color.stakingETH2}
              onPress={leave}
            />
          ) : (
            <View style={styles.warning}>
              <Image source={icon.warning} style={styles.icon} />
              <Text style={styles.warningText}>{t('plz_dont_leave_app')}</Text>
            </View>
          )}
        </View>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  panel: { width: 335, maxHeight: 560, borderRadius: 14, overflow: 'hidden', backgroundColor: color.white },
  stages: { paddingHorizontal: 22, paddingVertical: 24, gap: 14 },
  dots: { width: 48, alignItems: 'center', gap: 3, marginTop: -6, marginBottom: 8 },
  dot: { width: 3, height: 3, borderRadius: 2, backgroundColor: '#8ED3E3' },
  footer: { padding: 16, borderTopWidth: size.pixel, borderTopColor: color.line },
  warning: { minHeight: 45, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  icon: { width: 18, height: 18, marginRight: 6 },
  warningText: { flexShrink: 1, color: color.t13, fontSize: 13, lineHeight: 19 },
});
