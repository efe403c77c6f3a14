import { createRequire } from 'node:module';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const nodeRequire = createRequire(import.meta.url);
const { transformFileSync } = nodeRequire('@babel/core');
const plugins = [nodeRequire('./hashesForPhones.js'), '@babel/plugin-transform-modules-commonjs'];

type Hash = (bytes: Uint8Array) => Uint8Array;

/** Loads modules of the library that a module uses, as the app's bundle holds them. */
function openLibrary(user: NodeJS.Require) {
  const folder = user.resolve('@noble/hashes/utils').replace(/(esm.)?utils\.js$/, 'esm');
  const modules = new Map<string, Record<string, unknown>>();
  const load = (name: string): Record<string, unknown> => {
    if (!name.startsWith('./')) return nodeRequire(name);
    const known = modules.get(name);
    if (known) return known;
    const exports = {};
    modules.set(name, exports);
    const { code } = transformFileSync(join(folder, name), {
      plugins,
      babelrc: false,
      configFile: false,
    });
    new Function('require', 'exports', code)(load, exports);
    return exports;
  };
  return load;
}

// The libraries for keys and for Ethereum bring copies of their own.
test.each(['@scure/bip39', '@noble/curves/secp256k1', 'ethers'])(
  'the hashes of %s are the library’s own',
  (user) => {
    const userRequire = createRequire(nodeRequire.resolve(user));
    const load = openLibrary(userRequire);
    const hashes = {
      sha256: 'sha256',
      sha512: 'sha512',
      keccak_256: 'sha3',
      blake2b: 'blake2b',
      ripemd160: 'ripemd160',
    };
    for (const [name, file] of Object.entries(hashes)) {
      const compiled = load(`./${file}.js`)[name] as Hash;
      const original = userRequire(`@noble/hashes/${file}`)[name] as Hash;
      let bytes = new Uint8Array();
      for (let length = 0; length < 300; length += 1) {
        const digest = original(bytes);
        expect(compiled(bytes)).toEqual(digest);
        bytes = Uint8Array.of(...digest, ...bytes).subarray(0, length);
      }
    }
  },
);

test('a password is stretched as by the library, and timers go on meanwhile', async () => {
  const load = openLibrary(nodeRequire);
  const { scryptAsync } = load('./scrypt.js') as typeof import('@noble/hashes/scrypt');
  const { scrypt }: typeof import('@noble/hashes/scrypt') = nodeRequire('@noble/hashes/scrypt');
  const cost = { N: 2 ** 12, r: 8, p: 2, asyncTick: 1 };
  let ticks = 0;
  const timer = setInterval(() => {
    ticks += 1;
  });
  const key = await scryptAsync('password', 'salt', cost);
  clearInterval(timer);
  expect(key).toEqual(scrypt('password', 'salt', cost));
  expect(ticks).toBeGreaterThan(1);
});
