import { IDBFactory } from 'fake-indexeddb';
import { closeRealm, openRealm } from './realm';

/** Opens the database as after a fresh install. */
export async function openFreshRealm(): Promise<void> {
  closeRealm();
  globalThis.indexedDB = new IDBFactory();
  await openRealm();
}
