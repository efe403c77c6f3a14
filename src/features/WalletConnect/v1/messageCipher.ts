import { cbc } from '@noble/ciphers/aes.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';

/** What the bridge sees of a message; all of it hexadecimal. */
interface Sealed {
  data: string;
  hmac: string;
  iv: string;
}

const IV_LENGTH = 16;

const authenticate = (data: Uint8Array, iv: Uint8Array, key: Uint8Array) =>
  bytesToHex(hmac(sha256, key, concatBytes(data, iv)));

export function seal(message: object, key: string): string {
  const [secret, iv] = [hexToBytes(key), randomBytes(IV_LENGTH)];
  const data = cbc(secret, iv).encrypt(utf8ToBytes(JSON.stringify(message)));
  const sealed: Sealed = { data: bytesToHex(data), hmac: authenticate(data, iv, secret), iv: bytesToHex(iv) };
  return JSON.stringify(sealed);
}

/** Fails for what was not written with the key. */
export function unseal(payload: string, key: string): unknown {
  const sealed = JSON.parse(payload) as Sealed;
  const [secret, data, iv] = [key, sealed.data, sealed.iv].map(hexToBytes) as [
    Uint8Array,
    Uint8Array,
    Uint8Array,
  ];
  if (authenticate(data, iv, secret) !== sealed.hmac.toLowerCase()) throw new Error('Forged message');
  return JSON.parse(new TextDecoder().decode(cbc(secret, iv).decrypt(data)));
}

/** What no other message has, and nobody without the key can change. */
export const readMark = (payload: string): string => (JSON.parse(payload) as Sealed).hmac.toLowerCase();
