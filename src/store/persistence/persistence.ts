import type { Store } from 'redux';
import { onAppStateChange } from '@/platform/appState';
import { keyValueStorage } from '@/platform/keyValueStorage';
import type { DeviceState, RootState } from '@/store/state';
import { makeAuthTokenStorage, removeAuthToken } from './authToken';
import { makeSliceChanges } from './sliceChanges';
import { makeSliceWriter } from './sliceWriter';
import {
  getSliceKeys,
  getStoredKeys,
  makeTexts,
  PERSISTED_SLICES,
  readSlices,
  reportEntry,
  type SliceName,
  type StoredSlices,
} from './storedSlices';

const WRITE_INTERVAL = 100;
/** Longest time in milliseconds for which turning slices into text holds up the screen. */
const MAX_PAUSE = 8;
/** After a write, `db` rests so many times longer than that took, so that a large one doesn't keep the device busy. */
const REST_FACTOR = 20;
const MAX_REST = 3000;
const RETRY_PAUSE = 2000;

const nextTurn = () => new Promise((resolve) => setTimeout(resolve));

export interface Persistence {
  /** Reads the stored slices; writing begins when they have been handed on. */
  restore: (apply: (slices: StoredSlices) => void) => Promise<void>;
  /** Writes now what has changed; resolves when it is stored and rejects when the device refuses it. */
  flush: () => Promise<void>;
  /**
   * Removes all that is stored, also from older versions, while `reset` returns the store to its start, then
   * writes the new state. Nothing of the old one is written once this has begun.
   */
  startAnew: (reset: () => Promise<void>) => Promise<void>;
}

export const removeStoredSlices = async () => {
  await keyValueStorage.multiRemove(await getStoredKeys());
  await removeAuthToken();
};

/** Keeps the persisted slices of a store in the key-value storage: this decides when what is written. */
export function makePersistence(store: Pick<Store<RootState>, 'getState' | 'subscribe'>): Persistence {
  const changes = makeSliceChanges(() => store.getState());
  const authToken = makeAuthTokenStorage();
  const writer = makeSliceWriter((names) => {
    for (const name of names) changes.waiting.add(name);
    schedule();
  });
  let isWriting = false;
  let isAppAway = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** The slices whose texts are being made. */
  let run: SliceName[] | undefined;
  let dbRestsUntil = 0;

  const beginTexts = (names: SliceName[]) => {
    const state = store.getState();
    if (names.includes('device')) writer.follow(authToken.write(state.device.authToken));
    return makeTexts(state, names);
  };

  const writeNow = (names: SliceName[]) => {
    const work = beginTexts(names);
    let step = work.next();
    while (!step.done) step = work.next();
    writer.write(step.value);
  };

  /** Leaves the screen its turns. */
  const writeInTurns = async (names: SliceName[]) => {
    run = names;
    const start = performance.now();
    let turnStart = start;
    const work = beginTexts(names);
    let step = work.next();
    while (!step.done) {
      if (performance.now() - turnStart >= MAX_PAUSE) {
        await nextTurn();
        if (run !== names) return;
        turnStart = performance.now();
      }
      step = work.next();
    }
    run = undefined;
    writer.write(step.value);
    const end = performance.now();
    if (names.includes('db')) dbRestsUntil = end + Math.min((end - start) * REST_FACTOR, MAX_REST);
    schedule();
  };

  const stopTimer = () => {
    clearTimeout(timer);
    timer = undefined;
  };

  /** Drops the writes that have not begun; answers the slices they were for. */
  const cancelWrites = (): SliceName[] => {
    stopTimer();
    const names = new Set([...changes.takeAll(), ...(run ?? [])]);
    run = undefined;
    return [...names];
  };

  const writeNext = () => {
    timer = undefined;
    // What is queued meanwhile goes on when the run has ended.
    if (run) return;
    if (changes.isUrgent() || writer.isRefusing()) return void writeInTurns(cancelWrites());
    const isDbFree = performance.now() >= dbRestsUntil;
    const name = [...changes.waiting].find((changed) => changed !== 'db' || isDbFree);
    if (!name) return schedule();
    changes.waiting.delete(name);
    void writeInTurns([name]);
  };

  const writeAll = () => {
    if (isWriting) writeNow(cancelWrites());
  };

  const schedule = () => {
    if (!isWriting || changes.waiting.size === 0) return;
    if (writer.isRefusing()) timer ??= setTimeout(writeNext, RETRY_PAUSE);
    // Timers may rest while the app is away, and it may end there.
    else if (isAppAway) queueMicrotask(writeAll);
    else timer ??= setTimeout(writeNext, changes.isUrgent() ? 0 : WRITE_INTERVAL);
  };

  const look = () => {
    if (!isWriting) return;
    if (changes.look()) stopTimer();
    schedule();
  };

  return {
    restore: async (apply) => {
      const slices = await readSlices();
      const device = slices.device as Partial<DeviceState> | undefined;
      if (device) slices.device = { ...device, authToken: await authToken.read(device) };
      apply(slices);
      // A token that an older version wrote among the device's data has to leave it.
      const isUpToDate = (name: SliceName) => slices[name] && !(name === 'device' && device?.authToken);
      changes.markStored(PERSISTED_SLICES.filter(isUpToDate));
      isWriting = true;
      look();
      store.subscribe(look);
      onAppStateChange((appState) => {
        isAppAway = appState !== 'active';
        if (isAppAway) writeAll();
      });
    },
    flush: async () => {
      writeAll();
      await writer.whenDone();
      if (writer.isRefusing()) throw new Error('The device refuses to store changes');
    },
    startAnew: async (reset) => {
      const keys = [...(await getStoredKeys()), ...getSliceKeys()];
      isWriting = false;
      cancelWrites();
      // Both begin at once: an app that ends here comes back with all of its data or with none.
      const removal = keyValueStorage.multiRemove(keys).catch((error) => reportEntry(error, 'reset'));
      try {
        await reset();
      } finally {
        changes.forget();
        isWriting = true;
        look();
      }
      await removal;
      writeAll();
      await writer.whenDone();
    },
  };
}
