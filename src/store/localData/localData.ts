import { Immer } from 'immer';
import { captureException } from '@/base/errorReporter';
import { tryRealm } from '@/store/database/realm';
import { LOCAL_DATA_TABLE } from '@/store/database/schemas';
import { mendValue } from '@/store/persistence/mendStored';
import type { LocalDataState, RootState } from '@/store/state';
import { dispatch, storeAccessor } from '@/store/storeAccessor';

export const DB_LOCAL_DATA_SYNC_REDUCE = 'DB_LOCAL_DATA_SYNC_REDUCE';

interface LocalDataRow {
  key: string;
  data: string;
}

export interface LocalDataRecord<Value> {
  readonly key: string;
  readonly default: Value;
  /** The stored value, read from the database now, else the default. */
  get: () => Value;
  /** The stored value, or null without one. */
  getOrigin: () => Value | null;
  upsert: (value: Value) => boolean;
  remove: () => boolean;
}

export interface SyncedLocalState<Value> {
  /** The mirrored value of the given or current store state, else the default. */
  get: (state?: Pick<RootState, 'localData'>) => Value;
  /** Stores a value, the result of a function of the current one, or without argument the default. */
  set: (value?: Value | ((current: Value) => Value)) => boolean;
  /** Like `set`, but a function changes a working copy of the current value in place. */
  immerSet: (change: Value | ((draft: Value) => void)) => boolean;
  remove: () => boolean;
}

/** Values stay unfrozen, since defaults and stored values pass through it. */
const { produce } = new Immer({ autoFreeze: false });

export const getDbLocalData = (key: string) =>
  tryRealm((realm) => {
    const row = realm.objectForPrimaryKey<LocalDataRow>(LOCAL_DATA_TABLE, key);
    return row ? { key: row.key, data: row.data } : null;
  });

export const upsertDbLocalData = (row: LocalDataRow) =>
  tryRealm((realm) => realm.write(() => realm.create(LOCAL_DATA_TABLE, row, 'modified')));

export const removeDbLocalData = (key: string) =>
  tryRealm((realm) =>
    realm.write(() => {
      const row = realm.objectForPrimaryKey<LocalDataRow>(LOCAL_DATA_TABLE, key);
      if (row) realm.delete(row);
    }),
  );

export const clearDbLocalData = () =>
  tryRealm((realm) => realm.write(() => realm.delete(realm.objects(LOCAL_DATA_TABLE))));

/** The value of a row; one that cannot be read is reported and counts as not set. */
const parseRow = ({ key, data }: LocalDataRow): unknown => {
  try {
    return JSON.parse(data);
  } catch (error) {
    captureException(error, { tags: { category: 'realm' }, extras: { key } });
    return undefined;
  }
};

export const getLocalData = () =>
  tryRealm((realm) => {
    const values: LocalDataState = {};
    for (const row of realm.objects<LocalDataRow>(LOCAL_DATA_TABLE)) {
      const value = parseRow(row);
      if (value !== undefined) values[row.key] = value;
    }
    return values;
  });

export const syncDBToReduce = (key: string, value?: unknown) => ({
  type: DB_LOCAL_DATA_SYNC_REDUCE,
  payload: { key, value },
});

/** Declares a LocalData key. `default` is read on first use, so a getter can put off what is costly to make. */
export function makeLocalData<Value>(declaration: {
  key: string;
  readonly default: Value;
}): LocalDataRecord<Value> {
  const { key } = declaration;
  let defaultValue: { value: Value } | undefined;

  const getOrigin = () => {
    const [, row] = getDbLocalData(key);
    return row ? ((parseRow(row) ?? null) as Value | null) : null;
  };

  const record: LocalDataRecord<Value> = {
    key,
    get default() {
      defaultValue ??= { value: declaration.default };
      return defaultValue.value;
    },
    get() {
      const [, row] = getDbLocalData(key);
      return mendValue((row && parseRow(row)) ?? record.default, record.default);
    },
    getOrigin,
    upsert: (value) => upsertDbLocalData({ key, data: JSON.stringify(value) })[0],
    remove: () => removeDbLocalData(key)[0],
  };
  return record;
}

const isFunction = (value: unknown): value is (argument: unknown) => unknown => typeof value === 'function';

/** A value that had to be mended stays the same one as long as the stored one does. */
const mended = new WeakMap<object, unknown>();

function mendOnce<Value>(stored: unknown, fallback: Value): Value {
  if (typeof stored !== 'object' || stored === null) return mendValue(stored, fallback);
  if (!mended.has(stored)) mended.set(stored, mendValue(stored, fallback));
  return mended.get(stored) as Value;
}

/** Mirrors a declared key into the `localData` slice: the database is written first, the store second. */
export function makeSyncRedux<Value>(record: LocalDataRecord<Value>): SyncedLocalState<Value> {
  const get: SyncedLocalState<Value>['get'] = (state = storeAccessor.getState()) => {
    return mendOnce(state?.localData?.[record.key] ?? record.default, record.default);
  };

  const set: SyncedLocalState<Value>['set'] = (given) => {
    const result = isFunction(given) ? (given(get()) as Value) : given;
    const value = result === undefined ? record.default : (result as Value);
    if (!record.upsert(value)) return false;
    dispatch(syncDBToReduce(record.key, value));
    return true;
  };

  return {
    get,
    set,
    immerSet: (change) => {
      if (!isFunction(change)) return set(change as Value);
      return set(
        produce(get(), (draft) => {
          change(draft);
        }),
      );
    },
    remove: () => {
      if (!record.remove()) return false;
      dispatch(syncDBToReduce(record.key));
      return true;
    },
  };
}
