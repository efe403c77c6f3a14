import { isBitcoin, isEos, isEthereum } from '@/base/chainTypes';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { WalletRecord } from '@/store/models/types';
import { getNetwork } from '@/store/wallets/derivations';
import {
  isWatchingWallet,
  KEYSTORE,
  MNEMONIC,
  PRIVATE,
  SEGWIT_NONE,
  SEGWIT_P2WPKH,
  WIF,
} from '@/store/wallets/sources';
import { selectAllWallets, selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { isStoreInUse } from '@/wallet/accounts/identityWallets';
import type { ImportOrder, KeystoreOrder, MnemonicOrder, PrivateKeyOrder } from './importKey';
import {
  findEthereumHolder,
  getCreateNativeWalletBaseParams,
  getCreateStoreWalletBaseParams,
} from './importParams';
import { askToReplace, findLoss, staysWithPhrase, takePlace } from './replaceWallet';

type Answer = Awaited<ReturnType<typeof legacyKeyStore.importWalletFromMnemonic>>;

interface Key {
  source: string;
  find: () => Promise<{ id: string; source?: string } | null | undefined>;
  store: (params: ReturnType<typeof getCreateNativeWalletBaseParams>) => Promise<Answer>;
}

async function importKey(order: ImportOrder, { source, find, store }: Key, onStart: () => void) {
  const { chainType, password, passwordHint } = order;
  const found = await find();
  // A key can outlive its wallet; then it is nobody's.
  const held = found && isStoreInUse(found.id) ? found : undefined;
  const present = held && selectAllWallets().find(({ fileId }) => fileId === held.id);
  const secret = { source, password };
  if (present && (await staysWithPhrase(present, secret))) return present;
  if (held && !(await askToReplace(held, findLoss(held, secret)))) return undefined;

  onStart();
  const params = getCreateNativeWalletBaseParams({ chainType, password, passwordHint, source });
  const answer = await store(params);
  const wallet = {
    ...getCreateStoreWalletBaseParams({ ...answer, chainType, source }),
    name: params.name,
    passwordHint,
    enableDK: false,
  };
  const remove = () => legacyKeyStore.removeWallet({ id: answer.id, password });
  return takePlace({ wallet, password, remove }, held?.id);
}

/** Keys as they were written before 2012, and on paper wallets: their coins lie at the older kind of address alone. */
const UNCOMPRESSED_LENGTH = 51;

function getSegWit({ chainType, isP2WPKH, ...secret }: MnemonicOrder | PrivateKeyOrder) {
  const isUncompressed = 'privateKey' in secret && secret.privateKey.length === UNCOMPRESSED_LENGTH;
  return isBitcoin(chainType) && isP2WPKH && !isUncompressed ? SEGWIT_P2WPKH : SEGWIT_NONE;
}

/** The older key store finds a phrase by the address that it gives at the path. */
export function importMnemonic(order: MnemonicOrder, onStart: () => void) {
  const { chainType, mnemonic, path } = order;
  const spec = { mnemonic, path, segWit: getSegWit(order) };
  const key: Key = {
    source: MNEMONIC,
    find: () => legacyKeyStore.existsMnemonic({ ...spec, chainType, network: getNetwork() }),
    store: (params) => legacyKeyStore.importWalletFromMnemonic({ ...params, ...spec }),
  };
  return importKey(order, key, onStart);
}

export function importPrivateKey(order: PrivateKeyOrder, onStart: () => void) {
  const { chainType, privateKey } = order;
  const spec = { privateKey, segWit: getSegWit(order) };
  const key: Key = {
    source: isBitcoin(chainType) ? WIF : PRIVATE,
    find: () => legacyKeyStore.existsPrivateKey({ ...spec, chainType, network: getNetwork() }),
    store: (params) => legacyKeyStore.importWalletFromPrivateKey({ ...params, ...spec }),
  };
  return importKey(order, key, onStart);
}

/**
 * The key store tells that it holds a keystore's key, but not where, and not every file names its address. A key can
 * outlive its wallet; then it is nobody's.
 */
function findHolder({ chainType, keystore }: KeystoreOrder): WalletRecord | undefined {
  const { address } = JSON.parse(keystore);
  if (isEthereum(chainType) && address) return findEthereumHolder(address);
  if (selectWalletsByChain(chainType).every(({ source }) => isWatchingWallet(source))) return undefined;
  throw new Error('wallet_exists');
}

export async function importKeystore(order: KeystoreOrder, onStart: () => void) {
  const { chainType, keystore, password } = order;
  // A keystore names no account.
  if (isEos(chainType)) throw new Error('unsupported_chain');
  const key: Key = {
    source: KEYSTORE,
    find: async () => {
      const isHeld = await legacyKeyStore.existsKeystore({ chainType, keystore, password });
      const holder = isHeld && findHolder(order);
      return holder ? { id: holder.fileId ?? '', source: holder.source } : undefined;
    },
    store: (params) => legacyKeyStore.importWalletFromKeystore({ ...params, keystore }),
  };
  return importKey(order, key, onStart);
}
