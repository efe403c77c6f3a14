import { type RunScrypt, type ScryptCost, scryptHere } from './scrypt';

export const runScrypt: RunScrypt = scryptHere;

/** The engine of the phones interprets the code, so the same time buys less. */
export const defaultCost: ScryptCost = { N: 2 ** 13, r: 8, p: 1 };
