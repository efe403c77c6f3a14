/*
 * Derives sorted lists of notifications from the rows in the store: by group, unread, alerts and
 * sticky notes. The plain lists depend on the rows alone and are shared through selectLists and
 * selectUnreadLists. Alerts and sticky notes also depend on the clock, so they take as a second
 * input the ids that are inside their window at the moment of the call.
 */
import { NotificationType } from '@/services/api/notifications';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import type { NotificationGroup, NotificationRecord } from './records';

type Lists = Record<NotificationGroup | 'all', NotificationRecord[]>;

const selectRows = (state: RootState) => state.notification.notifications as NotificationRecord[];

/**
 * The range is in seconds and the clock in milliseconds. The start belongs to the window, the end
 * does not: [900, 1010] holds from 900,000 ms up to 1,009,999 ms.
 */
const isCurrent = ({ timeRange }: NotificationRecord): boolean => {
  // A notification without exactly two bounds is not limited in time.
  if (timeRange?.length !== 2) return true;
  const [start = 0, end = 0] = timeRange;
  const now = Date.now();
  return start * 1000 <= now && end * 1000 > now;
};

/** Changes only when a notification enters or leaves its window, so the lists stay the same in between. */
const idsInWindow = (state: RootState) =>
  selectRows(state)
    .filter(isCurrent)
    .map(({ id }) => id)
    .join();

/**
 * Sorting works in place, so it is done on a copy; the rows belong to the store.
 */
const newestFirst = (rows: NotificationRecord[]) => [...rows].sort((a, b) => b.timestamp - a.timestamp);

function toLists(rows: NotificationRecord[]): Lists {
  const all = newestFirst(rows);
  // Filtering keeps the order, so the group lists are newest first without a sort of their own.
  const ofGroup = (group: NotificationGroup) => all.filter(({ displayGroup }) => displayGroup === group);
  return { all, wallet: ofGroup('wallet'), system: ofGroup('system') };
}

const selectLists = newSelector(selectRows, toLists);
const selectUnreadLists = newSelector(selectRows, (rows) => toLists(rows.filter(({ isRead }) => !isRead)));

/**
 * One shared array, so that calls without a group get the same object each time.
 */
const NONE: NotificationRecord[] = [];

const givenGroup = (_state: RootState, group?: NotificationGroup) => group;

export const selectAllNotifications = newSelector(
  (state: RootState) => selectLists(state),
  ({ all }) => all,
);

export const selectNotificationsByDisplayGroup = newSelector(
  (state: RootState) => selectLists(state),
  givenGroup,
  (lists, group) => (group ? lists[group] : NONE),
);

/**
 * Without a group this gives the unread ones of both, whereas selectNotificationsByDisplayGroup
 * gives an empty list.
 */
export const selectUnreadNotifications = newSelector(
  (state: RootState) => selectUnreadLists(state),
  givenGroup,
  (lists, group) => lists[group ?? 'all'],
);

const isAlert = ({ type, isRead }: NotificationRecord) =>
  (type === NotificationType.Activity || type === NotificationType.Announcement) && !isRead;

/**
 * Unlike an alert, a sticky note stays after it has been read and goes when it is opened.
 */
const isOpenStickyNote = ({ type, isOpen }: NotificationRecord) =>
  type === NotificationType.StickyNote && !isOpen;

/**
 * The result functions ignore the ids; as an input they cause a new calculation when the window of
 * a row opens or closes while the rows stay the same.
 */
const givenIds = (_state: RootState, ids: string) => ids;

const selectAlerts = newSelector(selectRows, givenIds, (rows) =>
  newestFirst(rows.filter((row) => isAlert(row) && isCurrent(row))),
);

const selectStickyNotes = newSelector(selectRows, givenIds, (rows) =>
  newestFirst(rows.filter((row) => isOpenStickyNote(row) && isCurrent(row))),
);

export const selectAlertNotifications = (state = storeAccessor.getState()) =>
  selectAlerts(state, idsInWindow(state));

export const selectStickyNotifications = (state = storeAccessor.getState()) =>
  selectStickyNotes(state, idsInWindow(state));
