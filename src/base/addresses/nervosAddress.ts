import { bech32, bech32m } from '@scure/base';

/** First byte of a parsed address. */
export const AddressType = {
  /** Code hash (32 bytes), hash type and args; written in bech32m. */
  FullVersion: 0x00,
  /** Index of a well-known code hash and args. */
  HashIdx: 0x01,
  /** Code hash (32 bytes) and args, with the hash type "data". */
  DataCodeHash: 0x02,
  /** Code hash (32 bytes) and args, with the hash type "type". */
  TypeCodeHash: 0x04,
} as const;

const CODE_HASH_INDEX_ANYONE_CAN_PAY = 2;
const HASH_TYPES = [0, 1, 2, 4];

function isWellFormed(bytes: Uint8Array): boolean {
  const [type, second = -1] = bytes;
  switch (type) {
    case AddressType.FullVersion:
      return bytes.length >= 34 && HASH_TYPES.includes(bytes[33] ?? -1);
    case AddressType.HashIdx: {
      // An anyone-can-pay lock may add one byte for each of its two minimum amounts.
      const spare = second === CODE_HASH_INDEX_ANYONE_CAN_PAY ? 2 : 0;
      return second <= CODE_HASH_INDEX_ANYONE_CAN_PAY && bytes.length >= 22 && bytes.length <= 22 + spare;
    }
    case AddressType.DataCodeHash:
    case AddressType.TypeCodeHash:
      return bytes.length >= 33;
    default:
      return false;
  }
}

/** The bytes of a Nervos address, beginning with its `AddressType`; throws when the text is none. */
export function parseAddress(address: string): Uint8Array {
  const plain = bech32.decodeUnsafe(address, false);
  const decoded = plain ?? bech32m.decode(address as `${string}1${string}`, false);
  const bytes = bech32.fromWords(decoded.words);
  const isLatestFormat = bytes[0] === AddressType.FullVersion;
  if (!/^ck[bt]$/.test(decoded.prefix) || isLatestFormat !== !plain || !isWellFormed(bytes)) {
    throw new Error('Not a Nervos address');
  }
  return bytes;
}
