import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { ripemd160 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58, base64, createBase58check } from '@scure/base';
import type { KeySource } from '@/native/keyStore/chains/types';
import { withPrivateKey } from '../chains/derivation';

// No chain uses this branch of the phrase.
const SIGNING_PATH = "m/7645'/0'";
const CONTENT_PATH = "m/7645'/1'";
const IDENTIFIER_VERSION = 0x66;
const SHA256_MULTIHASH = Uint8Array.of(0x12, 0x20);
const NONCE_LENGTH = 24;

function withKeyAt<Result>(
  source: KeySource,
  path: string,
  use: (privateKey: Uint8Array, publicKey: Uint8Array) => Result,
): Result {
  if (source.kind !== 'MNEMONIC') throw new Error('invalid_identity');
  return withPrivateKey(source, { curve: 'SECP256k1', path }, (privateKey) =>
    use(privateKey, secp256k1.getPublicKey(privateKey)),
  );
}

const identifierOf = (publicKey: Uint8Array) =>
  createBase58check(sha256).encode(
    concatBytes(Uint8Array.of(IDENTIFIER_VERSION), ripemd160(sha256(publicKey))),
  );

/** The names of an identity: the same phrase always gives the same ones. */
export function identityOf(source: KeySource): { identifier: string; ipfsId: string } {
  return withKeyAt(source, SIGNING_PATH, (_privateKey, publicKey) => ({
    identifier: identifierOf(publicKey),
    ipfsId: base58.encode(concatBytes(SHA256_MULTIHASH, sha256(publicKey))),
  }));
}

export interface AuthenticationMessage {
  accessTime: number;
  identifier: string;
  deviceToken: string;
}

const digest = ({ accessTime, identifier, deviceToken }: AuthenticationMessage) =>
  sha256(utf8ToBytes(JSON.stringify([accessTime, identifier, deviceToken])));

/** Recovery byte, r and s as hex digits. */
export function signAuthentication(source: KeySource, message: AuthenticationMessage): string {
  const signature = withKeyAt(source, SIGNING_PATH, (privateKey) =>
    secp256k1.sign(digest(message), privateKey, { prehash: false, format: 'recovered' }),
  );
  return bytesToHex(signature);
}

/** The authentication service's side: whether the identity that the message names has signed it. */
export function isAuthenticationValid(message: AuthenticationMessage, signature: string): boolean {
  try {
    const parsed = secp256k1.Signature.fromBytes(hexToBytes(signature), 'recovered');
    return identifierOf(parsed.recoverPublicKey(digest(message)).toBytes(true)) === message.identifier;
  } catch {
    return false;
  }
}

/** The key of the files that the identity keeps on the storage service, as hex digits. */
export const contentKeyOf = (source: KeySource): string => withKeyAt(source, CONTENT_PATH, bytesToHex);

export function encryptContent(content: string, contentKey: string, nonce: Uint8Array): string {
  const cipher = xchacha20poly1305(hexToBytes(contentKey), nonce);
  return base64.encode(concatBytes(nonce, cipher.encrypt(utf8ToBytes(content))));
}

export function decryptContent(encrypted: string, contentKey: string): string {
  const bytes = base64.decode(encrypted);
  const cipher = xchacha20poly1305(hexToBytes(contentKey), bytes.slice(0, NONCE_LENGTH));
  return new TextDecoder().decode(cipher.decrypt(bytes.slice(NONCE_LENGTH)));
}
