import { openDB } from 'idb';
import { createDatabase, type RowChange, type StoredRow } from '@/platform/databaseEngine';
import type { Database, DatabaseOptions } from '@/platform/databaseTypes';

const DATABASE_NAME = 'velmora';
const STORE_NAME = 'rows';

/** Opens the database kept by IndexedDB: each write starts its own transaction there at once. */
export async function openDatabase(options: DatabaseOptions): Promise<Database> {
  let isClosed = false;
  const connection = await openDB(DATABASE_NAME, options.schemaVersion, {
    upgrade: (database) => {
      if (!database.objectStoreNames.contains(STORE_NAME)) database.createObjectStore(STORE_NAME);
    },
    blocking: () => close(),
    terminated: () => {
      isClosed = true;
    },
  });
  const close = () => {
    isClosed = true;
    connection.close();
  };

  const commit = (changes: RowChange[]) => {
    const transaction = connection.transaction(STORE_NAME, 'readwrite');
    const requests = changes.map(({ table, key, position, record }) =>
      record
        ? transaction.store.put({ table, key, position, record }, [table, key])
        : transaction.store.delete([table, key]),
    );
    // Committing now lets the write end even when the page goes away before its requests are answered.
    transaction.commit();
    Promise.all([...requests, transaction.done]).catch((error) => options.onError?.(error));
  };

  const rows: StoredRow[] = await connection.getAll(STORE_NAME);
  return createDatabase(options, rows, {
    get isClosed() {
      return isClosed;
    },
    path: `indexeddb:${DATABASE_NAME}`,
    commit,
    close,
  });
}
