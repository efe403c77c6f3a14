import { doNothing } from '@/base/errorReporter';
import { is } from '@/base/is';
import { KEYS, storage } from '@/base/storage';
import { t } from '@/i18n/translate';
import { Toast } from '@/ui/toast/Toast';

// Whatever a page or a peer has the app ask its user goes through here, so that nobody can keep him from leaving.

/** After a refusal the asker's next question waits this long. */
export const PAUSE = 3000;
const MINUTE = 60_000;
/** So many refusals in a row within a minute answer all that is asked in the next one. */
const ENOUGH = 3;

/** Asks the user. What fails before it has called `onShown` counts as no refusal. */
export type Question<Answer> = (onShown: () => void) => Promise<Answer>;

export type Ask = <Answer>(question: Question<Answer>) => Promise<Answer>;

interface Waiting {
  start: () => void;
  refuse: () => void;
}

/** The times of the latest refusals in a row, by asker: the host of a page, the session of a peer. */
let refusals = new Map<string, number[]>();
const busy = new Set<string>();
const waiting = new Map<string, Waiting>();
const timers = new Map<string, ReturnType<typeof setTimeout>>();

const readTimes = (value: unknown): number[] => (Array.isArray(value) ? value.filter(is.number) : []);

async function load(): Promise<void> {
  const stored: unknown = JSON.parse((await storage.getItem(KEYS.REFUSED_QUESTIONS)) ?? '{}');
  refusals = new Map(Object.entries(stored ?? {}).map(([asker, times]) => [asker, readTimes(times)]));
}

let isLoaded = false;
const loading = load()
  .catch(doNothing)
  .then(() => {
    isLoaded = true;
  });

/** A clock that was set back must not silence anyone for long. */
const isRecent = (time: number) => Math.abs(Date.now() - time) < MINUTE;

function note(asker: string, times: number[]): void {
  refusals.set(asker, times);
  const recent = [...refusals].filter(([, latest]) => latest.some(isRecent));
  refusals = new Map(recent);
  storage.setItem(KEYS.REFUSED_QUESTIONS, JSON.stringify(Object.fromEntries(recent))).catch(doNothing);
}

/** How long the asker's next question has to wait; for ever where the answer is known. */
function getPause(asker: string): number {
  const times = refusals.get(asker) ?? [];
  const last = times.at(-1);
  if (last === undefined || !isRecent(last)) return 0;
  const first = times.at(-ENOUGH);
  if (first !== undefined && last - first < MINUTE) return Number.POSITIVE_INFINITY;
  return Math.min(Math.max(last + PAUSE - Date.now(), 0), PAUSE);
}

const refusal = () => new Error('user_canceled');

/**
 * Somebody who tries out amounts at an honest site refuses as often, and would find it dead. A notice that shows says
 * why the last question failed, and has its time first.
 */
function tellOfSilence(): void {
  const tell = () =>
    Toast.show({
      // The page's header, which holds the way out, stays in sight.
      model: 'alert',
      align: 'bottom',
      duration: 5000,
      message: t('refused_three_times'),
      letsTouchesPass: true,
    });
  if (Toast.isShown()) setTimeout(tell, PAUSE);
  else tell();
}

const NOTICES = 'notices of ';

function callNext(asker: string): void {
  const next = waiting.get(asker);
  if (!next) return;
  const call = (answer: () => void) => {
    waiting.delete(asker);
    answer();
  };
  clearTimeout(timers.get(asker));
  const pause = getPause(asker);
  if (Number.isFinite(pause))
    timers.set(
      asker,
      setTimeout(() => call(next.start), pause),
    );
  else call(next.refuse);
}

/** Nothing when the asker may ask at once. Of those that wait the last one counts. */
function waitForTurn(asker: string): Promise<void> | undefined {
  const pause = getPause(asker);
  if (!Number.isFinite(pause)) return Promise.reject(refusal());
  if (pause === 0 && !busy.has(asker) && !waiting.has(asker)) {
    busy.add(asker);
    return undefined;
  }
  waiting.get(asker)?.refuse();
  return new Promise((resolve, reject) => {
    const start = () => {
      busy.add(asker);
      resolve();
    };
    waiting.set(asker, { start, refuse: () => reject(refusal()) });
    if (!busy.has(asker)) callNext(asker);
  });
}

async function put<Answer>(asker: string, question: Question<Answer>): Promise<Answer> {
  let isShown = false;
  const onShown = () => {
    isShown = true;
  };
  try {
    const answer = await question(onShown);
    if (isShown) note(asker, []);
    return answer;
  } catch (error) {
    if (isShown) {
      note(asker, [...(refusals.get(asker) ?? []), Date.now()].slice(-ENOUGH));
      if (!Number.isFinite(getPause(asker)) && !asker.startsWith(NOTICES)) tellOfSilence();
    }
    throw error;
  } finally {
    busy.delete(asker);
    callNext(asker);
  }
}

/** Asks as soon as the asker may. Fails with "user_canceled" where the user wants to hear no more of it. */
export async function ask<Answer>(asker: string, question: Question<Answer>): Promise<Answer> {
  if (!isLoaded) await loading;
  const turn = waitForTurn(asker);
  if (turn) await turn;
  return put(asker, question);
}

/** Whether the user has a question of the asker before him. */
export const isAsking = (asker: string): boolean => busy.has(asker);

const noticesOf = (asker: string) => `${NOTICES}${asker}`;

/** Shows what has no answer. To close it is no refusal, but holds back the next one. */
export const notify = (asker: string, askInTurn: Ask, show: () => Promise<void>): Promise<void> =>
  ask<void>(noticesOf(asker), (onShown) =>
    askInTurn(async () => {
      onShown();
      await show();
      throw refusal();
    }),
  ).catch(doNothing);

/** The user himself wants to hear the asker again. */
export function forgive(asker: string): void {
  note(asker, []);
  note(noticesOf(asker), []);
}
