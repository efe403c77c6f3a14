import { readQuery, writeQuery } from '@/base/codes/query';
import { getVersion } from '@/base/device';
import { compareSemver } from '@/base/validators';

/** Requests that a watch wallet shows as a QR code and a phone without connection signs. */
export const PROTOCOL_TYPE = { velmorav2: 'velmorav2' } as const;
export const ACTION_NAMES = { offlineSignTransaction: 'offlineSignTransaction' } as const;

/** The lowest app version that reads the requests written here. */
export const COLD_WALLET_MIN_VERSION = '2.9.8';

export type ActionName = keyof typeof ACTION_NAMES;

export interface OfflineRequest {
  protocol: string;
  actionName: ActionName;
  params: Record<string, string>;
}

export const createScheme = ({
  protocol,
  actionName,
  params,
}: {
  protocol: string;
  actionName: string;
  params?: Record<string, unknown>;
}): string => `${protocol}://${actionName}?${writeQuery({ ...params, minVersion: COLD_WALLET_MIN_VERSION })}`;

const splitRequest = (text: unknown) =>
  typeof text === 'string' ? (text.match(/^([a-z\d]+):\/\/([^?]+)\?/i) ?? []) : [];

export function parseScheme(text: unknown): OfflineRequest | null {
  const [, protocol = '', actionName = ''] = splitRequest(text);
  if (!Object.hasOwn(PROTOCOL_TYPE, protocol) || !Object.hasOwn(ACTION_NAMES, actionName)) return null;
  const params = readQuery(text as string);
  return { protocol, actionName: actionName as ActionName, params };
}

export const isValidScheme = (text: unknown): boolean => parseScheme(text) !== null;

/** The request needs a newer app than this one, or doesn't say which it needs. */
export const isIncompatible = (minVersion?: string | null): boolean =>
  !minVersion || compareSemver(getVersion(), minVersion) === -1;
