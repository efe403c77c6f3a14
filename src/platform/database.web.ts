import { openDB } from 'idb';
import { createDatabase, type RowChange, type StoredRow } from '@/platform/databaseEngine';
import type { Database, DatabaseOptions } from '@/platform/databaseTypes';

const DATABASE_NAME = 'velmora';
const STORE_NAME = 'rows';
const RETRY_PAUSE = 2000;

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

  /** The last change of each row that may not have reached the disk; every write takes them along. */
  const unsaved = new Map<string, RowChange>();
  let retryTimer: ReturnType<typeof setTimeout> | undefined;

  const commit = (changes: RowChange[]) => {
    const transaction = connection.transaction(STORE_NAME, 'readwrite');
    for (const change of changes) unsaved.set(JSON.stringify([change.table, change.key]), change);
    const sent = [...unsaved];
    const requests = sent.map(([, { table, key, position, record }]) =>
      record
        ? transaction.store.put({ table, key, position, record }, [table, key])
        : transaction.store.delete([table, key]),
    );
    // Committing now lets the write end even when the page goes away before its requests are answered.
    transaction.commit();
    Promise.all([...requests, transaction.done]).then(
      () => {
        for (const [row, change] of sent) if (unsaved.get(row) === change) unsaved.delete(row);
      },
      (error) => {
        options.onError?.(error);
        clearTimeout(retryTimer);
        retryTimer = setTimeout(() => {
          if (!isClosed && unsaved.size > 0) commit([]);
        }, RETRY_PAUSE);
      },
    );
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
