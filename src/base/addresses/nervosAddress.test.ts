/*
 * Checks how parseAddress turns Nervos address text into payload bytes, and which texts it
 * refuses. The expected bytes are built from one shared args value and code hash, so each row
 * shows how its format frames them.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { expect, it } from 'vitest';
import { parseAddress } from '@/base/addresses/nervosAddress';

/**
 * Twenty bytes, so a short payload is 1 + 1 + 20 = 22 bytes, the length required for index 0.
 */
const args = 'b39bbc0b3673c7d36450bc14cfcdad2d559c6c64';
const codeHash = '9bd7e06f3ecf4be0f2fcd2188b23f1b9fcc88e5d4b65a8637b17723bbda3cce8';

it.each([
  ['short', 'ckb1qyqt8xaupvm8837nv3gtc9x0ekkj64vud3jqfwyw5v', `0100${args}`],
  ['short, test network', 'ckt1qyqt8xaupvm8837nv3gtc9x0ekkj64vud3jq5t63cs', `0100${args}`],
  [
    'full in bech32',
    'ckb1qjda0cr08m85hc8jlnfp3zer7xulejywt49kt2rr0vthywaa50xw3vumhs9nvu786dj9p0q5elx66t24n3kxgj53qks',
    `04${codeHash}${args}`,
  ],
  [
    'full in bech32m',
    'ckb1qzda0cr08m85hc8jlnfp3zer7xulejywt49kt2rr0vthywaa50xwsqdnnw7qkdnnclfkg59uzn8umtfd2kwxceqxwquc4',
    `00${codeHash}01${args}`,
  ],
])('reads an address in the format: %s', (_, address, bytes) => {
  expect(bytesToHex(parseAddress(address))).toBe(bytes);
});

// The first text differs from a valid one in its last character alone; the second is sound bech32
// and fails on its prefix.
it.each([
  ['a wrong checksum', 'ckb1qyqt8xaupvm8837nv3gtc9x0ekkj64vud3jqfwyw5w'],
  ['another chain', 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4'],
  ['no address', 'ckb'],
])('refuses %s', (_, address) => {
  expect(() => parseAddress(address)).toThrow();
});
