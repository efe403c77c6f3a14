import { toOlderEosKey } from '@/base/addresses/bitcoinFormat';
import { messageOf } from '@/base/text';
import { getFlatAccountInfo, privateToPublic } from '@/chains/eos/accounts';
import { getAccount, getAccountNames } from '@/chains/eos/node';
import { getFlatPermissions } from '@/chains/eos/permissions';
import type { NewPassword } from '@/features/Common/passwordRules';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { EosPermission, WalletRecord } from '@/store/models/types';
import { getNetwork } from '@/store/wallets/derivations';
import { isIdentityWallet, MNEMONIC, WIF } from '@/store/wallets/sources';
import type { NewWallet } from '@/store/wallets/walletActions';
import { isStoreInUse, overWalletLimit } from '@/wallet/accounts/identityWallets';
import { isWalletPassword } from '@/wallet/accounts/walletPassword';
import {
  findWalletByAddress,
  getCreateNativeWalletBaseParams,
  getCreateStoreWalletBaseParams,
} from './importParams';
import { askToReplace, type Loss, NO_ROOM } from './replaceWallet';

type Params = ReturnType<typeof getCreateNativeWalletBaseParams> & { accountName: string };
type Holder = Pick<WalletRecord, 'source'>;

/** What controls EOS accounts. */
export interface EosKey {
  source: string;
  getPublicKey: () => Promise<string>;
  /** Names the accounts; fails when there is none. */
  findNames: () => Promise<string[]>;
  /** Who has the account or the key already. */
  findHolder: (accountName: string) => Promise<Holder | undefined>;
  store: (
    params: Params,
    permissions: EosPermission[],
    otherKeys: string[],
  ) => ReturnType<typeof legacyKeyStore.importWalletFromMnemonic>;
}

const keysOf = ({ publicKeys = [] }: Pick<WalletRecord, 'publicKeys'>) =>
  publicKeys.map((key) => (typeof key === 'string' ? key : key.publicKey));

interface Place {
  /** What an import would take off the phone. */
  loss?: Loss;
  /** Imported keys of the account that go on beside the new one: it can need several. */
  otherKeys?: string[];
  /** The wallet's phrase has the key already. */
  isKept?: boolean;
}

/** What becomes of the secrets of an account's present wallet, as far as the typed password opens them. */
async function comparePlace(present: WalletRecord, key: EosKey, password: string): Promise<Place> {
  const publicKey = await key.getPublicKey();
  const isOnlyKey = keysOf(present).every((held) => held === publicKey);
  if (present.source === MNEMONIC) {
    if (key.source === MNEMONIC && isOnlyKey) return {};
    const isKept = keysOf(present).includes(publicKey) && (await isWalletPassword(present, password));
    return isKept ? { isKept } : { loss: 'import_deletes_phrase' };
  }
  if (present.source !== WIF || isOnlyKey) return {};
  if (key.source !== WIF || !(await isWalletPassword(present, password)))
    return { loss: 'import_deletes_key' };
  const pairs = await legacyKeyStore.exportPrivateKey({ id: present.fileId ?? '', password });
  const others = [pairs].flat().filter((pair) => !('publicKey' in pair && pair.publicKey === publicKey));
  return { otherKeys: others.map(({ privateKey }) => privateKey) };
}

export const fromPrivateKey = (privateKey: string): EosKey => ({
  source: WIF,
  getPublicKey: async () => privateToPublic(privateKey),
  findNames: async () => getAccountNames(privateToPublic(privateKey)),
  findHolder: async (name) => findWalletByAddress(name),
  store: (params, permissions, otherKeys) =>
    legacyKeyStore.importWalletFromPrivateKey({
      ...params,
      permissions: getFlatPermissions(permissions),
      privateKeys: [toOlderEosKey(privateKey), ...otherKeys],
    }),
});

const getPhraseKey = async (mnemonic: string, path: string) =>
  (await legacyKeyStore.mnemonicToPublicKey({ mnemonic, path, encodeTo: 'eos' })) ?? '';

export const fromMnemonic = (mnemonic: string, path: string): EosKey => ({
  source: MNEMONIC,
  getPublicKey: () => getPhraseKey(mnemonic, path),
  async findNames() {
    const publicKey = await getPhraseKey(mnemonic, path);
    try {
      return await getAccountNames(publicKey);
    } catch (error) {
      const hasNone = messageOf(error) === 'account_name_is_not_exist';
      throw hasNone ? new Error('mnemonic_not_found_eos_account') : error;
    }
  },
  async findHolder(name) {
    const spec = { chainType: 'EOS', network: getNetwork(), mnemonic, path };
    const held = await legacyKeyStore.existsMnemonic(spec);
    // Another account of an imported phrase is no obstacle. The identity's keys are, and those that wait for
    // their account.
    const isTaken = held && isStoreInUse(held.id) && (isIdentityWallet(held.source) || !held.address);
    return isTaken ? held : findWalletByAddress(name);
  },
  store: (params) => legacyKeyStore.importWalletFromMnemonic({ ...params, mnemonic, path }),
});

/** The wallet of the account, or nothing when it stays with the one that the user has. */
export async function importAccount(
  key: EosKey,
  name: string,
  password: NewPassword,
  onStart: () => void,
): Promise<NewWallet | undefined> {
  const holder = await key.findHolder(name);
  const present = holder && findWalletByAddress(name);
  const { isKept, loss, otherKeys = [] } = present ? await comparePlace(present, key, password.password) : {};
  if (isKept) return present;
  if (holder && !(await askToReplace(holder, loss))) return undefined;
  if (!present && overWalletLimit('EOS')) throw new Error(NO_ROOM);
  onStart();
  const account = await getAccount(name);
  const { account_name: accountName, permissions } = account;
  const params = getCreateNativeWalletBaseParams({ chainType: 'EOS', source: key.source, ...password });
  const answer = await key.store({ ...params, accountName }, permissions, otherKeys);
  return {
    ...getCreateStoreWalletBaseParams(answer),
    name: params.name,
    passwordHint: password.passwordHint,
    enableDK: false,
    permissions,
    accountInfo: getFlatAccountInfo(account),
  };
}
