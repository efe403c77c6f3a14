import type { Store } from 'redux';
import { captureException } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { onAppStateChange } from '@/platform/appState';
import { keyValueStorage } from '@/platform/keyValueStorage';
import { secureStorage } from '@/platform/secureStorage';
import { serializeDb } from '@/store/serialize';
import type { DeviceState, RootState } from '@/store/state';

/** Emitted when the device begins to refuse writes. */
export const STORAGE_REFUSED_EVENT = 'Store/Refused';

const KEY_PREFIX = 'reduxPersist:';
const AUTH_TOKEN_KEY = 'authToken';
const WRITE_INTERVAL = 100;
/** Longest time in milliseconds for which turning slices into text holds up the screen. */
const MAX_PAUSE = 8;
/** After a write, `db` rests so many times longer than that took, so that a large one doesn't keep the device busy. */
const REST_FACTOR = 20;
const MAX_REST = 3000;
const RETRY_PAUSE = 2000;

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

/** What the user has made: it is stored at once, while what servers and chains tell again may wait. */
const getOwnData = ({ identity, wallet, device, db }: RootState): unknown[] => [
  identity,
  wallet,
  device,
  db.Wallet,
  db.Contact,
  db.Tx.items,
];

const report = (error: unknown, entry: string) =>
  captureException(error, { tags: { category: 'persistence' }, extras: { entry } });

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A row that is missing must not lock the others. */
const withoutGaps = (db: object) =>
  Object.fromEntries(
    Object.entries(db).flatMap(([name, table]) => {
      const { items, itemsById } = table ?? {};
      if (!Array.isArray(items) || !isRecord(itemsById)) return [];
      return [[name, { ...table, items: items.filter((id) => isRecord(itemsById[id])) }]];
    }),
  );

const parseSlice = (name: SliceName, text: string): object | null => {
  const slice: unknown = JSON.parse(text);
  if (typeof slice !== 'object') throw new TypeError('A stored slice must be an object');
  return slice && name === 'db' ? withoutGaps(slice) : slice;
};

const nextTurn = () => new Promise((resolve) => setTimeout(resolve));

type Texts = Map<SliceName, string>;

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
  let seenOwnData: unknown[] = [];
  const queue = new Set<SliceName>();
  let isUrgent = false;
  /** From a write that the device has refused to one that stores everything. */
  let isRefusing = false;
  const writes = new Set<Promise<void>>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isWriting = false;
  let isAppAway = false;
  /** The slices whose texts are being made. */
  let run: SliceName[] | undefined;
  let dbRestsUntil = 0;
  let storedToken: string | null | undefined;
  let tokenWrite = Promise.resolve();

  const follow = (write: Promise<void>) => {
    writes.add(write);
    void write.finally(() => writes.delete(write));
  };

  const refuse = (names: SliceName[], error: unknown) => {
    if (!isRefusing) eventBus.emit(STORAGE_REFUSED_EVENT);
    isRefusing = true;
    for (const name of names) queue.add(name);
    report(error, names.join());
    schedule();
  };

  /** All or none are stored: an identity without its wallets would be worth nothing. */
  const writeTexts = (texts: Texts) => {
    if (texts.size === 0) return;
    const names = [...texts.keys()];
    const entries = Array.from(texts, ([name, text]): [string, string] => [keyOf(name), text]);
    const isRetry = isRefusing;
    follow(
      keyValueStorage.multiSet(entries).then(
        () => {
          // One that began before the refusal says nothing about what was refused.
          if (isRetry) isRefusing = false;
        },
        (error) => refuse(names, error),
      ),
    );
  };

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

  const serialize = (state: RootState, name: SliceName): Iterable<string> => {
    if (name === 'db') return serializeDb(state.db);
    if (name !== 'device') return [JSON.stringify(state[name])];
    const { authToken, ...device } = state.device;
    writeToken(authToken);
    return [JSON.stringify(device)];
  };

  /** Makes the texts of one moment, and can pause after each piece. */
  function* makeTexts(names: Iterable<SliceName>): Generator<void, Texts> {
    const state = store.getState();
    const texts: Texts = new Map();
    for (const name of names) {
      try {
        const pieces: string[] = [];
        for (const piece of serialize(state, name)) {
          pieces.push(piece);
          yield;
        }
        texts.set(name, pieces.join(''));
      } catch (error) {
        report(error, name);
      }
    }
    return texts;
  }

  const writeNow = (names: Iterable<SliceName>) => {
    const work = makeTexts(names);
    let step = work.next();
    while (!step.done) step = work.next();
    writeTexts(step.value);
  };

  /** Leaves the screen its turns. */
  const writeInTurns = async (names: SliceName[]) => {
    run = names;
    const start = performance.now();
    let turnStart = start;
    const work = makeTexts(names);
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
    writeTexts(step.value);
    const end = performance.now();
    if (names.includes('db')) dbRestsUntil = end + Math.min((end - start) * REST_FACTOR, MAX_REST);
    schedule();
  };

  const writeNext = () => {
    timer = undefined;
    // What is queued meanwhile goes on when the run has ended.
    if (run) return;
    if (isUrgent || isRefusing) return void writeInTurns([...cancelWrites()]);
    const isDbFree = performance.now() >= dbRestsUntil;
    const name = [...queue].find((changed) => changed !== 'db' || isDbFree);
    if (!name) return schedule();
    queue.delete(name);
    void writeInTurns([name]);
  };

  const schedule = () => {
    if (!isWriting || queue.size === 0) return;
    if (isRefusing) timer ??= setTimeout(writeNext, RETRY_PAUSE);
    // Timers may rest while the app is away, and it may end there.
    else if (isAppAway) queueMicrotask(writeAll);
    else timer ??= setTimeout(writeNext, isUrgent ? 0 : WRITE_INTERVAL);
  };

  const look = () => {
    if (!isWriting) return;
    const state = store.getState();
    for (const name of PERSISTED_SLICES) {
      if (seen[name] === state[name]) continue;
      seen[name] = state[name];
      queue.add(name);
    }
    const ownData = getOwnData(state);
    if (!isUrgent && ownData.some((part, index) => part !== seenOwnData[index])) {
      isUrgent = true;
      clearTimeout(timer);
      timer = undefined;
    }
    seenOwnData = ownData;
    schedule();
  };

  /** Drops the writes that have not begun; answers the slices they were for. */
  const cancelWrites = () => {
    clearTimeout(timer);
    timer = undefined;
    const names = new Set([...queue, ...(run ?? [])]);
    run = undefined;
    isUrgent = false;
    queue.clear();
    return names;
  };

  const writeAll = () => {
    if (isWriting) writeNow(cancelWrites());
  };

  const flush = async () => {
    writeAll();
    await Promise.all(writes);
    if (isRefusing) throw new Error('The device refuses to store changes');
  };

  const readSlices = async () => {
    const slices: StoredSlices = {};
    const entries = await keyValueStorage.multiGet(PERSISTED_SLICES.map(keyOf));
    for (const [index, name] of PERSISTED_SLICES.entries()) {
      const text = entries[index]?.[1];
      if (typeof text !== 'string') continue;
      try {
        const slice = parseSlice(name, text);
        if (slice) slices[name] = slice;
      } catch (error) {
        report(error, name);
        // Kept beside it, so that what the user does from now on can be stored.
        await keyValueStorage.setItem(`${keyOf(name)}.damaged`, text);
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
      seenOwnData = getOwnData(state);
      isWriting = true;
      look();
      store.subscribe(look);
      onAppStateChange((appState) => {
        isAppAway = appState !== 'active';
        if (isAppAway) writeAll();
      });
    },
    flush,
    startAnew: async (reset) => {
      const keys = [...(await getStoredKeys()), ...PERSISTED_SLICES.map(keyOf)];
      isWriting = false;
      cancelWrites();
      // Both begin at once: an app that ends here comes back with all of its data or with none.
      const removal = keyValueStorage.multiRemove(keys).catch((error) => report(error, 'reset'));
      try {
        await reset();
      } finally {
        for (const name of PERSISTED_SLICES) seen[name] = undefined;
        isWriting = true;
        look();
      }
      await removal;
      writeAll();
      await Promise.all(writes);
    },
  };
}
