import { jsonrpc } from '@/services/http/client';
import { getRailsHost } from '@/services/http/hosts';

/** The registration of this installation, its wallets included. */
export interface DeviceSyncPayload {
  wallets: object[];
  identifier: string;
  lang: string;
  pushType: string;
  pushToken: string | null;
  platform: string;
  termVersion?: number | string;
  deviceLocale: string;
  deviceToken: string;
  version: string;
  osVersion: string;
  brand: string;
  model: string;
  timezone: string;
  fingerprint: string;
  deimos: string;
}

export interface LatestVersionRecord {
  version: string;
  forceUpdate?: boolean;
  alert?: boolean;
  /** Seconds between two checks. */
  checkFrequency?: number;
  downloadUrl?: string;
  title?: string;
  /** HTML. */
  body?: string;
  changelog?: string;
}

export const deviceApi = {
  sync: (record: DeviceSyncPayload) => jsonrpc.get(getRailsHost(), 'device.sync', [record]),
  getLatest: () => jsonrpc.get<LatestVersionRecord>(getRailsHost(), 'version.getLatest', []),
};
