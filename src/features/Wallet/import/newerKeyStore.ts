import { hexToBytes } from '@noble/hashes/utils.js';
import { type ChainType, chainTypes, isSubstrate, isTezos } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import { t } from '@/i18n/translate';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { getNetwork } from '@/store/wallets/derivations';
import { ETHEREUM_DEFAULT_PATH } from '@/store/wallets/paths';
import {
  getCurve,
  getDefaultSegWit,
  getExportMode,
  hasOwnPassword,
  isIdentityWallet,
  KEYSTORE,
  KPX_API_VERSION,
  MNEMONIC,
  PRIVATE,
  SEGWIT_NONE,
} from '@/store/wallets/sources';
import { updateWallet } from '@/store/wallets/walletActions';
import {
  selectAllWallets,
  selectIdentityWallets,
  selectWalletsByChain,
} from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { pickRandomAvatar } from '@/ui/icon/avatars';
import { isStoreInUse, overWalletLimit, randomName } from '@/wallet/accounts/identityWallets';
import type { ImportOrder, KeystoreOrder, MnemonicOrder, PrivateKeyOrder } from './importKey';
import { askToReplace, discard, NO_ROOM, takePlace } from './replaceWallet';

const KeyType = { MNEMONIC: 0, PRIVATE_KEY: 1 };

interface Key {
  source: string;
  find: () => Promise<{ isExists: boolean; id: string }>;
  /** Whether the import may go on, given the id of the store in use that holds the key. */
  confirm: (heldId: string | undefined) => Promise<boolean>;
  store: () => Promise<{ id: string }>;
  path?: string;
  curve: string | undefined;
}

/** One key can have wallets on several chains: they all have its new password from now on. */
function shareHint(fileId: string, passwordHint: string): void {
  for (const wallet of selectAllWallets()) {
    if (wallet.fileId === fileId) dispatch(updateWallet({ id: wallet.id, passwordHint }));
  }
}

/** Asks before the wallets of a key get its new password. They keep theirs where the chain has no room for one more. */
async function askToShare({ chainType }: ImportOrder, source: string, heldId: string, fact?: string) {
  const isFurther = selectWalletsByChain(chainType).every(({ fileId }) => fileId !== heldId);
  if (isFurther && overWalletLimit(chainType)) throw new Error(NO_ROOM);
  return askToReplace({ source }, undefined, fact);
}

async function importKey(order: ImportOrder, key: Key, onStart: () => void) {
  const { chainType, password, passwordHint } = order;
  const { source, path } = key;
  const found = await key.find();
  // A key can outlive its wallets; then it is nobody's.
  const heldId = found.isExists && isStoreInUse(found.id) ? found.id : undefined;
  if (!(await key.confirm(heldId))) return undefined;

  onStart();
  const { id } = await key.store();
  shareHint(id, passwordHint);
  const remove = () => callKeyStore('keystore_common_delete', { id, password });
  const [network, segWit] = [getNetwork(chainType), getDefaultSegWit(chainType)];
  const wallet = {
    chainType,
    address: '',
    fileId: id,
    apiVersion: KPX_API_VERSION,
    name: randomName(chainType),
    passwordHint,
    source,
    exportMode: getExportMode(chainType, source),
    avatar: pickRandomAvatar(),
    enableDK: false,
    network,
    segWit,
  };
  const chainId = String(selectDefaultNetworkByEnv(chainType)?.chainId ?? '');
  const derivation = { chainType, path, network, segWit, chainId, curve: key.curve };
  try {
    const { accounts } = await callKeyStore('keystore_common_derive', {
      id,
      password,
      derivations: [derivation],
    });
    const [account] = accounts;
    if (!account) throw new Error('unexpected_error_occurred');
    const { address, extendedXpubKey: encXPub } = account;
    const stored = { ...wallet, address, path: account.path, encXPub };
    return await takePlace({ wallet: stored, password, remove }, heldId);
  } catch (error) {
    await discard({ wallet, remove });
    throw error;
  }
}

/** Other chains of the identity's phrase are added in the identity, so that they share its password. */
async function isIdentityPhrase(mnemonic: string): Promise<boolean> {
  const wallet = await legacyKeyStore.existsMnemonic({
    chainType: chainTypes.ETHEREUM,
    network: getNetwork(),
    mnemonic,
    path: ETHEREUM_DEFAULT_PATH,
    segWit: SEGWIT_NONE,
  });
  return isIdentityWallet(wallet?.source);
}

/** Why a phrase can't be imported again, as a text key. */
async function findObstacle({ chainType, mnemonic }: MnemonicOrder, heldId: string | undefined) {
  const owners = selectIdentityWallets().filter(({ fileId }) => heldId && fileId === heldId);
  if (owners.some((wallet) => wallet.chainType === chainType)) return 'wallet_exists';
  if (owners.length > 0) return 'please_add_from_identity';
  const holders = selectAllWallets().filter(({ fileId }) => heldId && fileId === heldId);
  // A staking wallet shares its password with a wallet in the other key store.
  if (!holders.every(hasOwnPassword)) return 'mnemonic_already_exists';
  if (heldId) return undefined;
  return (await isIdentityPhrase(mnemonic)) ? 'please_add_from_identity' : undefined;
}

export function importMnemonic(order: MnemonicOrder, onStart: () => void) {
  const { chainType, mnemonic, password, passwordHint, path } = order;
  const labels = { name: randomName(chainType), passwordHint, source: MNEMONIC };
  const key: Key = {
    source: MNEMONIC,
    find: () => callKeyStore('keystore_common_exists', { type: KeyType.MNEMONIC, value: mnemonic }),
    confirm: async (heldId) => {
      const obstacle = await findObstacle(order, heldId);
      if (obstacle) showAlert('', t(obstacle));
      if (obstacle || !heldId) return !obstacle;
      // The wallet can be one of another chain.
      return askToShare(order, MNEMONIC, heldId, t('mnemonic_already_exists'));
    },
    store: () => callKeyStore('hd_store_import', { mnemonic, password, overwrite: true, ...labels }),
    path,
    curve: getCurve(chainType),
  };
  return importKey(order, key, onStart);
}

/** Filecoin keys are written as the hexadecimal text of an object that names their curve. */
function findCurve(chainType: ChainType, privateKey: string): string | undefined {
  try {
    const { Type } = JSON.parse(new TextDecoder().decode(hexToBytes(privateKey)));
    return getCurve(chainType, Type === 'secp256k1');
  } catch {
    return undefined;
  }
}

export function importPrivateKey(order: PrivateKeyOrder, onStart: () => void) {
  const { chainType, privateKey, password } = order;
  const encoding = isTezos(chainType) ? 'TEZOS' : undefined;
  const key: Key = {
    source: PRIVATE,
    find: () =>
      callKeyStore('keystore_common_exists', { type: KeyType.PRIVATE_KEY, value: privateKey, encoding }),
    confirm: async (heldId) => !heldId || askToShare(order, PRIVATE, heldId),
    store: () =>
      callKeyStore('private_key_store_import', { privateKey, password, encoding, overwrite: true }),
    curve: findCurve(chainType, privateKey),
  };
  return importKey(order, key, onStart);
}

const ONLY_SR25519 = 'only support sr25519';

export async function importKeystore(order: KeystoreOrder, onStart: () => void) {
  const { chainType, keystore, password } = order;
  if (!isSubstrate(chainType)) throw new Error('unsupported_chain');
  const params = { chainType, keystore, password, overwrite: true };
  const key: Key = {
    source: KEYSTORE,
    find: () =>
      callKeyStore('substrate_keystore_exists', params).catch((error) => {
        throw messageOf(error).includes(ONLY_SR25519) ? new Error('only_support_sr25519_keystore') : error;
      }),
    confirm: async (heldId) => !heldId || askToShare(order, KEYSTORE, heldId),
    store: () => callKeyStore('substrate_keystore_import', params),
    curve: undefined,
  };
  return importKey(order, key, onStart);
}
