import { scryptAsync } from '@noble/hashes/scrypt';

export interface ScryptCost {
  N: number;
  r: number;
  p: number;
}

export interface ScryptJob extends ScryptCost {
  password: Uint8Array;
  salt: Uint8Array;
  dkLen: number;
}

export type RunScrypt = (job: ScryptJob) => Promise<Uint8Array>;

export const scryptHere: RunScrypt = ({ password, salt, ...options }) => scryptAsync(password, salt, options);
