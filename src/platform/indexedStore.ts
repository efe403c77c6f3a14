import { type DBSchema, type IDBPDatabase, type OpenDBCallbacks, openDB } from 'idb';

/** A browser database that is opened on first use and again after the browser closed it. */
export function indexedStore<Schema extends DBSchema>(
  name: string,
  upgrade: NonNullable<OpenDBCallbacks<Schema>['upgrade']>,
): () => Promise<IDBPDatabase<Schema>> {
  let opening: Promise<IDBPDatabase<Schema>> | undefined;
  const forget = () => {
    opening = undefined;
  };
  return () => {
    opening ??= openDB<Schema>(name, 1, {
      upgrade,
      terminated: forget,
      blocking(_current, _blocked, event) {
        (event.target as IDBDatabase).close();
        forget();
      },
    }).catch((error) => {
      forget();
      throw error;
    });
    return opening;
  };
}
