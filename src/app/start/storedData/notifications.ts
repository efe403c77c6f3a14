import { getRows, type OldDb } from '@/app/start/storedData/oldEntries';
import { captureException } from '@/base/errorReporter';
import { storage } from '@/base/storage';
import { type NewNotification, wrapOldNotificationAheadOf206 } from '@/services/notifications/records';
import { upsertNotification } from '@/services/notifications/table';

const MARKER = 'migration:notification:v1';

/** Moves the notifications into their table, once. */
export async function migrateNotificationFromDb(db: OldDb): Promise<void> {
  try {
    if (!db.Notification || (await storage.getItem(MARKER)) !== null) return;
    const records = getRows<NewNotification>(db.Notification).map((row) =>
      wrapOldNotificationAheadOf206({ ...row }),
    );
    if (records.length > 0) upsertNotification(records);
    await storage.setItem(MARKER, 'true');
  } catch (error) {
    // Old notifications are not worth holding back what follows.
    captureException(error, { tags: { category: 'migration' } });
  }
}
