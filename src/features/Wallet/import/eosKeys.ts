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
import { isStoreInUse } from '@/wallet/accounts/identityWallets';
import {
  findWalletByAddress,
  getCreateNativeWalletBaseParams,
  getCreateStoreWalletBaseParams,
} from './importParams';
import { askToReplace } from './replaceWallet';

type Params = ReturnType<typeof getCreateNativeWalletBaseParams> & { accountName: string };
type Holder = Pick<WalletRecord, 'source'>;

/** What controls EOS accounts. */
export interface EosKey {
  source: string;
  /** Names the accounts; fails when there is none. */
  findNames: () => Promise<string[]>;
  /** Who has the account or the key already. */
  findHolder: (accountName: string) => Promise<Holder | undefined>;
  store: (
    params: Params,
    permissions: EosPermission[],
  ) => ReturnType<typeof legacyKeyStore.importWalletFromMnemonic>;
}

export const fromPrivateKey = (privateKey: string): EosKey => ({
  source: WIF,
  findNames: async () => getAccountNames(privateToPublic(privateKey)),
  findHolder: async (name) => findWalletByAddress(name),
  store: (params, permissions) =>
    legacyKeyStore.importWalletFromPrivateKey({
      ...params,
      permissions: getFlatPermissions(permissions),
      privateKeys: [toOlderEosKey(privateKey)],
    }),
});

export const fromMnemonic = (mnemonic: string, path: string): EosKey => ({
  source: MNEMONIC,
  async findNames() {
    const publicKey = await legacyKeyStore.mnemonicToPublicKey({ mnemonic, path, encodeTo: 'eos' });
    try {
      return await getAccountNames(publicKey ?? '');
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
  if (holder && !(await askToReplace(holder))) return undefined;
  onStart();
  const account = await getAccount(name);
  const { account_name: accountName, permissions } = account;
  const params = getCreateNativeWalletBaseParams({ chainType: 'EOS', source: key.source, ...password });
  const answer = await key.store({ ...params, accountName }, permissions);
  return {
    ...getCreateStoreWalletBaseParams(answer),
    name: params.name,
    passwordHint: password.passwordHint,
    enableDK: false,
    permissions,
    accountInfo: getFlatAccountInfo(account),
  };
}
