import {
  createSelector,
  type GetParamsFromSelectors,
  type SelectorArray,
  type SelectorResultArray,
  weakMapMemoize,
} from 'reselect';
import { orm } from '@/store/orm';
import { type Read, type Session, versionOf } from '@/store/session';
import type { RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import type { DbState } from '@/store/tables';

/**
 * A selector over the current store state. It also takes the state as first argument, so that it can be
 * handed to `useSelector` or serve as an input of another selector.
 */
export interface StoreSelector<Args extends unknown[], Result> {
  (...args: Args): Result;
  (state: RootState, ...args: Args): Result;
}

type Inputs = SelectorArray<RootState>;

/** A selector remembers the results for this many different inputs before it starts anew. */
const MAX_RESULTS = 1000;

function isRootState(value: unknown): value is RootState {
  return typeof value === 'object' && value !== null && 'db' in value && 'localData' in value;
}

/** Calls with the state, the given one or the current one, before the caller's arguments. */
function withState<Args extends unknown[], Result>(
  select: (state: RootState, ...args: Args) => Result,
): StoreSelector<Args, Result> {
  return (...args: unknown[]) =>
    isRootState(args[0])
      ? select(...(args as [RootState, ...Args]))
      : select(storeAccessor.getState(), ...(args as Args));
}

/** Makes a memoised selector of input functions, each called with (state, ...arguments), and a result function. */
export function newSelector<Selectors extends Inputs, Result>(
  ...functions: [...inputs: Selectors, select: (...results: SelectorResultArray<Selectors>) => Result]
): StoreSelector<GetParamsFromSelectors<Selectors>, Result> {
  const selector = createSelector(
    functions.slice(0, -1) as ((state: RootState, ...args: unknown[]) => unknown)[],
    functions.at(-1) as (...results: unknown[]) => Result,
    { devModeChecks: { identityFunctionCheck: 'never', inputStabilityCheck: 'never' } },
  );

  return withState((state, ...args) => {
    if (selector.memoizedResultFunc.resultsCount() > MAX_RESULTS) {
      selector.memoizedResultFunc.clearCache();
      selector.clearCache();
    }
    return selector(state, ...args);
  });
}

interface Memo<Result> {
  dbVersion: number;
  reads: { read: Read; seen: readonly unknown[] }[];
  result: Result;
}

/** Beyond this many reads a selector follows the `db` slice as a whole. */
const MAX_READS = 200;

const isSameList = (one: readonly unknown[], other: readonly unknown[]) =>
  one.length === other.length && one.every((value, index) => Object.is(value, other[index]));

const followDb: Read = (db) => [versionOf(db)];

/**
 * The memoised selector of the object tables: the result function receives a session over the `db` state
 * and the inputs. It runs again when an input or something that it has read has changed.
 */
export function OrmCreateSelector<Values extends unknown[], Result>(
  select: (session: Session, ...values: Values) => Result,
): (db: DbState, ...values: Values) => Result {
  const memos = weakMapMemoize((..._values: unknown[]): { memo?: Memo<Result> } => ({}));

  return (db, ...values) => {
    if (memos.resultsCount() > MAX_RESULTS) memos.clearCache();
    const entry = memos(...values);
    const dbVersion = versionOf(db);
    const { memo } = entry;
    if (memo) {
      if (memo.dbVersion === dbVersion || memo.reads.every(({ read, seen }) => isSameList(read(db), seen))) {
        memo.dbVersion = dbVersion;
        return memo.result;
      }
    }
    const reads = new Set<Read>();
    const result = select(
      orm.session(db, (read) => reads.add(read)),
      ...values,
    );
    const followed = reads.size > MAX_READS ? [followDb] : [...reads];
    entry.memo = { dbVersion, result, reads: followed.map((read) => ({ read, seen: read(db) })) };
    return result;
  };
}

/** As `newSelector`, for the object tables: the last function receives a session before its other arguments. */
export function newSessionSelector<Args extends unknown[], Result>(
  select: (session: Session, ...args: Args) => Result,
): StoreSelector<Args, Result>;
export function newSessionSelector<Selectors extends Inputs, Result>(
  ...functions: [
    ...inputs: Selectors,
    select: (session: Session, ...results: SelectorResultArray<Selectors>) => Result,
  ]
): StoreSelector<GetParamsFromSelectors<Selectors>, Result>;
export function newSessionSelector(...functions: ((...args: never[]) => unknown)[]) {
  const inputs = functions.slice(0, -1) as ((state: RootState, ...args: unknown[]) => unknown)[];
  const selector = OrmCreateSelector(functions.at(-1) as (session: Session, ...values: unknown[]) => unknown);

  return withState((state: RootState, ...args: unknown[]) =>
    selector(state.db, ...(inputs.length > 0 ? inputs.map((input) => input(state, ...args)) : args)),
  );
}
