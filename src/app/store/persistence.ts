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
  /** Writes all changed slices now. */
  flush: () => Promise<void>;
  /** Lets slices whose entry could not be read be written again, and drops the entries of older versions. */
  startAnew: () => Promise<void>;
}

export const removeStoredSlices = async () => {
  const keys = await keyValueStorage.getAllKeys();
  await keyValueStorage.multiRemove(keys.filter((key) => key.startsWith(KEY_PREFIX)));
  await secureStorage.removeItem(AUTH_TOKEN_KEY);
};

/** Keeps the persisted slices of a store in the key-value storage. */
export function makePersistence(store: Pick<Store<RootState>, 'getState' | 'subscribe'>): Persistence {
  /** The slices as they were when last looked at. */
  const seen: Partial<Record<SliceName, unknown>> = {};
  const queue = new Set<SliceName>();
  const unreadable = new Set<SliceName>();
  const writes = new Map<string, Promise<void>>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** Changes when a text of `db` in the making has been overtaken. */
  let dbRun = 0;
  let isDbRunning = false;
  let storedToken: string | null | undefined;

  /** Writes of one entry follow each other; a failed one waits for the next change. */
  const write = (entry: string, run: () => Promise<void>) => {
    const previous = writes.get(entry);
    const current = (previous ? previous.then(run) : run())
      .catch((error) => report(error, entry))
      .finally(() => {
        if (writes.get(entry) === current) writes.delete(entry);
      });
    writes.set(entry, current);
  };

  const writeText = (name: SliceName, text: string) =>
    write(name, () => keyValueStorage.setItem(keyOf(name), text));

  const writeToken = (token: string | null) => {
    if (token === storedToken) return;
    storedToken = token;
    write(AUTH_TOKEN_KEY, () =>
      token ? secureStorage.setItem(AUTH_TOKEN_KEY, token) : secureStorage.removeItem(AUTH_TOKEN_KEY),
    );
  };

  const writeDb = async () => {
    const run = dbRun;
    isDbRunning = true;
    const text = await joinInTurns(serializeDb(store.getState().db), () => run !== dbRun);
    if (text === null || run !== dbRun) return;
    isDbRunning = false;
    writeText('db', text);
  };

  const writeSlice = (name: SliceName, isUrgent: boolean) => {
    queue.delete(name);
    const state = store.getState();
    if (name === 'db') {
      if (isUrgent) writeText(name, [...serializeDb(state.db)].join(''));
      else writeDb().catch((error) => report(error, name));
    } else if (name === 'device') {
      const { authToken, ...device } = state.device;
      writeToken(authToken);
      writeText(name, JSON.stringify(device));
    } else {
      writeText(name, JSON.stringify(state[name]));
    }
  };

  const writeNext = () => {
    timer = undefined;
    const name = [...queue].find((changed) => changed !== 'db' || !isDbRunning);
    if (name) writeSlice(name, false);
    schedule();
  };

  const schedule = () => {
    if (queue.size > 0) timer ??= setTimeout(writeNext, WRITE_INTERVAL);
  };

  const look = () => {
    const state = store.getState();
    for (const name of PERSISTED_SLICES) {
      if (seen[name] === state[name] || unreadable.has(name)) continue;
      seen[name] = state[name];
      queue.add(name);
    }
    schedule();
  };

  const flush = async () => {
    clearTimeout(timer);
    timer = undefined;
    if (isDbRunning) {
      dbRun++;
      isDbRunning = false;
      queue.add('db');
    }
    for (const name of [...queue]) writeSlice(name, true);
    await Promise.all(writes.values());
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
      look();
      store.subscribe(look);
      onAppStateChange((appState) => {
        if (appState !== 'active') void flush();
      });
    },
    flush,
    startAnew: async () => {
      unreadable.clear();
      look();
      const keys = await keyValueStorage.getAllKeys();
      const current = new Set(PERSISTED_SLICES.map(keyOf));
      await keyValueStorage.multiRemove(
        keys.filter((key) => key.startsWith(KEY_PREFIX) && !current.has(key)),
      );
    },
  };
}
