import { type DBSchema, type IDBPDatabase, type OpenDBCallbacks, openDB } from 'idb';

interface IndexedStore<Schema extends DBSchema> {
  open: () => Promise<IDBPDatabase<Schema>>;
  /** The database while it is open. A page that goes away runs nothing that waits, not even for this. */
  getOpen: () => IDBPDatabase<Schema> | undefined;
}

/** A browser database that is opened on first use and again after the browser closed it. */
export function indexedStore<Schema extends DBSchema>(
  name: string,
  upgrade: NonNullable<OpenDBCallbacks<Schema>['upgrade']>,
): IndexedStore<Schema> {
  let opening: Promise<IDBPDatabase<Schema>> | undefined;
  let opened: IDBPDatabase<Schema> | undefined;
  const forget = () => {
    opening = undefined;
    opened = undefined;
  };

  const open = async () => {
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
    opened = await opening;
    return opened;
  };
  return { open, getOpen: () => opened };
}
