/*
 * Activates the device as soon as the page is shown and hands on 'activated' once that has worked.
 * The work runs inside useSetupStep, which owns the message, the error and the retry, while a
 * timer here makes up a percentage for the long wait. The step itself reports just GROWTH, between
 * the hook's 0 and 100, and the guess is laid over that middle value.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet as NativeSheet, Text, View } from 'react-native';
import { handleConnect } from '@/features/HardWallet/connection';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { Spin } from '@/ui/buttons/Spin';
import { color, icon, StyleSheet } from '@/ui/style';
import { activeDevice } from '@/wallet/hardware/torvi';
import type { StepProps } from './BindingStep';
import { StepFrame } from './StepFrame';
import { useSetupStep } from './useSetupStep';

const TICK = 500;
const GROWTH = 9;
const MOST = 99;
const LAST_LOOK = 1500;

/** Has the device activate itself. */
export function ActivateStep({ device, onSuccess }: StepProps) {
  const [guess, setGuess] = useState(0);
  const end = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Leaving during the last look cancels onSuccess, which would otherwise change the flow's status
  // from a page that is gone.
  useEffect(() => () => clearTimeout(end.current), []);

  const step = useSetupStep('checking_hardware', async (report) => {
    // A retry would otherwise start from the guess that the failed run had reached.
    setGuess(0);
    await handleConnect(device);
    report(GROWTH, t('activating_hardware'));
    // The device doesn't tell how far it is.
    const timer = setInterval(() => setGuess((value) => value + GROWTH), TICK);
    await activeDevice().finally(() => clearInterval(timer));
    return () => {
      // The hook calls this after it has reported 100, so the full ring stays in view for 1.5
      // seconds.
      end.current = setTimeout(() => onSuccess('activated'), LAST_LOOK);
    };
  });
  const isDone = step.progress === 100;
  // Counts up only while the device activates: 9 at first, 18 after one tick, 99 after ten (about
  // five seconds). There it stays until the work's own 100 arrives.
  const progress = step.progress === GROWTH ? Math.min(GROWTH + guess, MOST) : step.progress;

  return (
    <StepFrame
      title={t('security_check')}
      message={step.message}
      errorMessage={step.errorMessage}
      onRetry={step.retry}
    >
      <View role="progressbar" aria-valuenow={progress} style={styles.ring}>
        {isDone ? (
          <View style={[NativeSheet.absoluteFill, styles.fullRing]} />
        ) : (
          <Spin duration={1600} style={NativeSheet.absoluteFill}>
            <Image source={icon.torviRing} style={styles.picture} />
          </Spin>
        )}
        <Image source={isDone ? icon.securityNormal : icon.securityUnknown} style={styles.shield} />
        <Text style={styles.percent}>{`${progress}%`}</Text>
      </View>
    </StepFrame>
  );
}

const SIZE = 200;

const styles = StyleSheet.create({
  ring: { width: SIZE, height: SIZE, alignItems: 'center', justifyContent: 'center' },
  fullRing: { borderWidth: 5, borderRadius: SIZE / 2, borderColor: color.coolGreen },
  picture: { width: SIZE, height: SIZE },
  shield: { width: 90, height: 90 },
  percent: { marginTop: 6, color: color.t2, fontSize: 22, fontWeight: '600' },
});
