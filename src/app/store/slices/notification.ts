/*
 * Holds the rows of the latest sync; a payload that is missing or no array empties the list.
 */
import { makeReducer } from '@/app/store/slices/makeReducer';
import type { NotificationRow, NotificationState } from '@/app/store/state';

export const notificationReducer = makeReducer<NotificationState>(
  { notifications: [] },
  {
    SYNC_DB_NOTIFICATION: (state, { payload }: { payload?: NotificationRow[] }) => ({
      ...state,
      notifications: Array.isArray(payload) ? payload : [],
    }),
  },
);
