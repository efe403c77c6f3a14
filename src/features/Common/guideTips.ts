import type { Tips } from '@/store/localData/featureRecords';
import { tipsState } from '@/store/localData/featureRecords';
import type { RootState } from '@/store/state';

/** The tips with a number for what became of them. */
export type TipKey = Exclude<keyof Tips, 'newVersionOnboard'>;

interface TipChange<Key extends keyof Tips = keyof Tips> {
  tip: Key;
  status: Tips[Key];
}

const NOT_SHOWN = 2;
const DEBOUNCE = 200;

export const selectAllTips = (state?: RootState): Partial<Tips> => tipsState.get(state);

export const selectTipByKey = (key: TipKey, state?: RootState): number =>
  selectAllTips(state)[key] || NOT_SHOWN;

export function updateTipStatus(changes: TipChange | TipChange[]): void {
  const entries = [changes].flat().map(({ tip, status }) => [tip, status]);
  tipsState.set((tips) => ({ ...tips, ...Object.fromEntries(entries) }));
}

/** Ends a tip and, where it has one, begins its successor. */
export function handleNext(tips: Partial<Tips>, tip: TipKey, next?: TipKey): void {
  const keys = next ? [tip, next] : [tip];
  updateTipStatus(keys.map((key) => ({ tip: key, status: (tips[key] ?? 0) + 1 })));
}

const timers: Partial<Record<TipKey, ReturnType<typeof setTimeout>>> = {};

/** A tip that is closed several times at once moves on only once. */
export function handleNextDebounce(tips: Partial<Tips>, tip: TipKey, next?: TipKey): void {
  clearTimeout(timers[tip]);
  timers[tip] = setTimeout(() => handleNext(tips, tip, next), DEBOUNCE);
}
