import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import { decodeSS58 } from '@/base/addresses/addressCodecs';
import type { ChainType } from '@/base/chainTypes';
import { toLittleEndian } from '@/base/format/bytes';
import type { Amount } from '@/store/models/types';

type Count = number | string;

/** What both kinds of payload name of the chain; hashes are hex texts. */
interface ChainPart {
  address: string;
  chainType?: ChainType;
  nonce: Count;
  tip?: Count;
  blockHash: string;
  genesisHash: string;
  specVersion: Count;
  transactionVersion: Count;
}

/** A transfer; amounts are in the chain's smallest unit. */
export interface TransferPayload extends ChainPart {
  to: string;
  amount: Amount;
  fee?: Amount;
  /** The block that was the latest when the transfer was built, and for how many more blocks it may wait. */
  era: { current: Count; period: number };
}

/** What a page asks to sign: a call that it has encoded itself. */
export interface CallPayload extends ChainPart {
  method: string;
  era: string;
  blockNumber?: string;
  signedExtensions?: string[];
  version?: number;
  assetId?: unknown;
  metadataHash?: string | null;
  mode?: number;
}

export type Payload = TransferPayload | CallPayload;

const COMMON_FIELDS = [
  'address',
  'chainType',
  'nonce',
  'tip',
  'blockHash',
  'genesisHash',
  'specVersion',
  'transactionVersion',
  'era',
];
const TRANSFER_FIELDS = ['to', 'amount', 'fee'];
const CALL_FIELDS = [
  'method',
  'blockNumber',
  'signedExtensions',
  'version',
  'assetId',
  'metadataHash',
  'mode',
];

/**
 * Callers hand over whole sign requests; what else these hold stays on the device. The fields of a call have other
 * meanings in the request of a transfer.
 */
export function pickPayload(record: object): object {
  const fields = [...COMMON_FIELDS, ...('method' in record ? CALL_FIELDS : TRANSFER_FIELDS)];
  return Object.fromEntries(Object.entries(record).filter(([name]) => fields.includes(name)));
}

/** Numbers in the chains' variable length: the two lowest bits tell how many bytes follow. */
export function toCompact(value: bigint): Uint8Array {
  if (value < 1n << 6n) return toLittleEndian(value << 2n, 1);
  if (value < 1n << 14n) return toLittleEndian((value << 2n) | 1n, 2);
  if (value < 1n << 30n) return toLittleEndian((value << 2n) | 2n, 4);
  const length = Math.ceil(value.toString(16).length / 2);
  return concatBytes(Uint8Array.of(((length - 4) << 2) | 3), toLittleEndian(value, length));
}

const compactHex = (value: Count | undefined) => bytesToHex(toCompact(BigInt(value || 0)));
const uint32Hex = (value: Count) => bytesToHex(toLittleEndian(BigInt(value), 4));
const withoutMark = (hex: string) => hex.replace(/^0x/, '').toLowerCase();

/** What follows the payload's call in the bytes to sign; nothing when they hold another call. */
function skipCall(payload: Payload, rawData: string): string | undefined {
  if ('method' in payload) {
    const method = withoutMark(payload.method);
    return method && rawData.startsWith(method) ? rawData.slice(method.length) : undefined;
  }
  // Two bytes number the call, and newer runtimes mark the receiver as an account id.
  const parameters = bytesToHex(decodeSS58(payload.to)) + compactHex(payload.amount);
  const start = rawData.startsWith('00', 4) && rawData.startsWith(parameters, 6) ? 6 : 4;
  return rawData.startsWith(parameters, start) ? rawData.slice(start + parameters.length) : undefined;
}

/**
 * Whether the bytes say what the payload says. They come from a server, and the key store signs any bytes: a
 * changed receiver, amount or tip would go unseen.
 */
export function isPayloadEncoded(payload: Payload, rawText: string): boolean {
  const rest = skipCall(payload, withoutMark(rawText));
  if (!rest) return false;
  // Transactions that never expire have an era of one byte.
  const afterEra = rest.slice(rest.startsWith('00') ? 2 : 4);
  const chain = [payload.genesisHash, payload.blockHash].map(withoutMark).join('');
  const versions = uint32Hex(payload.specVersion) + uint32Hex(payload.transactionVersion);
  return (
    afterEra.startsWith(compactHex(payload.nonce) + compactHex(payload.tip)) &&
    afterEra.includes(versions + chain)
  );
}
