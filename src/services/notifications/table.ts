/*
 * Writes notifications to their Realm table. Each function does its work in one write transaction
 * inside tryRealm, so a batch is saved together. Rows are found by their id as text, and changes
 * are made by creating an object with the same key in 'modified' mode, which leaves the fields
 * that are not given as they are.
 */
import { captureException } from '@/base/errorReporter';
import type { Database } from '@/platform/databaseTypes';
import { tryRealm } from '@/store/database/realm';
import { NOTIFICATIONS_TABLE_NAME } from '@/store/database/schemas';
import type { NewNotification, NotificationRecord } from './records';

/** Creates or updates a record; one that is stored keeps its read and opened marks. */
function put(database: Database, record: NewNotification): void {
  const stored = database.objectForPrimaryKey<NotificationRecord>(
    NOTIFICATIONS_TABLE_NAME,
    String(record.id),
  );
  // For a new record this is null, and spreading null adds nothing. For a stored one the marks
  // come last in the object below, so they win over isRead or isOpen in the record.
  const marks = stored && { isRead: stored.isRead, isOpen: stored.isOpen };
  database.create(NOTIFICATIONS_TABLE_NAME, { ...record, ...marks }, 'modified');
}

export function upsertNotification(records: NewNotification[]): void {
  tryRealm((database) =>
    database.write(() => {
      for (const record of records) {
        // An error that left the write callback would cancel the whole transaction, including the
        // records already put.
        try {
          put(database, record);
        } catch (error) {
          // One that the table refuses must not hold back the others.
          captureException(error, { tags: { category: 'realm' } });
        }
      }
    }),
  );
}

export function updateNotificationReadAndOpen(id: string, isOpen: boolean): void {
  tryRealm((database) =>
    database.write(() => {
      // Without this check, create would try to add a new row made of nothing but the id and the
      // marks.
      if (!database.objectForPrimaryKey(NOTIFICATIONS_TABLE_NAME, id)) return;
      database.create(NOTIFICATIONS_TABLE_NAME, { id, isRead: true, isOpen }, 'modified');
    }),
  );
}

export function updateAllNotificationsRead(): void {
  tryRealm((database) =>
    database.write(() => {
      for (const { id } of database.objects<NotificationRecord>(NOTIFICATIONS_TABLE_NAME)) {
        // Leaves isOpen alone: a notification marked here counts as read but not as opened.
        database.create(NOTIFICATIONS_TABLE_NAME, { id, isRead: true }, 'modified');
      }
    }),
  );
}

export function deleteNotifications(ids: string[]): void {
  tryRealm((database) =>
    database.write(() => {
      for (const id of ids) {
        // Looked up at its turn, so an id that is unknown, or listed twice, is passed over.
        const stored = database.objectForPrimaryKey(NOTIFICATIONS_TABLE_NAME, id);
        if (stored) database.delete(stored);
      }
    }),
  );
}
