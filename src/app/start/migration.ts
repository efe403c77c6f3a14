import { networkMigrationBuffer } from '@/app/start/networkMigration';
import { migrateStage3 } from '@/app/start/storedData/networks';
import { migrateNotificationFromDb } from '@/app/start/storedData/notifications';
import { type OldDb, readEntry, toObject } from '@/app/start/storedData/oldEntries';
import { migrate2 } from '@/app/start/storedData/slices';
import { captureException } from '@/base/errorReporter';
import { storage } from '@/base/storage';
import { makeLocalData } from '@/store/localData/localData';

/** How many stages have finished. */
const finishedStagesDb = makeLocalData<number>({ key: 'migrateRedux2RealmVersion', default: 0 });

const stages = [migrateNotificationFromDb, migrate2, migrateStage3];

/**
 * Moves what older versions kept in the key-value storage into the database. A run that fails is reported, and
 * the next start goes on where it ended.
 */
export async function init(): Promise<void> {
  try {
    const finished = finishedStagesDb.get();
    if (finished >= stages.length || (await storage.getItem('reduxPersist:db')) === null) return;
    const db = toObject(await readEntry('db')) as OldDb;
    for (const [index, stage] of stages.entries()) {
      if (index < finished) continue;
      await stage(db);
      const finish = () => void finishedStagesDb.upsert(index + 1);
      // An app that ends before the store has the wallets' networks looks for them again.
      if (networkMigrationBuffer.wallets.length > 0) networkMigrationBuffer.onStored = finish;
      else finish();
    }
  } catch (error) {
    captureException(error, { tags: { category: 'migration' } });
  }
}
