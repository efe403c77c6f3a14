import { api } from '@/services/api/api';

/** What the security service can know of an address. */
export const SecurityType = {
  normal: 'normal',
  warning: 'warning',
  block: 'block',
  unknown: 'unknown',
} as const;
export type SecurityType = keyof typeof SecurityType;

interface Query {
  address: string;
  caip2: string;
}

/** Resolves with nothing when there is nothing to tell; a failed look-up holds nobody up. */
export async function getSecurityType(
  query: Query,
  hasWhitelist: boolean,
): Promise<SecurityType | undefined> {
  const [[info], [entry]] = await Promise.all([
    api.address.getInfo([query]).catch(() => []),
    hasWhitelist ? api.address.whitelistCheck([query]).catch(() => []) : [],
  ]);
  if (info) return Object.hasOwn(SecurityType, info.type) ? (info.type as SecurityType) : 'unknown';
  return entry && entry.inWhitelist !== true ? 'unknown' : undefined;
}
