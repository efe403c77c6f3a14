/*
 * Makes and reads Nervos addresses and signs transactions whose inputs all sit under the standard
 * lock. Signing groups the inputs by lock, checks that the account's key at the cell's path
 * belongs to that lock, and hashes the transaction hash together with the group's witnesses. The
 * signature then goes into the witness of the group's first input. Any input that cannot be
 * matched to a known cell under this lock stops the whole transaction.
 */
import { equalBytes } from '@noble/curves/utils.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { bech32, bech32m } from '@scure/base';
import { isTestnet } from './bitcoinAddress';
import { fromHex } from './encoding';
import { signHash } from './secp256k1';
import { openSubKeys } from './subKeys';
import type { Account, CkbOutPoint, CkbTxInput, CkbTxOutput, CkbWitness, KeySource } from './types';

/**
 * The library's default limit of 90 characters is too short for full addresses: 54 bytes take 87
 * characters, and prefix, separator and checksum bring that to 97.
 */
const ADDRESS_LIMIT = 1023;
const SIGNATURE_LENGTH = 65;
/** Code hash of the chain's standard lock, one secp256k1 key. */
const KEY_LOCK = hexToBytes('9bd7e06f3ecf4be0f2fcd2188b23f1b9fcc88e5d4b65a8637b17723bbda3cce8');

/**
 * Gives a new hasher for each use, since one cannot be updated after its digest was taken.
 */
const ckbHash = () => blake2b.create({ dkLen: 32, personalization: utf8ToBytes('ckb-default-hash') });

const keyArgs = (publicKey: Uint8Array) => ckbHash().update(publicKey).digest().slice(0, 20);

/** The short form. */
export const nervosAddress = (publicKey: Uint8Array, network?: string): string =>
  bech32.encode(
    isTestnet(network) ? 'ckt' : 'ckb',
    bech32.toWords(Uint8Array.of(1, 0, ...keyArgs(publicKey))),
  );

/** What a short or full address of the standard lock points to; nothing for any other address. */
export function readNervosAddress(address: string): string | undefined {
  // The two encodings differ in their checksum, so the wrong decoder returns nothing and the other
  // gets its turn.
  const decoded =
    bech32m.decodeUnsafe(address, ADDRESS_LIMIT) || bech32.decodeUnsafe(address, ADDRESS_LIMIT) || undefined;
  const bytes = decoded && bech32.fromWordsUnsafe(decoded.words);
  if (!decoded || !bytes) return undefined;
  // All three layouts end in the 20 bytes of the lock's arguments. The short one has 2 bytes
  // before them; the full one has a format byte, 32 of code hash and a hash type, 54 in all; the
  // old full one lacks the hash type and has 53.
  const isShort = bytes[0] === 1 && bytes[1] === 0 && bytes.length === 22;
  const isFull = bytes[0] === 0 && bytes[33] === 1 && bytes.length === 54;
  const isOldFull = bytes[0] === 4 && bytes.length === 53;
  if (!isShort && !((isFull || isOldFull) && equalBytes(bytes.slice(1, 33), KEY_LOCK))) return undefined;
  // The prefix stays in the result, so the same lock on two networks does not compare as equal.
  return `${decoded.prefix}:${bytesToHex(bytes.slice(-20))}`;
}

const uint32 = (value: number) => new Uint8Array(Uint32Array.of(value).buffer);

const witnessFields = ({ lock, inputType, outputType }: CkbWitness): Uint8Array[] =>
  [lock, inputType, outputType].map((text) => fromHex(text ?? '', 'invalid_transaction'));

/** Molecule encoding of `WitnessArgs`, a table of three optional byte lists. */
function encodeWitness(fields: Uint8Array[]): Uint8Array {
  const items = fields.map((bytes) => (bytes.length ? concatBytes(uint32(bytes.length), bytes) : bytes));
  // The header holds the total size and one offset per field, 16 bytes for three. With only a
  // 65-byte lock its item takes 69 bytes, so the offsets are 16, 85 and 85 and the total is 85. An
  // empty field takes no bytes and shares its offset with what follows.
  let end = 4 * (items.length + 1);
  const offsets = items.map((item) => {
    end += item.length;
    return uint32(end - item.length);
  });
  return concatBytes(uint32(end), ...offsets, ...items);
}

/** A witness without content is sent as no bytes at all. */
function plainWitness(witness: CkbWitness = {}): Uint8Array {
  const fields = witnessFields(witness);
  return fields.some((bytes) => bytes.length) ? encodeWitness(fields) : new Uint8Array();
}

/**
 * `Number` lets an index of "0x1" match 1. Two absent points do not count as the same.
 */
const isSameOutPoint = (first?: CkbOutPoint | null, second?: CkbOutPoint | null) =>
  Boolean(first && second) &&
  first?.txHash === second?.txHash &&
  Number(first?.index) === Number(second?.index);

interface LockGroup {
  args: Uint8Array;
  derivedPath?: string;
  /** Of the inputs under the lock. */
  indexes: number[];
}

function groupByLock({ inputs, cachedCells }: CkbTxInput): LockGroup[] {
  const groups = new Map<string, LockGroup>();
  inputs.forEach(({ previousOutput }, index) => {
    const cell = cachedCells.find(({ outPoint }) => isSameOutPoint(outPoint, previousOutput));
    const codeHash = fromHex(cell?.lock?.codeHash ?? '', 'invalid_outputs');
    // An unknown cell yields an empty code hash and ends here, like one under any other lock.
    if (!cell?.lock || !equalBytes(codeHash, KEY_LOCK)) throw new Error('invalid_outputs');
    const { args } = cell.lock;
    const group = groups.get(args);
    if (group) group.indexes.push(index);
    else {
      const { derivedPath } = cell;
      // The path of the first cell stands for the whole group.
      groups.set(args, { args: fromHex(args, 'invalid_outputs'), derivedPath, indexes: [index] });
    }
  });
  return [...groups.values()];
}

/** Inputs under one lock share one signature, which stands in the witness of the first of them. */
export function signNervosTransaction(source: KeySource, account: Account, input: CkbTxInput): CkbTxOutput {
  const txHash = fromHex(input.txHash, 'invalid_transaction');
  if (txHash.length !== 32 || input.inputs.length === 0) throw new Error('invalid_transaction');
  // There may be fewer witnesses than inputs, which are then filled up with empty ones, or more,
  // which are kept and signed too.
  const count = Math.max(input.inputs.length, input.witnesses.length);
  const plain = Array.from({ length: count }, (_, index) => plainWitness(input.witnesses[index]));
  const witnesses = [...plain];

  const keys = openSubKeys(source, account);
  try {
    for (const { args, derivedPath, indexes } of groupByLock(input)) {
      // Refuses to sign when the derived key is not the one that the lock names.
      if (!equalBytes(keyArgs(keys.publicKey(derivedPath)), args)) throw new Error('invalid_outputs');
      const [first = 0, ...others] = indexes;
      const [, ...types] = witnessFields(input.witnesses[first] ?? {});
      // The signature cannot cover itself, so 65 zero bytes hold its place and keep the length
      // right. After it come the group's other witnesses and those beyond the inputs: with inputs
      // 0 and 2 in the group, three inputs and four witnesses, 0, 2 and 3 are hashed.
      const signed = [
        encodeWitness([new Uint8Array(SIGNATURE_LENGTH), ...types]),
        ...plain.filter((_, index) => others.includes(index) || index >= input.inputs.length),
      ];
      const hash = ckbHash().update(txHash);
      // Each witness is preceded by its length as 8 bytes, low half first; the upper half is zero.
      for (const bytes of signed) hash.update(concatBytes(uint32(bytes.length), uint32(0), bytes));
      const privateKey = keys.privateKey(derivedPath);
      const { compact, recovery } = signHash(hash.digest(), privateKey);
      privateKey.fill(0);
      // Must repeat the same type fields that were hashed, with only the zeros replaced.
      witnesses[first] = encodeWitness([Uint8Array.of(...compact, recovery), ...types]);
    }
  } finally {
    keys.wipe();
  }
  return { txHash: input.txHash, witnesses: witnesses.map((witness) => `0x${bytesToHex(witness)}`) };
}
