/*
 * Keeps the records of all tables as JSON text in a single SQLite table, told apart by table name
 * and key. Opening reads every row into memory and hands the readable ones to `createDatabase`,
 * together with the functions that write changes to the file and close it.
 */
import { openDatabaseAsync } from 'expo-sqlite';
import { createDatabase, type RowChange, type StoredRow } from '@/platform/databaseEngine';
import type { Database, DatabaseOptions } from '@/platform/databaseTypes';

const FILE_NAME = 'velmora.db';

/**
 * The upsert below relies on this primary key: its ON CONFLICT clause needs a unique constraint on
 * the same two columns.
 */
const CREATE_TABLE = `
  PRAGMA journal_mode = WAL;
  CREATE TABLE IF NOT EXISTS records (
    tableName TEXT NOT NULL,
    recordKey TEXT NOT NULL,
    position INTEGER NOT NULL,
    record TEXT NOT NULL,
    PRIMARY KEY (tableName, recordKey)
  );`;

interface SqlRow {
  tableName: string;
  recordKey: string;
  position: number;
  record: string;
}

/** Opens the database kept by SQLite: a write has reached the file when it returns. */
export async function openDatabase(options: DatabaseOptions): Promise<Database> {
  const connection = await openDatabaseAsync(FILE_NAME);
  await connection.execAsync(CREATE_TABLE);
  // SQLite looks the table up when it prepares a statement, so this has to follow its creation.
  const upsert = connection.prepareSync(
    `INSERT INTO records (tableName, recordKey, position, record) VALUES ($table, $key, $position, $record)
     ON CONFLICT (tableName, recordKey) DO UPDATE SET position = excluded.position, record = excluded.record`,
  );
  const remove = connection.prepareSync('DELETE FROM records WHERE tableName = $table AND recordKey = $key');
  let isClosed = false;

  // The changes share a transaction: if one of them throws, none is kept.
  const commit = (changes: RowChange[]) =>
    connection.withTransactionSync(() => {
      for (const { table, key, position, record } of changes) {
        // A change without a record deletes the row.
        if (record) {
          upsert.executeSync({
            $table: table,
            $key: key,
            $position: position,
            $record: JSON.stringify(record),
          });
        } else {
          remove.executeSync({ $table: table, $key: key });
        }
      }
    });

  const close = () => {
    if (isClosed) return;
    isClosed = true;
    // Statements are finalized before the connection they belong to is closed.
    upsert.finalizeSync();
    remove.finalizeSync();
    connection.closeSync();
  };

  const rows: StoredRow[] = [];
  for (const row of await connection.getAllAsync<SqlRow>('SELECT * FROM records')) {
    // A row that cannot be parsed is reported and left out, so it does not keep the others from
    // loading; it stays in the file.
    try {
      rows.push({
        table: row.tableName,
        key: row.recordKey,
        position: row.position,
        record: JSON.parse(row.record),
      });
    } catch (error) {
      options.onError?.(error);
    }
  }
  return createDatabase(options, rows, {
    // A getter, because a plain property would keep the false it had at this moment.
    get isClosed() {
      return isClosed;
    },
    path: connection.databasePath,
    commit,
    close,
  });
}
