import { messageOf } from '@/base/text';
import { getAccount, getAccountNames } from '@/chains/eos/node';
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

/** Whether the wallet's keys, and nobody else's, have the account in their hands. */
export function isValidAccountName(wallet: KeyOwner, isNew: boolean, permissions: EosPermission[]): boolean {
  const keys = getKeys(wallet, isNew ? DerivedMode.PATH_DIRECTLY : DerivedMode.HD_SHA256);
  const isHeldBy = (name: string, publicKey: string | undefined) => {
    const authority = permissions.find(({ perm_name }) => perm_name === name)?.required_auth;
    const [key, ...others] = authority?.keys ?? [];
    return (
      key?.key === publicKey &&
      others.length === 0 &&
      !authority?.accounts?.length &&
      !authority?.waits?.length
    );
  };
  return (
    permissions.length === 2 &&
    Boolean(keys.owner && keys.active) &&
    isHeldBy('owner', keys.owner) &&
    isHeldBy('active', keys.active)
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
  | { result: true; isNew: boolean; account: EosAccount; permissions: EosPermission[]; accountName: string };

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
      return { result: false, message: t('eos_account_permissions_unsatisfied') };
    }
    const isReady = () => timeLeft <= 0 || isSecureAccount(created);
    if (isReady()) return { result: true, isNew, account, permissions, accountName };
    while (!isReady()) {
      if (!isWanted()) return { result: false, message: '' };
      await delay(STEP);
      timeLeft -= STEP;
    }
  }
}
