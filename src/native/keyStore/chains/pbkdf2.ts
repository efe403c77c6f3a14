import { pbkdf2Async } from '@noble/hashes/pbkdf2.js';
import { sha256, sha512 } from '@noble/hashes/sha2.js';

const hashes = { 'SHA-256': sha256, 'SHA-512': sha512 };

export interface Pbkdf2Job {
  hash: keyof typeof hashes;
  password: Uint8Array;
  salt: Uint8Array;
  iterations: number;
  dkLen: number;
}

/** A browser does the work beside the page. The phones' engine can't: there the library stands in. */
export async function pbkdf2({ hash, password, salt, iterations, dkLen }: Pbkdf2Job): Promise<Uint8Array> {
  const subtle = globalThis.crypto?.subtle;
  if (!subtle) return pbkdf2Async(hashes[hash], password, salt, { c: iterations, dkLen });
  const key = await subtle.importKey('raw', password as BufferSource, 'PBKDF2', false, ['deriveBits']);
  const algorithm = { name: 'PBKDF2', hash, salt: salt as BufferSource, iterations };
  return new Uint8Array(await subtle.deriveBits(algorithm, key, dkLen * 8));
}
