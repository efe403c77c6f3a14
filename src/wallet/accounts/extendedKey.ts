import { HDKey } from '@scure/bip32';
import { xpubVersions } from '@/native/keyStore/chains/subKeys';
import { decryptXpub, readXpubSettings } from '@/native/keyStore/xpub';
import type { WalletRecord } from '@/store/models/types';

/**
 * The public keys of a Bitcoin account, by which the phone knows its addresses also where a hardware wallet holds
 * the keys; nothing where the extended public key can't be read.
 */
export function openExtendedKey({ encXPub }: Pick<WalletRecord, 'encXPub'>) {
  if (!encXPub) return undefined;
  try {
    const text = decryptXpub(encXPub, readXpubSettings());
    const network = text.startsWith('tpub') ? 'TESTNET' : 'MAINNET';
    return { network, account: HDKey.fromExtendedKey(text, xpubVersions(network)) };
  } catch {
    return undefined;
  }
}
