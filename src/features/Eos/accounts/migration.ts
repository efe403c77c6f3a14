import { ADDRESS_EOS } from '@/base/constants';
import { getAccount } from '@/chains/eos/node';
import { t } from '@/i18n/translate';
import { delay } from '@/services/tasks/tasks';
import type { EosPermission, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { DerivedMode, getEosPublicKey } from '@/store/wallets/sources';
import { migrateEOSAccount, updateWallet } from '@/store/wallets/walletActions';
import type { EosTxPayload } from '@/wallet/eos/transactions';

export interface EosKeys {
  owner?: string;
  active?: string;
}

type Holder = Pick<WalletRecord, 'id' | 'chainType' | 'address' | 'publicKeys'>;

/** The keys of one derivation only: a lone key of another one doesn't stand in for them. */
export function getKeys({ publicKeys }: Pick<Holder, 'publicKeys'>, mode: DerivedMode): EosKeys {
  const ofMode = (publicKeys ?? []).filter((key) =>
    typeof key === 'string' ? mode === DerivedMode.HD_SHA256 : key.derivedMode === mode,
  );
  const read = (permission: string) => getEosPublicKey({ publicKeys: ofMode }, permission, mode);
  return { owner: read('owner'), active: read('active') };
}

/** Hands the account over to the keys of the standard path; nothing while one of them isn't known. */
export function getMigration(wallet: Holder): EosTxPayload | undefined {
  const { owner, active } = getKeys(wallet, DerivedMode.PATH_DIRECTLY);
  if (!owner || !active) return undefined;
  const account = wallet.address;
  const update = (permission: string, parent: string, key: string) => ({
    account: 'eosio',
    name: 'updateauth',
    data: {
      account,
      permission,
      parent,
      auth: { threshold: 1, keys: [{ key, weight: 1 }], accounts: [], waits: [] },
    },
  });
  return {
    actions: [update('owner', '', owner), update('active', 'owner', active)],
    payinfo: {
      from: account,
      to: account,
      amount: '0',
      orderInfo: t('upgrade_public_keys'),
      contractAddress: ADDRESS_EOS,
      permission: 'owner',
      // Nothing is paid.
      skipValidFields: ['eosBalance', 'amount'],
    },
  };
}

const isHeldBy = (permissions: EosPermission[], name: string, key: string | undefined) =>
  Boolean(key) &&
  permissions.some(
    ({ perm_name, required_auth }) =>
      perm_name === name && required_auth.keys.length === 1 && required_auth.keys[0]?.key === key,
  );

/** Takes the new keys into use as soon as the chain shows them; tells whether it does. */
export async function settleMigration(wallet: Holder): Promise<boolean> {
  const { id, chainType, address } = wallet;
  const { owner, active } = getKeys(wallet, DerivedMode.PATH_DIRECTLY);
  const { permissions } = await getAccount(address);
  if (!isHeldBy(permissions, 'owner', owner) || !isHeldBy(permissions, 'active', active)) return false;
  dispatch(migrateEOSAccount(id, DerivedMode.PATH_DIRECTLY));
  dispatch(updateWallet({ id, chainType, permissions }));
  return true;
}

const PAUSE = 2000;
const TRIES = 15;

/** Follows a migration that has been sent, also one whose answer got lost. */
export async function followMigration(wallet: Holder): Promise<void> {
  for (let tries = 0; tries < TRIES; tries += 1) {
    if (await settleMigration(wallet).catch(() => false)) return;
    await delay(PAUSE);
  }
}
