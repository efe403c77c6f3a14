import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { base58check } from '@/base/addresses/bitcoinFormat';
import { BLOCK_HASH, CONTRACT, KEY_HASHES, type TextFormat } from './forging';

/** An operation as its bytes tell it; amounts are in mutez. */
export interface ParsedOperation {
  kind: 'reveal' | 'transaction' | 'delegation';
  source: string;
  fee: string;
  amount?: string;
  destination?: string;
  /** Left out when a delegation is withdrawn. */
  delegate?: string;
  /** Of a contract that is called. */
  entrypoint?: string;
  /** What the contract is told, in hexadecimal. */
  parameters?: string;
}

const BRANCH_LENGTH = 32;
const KEY_LENGTHS = [32, 33, 33];
const NAMED_ENTRYPOINT = 255;
const ENTRYPOINTS = [
  'default',
  'root',
  'do',
  'set_delegate',
  'remove_delegate',
  'deposit',
  'stake',
  'unstake',
  'finalize_unstake',
  'set_delegate_parameters',
];

const fail = (): never => {
  throw new Error('invalid_tx');
};

function createReader(bytes: Uint8Array) {
  let position = 0;
  const take = (length: number) => {
    if (position + length > bytes.length) fail();
    position += length;
    return bytes.subarray(position - length, position);
  };
  const byte = () => take(1)[0] as number;
  const choose = <Item>(items: readonly Item[]) => items[byte()] ?? fail();
  const text = ({ prefix, length }: TextFormat) =>
    base58check.encode(Uint8Array.of(...prefix, ...take(length)));

  return {
    take,
    byte,
    choose,
    position: () => position,
    isAtEnd: () => position === bytes.length,
    next: () => bytes[position],
    isGiven() {
      const mark = byte();
      if (mark !== 0 && mark !== 255) fail();
      return mark === 255;
    },
    blockHash: () => text(BLOCK_HASH[0] as TextFormat),
    keyHash: () => text(choose(KEY_HASHES)),
    natural() {
      let value = 0n;
      for (let shift = 0n; ; shift += 7n) {
        const digit = byte();
        value |= BigInt(digit & 127) << shift;
        if (digit < 128) return String(value);
      }
    },
    contract() {
      const address = text(CONTRACT[0] as TextFormat);
      take(1);
      return address;
    },
  };
}
type Reader = ReturnType<typeof createReader>;

function readTransaction(reader: Reader) {
  const amount = reader.natural();
  const destination = reader.choose([reader.keyHash, reader.contract])();
  if (!reader.isGiven()) return { amount, destination };
  const tag = reader.byte();
  const entrypoint =
    tag === NAMED_ENTRYPOINT
      ? new TextDecoder().decode(reader.take(reader.byte()))
      : (ENTRYPOINTS[tag] ?? fail());
  const length = Number(`0x${bytesToHex(reader.take(4))}`);
  return { amount, destination, entrypoint, parameters: bytesToHex(reader.take(length)) };
}

function skipRevealedKey(reader: Reader) {
  reader.take(reader.choose(KEY_LENGTHS));
  // Older protocols have no room for a proof here; the next operation never begins with a zero.
  if (reader.next() === 0) reader.take(1);
  return {};
}

const kinds: Record<number, [ParsedOperation['kind'], (reader: Reader) => Partial<ParsedOperation>]> = {
  107: ['reveal', skipRevealedKey],
  108: ['transaction', readTransaction],
  110: ['delegation', (reader) => (reader.isGiven() ? { delegate: reader.keyHash() } : {})],
};

/** The block that a forged batch refers to. */
export const parseBranch = (forged: string): string =>
  createReader(hexToBytes(forged.replace(/^0x/, ''))).blockHash();

export interface ParsedBatch {
  operations: ParsedOperation[];
  /** In hexadecimal: from the first operation of another kind, whose end nobody can tell. */
  rest: string;
}

/** What a forged batch does. */
export function parseOperations(forged: string): ParsedBatch {
  const bytes = hexToBytes(forged.replace(/^0x/, ''));
  const reader = createReader(bytes);
  reader.take(BRANCH_LENGTH);
  const operations: ParsedOperation[] = [];
  let end = reader.position();
  try {
    while (!reader.isAtEnd()) {
      const [kind, readOwnFields] = kinds[reader.byte()] ?? fail();
      const source = reader.keyHash();
      const [fee = ''] = [reader.natural(), reader.natural(), reader.natural(), reader.natural()];
      operations.push({ kind, source, fee, ...readOwnFields(reader) });
      end = reader.position();
    }
  } catch {
    // What could be read so far still holds.
  }
  return { operations, rest: bytesToHex(bytes.subarray(end)) };
}
