import type { Store } from 'redux';
import { captureException } from '@/app/base/errorReporter';
import { serializeDb } from '@/app/store/serialize';
import type { DeviceState, RootState } from '@/app/store/state';
import { onAppStateChange } from '@/platform/appState';
import { keyValueStorage } from '@/platform/keyValueStorage';
import { secureStorage } from '@/platform/secureStorage';

const KEY_PREFIX = 'reduxPersist:';
const AUTH_TOKEN_KEY = 'authToken';
const WRITE_INTERVAL = 100;
/** Longest time in milliseconds for which turning `db` into text holds up the screen. */
const MAX_PAUSE = 8;
/** After a write, `db` rests so many times longer than that took, so that a large one doesn't keep the device busy. */
const REST_FACTOR = 20;
const MAX_REST = 3000;

const PERSISTED_SLICES = [
  'db',
  'chain',
  'wallet',
  'assetToken',
  'tx',
  'device',
  'exchangePair',
  'identity',
  'instantExRecords',
  'quandrel',
] as const satisfies (keyof RootState)[];

type SliceName = (typeof PERSISTED_SLICES)[number];
type StoredSlices = Partial<Record<SliceName, object>>;

const keyOf = (name: string) => `${KEY_PREFIX}${name}`;

const report = (error: unknown, entry: string) =>
  captureException(error, { tags: { category: 'persistence' }, extras: { entry } });

const parseSlice = (text: string): object | null => {
  const slice: unknown = JSON.parse(text);
  if (typeof slice !== 'object') throw new TypeError('A stored slice must be an object');
  return slice;
};

const nextTurn = () => new Promise((resolve) => setTimeout(resolve));

const joinInTurns = async (pieces: Iterable<string>, isCancelled: () => boolean) => {
  const texts: string[] = [];
  let turnStart = Date.now();
  for (const piece of pieces) {
    texts.push(piece);
    if (Date.now() - turnStart < MAX_PAUSE) continue;
    await nextTurn();
    if (isCancelled()) return null;
    turnStart = Date.now();
  }
  return texts.join('');
};

export interface Persistence {
  /** Reads the stored slices; writing begins when they have been handed on. */
  restore: (apply: (slices: StoredSlices) => void) => Promise<void>;
  /** Writes now what has changed; settles when it is stored. */
  flush: () => Promise<void>;
  /**
   * Removes all that is stored, also from older versions, while `reset` returns the store to its start, then
   * writes the new state. Nothing of the old one is written once this has begun.
   */
  startAnew: (reset: () => Promise<void>) => Promise<void>;
}

const getStoredKeys = async () =>
  (await keyValueStorage.getAllKeys()).filter((key) => key.startsWith(KEY_PREFIX));

export const removeStoredSlices = async () => {
  await keyValueStorage.multiRemove(await getStoredKeys());
  await secureStorage.removeItem(AUTH_TOKEN_KEY);
};

/** Keeps the persisted slices of a store in the key-value storage. */
export function makePersistence(store: Pick<Store<RootState>, 'getState' | 'subscribe'>): Persistence {
  /** The slices as they were when last looked at. */
  const seen: Partial<Record<SliceName, unknown>> = {};
  const queue = new Set<SliceName>();
  const unreadable = new Set<SliceName>();
  /** Slices that the device has refused: they are tried again with their next change or when the app is left. */
  const refused = new Set<SliceName>();
  const writes = new Set<Promise<void>>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isWriting = false;
  let isAppAway = false;
  /** Stands for the text of `db` that is being made. */
  let dbRun: object | undefined;
  let dbRestsUntil = 0;
  let storedToken: string | null | undefined;
  let tokenWrite = Promise.resolve();

  const follow = (write: Promise<void>) => {
    writes.add(write);
    void write.finally(() => writes.delete(write));
  };

  const writeText = (name: SliceName, text: string) =>
    follow(
      keyValueStorage.setItem(keyOf(name), text).then(
        () => void refused.delete(name),
        (error) => {
          refused.add(name);
          report(error, name);
        },
      ),
    );

  const writeToken = (token: string | null) => {
    if (token === storedToken) return;
    storedToken = token;
    tokenWrite = tokenWrite
      .then(() =>
        token ? secureStorage.setItem(AUTH_TOKEN_KEY, token) : secureStorage.removeItem(AUTH_TOKEN_KEY),
      )
      .catch((error) => report(error, AUTH_TOKEN_KEY));
    follow(tokenWrite);
  };

  const writeDbInTurns = async () => {
    const run = {};
    dbRun = run;
    const start = Date.now();
    try {
      const text = await joinInTurns(serializeDb(store.getState().db), () => dbRun !== run);
      if (text !== null && dbRun === run) writeText('db', text);
    } catch (error) {
      report(error, 'db');
    } finally {
      if (dbRun === run) dbRun = undefined;
      const end = Date.now();
      dbRestsUntil = end + Math.min((end - start) * REST_FACTOR, MAX_REST);
    }
  };

  const writeSlice = (name: SliceName) => {
    const state = store.getState();
    try {
      if (name === 'db') {
        writeText(name, [...serializeDb(state.db)].join(''));
      } else if (name === 'device') {
        const { authToken, ...device } = state.device;
        writeToken(authToken);
        writeText(name, JSON.stringify(device));
      } else {
        writeText(name, JSON.stringify(state[name]));
      }
    } catch (error) {
      report(error, name);
    }
  };

  const writeNext = () => {
    timer = undefined;
    const isDbFree = !dbRun && Date.now() >= dbRestsUntil;
    const name = [...queue].find((changed) => changed !== 'db' || isDbFree);
    if (name) {
      queue.delete(name);
      if (name === 'db') void writeDbInTurns();
      else writeSlice(name);
    }
    schedule();
  };

  const schedule = () => {
    if (queue.size === 0) return;
    // Timers may rest while the app is away, and it may end there.
    if (isAppAway) queueMicrotask(flush);
    else timer ??= setTimeout(writeNext, WRITE_INTERVAL);
  };

  const look = () => {
    if (!isWriting) return;
    const state = store.getState();
    for (const name of PERSISTED_SLICES) {
      if (seen[name] === state[name] || unreadable.has(name)) continue;
      seen[name] = state[name];
      queue.add(name);
    }
    schedule();
  };

  /** Drops the writes that have not begun; answers the slices they were for. */
  const cancelWrites = () => {
    clearTimeout(timer);
    timer = undefined;
    const names = new Set([...queue, ...refused]);
    if (dbRun) names.add('db');
    dbRun = undefined;
    queue.clear();
    refused.clear();
    return names;
  };

  const flush = async () => {
    if (isWriting) for (const name of cancelWrites()) writeSlice(name);
    await Promise.all(writes);
  };

  const readSlices = async () => {
    const slices: StoredSlices = {};
    const entries = await keyValueStorage.multiGet(PERSISTED_SLICES.map(keyOf));
    for (const [index, name] of PERSISTED_SLICES.entries()) {
      const text = entries[index]?.[1];
      if (typeof text !== 'string') continue;
      try {
        const slice = parseSlice(text);
        if (slice) slices[name] = slice;
      } catch (error) {
        unreadable.add(name);
        report(error, name);
      }
    }
    return slices;
  };

  /** The login token lies in the secure storage, or in the clear where an older version wrote it. */
  const readToken = async (device: Partial<DeviceState>) => {
    if (device.authToken) return device.authToken;
    try {
      storedToken = await secureStorage.getItem(AUTH_TOKEN_KEY);
      return storedToken;
    } catch (error) {
      report(error, AUTH_TOKEN_KEY);
      return null;
    }
  };

  return {
    restore: async (apply) => {
      const slices = await readSlices();
      const device = slices.device as Partial<DeviceState> | undefined;
      if (device) slices.device = { ...device, authToken: await readToken(device) };
      apply(slices);
      const state = store.getState();
      for (const name of PERSISTED_SLICES) if (slices[name]) seen[name] = state[name];
      if (device?.authToken) seen.device = undefined;
      isWriting = true;
      look();
      store.subscribe(look);
      onAppStateChange((appState) => {
        isAppAway = appState !== 'active';
        if (isAppAway) void flush();
      });
    },
    flush,
    startAnew: async (reset) => {
      const keys = await getStoredKeys();
      isWriting = false;
      cancelWrites();
      // Both begin at once: an app that ends here comes back with all of its data or with none.
      const removal = keyValueStorage.multiRemove(keys).catch((error) => report(error, 'reset'));
      try {
        await reset();
      } finally {
        unreadable.clear();
        for (const name of PERSISTED_SLICES) seen[name] = undefined;
        isWriting = true;
        look();
      }
      await removal;
      await flush();
    },
  };
}
