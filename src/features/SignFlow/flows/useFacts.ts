import { useEffect, useMemo, useRef, useState } from 'react';
import type { Facts } from '@/wallet/signer/facts/facts';
import { readFacts } from '@/wallet/signer/facts/readFacts';
import type { Answers } from '@/wallet/signer/facts/source';
import type { SealedOf } from '@/wallet/signer/sealed';

export interface FactsReading {
  /** Missing while names are still being asked for. */
  facts?: Facts;
  /** The request contradicts itself. */
  error?: Error;
}

/** What the sealed request does. What has been asked for one seal isn't asked again for the next. */
export function useFacts(sealed: SealedOf | undefined): FactsReading {
  const answers = useRef<Answers>(new Map()).current;
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a round brings new answers
  const reading = useMemo(() => {
    try {
      return { facts: sealed && readFacts(sealed, answers) };
    } catch (error) {
      return { error: error as Error };
    }
  }, [sealed, answers, round]);
  const { facts, error } = reading;

  useEffect(() => {
    if (!(facts instanceof Promise)) return undefined;
    let isWanted = true;
    const readAgain = () => isWanted && setRound((current) => current + 1);
    facts.then(readAgain, readAgain);
    return () => {
      isWanted = false;
    };
  }, [facts]);

  return { facts: facts instanceof Promise ? undefined : facts, error };
}
