import { useEffect, useRef, useState } from 'react';
import { isTokenRefused } from '@/features/Zksync/failures';
import { t } from '@/i18n/translate';
import { showAlert } from '@/ui/dialog/showAlert';

export const RETRY_MS = 5000;

export const alertTokenRefused = (symbol: string): void =>
  showAlert(t('error_$token_transfer_not_supported', { token: symbol }));

interface Question {
  /** Names what is asked; another key asks anew. */
  key: string;
  ask: () => Promise<string>;
  /** Names the token when the service refuses it; without it the refusal is not told. */
  symbol?: string;
}

/** A fee in base units as the service quotes it, asked again until it answers. */
export function useQuote({ key, ask, symbol }: Question) {
  const [state, setState] = useState<{ value?: string; isLoading: boolean }>({ isLoading: true });
  const latest = useRef({ ask, value: undefined as string | undefined, round: 0 });
  latest.current.ask = ask;
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  /** The answer, or the last one when none comes; rejects without any. */
  const refresh = useRef(async (): Promise<string> => {
    const own = latest.current;
    own.round += 1;
    const { round } = own;
    const isCurrent = () => own.round === round;
    clearTimeout(timer.current);
    setState({ value: own.value, isLoading: true });
    try {
      const value = await own.ask();
      if (isCurrent()) {
        own.value = value;
        setState({ value, isLoading: false });
      }
      return value;
    } catch (error) {
      if (isTokenRefused(error)) throw error;
      if (isCurrent()) timer.current = setTimeout(() => void refresh().catch(() => {}), RETRY_MS);
      if (own.value === undefined) throw error;
      return own.value;
    }
  }).current;

  useEffect(() => {
    if (!key) return;
    refresh().catch((error) => {
      if (symbol && isTokenRefused(error)) alertTokenRefused(symbol);
    });
  }, [key, refresh, symbol]);

  useEffect(
    () => () => {
      latest.current.round += 1;
      clearTimeout(timer.current);
    },
    [],
  );

  return { ...state, refresh };
}
