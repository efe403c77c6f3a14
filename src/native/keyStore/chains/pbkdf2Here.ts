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

export const pbkdf2Here = ({ hash, password, salt, iterations, dkLen }: Pbkdf2Job): Promise<Uint8Array> =>
  pbkdf2Async(hashes[hash], password, salt, { c: iterations, dkLen });
