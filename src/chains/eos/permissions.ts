import { bytesToHex } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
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

export type WeightedKey = EosPermission['required_auth']['keys'][number];

/** In the order of their bytes: the chain takes no other one. */
export async function sortKeys(keys: WeightedKey[]): Promise<WeightedKey[]> {
  const { PublicKey, Serializer } = await import('@wharfkit/antelope');
  const toBytes = ({ key }: WeightedKey) => Serializer.encode({ object: PublicKey.from(key) }).hexString;
  return keys
    .map((key) => ({ key, bytes: toBytes(key) }))
    .sort((one, other) => (one.bytes < other.bytes ? -1 : 1))
    .map(({ key }) => key);
}

/** Both written forms, "EOS..." and "PUB_K1_...", hold the key in the first 33 bytes. */
function readKey(text: string): string {
  try {
    return bytesToHex(base58.decode(text.replace(/^(EOS|PUB_K1_)/, '')).slice(0, 33));
  } catch {
    return text;
  }
}

export const isSameKey = (one: string, other: string): boolean => readKey(one) === readKey(other);
