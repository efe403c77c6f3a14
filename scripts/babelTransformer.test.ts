import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { createContext, runInContext } from 'node:vm';
import { expect, test } from 'vitest';
import { makePageLibrary } from './babelTransformer';

test('the Tron library works in a page, which gets no Buffer of it', () => {
  const filename = createRequire(import.meta.url).resolve('tronweb/dist/TronWeb.js');
  const page = createContext({ TextEncoder, TextDecoder, crypto, URL, setTimeout });
  const run = (script: string) => runInContext(script, page);
  run('var self = globalThis;');
  run(makePageLibrary({ filename, src: readFileSync(filename, 'utf8') }) ?? '');
  const calls = [
    "TronWeb.toHex('Tee')",
    "TronWeb.toUtf8('546565')",
    "TronWeb.sha3('transfer(address,uint256)').slice(0, 10)",
    'typeof Buffer',
  ];
  expect(calls.map(run)).toEqual(['0x546565', 'Tee', '0xa9059cbb', 'undefined']);
});
