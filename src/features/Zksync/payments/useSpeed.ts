import { useEffect, useRef, useState } from 'react';
import { toFailureText } from '@/chains/failures/failureText';
import { isTokenRefused } from '@/features/Zksync/failures';
import { showAlert } from '@/ui/dialog/showAlert';
import { alertTokenRefused, RETRY_MS } from './useQuote';

/** A speed with the fee that it costs: one never changes without the other. */
interface Speed {
  isFast: boolean;
  /** In base units. */
  fee?: string;
}

/** The speed of a withdrawal; its first fee is asked for until there is one. */
export function useSpeed(getFee: (isFast: boolean) => Promise<string>, symbol: string) {
  const [speed, setSpeed] = useState<Speed>({ isFast: false });
  const [isChanging, setIsChanging] = useState(true);
  const round = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const change = async (isFast: boolean) => {
    clearTimeout(timer.current);
    round.current += 1;
    const own = round.current;
    setIsChanging(true);
    try {
      const fee = await getFee(isFast);
      if (own === round.current) setSpeed({ isFast, fee });
    } catch (error) {
      if (own !== round.current) return;
      if (isTokenRefused(error)) alertTokenRefused(symbol);
      else if (speed.fee) showAlert(null, toFailureText(error));
      else timer.current = setTimeout(() => void change(isFast), RETRY_MS);
    } finally {
      if (own === round.current) setIsChanging(false);
    }
  };

  /** Asks for the chosen speed's fee once more; without an answer the last one counts. */
  const renew = async (): Promise<Speed> => {
    const { isFast } = speed;
    round.current += 1;
    const own = round.current;
    const fee = await getFee(isFast).catch((error) => {
      if (isTokenRefused(error)) throw error;
      return speed.fee;
    });
    if (own === round.current) setSpeed({ isFast, fee });
    return { isFast, fee };
  };

  const start = useRef(change);
  useEffect(() => {
    void start.current(false);
    return () => {
      clearTimeout(timer.current);
      round.current += 1;
    };
  }, []);
  return { speed, isChanging, change, renew };
}
