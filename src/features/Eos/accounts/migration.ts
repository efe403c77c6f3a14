import { ADDRESS_EOS } from '@/base/constants';
import { getAccount } from '@/chains/eos/node';
import { sortKeys, type WeightedKey } from '@/chains/eos/permissions';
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

type Authority = EosPermission['required_auth'];

/** The keys that the wallet signed with before. */
function getOldKeys({ publicKeys }: Holder, { owner, active }: EosKeys): string[] {
  const keys = (publicKeys ?? []).map((key) => (typeof key === 'string' ? key : key.publicKey));
  return keys.filter((key) => key !== owner && key !== active);
}

const findAuthority = (permissions: EosPermission[], name: string): Authority =>
  permissions.find(({ perm_name }) => perm_name === name)?.required_auth ?? { keys: [] };

const holdsOne = ({ keys }: Authority, wanted: string[]) => keys.some(({ key }) => wanted.includes(key));

/** Gives the new key the weight of the wallet's old one. What others hold stays. */
async function replaceKey(authority: Authority, oldKeys: string[], newKey: string) {
  const { threshold = 1, keys, accounts = [], waits = [] } = authority;
  const isOwn = ({ key }: WeightedKey) => key === newKey || oldKeys.includes(key);
  const weight = keys.filter(isOwn).reduce((sum, key) => sum + (key.weight ?? 1), 0);
  const others = keys.filter((key) => !isOwn(key)).map((key) => ({ key: key.key, weight: key.weight ?? 1 }));
  return { threshold, keys: await sortKeys([...others, { key: newKey, weight }]), accounts, waits };
}

export interface Migration extends EosTxPayload {
  /** The keys come from the node where the account has others than the wallet's: the user sees them all. */
  previewType?: 'PreviewEosAction';
}

/** Hands the account over to the keys of the standard path; nothing while one of them isn't known. */
export async function getMigration(wallet: Holder): Promise<Migration | undefined> {
  const { owner, active } = getKeys(wallet, DerivedMode.PATH_DIRECTLY);
  if (!owner || !active) return undefined;
  const account = wallet.address;
  const oldKeys = getOldKeys(wallet, { owner, active });
  const { permissions } = await getAccount(account);
  const changes = [
    { permission: 'owner', parent: '', key: owner },
    { permission: 'active', parent: 'owner', key: active },
  ].filter(({ permission }) => holdsOne(findAuthority(permissions, permission), oldKeys));
  if (changes.length === 0) throw new Error('eos_account_permissions_unsatisfied');

  const actions = await Promise.all(
    changes.map(async ({ permission, parent, key }) => {
      const auth = await replaceKey(findAuthority(permissions, permission), oldKeys, key);
      return { account: 'eosio', name: 'updateauth', data: { account, permission, parent, auth } };
    }),
  );
  const isShared = actions.some(
    ({ data: { auth } }) => auth.keys.length + auth.accounts.length + auth.waits.length > 1,
  );
  return {
    actions,
    previewType: isShared ? 'PreviewEosAction' : undefined,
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

/** Takes the new keys into use as soon as the chain shows them; tells whether it does. */
export async function settleMigration(wallet: Holder): Promise<boolean> {
  const { id, chainType, address } = wallet;
  const newKeys = getKeys(wallet, DerivedMode.PATH_DIRECTLY);
  const oldKeys = getOldKeys(wallet, newKeys);
  const { permissions } = await getAccount(address);
  const [owner, active] = [findAuthority(permissions, 'owner'), findAuthority(permissions, 'active')];
  // The active permission may be in other hands than the wallet's.
  if (!newKeys.owner || !holdsOne(owner, [newKeys.owner])) return false;
  if (holdsOne(owner, oldKeys) || holdsOne(active, oldKeys)) return false;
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
