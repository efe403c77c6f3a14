import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import protobuf from 'protobufjs/minimal';
import { base58check } from '@/base/addresses/bitcoinFormat';
import { contractTypes, type Fields, type FieldType, type TronContract, WORDS } from './tronTransaction';

/** A transaction as nodes describe it in JSON. */
export interface TronRawData {
  contract?: (TronContract & { Permission_id?: number })[];
  [field: string]: unknown;
}

const ADDRESS = /^T[1-9A-HJ-NP-Za-km-z]{33}$/;

const rawFields: Fields = {
  1: 'ref_block_bytes',
  3: 'ref_block_num',
  4: 'ref_block_hash',
  8: 'expiration',
  10: 'data',
  11: ['contract', 'text', true],
  14: 'timestamp',
  18: 'fee_limit',
};

type Packed = Uint8Array | number;

/** Empty numbers count here, too. */
function packEntry({ key, value }: { key?: unknown; value?: unknown }): Uint8Array {
  const writer = protobuf.Writer.create();
  write(writer, 1, Number(key));
  write(writer, 2, Number(value));
  return writer.finish();
}

/** Pages write the words of a list as they like. */
const findPlace = (list: readonly string[], word: string) =>
  list.findIndex((member) => member.toLowerCase() === word.toLowerCase());

function packValue(value: unknown, type: FieldType | undefined, isWord: boolean): Packed {
  if (Array.isArray(type)) return typeof value === 'string' ? findPlace(type, value) : Number(value);
  if (type === 'entry') return packEntry(value as object);
  if (value instanceof Uint8Array) return value;
  if (typeof type === 'object') return packFields(value as Record<string, unknown>, type, isWord);
  if (typeof value !== 'string') return Number(value);
  if (ADDRESS.test(value)) return base58check.decode(value);
  return type === 'text' || isWord ? utf8ToBytes(value) : hexToBytes(value.replace(/^0x/, ''));
}

function write(writer: protobuf.Writer, fieldNumber: number, value: Packed): void {
  if (typeof value !== 'number') writer.uint32((fieldNumber << 3) | 2).bytes(value);
  else if (Number.isSafeInteger(value) && value >= 0) writer.uint32(fieldNumber << 3).int64(value);
  else throw new Error('invalid_tx');
}

/** Fields stand in the order of their numbers; empty ones are left out. */
function packFields(record: Record<string, unknown>, fields: Fields, areWords: boolean): Uint8Array {
  const writer = protobuf.Writer.create();
  for (const [fieldNumber, field] of Object.entries(fields)) {
    const [name, type, isRepeated] = typeof field === 'string' ? [field] : field;
    const values = isRepeated ? ((record[name] as unknown[]) ?? []) : [record[name]];
    for (const value of values) {
      if (value === undefined || value === null || value === '') continue;
      const packed = packValue(value, type, areWords && WORDS.includes(name));
      if (isRepeated || packed !== 0) write(writer, Number(fieldNumber), packed);
    }
  }
  return writer.finish();
}

function packContract(
  { type, parameter, Permission_id }: TronContract & { Permission_id?: number },
  areWords: boolean,
) {
  const known = Object.entries(contractTypes).find(([, [name]]) => name === type);
  if (!known) throw new Error('invalid_tx');
  const [kind, [, fields]] = known;
  const any = {
    type_url: `type.googleapis.com/protocol.${type}`,
    value: packFields(parameter?.value ?? {}, fields, areWords),
  };
  const packed = { type: Number(kind), parameter: any, Permission_id };
  return packFields(
    packed,
    { 1: 'type', 2: ['parameter', { 1: ['type_url', 'text'], 2: 'value' }], 5: 'Permission_id' },
    false,
  );
}

/** The bytes of a transaction, in hexadecimal. */
export function packTransaction(rawData: TronRawData, isVisible = false): string {
  const contract = (rawData.contract ?? []).map((one) => packContract(one, isVisible));
  return bytesToHex(packFields({ ...rawData, contract }, rawFields, false));
}

/**
 * Whether the description of a transaction, packed as the chain packs it, gives the bytes that are signed.
 * `isVisible`: the page's word that it writes names as words.
 */
export function validRawTx(
  rawData: TronRawData | undefined,
  rawDataHex: unknown,
  isVisible = false,
): boolean {
  try {
    if (!rawData?.contract?.length) return false;
    return packTransaction(rawData, isVisible) === String(rawDataHex).toLowerCase();
  } catch {
    return false;
  }
}
