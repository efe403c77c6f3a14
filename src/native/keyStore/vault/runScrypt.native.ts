import { hasQuickCrypto, quickCrypto } from './quickCrypto.native';
import { type RunScrypt, type ScryptCost, scryptHere } from './scrypt';

const runNatively: RunScrypt = async ({ password, salt, dkLen, N, r, p }) => {
  const { scrypt } = await quickCrypto();
  return new Promise((resolve, reject) => {
    const options = { N, r, p, maxmem: 256 * N * r };
    scrypt(password, salt, dkLen, options, (error, key) =>
      key ? resolve(new Uint8Array(key)) : reject(error ?? new Error('unexpected_error_occurred')),
    );
  });
};

export const runScrypt: RunScrypt = hasQuickCrypto ? runNatively : scryptHere;

/** The engine of the phones interprets scripts: without the native module the same time buys less. */
export const defaultCost: ScryptCost = { N: hasQuickCrypto ? 2 ** 15 : 2 ** 13, r: 8, p: 1 };
