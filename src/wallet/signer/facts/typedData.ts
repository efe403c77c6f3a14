import { bytesToHex } from '@noble/hashes/utils.js';
import { isETHAddress, toChecksumAddress } from '@/base/addresses/addresses';
import { isSafeChainId, parseChainIdToNum } from '@/base/caip2';
import { UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { type Numeric, toBN } from '@/base/math';
import { spellOutMarks, textOf } from '@/base/text';
import { readSignedData, type TypedData, typedDataHash } from '@/native/keyStore/chains/typedData';
import type { SealedMessageOf } from '@/wallet/signer/sealed';
import { findToken } from './ethereum';
import type { Facts, Right, Trade } from './facts';
import type { FactSource } from './source';

type Members = Record<string, unknown>;

const isRecord = (value: unknown): value is Members => typeof value === 'object' && value !== null;

/** The record and all that lie in it. */
const findRecords = (value: unknown): Members[] =>
  isRecord(value) ? [value, ...Object.values(value).flatMap(findRecords)] : [];

/** Names for the amount in the permits that tokens take. */
const AMOUNTS = ['amount', 'value', 'wad', 'rawAmount'];
/** Those that count in fewer bits have a smaller number for "any amount". */
const LARGEST = [256, 160, 128, 96].map((bits) => (2n ** BigInt(bits) - 1n).toString());

/** In base units; nothing where the permit names no amount that could be told. */
function readAmount(record: Members): string | undefined {
  const given = AMOUNTS.map((name) => record[name]).find((value) => value !== undefined);
  if (given === undefined) {
    if (typeof record.allowed !== 'boolean') return undefined;
    return record.allowed ? toBN(UNLIMITED_APPROVE_VALUE).toFixed() : '0';
  }
  const amount = toBN(given as Numeric);
  if (!amount.isFinite()) return undefined;
  return LARGEST.includes(amount.toFixed()) ? toBN(UNLIMITED_APPROVE_VALUE).toFixed() : amount.toFixed();
}

/** Whoever is named as a spender can spend: this is how tokens take allowances without a transaction. */
function readPermits(
  message: unknown,
  domain: Members,
  place: { chainId: string; owner: string },
  source: FactSource,
): Right[] {
  const makeRight = (holder: string, record: Members): Right => {
    const contract = toChecksumAddress(textOf(record.token) || textOf(domain.verifyingContract), 'ETHEREUM');
    const asset = findToken(place, contract, source);
    const amount = readAmount(record);
    return { kind: 'right', holder, asset, amount, isEnd: amount !== undefined && toBN(amount).isZero() };
  };
  return findRecords(message)
    .filter(({ spender }) => isETHAddress(spender))
    .flatMap((permit) => {
      const holder = toChecksumAddress(textOf(permit.spender), 'ETHEREUM');
      const named = findRecords(permit).filter(({ token }) => isETHAddress(token));
      return (named.length > 0 ? named : [permit]).map((record) => makeRight(holder, record));
    });
}

/** Orders of the exchange, which its own contracts carry out: whoever signs one gives the sold token away for it. */
function readTrade(
  message: unknown,
  domain: Members,
  place: { chainId: string; owner: string },
  source: FactSource,
): Trade[] {
  const order = isRecord(message) ? message : {};
  const { takerAssetAddr, makerAssetAddr, receiverAddr } = order;
  if (![takerAssetAddr, makerAssetAddr, receiverAddr].every(isETHAddress)) return [];
  const toAddress = (address: unknown) => toChecksumAddress(textOf(address), 'ETHEREUM');
  const readSide = (address: unknown, amount: unknown) => ({
    asset: findToken(place, toAddress(address), source),
    amount: toBN(amount as Numeric).toFixed(),
  });
  return [
    {
      kind: 'trade',
      contract: toAddress(domain.verifyingContract),
      sold: readSide(takerAssetAddr, order.takerAssetAmount),
      bought: readSide(makerAssetAddr, order.makerAssetAmount),
      to: toAddress(receiverAddr),
    },
  ];
}

function parse(text: string): TypedData | undefined {
  try {
    const typedData: unknown = JSON.parse(text);
    return isRecord(typedData) && isRecord(typedData.types) ? (typedData as unknown as TypedData) : undefined;
  } catch {
    return undefined;
  }
}

/** What typed data say; nothing where there is only their hash. Refuses data that are not what the hash stands for. */
export function readTypedData(
  { request }: SealedMessageOf<'ETHEREUM'>,
  source: FactSource,
): Facts | undefined {
  const text = request.typedData ?? request.data;
  const typedData = parse(text);
  if (!typedData) return undefined;
  const signed = bytesToHex(typedDataHash(request.data));
  const isSigned = [true, false].some((isVersion4) => bytesToHex(typedDataHash(text, isVersion4)) === signed);
  if (!isSigned) throw new Error('invalid_tx');
  const { domain = {}, message } = readSignedData(typedData);
  const chainId = parseChainIdToNum(domain.chainId as string);
  const place = { chainId: String(chainId), owner: request.address };
  return {
    deeds: [
      ...readPermits(message, domain, place, source),
      ...readTrade(message, domain, place, source),
      { kind: 'message', text: spellOutMarks(JSON.stringify(message, null, 2) ?? '') },
    ],
    ...(isSafeChainId(chainId) && { chainId }),
  };
}
