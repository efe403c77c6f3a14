import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import { decodeSS58 } from '@/base/addresses/addressCodecs';
import type { ChainType } from '@/base/chainTypes';
import { toLittleEndian } from '@/base/format/bytes';
import type { Amount } from '@/store/models/types';

export type SubstrateChain = Extract<ChainType, 'KUSAMA' | 'POLKADOT'>;

interface Place {
  chainType: SubstrateChain;
  /** The number of the balances among the chain's calls. */
  balances: string;
  isHub?: boolean;
}

/**
 * Where the coins live or have lived: on their own chains, then on the Asset Hubs. By the beginning of the hash of
 * the first block, since all of them take the same keys.
 */
const places = new Map<string, Place>([
  ['0xb0a8d493285c2df73290dfb7e61f870f', { chainType: 'KUSAMA', balances: '04' }],
  ['0x48239ef607d7928874027a43a6768920', { chainType: 'KUSAMA', balances: '0a', isHub: true }],
  ['0x91b171bb158e2d3848fa23a9f1c25182', { chainType: 'POLKADOT', balances: '05' }],
  ['0x68d56f15f85d3136970ec16946040bc1', { chainType: 'POLKADOT', balances: '0a', isHub: true }],
]);
const START_LENGTH = 34;

export const findPlace = (genesisHash: unknown): Place | undefined =>
  places.get(String(genesisHash).toLowerCase().slice(0, START_LENGTH));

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

/**
 * The lowest four bits tell the lifetime: a power of two, as its exponent less 1. The others tell the first block,
 * which the hash at the end names, too: with another one the chain refuses the signature.
 */
const hasLifetime = (era: string, period: number): boolean =>
  Number.parseInt(era.charAt(1), 16) === Math.ceil(Math.log2(period)) - 1;

const HASH = /^0x[0-9a-f]{64}$/i;

const getChainPart = ({ specVersion, transactionVersion, genesisHash, blockHash }: ChainPart): string =>
  uint32Hex(specVersion) + uint32Hex(transactionVersion) + withoutMark(genesisHash) + withoutMark(blockHash);

/** The calls that pay an amount: one may empty the account, the other keeps it alive. */
const TRANSFERS = ['00', '03'];
const CALL_LENGTH = 4;

/** Each byte counts: another call, or a longer one, pays another amount. */
function isTransferEncoded(payload: TransferPayload, rawData: string): boolean {
  const place = findPlace(payload.genesisHash);
  const payment = `00${bytesToHex(decodeSS58(payload.to))}${compactHex(payload.amount)}`;
  const eraStart = CALL_LENGTH + payment.length;
  const era = rawData.slice(eraStart, eraStart + 4);
  if (!place || !hasLifetime(era, payload.era.period)) return false;
  const extra = era + compactHex(payload.nonce) + compactHex(payload.tip);
  const chain = getChainPart(payload);
  // No asset but the coin pays the fee, and no proof of the chain's description goes along.
  const ends = place.isHub ? [`0000${chain}00`] : [chain, `00${chain}00`];
  return TRANSFERS.some((call) =>
    ends.some((end) => rawData === place.balances + call + payment + extra + end),
  );
}

/** The tip, and what else stands between the transaction's number and the chain's part. */
function findExtra(payload: CallPayload, rawData: string): string | undefined {
  const method = withoutMark(payload.method);
  if (!method || !rawData.startsWith(method)) return undefined;
  const rest = rawData.slice(method.length);
  // Transactions that never expire have an era of one byte.
  const afterEra = rest.slice(rest.startsWith('00') ? 2 : 4);
  const nonce = compactHex(payload.nonce);
  const end = afterEra.lastIndexOf(getChainPart(payload));
  return afterEra.startsWith(nonce) && end >= nonce.length ? afterEra.slice(nonce.length, end) : undefined;
}

const isCallEncoded = (payload: CallPayload, rawData: string): boolean =>
  Boolean(findExtra(payload, rawData)?.startsWith(compactHex(payload.tip)));

/**
 * What a page writes behind its call, the chain reads as number and tip, with the true ones for the tip's end. That
 * can't be where they are empty: no number ends in an empty byte. A page that has the tip left out makes them too few.
 */
export function canHideTip(payload: CallPayload, rawText: string): boolean {
  const rawData = withoutMark(rawText);
  const extra = findExtra(payload, rawData);
  if (extra === undefined) return false;
  // The tip, on a hub the asset that pays, and whether a proof of the chain's description goes along.
  const hasProof = !rawData.endsWith(getChainPart(payload));
  const parts = [true, findPlace(payload.genesisHash)?.isHub, hasProof].filter(Boolean);
  return /[^0]/.test(extra) || extra.length < 2 * parts.length;
}

/**
 * Bytes that end with the hashes of another chain are a call there, and a different one. A hash that is too long could
 * hold those, and so could a page's proof of the chain's description, behind the other chain's first block.
 */
function hasOwnEnd({ genesisHash, blockHash }: ChainPart): boolean {
  const other = findPlace(blockHash);
  const isOwn = !other || other === findPlace(genesisHash);
  return isOwn && HASH.test(genesisHash) && HASH.test(blockHash);
}

/**
 * Whether the bytes say what the payload says. They come from a server, and the key store signs any bytes: a
 * changed receiver, amount or tip would go unseen.
 */
export function isPayloadEncoded(payload: Payload, rawText: string): boolean {
  if (!hasOwnEnd(payload)) return false;
  const rawData = withoutMark(rawText);
  return 'method' in payload ? isCallEncoded(payload, rawData) : isTransferEncoded(payload, rawData);
}
