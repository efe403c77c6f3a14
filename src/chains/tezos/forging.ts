import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import { base58check } from '@/base/addresses/bitcoinFormat';
import type { TezosOperation, UnsignedOperation } from '@/chains/tezos/operations';

export interface TextFormat {
  prefix: number[];
  length: number;
}

export const BLOCK_HASH: TextFormat[] = [{ prefix: [1, 52], length: 32 }];
/** In the order of their tags: tz1 to tz4. */
export const KEY_HASHES = [159, 161, 164, 166].map(
  (last): TextFormat => ({ prefix: [6, 161, last], length: 20 }),
);
/** KT1. */
export const CONTRACT: TextFormat[] = [{ prefix: [2, 90, 121], length: 20 }];
/** edpk, sppk and p2pk. */
const PUBLIC_KEYS: TextFormat[] = [
  { prefix: [13, 15, 37, 217], length: 32 },
  { prefix: [3, 254, 226, 86], length: 33 },
  { prefix: [3, 178, 139, 127], length: 33 },
];

/** What a text of one of the formats holds, behind the format's tag. */
function readTagged(text: string, formats: TextFormat[]): Uint8Array {
  const bytes = base58check.decode(text);
  const tag = formats.findIndex(
    ({ prefix, length }) =>
      bytes.length === prefix.length + length && prefix.every((byte, position) => byte === bytes[position]),
  );
  const format = formats[tag];
  if (!format) throw new Error('invalid_tx');
  return Uint8Array.of(tag, ...bytes.slice(format.prefix.length));
}

const readPlain = (text: string, formats: TextFormat[]) => readTagged(text, formats).slice(1);

/** Seven bits a byte, the lowest first; the eighth bit says that more follow. */
function natural(text: string): Uint8Array {
  if (!/^\d+$/.test(text)) throw new Error('invalid_tx');
  const bytes: number[] = [];
  for (let rest = BigInt(text); ; rest >>= 7n) {
    const isLast = rest < 128n;
    bytes.push(Number(rest & 127n) | (isLast ? 0 : 128));
    if (isLast) return Uint8Array.from(bytes);
  }
}

const NOTHING = Uint8Array.of(0);
const SOMETHING = Uint8Array.of(255);
const ACCOUNT = Uint8Array.of(0);
const ORIGINATED = Uint8Array.of(1);

const destination = (address: string) =>
  address.startsWith('KT1')
    ? concatBytes(ORIGINATED, readPlain(address, CONTRACT), NOTHING)
    : concatBytes(ACCOUNT, readTagged(address, KEY_HASHES));

const tags = { reveal: 107, transaction: 108, delegation: 110 };

function forgeOwnFields(operation: TezosOperation, hasKeyProof: boolean): Uint8Array {
  switch (operation.kind) {
    case 'reveal': {
      const publicKey = readTagged(operation.public_key, PUBLIC_KEYS);
      return hasKeyProof ? concatBytes(publicKey, NOTHING) : publicKey;
    }
    case 'transaction':
      // Contract calls are not among the operations that the app knows: their parameters would be lost here.
      if ('parameters' in operation && operation.parameters) throw new Error('invalid_tx');
      return concatBytes(natural(operation.amount), destination(operation.destination), NOTHING);
    case 'delegation':
      return operation.delegate
        ? concatBytes(SOMETHING, readTagged(operation.delegate, KEY_HASHES))
        : NOTHING;
    default:
      throw new Error('invalid_tx');
  }
}

const forge = (operation: TezosOperation, hasKeyProof: boolean): Uint8Array =>
  concatBytes(
    Uint8Array.of(tags[operation.kind]),
    readTagged(operation.source, KEY_HASHES),
    natural(operation.fee),
    natural(operation.counter),
    natural(operation.gas_limit),
    natural(operation.storage_limit),
    forgeOwnFields(operation, hasKeyProof),
  );

/**
 * The chain's binary form of a batch, in hex. Since the protocol "Seoul", a reveal ends with room for a proof,
 * which only keys of another kind need.
 */
export const forgeBytesAtLocale = ({ branch, contents }: UnsignedOperation, hasKeyProof = true): string =>
  bytesToHex(
    concatBytes(readPlain(branch, BLOCK_HASH), ...contents.map((operation) => forge(operation, hasKeyProof))),
  );

export const TezosLocals = { forgeBytesAtLocale };
