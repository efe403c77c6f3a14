import {
  type DatabaseRecord,
  isSameRecord,
  type Schemas,
  toDatabaseRecord,
} from '@/platform/databaseRecords';
import type { Database, DatabaseOptions, Results } from '@/platform/databaseTypes';

export interface StoredRow {
  table: string;
  key: string;
  /** Rows keep the order in which they were created. */
  position: number;
  record: Record<string, unknown>;
}

export type RowChange = Omit<StoredRow, 'record'> & { record: DatabaseRecord | null };

/** Where the rows are kept; what it throws undoes the write. */
export interface DatabaseBackend {
  readonly isClosed: boolean;
  readonly path: string;
  commit: (changes: RowChange[]) => void;
  close: () => void;
}

interface Entry {
  record: DatabaseRecord;
  position: number;
}

interface Listener {
  table: string;
  notify: (database: Database) => void;
}

const listenersOf = new WeakMap<Database, Set<Listener>>();

const compare = (one: unknown, other: unknown) => {
  if (one === other) return 0;
  if (one === null || one === undefined) return -1;
  if (other === null || other === undefined) return 1;
  return one < other ? -1 : 1;
};

/** The tables in memory, written through to the backend with every transaction. */
export function createDatabase(
  options: DatabaseOptions,
  rows: StoredRow[],
  backend: DatabaseBackend,
): Database {
  const schemas: Schemas = new Map(options.schema.map((schema) => [schema.name, schema]));
  const tables = new Map<string, Map<string, Entry>>();
  const origins = new WeakMap<object, { table: string; key: string }>();
  const listeners = new Set<Listener>();
  let lastPosition = 0;
  /** The tables as they were before the open transaction first changed them. */
  let backups: Map<string, Map<string, Entry>> | null = null;
  let changes = new Map<string, RowChange>();

  const assertOpen = () => {
    if (database.isClosed) throw new Error('The database is closed');
  };

  const tableOf = (name: string) => {
    assertOpen();
    const table = tables.get(name);
    if (!table) throw new Error(`Unknown table ${name}`);
    return table;
  };

  const keyOf = (name: string, record: object) => {
    const key = (record as Record<string, unknown>)[schemas.get(name)?.primaryKey as string];
    if (typeof key === 'number') return String(key);
    if (typeof key === 'string') return key;
    throw new TypeError(`A record of ${name} needs its primary key`);
  };

  const put = (name: string, key: string, entry: Entry | null, position: number) => {
    if (!backups) throw new Error('Rows can only be changed inside a write transaction');
    const table = tableOf(name);
    if (!backups.has(name)) backups.set(name, new Map(table));
    if (entry) {
      table.set(key, entry);
      origins.set(entry.record, { table: name, key });
    } else {
      table.delete(key);
    }
    changes.set(JSON.stringify([name, key]), { table: name, key, position, record: entry?.record ?? null });
  };

  const call = (listener: Listener) =>
    queueMicrotask(() => {
      if (listeners.has(listener) && !database.isClosed) listener.notify(database);
    });

  /** `refine` finds the same rows anew for listeners. */
  const makeResults = <Row>(
    name: string,
    rows: readonly Row[],
    refine: (all: Results<Row>) => Results<Row>,
  ): Results<Row> =>
    Object.defineProperties(rows, {
      sorted: {
        value: (field: keyof Row & string, isReverse = false) =>
          makeResults<Row>(
            name,
            [...rows].sort((one, other) => compare(one[field], other[field]) * (isReverse ? -1 : 1)),
            (all) => refine(all).sorted(field, isReverse),
          ),
      },
      addListener: {
        value: (notify: (rows: Results<Row>) => void) => {
          const listener: Listener = {
            table: name,
            notify: (current) => notify(refine(current.objects<Row>(name))),
          };
          listeners.add(listener);
          call(listener);
        },
      },
    }) as Results<Row>;

  const database: Database = {
    get isClosed() {
      return backend.isClosed;
    },
    path: backend.path,
    close: () => backend.close(),
    write: (change) => {
      assertOpen();
      if (backups) return change();
      const before = new Map<string, Map<string, Entry>>();
      backups = before;
      changes = new Map();
      try {
        const result = change();
        if (changes.size > 0) backend.commit([...changes.values()]);
        for (const listener of listeners) if (before.has(listener.table)) call(listener);
        return result;
      } catch (error) {
        for (const [name, table] of before) tables.set(name, table);
        throw error;
      } finally {
        backups = null;
      }
    },
    objects: <Row>(name: string) =>
      makeResults(
        name,
        Array.from(tableOf(name).values(), ({ record }) => record as Row),
        (all) => all,
      ),
    objectForPrimaryKey: <Row>(name: string, key: string) =>
      (tableOf(name).get(String(key))?.record ?? null) as Row | null,
    create: (name, record, mode) => {
      const key = keyOf(name, record);
      const existing = tableOf(name).get(key);
      if (existing && mode !== 'modified') throw new Error(`${name} already has a row with this primary key`);
      const given = Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined));
      const complete = toDatabaseRecord(schemas, name, { ...existing?.record, ...given });
      if (existing && isSameRecord(existing.record, complete)) return;
      const position = existing?.position ?? ++lastPosition;
      put(name, key, { record: complete, position }, position);
    },
    delete: (given) => {
      for (const row of Symbol.iterator in given ? [...given] : [given]) {
        const origin = origins.get(row);
        if (!origin) throw new Error('Only rows of this database can be deleted');
        if (tableOf(origin.table).has(origin.key)) put(origin.table, origin.key, null, 0);
      }
    },
    deleteAll: () => {
      for (const name of tables.keys()) database.delete(database.objects(name));
    },
    removeAllListeners: () => listeners.clear(),
    adoptListeners: (closed) => {
      for (const listener of listenersOf.get(closed) ?? []) {
        listeners.add(listener);
        call(listener);
      }
    },
  };
  listenersOf.set(database, listeners);

  for (const { name, primaryKey } of options.schema) if (primaryKey) tables.set(name, new Map());
  for (const { table, key, position, record } of rows.sort((one, other) => one.position - other.position)) {
    lastPosition = Math.max(lastPosition, position);
    if (!tables.has(table)) continue;
    try {
      const entry = { record: toDatabaseRecord(schemas, table, record, true), position };
      tables.get(table)?.set(key, entry);
      origins.set(entry.record, { table, key });
    } catch (error) {
      options.onError?.(error);
    }
  }
  return database;
}
