import { secp256k1 } from '@noble/curves/secp256k1.js';
import deepEqual from 'fast-deep-equal';
import { base58check, isValidPrivatekey, toOlderEosKey } from '@/base/addresses/bitcoinFormat';
import { type Numeric, RoundingMode, toFixed } from '@/base/math';
import type { EosAccount } from '@/chains/providers/eosNode';
import { t } from '@/i18n/translate';
import { eosPublicKey } from '@/native/keyStore/chains/eos';
import type { EosAccountInfo, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { checkEosPermissions, permissionsChanged, sortPermissions } from '@/store/wallets/eosPermissions';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { sendRawTransaction } from './broadcast';
import { getRawTransaction } from './history';
import {
  addressToAccount,
  getAccount,
  getAccountNames,
  getBalance,
  getBandwidthPrice,
  getBlockNumber,
  getEOSBalanceByAccount,
  getRamPrice,
} from './node';
import { getFlatPermissions } from './permissions';
import { raiseEosRpcError } from './rpcError';

export function getFlatAccountInfo(account: EosAccount): EosAccountInfo {
  const {
    self_delegated_bandwidth: own,
    refund_request: refund,
    total_resources: total,
    ram_quota,
    ram_usage,
    cpu_limit,
    net_limit,
  } = account;
  return {
    selfDelegatedBandwidth: { cpuWeight: own?.cpu_weight ?? 0, netWeight: own?.net_weight ?? 0 },
    refundRequest: {
      netWeight: refund?.net_amount ?? 0,
      cpuWeight: refund?.cpu_amount ?? 0,
      requestTime: refund?.request_time ?? '',
    },
    ramQuota: ram_quota,
    ramUsage: ram_usage,
    cpuLimit: cpu_limit,
    netLimit: net_limit,
    totalResources: {
      netWeight: total?.net_weight,
      cpuWeight: total?.cpu_weight,
      ramBytes: total?.ram_bytes,
    },
  };
}

/** What the wallet knows of its account. */
export const getKnownInfo = ({ accountInfo }: Pick<WalletRecord, 'accountInfo'>) =>
  accountInfo && 'ramQuota' in accountInfo ? accountInfo : undefined;

type AccountWallet = Pick<WalletRecord, 'id' | 'address'>;

/** Reads the account's resources anew. */
export async function updateAccount({ id, address }: AccountWallet): Promise<void> {
  const info = getFlatAccountInfo(await getAccount(address));
  // The user may have changed or removed the wallet meanwhile.
  const wallet = selectWalletById(id);
  if (!wallet) return;
  const accountInfo = { ...wallet.accountInfo, ...info };
  dispatch(updateWallet({ id, chainType: wallet.chainType, accountInfo }));
}

/** As `updateAccount`, with the permissions; writes only what is new. */
export async function updateAccountPermissions({ id, address }: AccountWallet): Promise<void> {
  const account = await getAccount(address);
  const permissions = account.permissions;
  const accountInfo = getFlatAccountInfo(account);
  const wallet = selectWalletById(id);
  if (!wallet) return;
  const known = wallet.permissions ?? [];
  if (!permissionsChanged(permissions, known) && deepEqual(wallet.accountInfo, accountInfo)) return;
  dispatch(updateWallet({ id, chainType: wallet.chainType, permissions, accountInfo }));
}

/** The public key in its older form. */
export function privateToPublic(privateKey: string): string {
  if (!isValidPrivatekey(privateKey)) throw new Error('invalid_private_key');
  return eosPublicKey(secp256k1.getPublicKey(base58check.decode(toOlderEosKey(privateKey)).slice(1)));
}

/** Whether the chain has the account; rejects while no node can say. */
export async function hasAccount(name: string): Promise<boolean> {
  try {
    await getAccount(name);
    return true;
  } catch (failure) {
    try {
      return raiseEosRpcError(failure);
    } catch (error) {
      if (String(error).includes('unknown key')) return false;
      throw error;
    }
  }
}

/** True for a name that a new account can have; fails with a text for the user otherwise. */
export async function isValidNewAccountName(name: string): Promise<true> {
  if (!/^[a-z1-5]{12}$/.test(name)) throw new Error(t('please_input_valid_account_name'));
  if (await hasAccount(name)) throw new Error(t('account_name_has_existed'));
  return true;
}

/** For amounts to send: never more than is owned. */
export const formatPrecision = (value: Numeric, places = 4): string =>
  toFixed(value, places, RoundingMode.ROUND_DOWN);

export const eosService = {
  isValidPrivatekey,
  sendRawTransaction,
  getBalance,
  getEOSBalanceByAccount,
  getAccount,
  getAccountNames,
  getBlockNumber,
  getRawTransaction,
  getRamPrice,
  getBandwidthPrice,
  getFlatAccountInfo,
  getFlatPermissions,
  addressToAccount,
  sortPermissions,
  isValidNewAccountName,
  checkEosPermissions,
  updateAccountPermissions,
  formatPrecision,
  privateToPublic,
};
