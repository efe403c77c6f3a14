import { defaults } from '@/store/models/defaults';
import { openSession, type Read, type Session } from '@/store/session';
import { type DbState, EMPTY_TABLE } from '@/store/tables';

const EMPTY_STATE: DbState = {
  Chain: EMPTY_TABLE,
  Wallet: EMPTY_TABLE,
  AssetToken: EMPTY_TABLE,
  Tx: EMPTY_TABLE,
  Contact: EMPTY_TABLE,
  AllowancePending: EMPTY_TABLE,
};

/** The registry of the object tables that make up the `db` slice. */
export const orm = {
  getEmptyState: (): DbState => ({ ...EMPTY_STATE }),

  /** Yields a new state and leaves the given one as it is. */
  session: (db: DbState, onRead?: (read: Read) => void): Session => openSession(db, { defaults, onRead }),

  /** Writes into the given state object. */
  mutableSession: (db: DbState): Session => openSession(db, { defaults, isMutable: true }),
};
