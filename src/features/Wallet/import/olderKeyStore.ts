import { isBitcoin } from '@/base/chainTypes';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { getNetwork } from '@/store/wallets/derivations';
import { MNEMONIC, PRIVATE, SEGWIT_NONE, SEGWIT_P2WPKH, WIF } from '@/store/wallets/sources';
import type { NewWallet } from '@/store/wallets/walletActions';
import { isStoreInUse } from '@/wallet/accounts/identityWallets';
import type { ImportOrder, MnemonicOrder, PrivateKeyOrder } from './importKey';
import { getCreateNativeWalletBaseParams, getCreateStoreWalletBaseParams } from './importParams';
import { askToReplace, takePlace } from './replaceWallet';

type Answer = Awaited<ReturnType<typeof legacyKeyStore.importWalletFromMnemonic>>;

interface Key {
  source: string;
  find: () => Promise<Pick<Answer, 'id' | 'source'> | null | undefined>;
  store: (params: ReturnType<typeof getCreateNativeWalletBaseParams>) => Promise<Answer>;
}

async function importKey(order: ImportOrder, { source, find, store }: Key, onStart: () => void) {
  const { chainType, password, passwordHint } = order;
  const found = await find();
  // A key can outlive its wallet; then it is nobody's.
  const held = found && isStoreInUse(found.id) ? found : undefined;
  if (held && !(await askToReplace(held))) return undefined;

  onStart();
  const params = getCreateNativeWalletBaseParams({ chainType, password, passwordHint, source });
  const answer = await store(params);
  const wallet = {
    ...getCreateStoreWalletBaseParams({ ...answer, chainType, source }),
    name: params.name,
    passwordHint,
    enableDK: false,
  } as NewWallet & { fileId: string };
  const remove = () => legacyKeyStore.removeWallet({ id: answer.id, password });
  return takePlace({ wallet, remove }, held?.id);
}

const getSegWit = ({ chainType, isP2WPKH }: ImportOrder) =>
  isBitcoin(chainType) && isP2WPKH ? SEGWIT_P2WPKH : SEGWIT_NONE;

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
