import type { RootState } from '@/store/state';
import type { DbState } from '@/store/tables';
import { PERSISTED_SLICES, type SliceName } from './storedSlices';

/** What the user has made: it is stored at once, while what servers and chains tell again may wait. */
const getOwnData = ({ identity, wallet, device, db }: RootState): unknown[] => [
  identity,
  wallet,
  device,
  db.Wallet,
  db.Contact,
  db.Tx.items,
];

/** Without the heights: they come with every block and are asked for again at each start. */
const getLastingData = ({ Chain, ...tables }: DbState): unknown[] => [Chain.items, ...Object.values(tables)];

const areOnlyHeightsNew = (db: DbState, seen: DbState | undefined) => {
  const known = seen && getLastingData(seen);
  return getLastingData(db).every((part, index) => part === known?.[index]);
};

/** The slices that have changed and wait to be written. */
export function makeSliceChanges(getState: () => RootState) {
  /** The slices as they were when last looked at. */
  const seen: Partial<Record<SliceName, unknown>> = {};
  let seenOwnData: unknown[] = [];
  const waiting = new Set<SliceName>();
  let isUrgent = false;

  return {
    waiting,
    isUrgent: () => isUrgent,

    /** Counts these slices as stored the way they are now. */
    markStored(names: SliceName[]): void {
      const state = getState();
      for (const name of names) seen[name] = state[name];
      seenOwnData = getOwnData(state);
    },

    /** Adds what has changed since the last look; tells whether that has made the writing urgent. */
    look(): boolean {
      const state = getState();
      for (const name of PERSISTED_SLICES) {
        if (seen[name] === state[name]) continue;
        // They go along with what else is written.
        if (name === 'db' && areOnlyHeightsNew(state.db, seen.db as DbState | undefined)) continue;
        seen[name] = state[name];
        waiting.add(name);
      }
      const ownData = getOwnData(state);
      const hasBecomeUrgent = !isUrgent && ownData.some((part, index) => part !== seenOwnData[index]);
      isUrgent ||= hasBecomeUrgent;
      seenOwnData = ownData;
      return hasBecomeUrgent;
    },

    /** Empties the list, and answers what was on it. */
    takeAll(): SliceName[] {
      const names = [...waiting];
      waiting.clear();
      isUrgent = false;
      return names;
    },

    /** Lets every slice count as changed. */
    forget(): void {
      for (const name of PERSISTED_SLICES) seen[name] = undefined;
    },
  };
}
