import { jsonrpc } from '@/services/http/client';
import { getRailsHost } from '@/services/http/hosts';

export const NotificationDisplayGroup = { Wallet: 'wallet', System: 'system', All: 'all' } as const;

export const NotificationType = {
  Activity: 'activity',
  Announcement: 'announcement',
  StickyNote: 'stickyNote',
  Default: 'default',
} as const;

export const NotificationCategory = {
  Normal: 'normal',
  DeviceBinding: 'device_binding',
  Transfer: 'transfer',
  TransferApprove: 'transfer_approve',
  // The service spells it so.
  TransferApproveCancel: 'transfter_approval_cancel',
  Marketing: 'marketing',
} as const;

type ValueOf<T> = T[keyof T];
export type NotificationDisplayGroup = ValueOf<typeof NotificationDisplayGroup>;
export type NotificationType = ValueOf<typeof NotificationType>;
export type NotificationCategory = ValueOf<typeof NotificationCategory>;

export interface NotificationQuery {
  displayGroup?: NotificationDisplayGroup;
  /** [start] or [start, end] in seconds. */
  timeRange: number[];
}

/** A notification as the service sends it. */
export interface ServerNotification {
  id: number | string;
  category: NotificationCategory;
  timestamp: number;
  type?: NotificationType;
  title?: string;
  content?: string;
  url?: string;
  link?: string;
  image?: string;
  timeRange?: number[] | null;
  metaInfo?: object | null;
  [field: string]: unknown;
}

export const notificationsApi = {
  async getNotifications(query: NotificationQuery): Promise<ServerNotification[]> {
    const params = [{ ...query, displayGroup: query.displayGroup ?? NotificationDisplayGroup.All }];
    return (
      (await jsonrpc.get<ServerNotification[] | null>(getRailsHost(), 'notification.getList', params)) ?? []
    );
  },
};
