/*
 * Registers the installation with the Rails host and asks it for the latest app version. The
 * registration is sent as the caller built it, while the version answer is read field by field,
 * because its types can't be relied on.
 */
import { is } from '@/base/is';
import { textOf } from '@/base/text';
import { jsonrpc } from '@/services/http/client';
import { getRailsHost } from '@/services/http/hosts';

/** The registration of this installation, its wallets included. */
export interface DeviceSyncPayload {
  wallets: object[];
  identifier: string;
  lang: string;
  pushType: string;
  /**
   * Null is allowed, so an installation without a push token can still be registered.
   */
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
}

/** A server can name a version as a number. */
const readLatest = (
  told: Partial<Record<keyof LatestVersionRecord, unknown>> | null,
): LatestVersionRecord => ({
  version: is.number(told?.version) ? String(told.version) : textOf(told?.version),
  forceUpdate: Boolean(told?.forceUpdate),
  alert: Boolean(told?.alert),
  checkFrequency: Number(told?.checkFrequency) || 0,
  downloadUrl: textOf(told?.downloadUrl),
  title: textOf(told?.title),
  body: textOf(told?.body),
});

export const deviceApi = {
  sync: (record: DeviceSyncPayload) => jsonrpc.get(getRailsHost(), 'device.sync', [record]),
  // A null answer doesn't fail: it gives a record with both flags false and a check frequency of
  // 0. A version sent as the number 3 becomes '3'.
  getLatest: async () => readLatest(await jsonrpc.get(getRailsHost(), 'version.getLatest', [])),
};
