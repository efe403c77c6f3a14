import {
  NotificationCategory,
  type NotificationType,
  type ServerNotification,
} from '@/services/api/notifications';
import type { MetaInfo } from '@/store/database/schemas';
import type { NotificationRow } from '@/store/state';

export type NotificationGroup = 'wallet' | 'system';

/** A notification as the database and the store keep it. */
export interface NotificationRecord extends NotificationRow {
  category: NotificationCategory;
  type?: NotificationType | null;
  isRead: boolean;
  isOpen: boolean;
  title?: string | null;
  content?: string | null;
  url?: string | null;
  image?: string | null;
  timeRange: number[];
  metaInfo?: MetaInfo | null;
  displayGroup: NotificationGroup;
}

/** A notification on its way into the database: from the service or from an older version's store. */
export type NewNotification = ServerNotification & {
  isRead?: boolean;
  isOpen?: boolean;
  displayGroup?: NotificationGroup;
};

const walletCategories: string[] = [
  NotificationCategory.Transfer,
  NotificationCategory.TransferApprove,
  NotificationCategory.TransferApproveCancel,
];

export const isWalletNotification = ({ category }: { category: string }) =>
  walletCategories.includes(category);

export const groupOf = (record: NewNotification): NotificationGroup =>
  record.displayGroup ?? (isWalletNotification(record) ? 'wallet' : 'system');

/** Completes a record of an older format in place. */
export function wrapOldNotificationAheadOf206<T extends NewNotification>(record: T): T {
  const original = { ...record };
  record.displayGroup = groupOf(record);
  record.metaInfo ??= original;
  if (record.link && !record.url) record.url = record.link;
  return record;
}
