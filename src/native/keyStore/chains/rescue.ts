import { invert, mod, pow } from '@noble/curves/abstract/modular.js';
import { bytesToNumberLE } from '@noble/curves/utils.js';
import { blake2s } from '@noble/hashes/blake2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';

/** The Rescue hash of zkSync, over the scalar field of BN254: 22 rounds, state of 3, rate of 2. */
export const FIELD = 21888242871839275222246405745257275088548364400416034343698204186575808495617n;

const ROUNDS = 22;
const WIDTH = 3;
const RATE = 2;
const CAPACITY_BITS = 253;
const INVERSE_FIFTH = invert(5n, FIELD - 1n);
const RANDOM_BEACON = '096b36a5804bfacef1691e173c366a47ff5ba84a44f26ddd7e8d9f79d5b42df0';

const MATRIX = [
  [
    0x2bec9c48301bdaaad9c72a3d8c4d363ac8be8189ccea49a4c0bd8c37d1c6b3e3n,
    0x1f069c8a0ff22a1e62469e5f812fe7aca34de4c88515d84c9a1af9e21f5121a8n,
    0x0d5365c702a1d156ecb069c1a5b6f3fefa94d552d01f19e0cea4ba91e4537c0bn,
  ],
  [
    0x1e4038a58dfdab6147e951763747a13f5e5599737bfa3c30d4548a366740959en,
    0x07cf3d4093243419a52e08fa9416458849e98b266a981933f96649f53f7824e3n,
    0x116b9e8295f0086e020f035edc4ec2b5e65187597edb3d37de19589968b8d95an,
  ],
  [
    0x1e2a87b6b95d6c53a4ef91c0f455ebda2d3b80bff560df8afc804813c15542fbn,
    0x16e10361cbf35fe8e9c30527df038594e611b03897f65996a6986e51cfe3a96bn,
    0x1c794b13d4b66d9883849539f556b020117666918dae1210cc4c713c4137c980n,
  ],
];

let constants: bigint[] | undefined;

function roundConstants(): bigint[] {
  if (constants) return constants;
  const found: bigint[] = [];
  for (let nonce = 0; found.length < WIDTH * (2 * ROUNDS + 1); nonce += 1) {
    const seed = Uint8Array.of(...utf8ToBytes(RANDOM_BEACON), 0, 0, nonce >> 8, nonce & 0xff);
    const value = bytesToNumberLE(blake2s(seed, { personalization: utf8ToBytes('Rescue_f') }));
    if (value > 0n && value < FIELD) found.push(value);
  }
  constants = found;
  return found;
}

function permute(state: bigint[]): bigint[] {
  const added = roundConstants();
  let current = state.map((value, index) => mod(value + (added[index] ?? 0n), FIELD));
  for (let round = 0; round < 2 * ROUNDS; round += 1) {
    const powers = current.map((value) => pow(value, round % 2 ? 5n : INVERSE_FIFTH, FIELD));
    current = MATRIX.map((row, index) => {
      const constant = added[WIDTH * (round + 1) + index] ?? 0n;
      return row.reduce(
        (total, factor, column) => (total + factor * (powers[column] ?? 0n)) % FIELD,
        constant,
      );
    });
  }
  return current;
}

/** Absorbs the elements; the first two elements of the result are the digest. */
export function rescue(elements: bigint[]): [bigint, bigint] {
  const padded = elements.length % RATE ? [...elements, 1n] : elements;
  let state = [0n, 0n, BigInt(elements.length)];
  for (let index = 0; index < padded.length; index += RATE) {
    state = permute(
      state.map((value, position) => value + (position < RATE ? (padded[index + position] ?? 0n) : 0n)),
    );
  }
  return [state[0] ?? 0n, state[1] ?? 0n];
}

/** The bits of the bytes, highest first, as field elements of 253 bits whose lowest bit comes first. */
export function packBits(bytes: Uint8Array): bigint[] {
  const elements: bigint[] = [];
  for (let bit = 0; bit < bytes.length * 8; bit += 1) {
    const index = Math.floor(bit / CAPACITY_BITS);
    const isSet = ((bytes[bit >> 3] ?? 0) >> (7 - (bit & 7))) & 1;
    elements[index] = (elements[index] ?? 0n) | (BigInt(isSet) << BigInt(bit % CAPACITY_BITS));
  }
  return elements;
}
