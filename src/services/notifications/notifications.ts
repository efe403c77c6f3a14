/*
 * Fetches notifications from the service, stores them and prunes old ones, and offers thunks that
 * pass single changes on to the table. A fetch derives its start from the rows already in the
 * store, completes what the service returns, drops what lies before the start of its group and
 * writes the rest through createNotification. Because the stored rows decide the next start, they
 * have to be loaded before a fetch. The running marks in isFetching are shared by all callers of
 * the module.
 */
import { notificationsApi, type ServerNotification } from '@/services/api/notifications';
import type { NotificationRow, Thunk } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import {
  groupOf,
  type NewNotification,
  type NotificationGroup,
  wrapOldNotificationAheadOf206,
} from './records';
import { selectNotificationsByDisplayGroup } from './selectors';
import {
  deleteNotifications,
  updateAllNotificationsRead,
  updateNotificationReadAndOpen,
  upsertNotification,
} from './table';

export const SYNC_DB_NOTIFICATION = 'SYNC_DB_NOTIFICATION';

export const createNotification =
  (records: NewNotification[]): Thunk =>
  () =>
    upsertNotification(records);

export const readNotification =
  (id: string, isOpen = false): Thunk =>
  () =>
    updateNotificationReadAndOpen(String(id), isOpen);

export const readAllNotifications = (): Thunk => () => updateAllNotificationsRead();

export const deleteNotification =
  (ids: string[]): Thunk =>
  () =>
    deleteNotifications(ids);

export const syncDbNotification = (rows: readonly NotificationRow[]) => ({
  type: SYNC_DB_NOTIFICATION,
  payload: rows,
});

const GROUPS: NotificationGroup[] = ['wallet', 'system'];
/**
 * The newest fifty of a group stay whatever their marks are.
 */
const MAX_PER_GROUP = 50;

const isFetching: Record<NotificationGroup, boolean> = { wallet: false, system: false };

/** Each group goes on from its own newest notification, else from the first wallet's creation. */
function getStarts(firstWalletCreatedAt: number): Record<NotificationGroup, number> {
  // The list is sorted newest first, so its first element is the latest one. With a newest wallet
  // row at 700, no system rows and a first wallet created at 100, the starts are 700 and 100.
  const startOf = (group: NotificationGroup) =>
    selectNotificationsByDisplayGroup(group)[0]?.timestamp ?? firstWalletCreatedAt;
  return { wallet: startOf('wallet'), system: startOf('system') };
}

async function fetchNotifications(group: NotificationGroup | undefined, start: number) {
  const groups = group ? [group] : GROUPS;
  // Runs in the same tick as the call, so a second call made right after it already sees the
  // marks.
  for (const each of groups) isFetching[each] = true;
  try {
    // The await keeps the finally block from running until the request has settled; returning the
    // bare promise would clear the marks at once.
    return await notificationsApi.getNotifications({ displayGroup: group, timeRange: [start] });
  } finally {
    for (const each of groups) isFetching[each] = false;
  }
}

/**
 * The requested group replaces any group in the item; without one, groupOf decides by category.
 * The spread makes a new object, so the completion in place leaves the service's item untouched.
 */
const complete = (item: ServerNotification, group: NotificationGroup | undefined): NewNotification =>
  wrapOldNotificationAheadOf206({ ...item, displayGroup: group, metaInfo: item.metaInfo ?? { ...item } });

async function updateNotifications(group?: NotificationGroup): Promise<NewNotification[]> {
  // A call without a group is skipped only while both groups are being fetched.
  if ((group ? [group] : GROUPS).every((each) => isFetching[each])) return [];
  const [firstWallet] = selectAllWallets();
  if (!firstWallet) return [];

  const starts = getStarts(firstWallet.createdAt ?? 0);
  // One request for both groups has to reach back to the older start, so it may bring records of
  // the other group that are already known.
  const start = group ? starts[group] : Math.min(starts.wallet, starts.system);
  const items = await fetchNotifications(group, start);
  // The comparison lets a record at exactly the start through, so the newest known one may come
  // again; the table then updates it and keeps its marks.
  const records = items
    .map((item) => complete(item, group))
    // Older ones of the group were stored before and may have been pruned since.
    .filter((record) => record.timestamp >= starts[groupOf(record)])
    .sort((a, b) => b.timestamp - a.timestamp);
  if (records.length > 0) dispatch(createNotification(records));
  return records;
}

/** Beyond the newest of a group only what the user has neither read nor opened stays. */
function findSurplus(group: NotificationGroup): string[] {
  // Relies on the newest-first order: with 60 rows, only the ten oldest are looked at.
  return selectNotificationsByDisplayGroup(group)
    .slice(MAX_PER_GROUP)
    .filter(({ isRead, isOpen }) => isRead || isOpen)
    .map(({ id }) => id);
}

export const notificationCenter = {
  updateNotifications,
  async deleteNotifications(): Promise<void> {
    const ids = GROUPS.flatMap(findSurplus);
    if (ids.length > 0) dispatch(deleteNotification(ids));
  },
};

export default notificationCenter;
