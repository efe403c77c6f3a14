/*
 * Mirrors a list of notifications into the state; a payload that is missing or not an array yields
 * an empty list.
 */
import { makeReducer } from '@/store/slices/makeReducer';
import type { NotificationRow, NotificationState } from '@/store/state';

export const notificationReducer = makeReducer<NotificationState>(
  { notifications: [] },
  {
    SYNC_DB_NOTIFICATION: (state, { payload }: { payload?: NotificationRow[] }) => ({
      ...state,
      notifications: Array.isArray(payload) ? payload : [],
    }),
  },
);
