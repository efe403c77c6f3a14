import { isBitcoin, isSubstrate, isTezos } from '@/base/chainTypes';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { EosKeyPair } from '@/native/keyStore/legacy/types';
import type { WalletRecord } from '@/store/models/types';
import { getExportMode, isIdentityWallet, isKpxWallet, PRIVATE } from '@/store/wallets/sources';

/** What can leave a wallet, as analytics and the backup screens name it. */
export type KeyKind = 'mnemonic' | 'privatekey' | 'keystore';

/** What the wallet can export: one kind as its backup, the others among the advanced settings. */
export function getExports(wallet: WalletRecord): { backup?: KeyKind; others: KeyKind[] } {
  const { chainType, source, exportMode = '' } = wallet;
  const kinds: KeyKind[] = [];
  if (exportMode.includes('MNEMONIC')) kinds.push('mnemonic');
  if (/PRIVATE|WIF/.test(getExportMode(chainType, source))) kinds.push('privatekey');
  if (exportMode.includes('KEYSTORE')) kinds.push('keystore');
  const [first, ...rest] = kinds;
  const others = (['keystore', 'privatekey'] as const).filter((kind) => rest.includes(kind));
  // The identity is backed up as a whole.
  return { backup: isIdentityWallet(source) ? undefined : first, others };
}

/** An EOS wallet gives its key pairs as a whole. */
export type ExportedKey = string | EosKeyPair[];

async function exportFromNewerStore(kind: KeyKind, wallet: WalletRecord, password: string): Promise<string> {
  const { chainType, address: mainAddress, fileId: id = '', network = '', path = '' } = wallet;
  const request = { id, password, chainType, network };
  if (kind === 'mnemonic') return (await callKeyStore('hd_store_export', { id, password })).value;
  if (kind === 'privatekey') {
    return isTezos(chainType) && wallet.source === PRIVATE
      ? (await callKeyStore('private_key_store_export', request)).value
      : (await callKeyStore('export_private_key', { ...request, mainAddress, path })).value;
  }
  if (!isSubstrate(chainType)) throw new Error('velmora_does_not_support_this_method');
  return (await callKeyStore('substrate_keystore_export', { ...request, mainAddress, path })).keystore;
}

/** The first address of a Bitcoin wallet. */
const MAIN_PATH = '0/0';

async function exportFromOlderStore(
  kind: KeyKind,
  { chainType, address, fileId: id = '' }: WalletRecord,
  password: string,
): Promise<ExportedKey> {
  if (kind === 'mnemonic') return (await legacyKeyStore.exportMnemonic({ id, password })).mnemonic;
  if (kind === 'keystore') return (await legacyKeyStore.exportKeystore({ id, password })).json;
  const place = isBitcoin(chainType) && { address, derivedPath: MAIN_PATH };
  const answer = await legacyKeyStore.exportPrivateKey({ id, password, ...place });
  return 'privateKey' in answer ? answer.privateKey : answer;
}

export const exportKey = (kind: KeyKind, wallet: WalletRecord, password: string): Promise<ExportedKey> =>
  (isKpxWallet(wallet) ? exportFromNewerStore : exportFromOlderStore)(kind, wallet, password);
