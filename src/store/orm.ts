import type { UnknownAction } from 'redux';
import { models } from '@/store/models/models';
import { openSession, type Read, type Session } from '@/store/session';
import { type DbState, EMPTY_TABLE, type ModelName, type ModelRecords } from '@/store/tables';

const EMPTY_STATE: DbState = {
  Chain: EMPTY_TABLE,
  Wallet: EMPTY_TABLE,
  AssetToken: EMPTY_TABLE,
  Tx: EMPTY_TABLE,
  Contact: EMPTY_TABLE,
  AllowancePending: EMPTY_TABLE,
};
const MODEL_NAMES = Object.keys(EMPTY_STATE) as ModelName[];

type Defaults = { [Name in ModelName]: () => Partial<ModelRecords[Name]> };

let knownDefaults: Defaults | undefined;

const defaults = () => {
  knownDefaults ??= Object.fromEntries(MODEL_NAMES.map((name) => [name, models[name].defaults])) as Defaults;
  return knownDefaults;
};

/** The registry of the object tables that make up the `db` slice. */
export const orm = {
  getEmptyState: (): DbState => ({ ...EMPTY_STATE }),

  /** Yields a new state and leaves the given one as it is. */
  session: (db: DbState, onRead?: (read: Read) => void): Session =>
    openSession(db, { defaults: defaults(), onRead }),

  /** Writes into the given state object. */
  mutableSession: (db: DbState): Session => openSession(db, { defaults: defaults(), isMutable: true }),

  reducer: (db: DbState | undefined, action: UnknownAction): DbState => {
    const state = db ?? orm.getEmptyState();
    const handlers = MODEL_NAMES.flatMap((name) => {
      const { reducers } = models[name];
      return Object.hasOwn(reducers, action.type) ? [reducers[action.type]] : [];
    });
    if (handlers.length === 0) return state;
    const session = orm.session(state);
    for (const handle of handlers) handle?.(session, action.payload as never);
    return session.state;
  },
};
