/*
 * Brings transactions into the form that nodes take and computes their hash from it. The app's own
 * transactions first pass through toSdkTxWithoutHash, which drops fields that only the app uses
 * and makes numbers hexadecimal. The result is serialized by small helpers, each returning the
 * bytes of one part, which are nested into tables and lists and hashed with blake2b.
 */
import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { toLittleEndian } from '@/base/format/bytes';
import { type Numeric, toBN } from '@/base/math';
import { type OutPoint, readHex, type Script, toHashTypeCode } from '@/chains/nervos/scripts';
import type { Amount } from '@/store/models/types';

/**
 * The value and the type share a name, so one import serves for both the constants and the
 * annotation.
 */
export const DepType = { Code: 'code', DepGroup: 'depGroup' } as const;
export type DepType = (typeof DepType)[keyof typeof DepType];

/** What of a spent cell only signing needs. */
interface SpentCell {
  /**
   * These fields go no further than the app: toSdkTxWithoutHash leaves them out of the inputs.
   */
  capacity?: Amount;
  lock?: Script;
  type?: Script | null;
  derivedPath?: string;
}

/** A transaction as the app builds it. Numbers are decimal or "0x" texts, capacities in shannons. */
export interface Transaction {
  version: string;
  cellDeps?: { outPoint: OutPoint; depType: DepType }[];
  headerDeps?: string[];
  inputs: ({ previousOutput: OutPoint; since: string } & SpentCell)[];
  outputs: { capacity: Amount; lock: Script; type?: Script | null; data?: string }[];
  /**
   * One entry for each output, in the same order; "0x" stands for no data.
   */
  outputsData: string[];
  witnesses: string[];
  /** In shannons. */
  fee?: Amount;
}

/** Has only what a node knows; all numbers are "0x" texts. */
export interface NodeTransaction extends Transaction {
  cellDeps: { outPoint: OutPoint; depType: DepType }[];
  headerDeps: string[];
  inputs: { previousOutput: OutPoint; since: string }[];
}

/** A text in hexadecimal stays as it is. */
export const toHexNumber = (value: Numeric): string =>
  typeof value === 'string' && value.startsWith('0x')
    ? value
    : `0x${BigInt(toBN(value).toFixed()).toString(16)}`;

const toOutPoint = ({ txHash, index }: OutPoint): OutPoint => ({ txHash, index: toHexNumber(index) });
const toScript = ({ args, codeHash, hashType }: Script): Script => ({ args, codeHash, hashType });

/**
 * Applying it twice changes nothing, as "0x" numbers stay and missing lists are already empty.
 * Fields are picked by name, so a new one reaches the node only when added here.
 */
export const toSdkTxWithoutHash = (transaction: Transaction): NodeTransaction => ({
  version: toHexNumber(transaction.version),
  cellDeps: (transaction.cellDeps ?? []).map(({ outPoint, depType }) => ({
    outPoint: toOutPoint(outPoint),
    depType,
  })),
  headerDeps: transaction.headerDeps ?? [],
  inputs: transaction.inputs.map(({ previousOutput, since }) => ({
    since: toHexNumber(since),
    previousOutput: toOutPoint(previousOutput),
  })),
  outputs: transaction.outputs.map(({ capacity, lock, type }) => ({
    capacity: toHexNumber(capacity),
    lock: toScript(lock),
    ...(type && { type: toScript(type) }),
  })),
  outputsData: transaction.outputsData,
  witnesses: transaction.witnesses,
});

/** Transactions are hashed in the chain's own binary form, "molecule": little-endian, lengths and offsets first. */
const uint32 = (value: string | number) => toLittleEndian(BigInt(value), 4);
/**
 * BigInt keeps every digit, while a Number would round values above 2^53.
 */
const uint64 = (value: string) => toLittleEndian(BigInt(value), 8);

/**
 * Holds the count but no offsets, so it suits only items that all have the same size.
 */
const sizedList = (items: Uint8Array[]) => concatBytes(uint32(items.length), ...items);
/**
 * The length counts bytes, not hex digits: "0x1234" gives 2, 0, 0, 0, 0x12, 0x34.
 */
const bytesItem = (hex: string) => {
  const bytes = readHex(hex);
  return concatBytes(uint32(bytes.length), bytes);
};

/** A table, or a list of items of different sizes. */
function table(items: Uint8Array[]): Uint8Array {
  // The header takes 4 bytes for the total and 4 for each offset. A script with 20 bytes of
  // arguments has items of 32, 1 and 24 bytes: the header ends at 16, the offsets are 16, 48 and
  // 49, and the total is 73.
  let end = 4 * (items.length + 1);
  const offsets = items.map((item) => {
    end += item.length;
    return uint32(end - item.length);
  });
  // The total is right only after the map above has added every item's length.
  return concatBytes(uint32(end), ...offsets, ...items);
}

const outPointBytes = ({ txHash, index }: OutPoint) => concatBytes(readHex(txHash), uint32(index));

const scriptBytes = ({ codeHash, hashType, args }: Script) =>
  table([readHex(codeHash), Uint8Array.of(toHashTypeCode(hashType)), bytesItem(args)]);

/**
 * The order of fields is part of the format, so moving one changes every hash. A missing type
 * still takes its place as an empty item.
 */
const serialize = ({ version, cellDeps, headerDeps, inputs, outputs, outputsData }: NodeTransaction) =>
  table([
    uint32(version),
    sizedList(
      cellDeps.map(({ outPoint, depType }) =>
        concatBytes(outPointBytes(outPoint), Uint8Array.of(depType === DepType.DepGroup ? 1 : 0)),
      ),
    ),
    sizedList(headerDeps.map(readHex)),
    sizedList(
      inputs.map(({ since, previousOutput }) => concatBytes(uint64(since), outPointBytes(previousOutput))),
    ),
    table(
      outputs.map(({ capacity, lock, type }) =>
        table([uint64(capacity), scriptBytes(lock), type ? scriptBytes(type) : new Uint8Array()]),
      ),
    ),
    table(outputsData.map(bytesItem)),
  ]);

/** The transaction's id; witnesses don't count. */
export const hashTransaction = (transaction: NodeTransaction): string =>
  `0x${bytesToHex(blake2b(serialize(transaction), { dkLen: 32, personalization: utf8ToBytes('ckb-default-hash') }))}`;
