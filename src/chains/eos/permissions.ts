import { captureMessage } from '@/base/errorReporter';
import type { EosPermission, EosPublicKey } from '@/store/models/types';
import { sortPermissions } from '@/store/wallets/eosPermissions';

export interface FlatPermission {
  permission: string;
  publicKey: string;
}

/** One entry for each key of each permission. */
export function getFlatPermissions(permissions: EosPermission[]): FlatPermission[] {
  return permissions.flatMap(({ perm_name, required_auth }) =>
    required_auth.keys.map(({ key }) => ({ permission: perm_name, publicKey: key })),
  );
}

/** The permission that the wallet signs with. */
export function findBestPermission(
  permissions: EosPermission[] | null | undefined,
  publicKeys: EosPublicKey[] | null | undefined,
  wanted?: string,
): FlatPermission | undefined {
  const keys = (publicKeys ?? []).map((key) => (typeof key === 'string' ? key : key.publicKey));
  const own = getFlatPermissions(sortPermissions(permissions ?? [], 'active')).filter(({ publicKey }) =>
    keys.includes(publicKey),
  );
  const best = wanted === 'owner' ? own.find(({ permission }) => permission === wanted) : own[0];
  if (!best) {
    captureMessage(
      `findBestPermission error: permission for ${wanted}, publicKeys are ${JSON.stringify(publicKeys)}, ` +
        `local permissions are ${JSON.stringify(permissions)}`,
    );
  }
  return best;
}
