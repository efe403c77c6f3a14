import { messageOf } from '@/base/text';
import { getAccount, getAccountNames } from '@/chains/eos/node';
import { isSameKey } from '@/chains/eos/permissions';
import type { EosAccount } from '@/chains/providers/eosNode';
import { t } from '@/i18n/translate';
import { delay } from '@/services/tasks/tasks';
import type { EosPermission, WalletRecord } from '@/store/models/types';
import { DerivedMode, getEosPublicKey } from '@/store/wallets/sources';

type KeyOwner = Pick<WalletRecord, 'publicKeys'>;

export interface AccountItem {
  accountName: string;
  /** Its keys lie at the wallet's path itself. */
  isNew: boolean;
}

const getKeys = (wallet: KeyOwner, mode: DerivedMode) => ({
  owner: getEosPublicKey(wallet, 'owner', mode),
  active: getEosPublicKey(wallet, 'active', mode),
});

const findNames = (publicKey: string): Promise<string[]> =>
  getAccountNames(publicKey).catch((error) => {
    if (messageOf(error) === 'account_name_is_not_exist') return [];
    throw error;
  });

/** The accounts that both keys control; nothing when the node can't tell. */
async function findAccountNames(wallet: KeyOwner, mode: DerivedMode): Promise<string[] | undefined> {
  const { owner, active } = getKeys(wallet, mode);
  if (!owner || !active) return [];
  try {
    const owned = await findNames(owner);
    const used = await findNames(active);
    return owned.filter((name) => used.includes(name));
  } catch {
    return undefined;
  }
}

export interface FoundAccounts {
  items: AccountItem[];
  /** The node has told of all keys. There may be further accounts otherwise. */
  isComplete: boolean;
}

/** The accounts of the wallet's keys. */
export async function getAllEosAccountNameItems(wallet: KeyOwner): Promise<FoundAccounts> {
  const older = await findAccountNames(wallet, DerivedMode.HD_SHA256);
  const newer = await findAccountNames(wallet, DerivedMode.PATH_DIRECTLY);
  const others = (older ?? []).filter((name) => !newer?.includes(name));
  return {
    items: [
      ...(newer ?? []).map((accountName) => ({ accountName, isNew: true })),
      ...others.map((accountName) => ({ accountName, isNew: false })),
    ],
    isComplete: older !== undefined && newer !== undefined,
  };
}

const sumWeights = (parts: unknown[] = []): number =>
  parts.reduce<number>((sum, part) => sum + Number((part as { weight?: unknown }).weight ?? 0), 0);

/** Anybody may use a permission that waiting alone unlocks. */
const isOpenToAll = ({ threshold = 1, waits }: EosPermission['required_auth']) =>
  Boolean(waits?.length) && sumWeights(waits) >= threshold;

const MAIN = ['owner', 'active'];
const isFurther = ({ perm_name }: EosPermission) => !MAIN.includes(perm_name);

/**
 * Whether the wallet's keys, and nobody else's, are the account's owner and its active key, and no permission is open
 * to all.
 */
export function isValidAccountName(wallet: KeyOwner, isNew: boolean, permissions: EosPermission[]): boolean {
  const keys = getKeys(wallet, isNew ? DerivedMode.PATH_DIRECTLY : DerivedMode.HD_SHA256);
  const isHeldBy = (name: string, publicKey: string | undefined) => {
    const authority = permissions.find(({ perm_name }) => perm_name === name)?.required_auth;
    const [key, ...others] = authority?.keys ?? [];
    return (
      publicKey !== undefined && key?.key === publicKey && others.length === 0 && !authority?.accounts?.length
    );
  };
  return (
    isHeldBy('owner', keys.owner) &&
    isHeldBy('active', keys.active) &&
    !permissions.some(({ required_auth }) => isOpenToAll(required_auth)) &&
    !permissions.filter(isFurther).some(({ required_auth }) => required_auth.waits?.length)
  );
}

export interface Stranger {
  permission: string;
  /** A public key, or another account's permission. */
  holder: string;
}

function nameAccount(entry: unknown): string {
  const { permission } = entry as { permission?: { actor?: unknown; permission?: unknown } };
  return `${permission?.actor}@${permission?.permission}`;
}

/** Who else holds permissions beside the two main ones. */
export function findStrangers({ publicKeys = [] }: KeyOwner, permissions: EosPermission[]): Stranger[] {
  const own = publicKeys.map((key) => (typeof key === 'string' ? key : key.publicKey));
  return permissions
    .filter(isFurther)
    .flatMap(({ perm_name, required_auth: { keys, accounts = [] } }) =>
      [
        ...keys.map(({ key }) => key).filter((key) => !own.some((known) => isSameKey(known, key))),
        ...accounts.map(nameAccount),
      ].map((holder) => ({ permission: perm_name, holder })),
    );
}

/** In milliseconds: the chain may still take back a younger account. */
export const SECURE_BLOCK_TIMESTAMP = 42_000;
const STEP = 1000;

/** `created` is in UTC, without saying so. */
export const isSecureAccount = (created: string): boolean =>
  Date.now() - Date.parse(`${created}Z`) > SECURE_BLOCK_TIMESTAMP;

export type ImportCheck =
  | { result: false; message: string }
  | {
      result: true;
      isNew: boolean;
      account: EosAccount;
      permissions: EosPermission[];
      accountName: string;
      strangers: Stranger[];
    };

/** Waits until the account is old enough, and tells whether the wallet may take it. */
export async function handleImport(
  wallet: KeyOwner,
  { accountName, isNew }: AccountItem,
  isWanted = () => true,
): Promise<ImportCheck> {
  // After that the account is old enough, whatever the device's clock says.
  let timeLeft = SECURE_BLOCK_TIMESTAMP;
  for (;;) {
    const account = await getAccount(accountName);
    const { created, permissions } = account;
    if (!isValidAccountName(wallet, isNew, permissions)) {
      return { result: false, message: t('eos_account_held_by_others') };
    }
    const isReady = () => timeLeft <= 0 || isSecureAccount(created);
    if (isReady()) {
      const strangers = findStrangers(wallet, permissions);
      return { result: true, isNew, account, permissions, accountName, strangers };
    }
    while (!isReady()) {
      if (!isWanted()) return { result: false, message: '' };
      await delay(STEP);
      timeLeft -= STEP;
    }
  }
}
