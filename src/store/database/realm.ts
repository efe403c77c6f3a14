import { addBreadcrumb, captureException } from '@/base/errorReporter';
import { openDatabase } from '@/platform/database';
import type { Database } from '@/platform/databaseTypes';
import { databaseOptions } from '@/store/database/schemas';

type Task = (realm: Database) => unknown;

let realm: Database | null = null;
let opening: Promise<void> | null = null;
/** Work that met a closed database and runs once it is open again. */
let waiting: Task[] = [];

const report = (error: unknown) => captureException(error, { tags: { category: 'realm' } });

const runWaiting = (opened: Database) => {
  const tasks = waiting;
  waiting = [];
  for (const task of tasks) {
    try {
      task(opened);
    } catch (error) {
      report(error);
    }
  }
};

const open = async () => {
  try {
    const opened = await openDatabase({ ...databaseOptions, onError: report });
    if (realm) opened.adoptListeners(realm);
    realm = opened;
    addBreadcrumb({ category: 'realm', level: 'info', message: `opened ${opened.path}` });
    runWaiting(opened);
  } catch (error) {
    report(error);
  }
};

/** Opens the database unless it is open; all callers wait for the one opening. Never rejects. */
export const openRealm = async () => {
  if (!opening) {
    if (realm && !realm.isClosed) return;
    opening = open().finally(() => {
      opening = null;
    });
  }
  await opening;
};

export const closeRealm = () => {
  realm?.close();
  realm = null;
};

export const getRealm = () => {
  if (!realm) throw new Error('please open realm');
  return realm;
};

/**
 * Runs a function with the open database. A failure is reported and answered with [false, null]; when the
 * database was closed behind the app's back, it is opened again and the function runs once more.
 */
export function tryRealm<Result>(fn: (realm: Database) => Result): [true, Result] | [false, null] {
  const current = getRealm();
  try {
    return [true, fn(current)];
  } catch (error) {
    if (current.isClosed) {
      waiting.push(fn);
      void openRealm();
    } else {
      report(error);
    }
    return [false, null];
  }
}
