import { captureException } from '@/base/errorReporter';
import { keyValueStorage } from '@/platform/keyValueStorage';
import type { RootState } from '@/store/state';
import { serializeDb } from './serialize';

const KEY_PREFIX = 'reduxPersist:';

export const PERSISTED_SLICES = [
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

export type SliceName = (typeof PERSISTED_SLICES)[number];
export type StoredSlices = Partial<Record<SliceName, object>>;
export type SliceTexts = Map<SliceName, string>;

const keyOf = (name: string) => `${KEY_PREFIX}${name}`;

export const reportEntry = (error: unknown, entry: string) =>
  captureException(error, { tags: { category: 'persistence' }, extras: { entry } });

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * A row that is missing or empty must not lock the others; the table notes what it has lost. Where the list of ids
 * is damaged, rows that it lacks come back.
 */
const withoutGaps = (db: object) =>
  Object.fromEntries(
    Object.entries(db).flatMap(([name, table]) => {
      const { items, itemsById } = table ?? {};
      if (!Array.isArray(items) || !isRecord(itemsById)) return [];
      const isSound = (id: string) => isRecord(itemsById[id]) && typeof itemsById[id].id === 'string';
      const lost = items.filter((id) => !isSound(id));
      if (lost.length === 0) return [[name, { ...table, meta: {} }]];
      const unlisted = Object.keys(itemsById).filter((id) => !items.includes(id) && isSound(id));
      return [[name, { ...table, items: [...items.filter(isSound), ...unlisted], meta: { lost } }]];
    }),
  );

const parseSlice = (name: SliceName, text: string): object | null => {
  const slice: unknown = JSON.parse(text);
  if (typeof slice !== 'object') throw new TypeError('A stored slice must be an object');
  return slice && name === 'db' ? withoutGaps(slice) : slice;
};

export async function readSlices(): Promise<StoredSlices> {
  const slices: StoredSlices = {};
  const entries = await keyValueStorage.multiGet(PERSISTED_SLICES.map(keyOf));
  for (const [index, name] of PERSISTED_SLICES.entries()) {
    const text = entries[index]?.[1];
    if (typeof text !== 'string') continue;
    try {
      const slice = parseSlice(name, text);
      if (slice) slices[name] = slice;
    } catch (error) {
      reportEntry(error, name);
      // Kept beside it, so that what the user does from now on can be stored.
      await keyValueStorage.setItem(`${keyOf(name)}.damaged`, text);
    }
  }
  return slices;
}

/** The login token has a place of its own. */
function serialize(state: RootState, name: SliceName): Iterable<string> {
  if (name === 'db') return serializeDb(state.db);
  if (name !== 'device') return [JSON.stringify(state[name])];
  const { authToken: _, ...device } = state.device;
  return [JSON.stringify(device)];
}

/** Makes the texts of one moment, and can pause after each piece. */
export function* makeTexts(state: RootState, names: Iterable<SliceName>): Generator<void, SliceTexts> {
  const texts: SliceTexts = new Map();
  for (const name of names) {
    try {
      const pieces: string[] = [];
      for (const piece of serialize(state, name)) {
        pieces.push(piece);
        yield;
      }
      texts.set(name, pieces.join(''));
    } catch (error) {
      reportEntry(error, name);
    }
  }
  return texts;
}

/** All or none are stored: an identity without its wallets would be worth nothing. */
export const writeTexts = (texts: SliceTexts): Promise<void> =>
  keyValueStorage.multiSet(Array.from(texts, ([name, text]) => [keyOf(name), text]));

/** The keys of all slices, also those that older versions have stored. */
export const getStoredKeys = async (): Promise<string[]> =>
  (await keyValueStorage.getAllKeys()).filter((key) => key.startsWith(KEY_PREFIX));

export const getSliceKeys = (): string[] => PERSISTED_SLICES.map(keyOf);
