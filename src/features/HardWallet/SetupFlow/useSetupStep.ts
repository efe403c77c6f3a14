import { useEffect, useRef, useState } from 'react';
import { messageOf } from '@/base/text';
import { deviceQueue } from '@/features/HardWallet/deviceQueue';
import { type TextKey, t, tt } from '@/i18n/translate';

interface StepState {
  /** In percent. */
  progress: number;
  message: string;
  errorMessage: string;
}

/** Shows how far the work has come; a step that the user has left ends there. */
export type Report = (progress: number, message: string) => void;

class StepLeft extends Error {}

/** Runs a step's work with the device when it is shown, and again on `retry`. */
export function useSetupStep(
  firstMessage: TextKey,
  work: (report: Report) => Promise<() => void>,
  { describe = (error: unknown) => tt(messageOf(error)) } = {},
) {
  const [state, setState] = useState<StepState>({ progress: 0, message: t(firstMessage), errorMessage: '' });
  const isGone = useRef(false);

  const report: Report = (progress, message) => {
    if (isGone.current) throw new StepLeft();
    setState({ progress, message, errorMessage: '' });
  };

  const run = async () => {
    setState({ progress: 0, message: t(firstMessage), errorMessage: '' });
    try {
      const goOn = await deviceQueue.run(() => work(report));
      report(100, t('done'));
      goOn();
    } catch (error) {
      if (!isGone.current) setState({ progress: 0, message: '', errorMessage: describe(error) });
    }
  };

  const first = useRef(run);
  useEffect(() => {
    isGone.current = false;
    void first.current();
    return () => {
      isGone.current = true;
    };
  }, []);

  return { ...state, isGone, retry: () => void run() };
}
