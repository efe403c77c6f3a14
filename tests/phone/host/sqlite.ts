import initSqlJs, { type Database, type Statement } from 'sql.js';
import type { HostCalls, SqlRow } from '../protocol';

const SQL = await initSqlJs();

/** What lies on the phone's disk, by path; outlives the app's process. */
export class Disk {
  readonly #files = new Map<string, { db: Database; writer?: number }>();
  open(path: string) {
    const file = this.#files.get(path) ?? { db: new SQL.Database() };
    this.#files.set(path, file);
    return file;
  }
  find(name: string): Database {
    const path = [...this.#files.keys()].find((one) => one.endsWith(name));
    if (!path) throw new Error(`The phone has no ${name}`);
    return this.open(path).db;
  }
  /** No process holds a lock any more. */
  unlock(): void {
    for (const file of this.#files.values()) file.writer = undefined;
  }
}

const WRITES = /^\s*(begin|insert|delete|update|replace|create|drop|alter|pragma user_version\s*=)/i;

type File = ReturnType<Disk['open']>;
type SqlCalls = Pick<HostCalls, Extract<keyof HostCalls, `sql${string}`>>;

const toRow = (values: ReturnType<Statement['get']>): SqlRow =>
  values.map((value) => (value instanceof Uint8Array ? Buffer.from(value).toString('base64') : value));

export function serveSqlite(disk: Disk): SqlCalls {
  const connections = new Map<number, File>();
  const statements = new Map<number, { statement: Statement; connection: number; source: string }>();
  let lastHandle = 0;

  const get = <Item>(items: Map<number, Item>, handle: number): Item => {
    const item = items.get(handle);
    if (!item) throw new Error('Access to closed resource');
    return item;
  };
  /** One connection at a time writes. */
  function enter(connection: number, source: string): File {
    const file = get(connections, connection);
    if (file.writer !== undefined && file.writer !== connection && WRITES.test(source))
      throw new Error('Error code 5: database is locked');
    return file;
  }
  const add = <Item>(items: Map<number, Item>, item: Item): number => {
    lastHandle += 1;
    items.set(lastHandle, item);
    return lastHandle;
  };
  const statementOf = (handle: number) => get(statements, handle).statement;

  return {
    sqlOpen: (path) => add(connections, disk.open(path)),
    sqlClose: (connection) => void connections.delete(connection),
    sqlInTransaction: (connection) => get(connections, connection).writer === connection,
    sqlExec(connection, source) {
      const file = enter(connection, source);
      if (/^\s*begin/i.test(source)) file.writer = connection;
      file.db.run(source);
      if (/^\s*(commit|rollback|end)/i.test(source)) file.writer = undefined;
    },
    sqlPrepare: (connection, source) =>
      add(statements, { statement: get(connections, connection).db.prepare(source), connection, source }),
    sqlRun(handle, values) {
      const { statement, connection, source } = get(statements, handle);
      const { db } = enter(connection, source);
      statement.reset();
      statement.bind(values);
      const first = statement.step() ? toRow(statement.get()) : [];
      const lastInsertRowId = Number(db.exec('SELECT last_insert_rowid()')[0]?.values[0]?.[0]);
      return { first, changes: db.getRowsModified(), lastInsertRowId };
    },
    sqlStep: (handle) => (statementOf(handle).step() ? toRow(statementOf(handle).get()) : null),
    sqlAll(handle) {
      const rows: SqlRow[] = [];
      while (statementOf(handle).step()) rows.push(toRow(statementOf(handle).get()));
      return rows;
    },
    sqlReset: (handle) => void statementOf(handle).reset(),
    sqlColumns: (handle) => statementOf(handle).getColumnNames(),
    sqlFinalize(handle) {
      statementOf(handle).free();
      statements.delete(handle);
    },
  };
}
