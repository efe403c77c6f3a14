import { scryptAsync } from '@noble/hashes/scrypt.js';

export interface ScryptCost {
  N: number;
  r: number;
  p: number;
}

/** What the costliest files of other wallets take: 256 MB, and seconds of work. */
const LARGEST_WORK = 2 ** 21;

/** Files name their own cost. One that would hang the device is refused. */
export function isBearable({ N, r, p }: ScryptCost): boolean {
  const isWhole = [N, r, p].every((value) => Number.isSafeInteger(value) && value > 0);
  return isWhole && N > 1 && Number.isInteger(Math.log2(N)) && N * r * p <= LARGEST_WORK;
}

export interface ScryptJob extends ScryptCost {
  password: Uint8Array;
  salt: Uint8Array;
  dkLen: number;
}

export type RunScrypt = (job: ScryptJob) => Promise<Uint8Array>;

export const scryptHere: RunScrypt = ({ password, salt, ...options }) => scryptAsync(password, salt, options);
