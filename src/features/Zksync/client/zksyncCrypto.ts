/*
 * Hands the work with layer 2 keys to the native key store and the signer, turning bytes into
 * hexadecimal digits without "0x" on the way.
 */
import { hexlify } from 'ethers';
import { callKeyStore } from '@/native/bridges/kpx';
import { signZksync } from '@/wallet/signer/signer';

const toDigits = (bytes: Uint8Array) => hexlify(bytes).slice(2);
/**
 * The signer answers with one string: the first 64 digits are the public key, and the rest is the
 * signature.
 */
const KEY_DIGITS = 64;

/** The three operations with a layer 2 key, which the key store does. */
export const zksyncCrypto = {
  async privateKeyFromSeed(seed: Uint8Array): Promise<string> {
    return (await callKeyStore('zksync_private_key_from_seed', { seed: toDigits(seed) })).privKey;
  },
  async signTransactionBytes(privKey: string, bytes: Uint8Array) {
    const signature = await signZksync(privKey, toDigits(bytes));
    return { pubKey: signature.slice(0, KEY_DIGITS), signature: signature.slice(KEY_DIGITS) };
  },
  async privateKeyToPubKeyHash(privKey: string): Promise<string> {
    const { pubKeyHash } = await callKeyStore('zksync_private_key_to_pubkey_hash', { privKey });
    return `sync:${pubKeyHash}`;
  },
};
