import type { SqlValue } from '../../protocol';
import { call, reportGap } from '../host';
import { soon } from '../loop';
import { SharedObject } from './objects';

class NativeDatabase extends SharedObject {
  readonly handle: number;
  constructor(path: string) {
    super();
    this.handle = call('sqlOpen', path);
  }
  initSync() {}
  isInTransactionSync() {
    return call('sqlInTransaction', this.handle);
  }
  closeSync() {
    call('sqlClose', this.handle);
  }
  execSync(source: string) {
    call('sqlExec', this.handle, source);
  }
  prepareSync(statement: NativeStatement, source: string) {
    statement.handle = call('sqlPrepare', this.handle, source);
  }
}

class NativeStatement extends SharedObject {
  handle = 0;
  runSync(_database: NativeDatabase, values: Record<string, SqlValue>, blobs: object, isList: boolean) {
    if (Object.keys(blobs).length > 0) reportGap('bytes in the database');
    const { first, ...result } = call('sqlRun', this.handle, isList ? Object.values(values) : values);
    return { ...result, firstRowValues: first };
  }
  stepSync() {
    return call('sqlStep', this.handle);
  }
  getAllSync() {
    return call('sqlAll', this.handle);
  }
  resetSync() {
    call('sqlReset', this.handle);
  }
  getColumnNamesSync() {
    return call('sqlColumns', this.handle);
  }
  finalizeSync() {
    call('sqlFinalize', this.handle);
  }
}

/** Each function also exists as one that answers later. */
for (const { prototype } of [NativeDatabase, NativeStatement])
  for (const name of Object.getOwnPropertyNames(prototype).filter((one) => one.endsWith('Sync')))
    Object.defineProperty(prototype, name.replace(/Sync$/, 'Async'), {
      value(this: object, ...args: unknown[]) {
        return soon(() => Reflect.apply(Reflect.get(this, name), this, args));
      },
    });

const FOLDER = '/data/user/0/app/files/SQLite';

export const sqlite = {
  NativeDatabase,
  NativeStatement,
  defaultDatabaseDirectory: FOLDER,
  bundledExtensions: {},
  ensureDatabasePathExistsAsync: async () => {},
  ensureDatabasePathExistsSync() {},
};
