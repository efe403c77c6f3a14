import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { derivePrivateKey } from './derivation';
import type { Curve } from './types';

const SLIP_10_SEED = '000102030405060708090a0b0c0d0e0f';
const EIP_2333_SEED =
  'c55257c360c07c72029aebc1b53c05ed0362ada38ead3e3e9efa3708e53495531f09a6987599d18264c1e1c92f2cf141630c7a3c4ab7c81b2f001698e7463b04';
const EIP_2333_CHILD = 20397789859736650942317412262472558107875392172444076792671091975210932703118n;

const derive = (curve: Curve, seed: string, path: string) =>
  bytesToHex(
    derivePrivateKey(
      { kind: 'MNEMONIC', mnemonic: '', seed: hexToBytes(seed), substrateSeed: new Uint8Array(32) },
      curve,
      path,
    ),
  );

test.each<[string, Curve, string, string, string]>([
  [
    'SLIP-10',
    'ED25519',
    SLIP_10_SEED,
    "m/0'",
    '68e0fe46dfb67e368c75379acec591dad19df3cde26e63b93a8e704f1dade7a3',
  ],
  [
    'SLIP-10, five levels',
    'ED25519',
    SLIP_10_SEED,
    "m/0'/1'/2'/2'/1000000000'",
    '8f94d394a8e8fd6b1bc2f3f49f5c47e385281d5c17e65324b0f62483e37e8793',
  ],
  ['EIP-2333', 'BLS', EIP_2333_SEED, 'm/0', EIP_2333_CHILD.toString(16)],
])('%s vector', (_standard, curve, seed, path, privateKey) => {
  expect(derive(curve, seed, path)).toBe(privateKey);
});

test.each<[Curve, string]>([
  ['ED25519', 'm/44/1729'],
  ['BLS', "m/12381'/3600"],
  ['SECP256k1', ''],
  ['SECP256k1', "m/44'/x"],
  ['SECP256k1', 'm/2147483648'],
  ['SR25519', "m/44'"],
])('%s refuses the path "%s"', (curve, path) => {
  expect(() => derive(curve, SLIP_10_SEED, path)).toThrow(new Error('invalid_path'));
});
