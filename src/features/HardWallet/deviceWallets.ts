import { isBTCAddress, isLTCAddress, isNervosAddress, toChecksumAddress } from '@/base/addresses/addresses';
import { getBitcoinNetwork } from '@/base/addresses/bitcoinFormat';
import { isAddress } from '@/base/chains';
import {
  type ChainType,
  chainTypes,
  isBitcoin,
  isEos,
  isEthereum,
  isLitecoin,
  isNervos,
} from '@/base/chainTypes';
import { firebaseMessage } from '@/services/push/push';
import { genWalletId } from '@/store/models/ids';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { getHWPath, getNetwork } from '@/store/wallets/derivations';
import type { SegWit } from '@/store/wallets/paths';
import {
  getExportMode,
  getWalletDefaultName,
  isWatchingWallet,
  SEGWIT_P2WPKH,
} from '@/store/wallets/sources';
import { createEosPendingAccount, createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { selectEosPendingAccounts, selectWalletById } from '@/store/wallets/walletSelectors';
import { pickRandomAvatar } from '@/ui/icon/avatars';
import * as torvi from '@/wallet/hardware/torvi';

export type Account = torvi.DeviceAccount & { chainType: ChainType };

interface RegisteredAccount {
  chainType: ChainType;
  address: string;
  segWit?: string;
}

const getPath = (chainType: ChainType, segWit: string | undefined) =>
  getHWPath({ chainType, segWit: (segWit || undefined) as SegWit | undefined }) ?? '';

const getAccountNetwork = ({ chainType, address }: RegisteredAccount): string => {
  if (chainType !== chainTypes.BITCOIN) return getNetwork();
  return isBTCAddress(address, getBitcoinNetwork('testnet')) ? 'TESTNET' : 'MAINNET';
};

/** Lets the device keep an account, so that it can show its address. Some applets know their accounts anyway. */
export async function setWalletAddress(_deviceId: string, wallet: RegisteredAccount): Promise<void> {
  const { chainType, segWit } = wallet;
  if (chainType === chainTypes.BITCOINCASH || chainType === chainTypes.LITECOIN) return;
  // The account of a Bitcoin wallet with the other kind of addresses has another path.
  const path = getPath(chainType, segWit);
  await torvi.setWalletAddress({ chainType, path, network: getAccountNetwork(wallet), segWit });
}

/** EOS knows its accounts by keys until they have a name. */
async function hasValidKeys({ publicKeys = [] }: Account): Promise<boolean> {
  const { PublicKey } = await import('@wharfkit/antelope');
  try {
    return publicKeys.map(({ publicKey }) => PublicKey.from(publicKey)).length > 0;
  } catch {
    return false;
  }
}

/** The rules for addresses otherwise follow the current network, which need not be the account's. */
function hasValidAddress({ chainType, address }: Account, isTestnet: boolean): boolean {
  const network = isTestnet ? 'testnet' : 'mainnet';
  if (isBitcoin(chainType)) return isBTCAddress(address, getBitcoinNetwork(network));
  if (isLitecoin(chainType)) return isLTCAddress(address, { network });
  if (isNervos(chainType)) return isNervosAddress(address, { network });
  return isAddress(address, chainType);
}

/** Reads an account of the connected device and registers it there. */
export async function getWallet(
  deviceId: string,
  chainType: ChainType,
  network = getNetwork(),
  segWit = chainType === chainTypes.BITCOIN ? SEGWIT_P2WPKH : '',
): Promise<Account> {
  const answer = await torvi.getWallet({ chainType, path: getPath(chainType, segWit), network, segWit });
  const account = { ...answer, chainType };
  const isValid = isEos(chainType)
    ? await hasValidKeys(account)
    : hasValidAddress(account, network === 'TESTNET');
  if (!isValid) throw new Error('unexpected_error_occurred');
  await setWalletAddress(deviceId, account);
  return account;
}

function toWallet(deviceId: string, account: Account) {
  const { chainType, source } = account;
  return {
    ...account,
    fileId: deviceId,
    passwordHint: '',
    name: getWalletDefaultName(chainType),
    exportMode: getExportMode(chainType, source),
    avatar: pickRandomAvatar(),
  };
}

const idOf = ({ chainType, address }: Account) =>
  genWalletId(chainType, toChecksumAddress(address, chainType));

/** Whether the phone holds the account already; one that it only watches gives way. */
function isTaken(deviceId: string, account: Account): boolean {
  if (isEos(account.chainType)) return selectEosPendingAccounts().some(({ fileId }) => fileId === deviceId);
  const present = selectWalletById(idOf(account));
  return Boolean(present) && !isWatchingWallet(present?.source);
}

/** Makes wallets of the accounts that are new here. An EOS account only gets its wallet once it is registered. */
export function createWallets(deviceId: string, found: Account[]): void {
  if (found.length === 0) throw new Error('import_failed');
  const accounts = found.filter((account) => !isTaken(deviceId, account));
  const [first] = accounts;
  if (!first) throw new Error('wallet_exists');

  const wallets = accounts
    .filter(({ chainType }) => !isEos(chainType))
    .map((account) => {
      const network = selectDefaultNetworkByEnv(account.chainType);
      if (!network) throw new Error('unexpected_error_occurred');
      return { wallet: toWallet(deviceId, account), network };
    });
  const eosAccount = accounts.find(({ chainType }) => isEos(chainType));
  if (eosAccount) dispatch(createEosPendingAccount(toWallet(deviceId, eosAccount)));
  if (wallets.length > 0) dispatch(createWallet(wallets));

  const current = accounts.find(({ chainType }) => isEthereum(chainType)) ?? first;
  if (!isEos(current.chainType)) dispatch(switchCurrentWallet(idOf(current)));
  void firebaseMessage.syncDevice();
}
