import { bytesToHex } from '@noble/hashes/utils.js';
import { isChecksumEqual, isETHAddress, toChecksumAddress } from '@/base/addresses/addresses';
import { isSafeChainId } from '@/base/caip2';
import { UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { toBN } from '@/base/math';
import { spellOutMarks, textOf } from '@/base/text';
import { readSignedData, type TypedData, typedDataHash } from '@/native/keyStore/chains/typedData';
import type { SealedMessageOf } from '@/wallet/signer/sealed';
import { findToken } from './ethereum';
import { type Facts, type Payment, type Right, readLimit, type Trade } from './facts';
import type { FactSource } from './source';

type Members = Record<string, unknown>;

const isRecord = (value: unknown): value is Members => typeof value === 'object' && value !== null;

/** Of a permit that names what it gives, nothing else gives anything away, such as the order that it is for. */
function getParts(record: Members): unknown[] {
  const given = record.permitted ?? record.details;
  return isETHAddress(record.spender) && isRecord(given) ? [given] : Object.values(record);
}

/** The record and all that lie in it. */
const findRecords = (value: unknown): Members[] =>
  isRecord(value) ? [value, ...getParts(value).flatMap(findRecords)] : [];

/** Names for the amount in the permits that tokens take. */
const AMOUNTS = ['amount', 'value', 'wad', 'rawAmount'];

/** As the signature writes it, in whatever form the number is given; nothing for what is none. */
function readNumber(value: unknown): string | undefined {
  try {
    return BigInt(value as string).toString();
  } catch {
    return undefined;
  }
}

/** In base units; nothing where the permit names no amount that could be told. */
function readAmount(record: Members): string | undefined {
  const given = AMOUNTS.map((name) => record[name]).find((value) => value !== undefined);
  if (given === undefined) {
    if (typeof record.allowed !== 'boolean') return undefined;
    return record.allowed ? readLimit(UNLIMITED_APPROVE_VALUE) : '0';
  }
  const amount = readNumber(given);
  return amount && readLimit(amount);
}

/** Where data count and whose they are. */
interface Place {
  chainId: string;
  owner: string;
}

const toAddress = (address: unknown) => toChecksumAddress(textOf(address), 'ETHEREUM');

/** Whoever is named as a spender can spend: this is how tokens take allowances without a transaction. */
function readPermits(message: unknown, domain: Members, place: Place, source: FactSource): Right[] {
  const makeRight = (permit: Members, record: Members): Right => {
    const asset = findToken(place, toAddress(record.token || domain.verifyingContract), source);
    const right = { kind: 'right', holder: toAddress(permit.spender) } as const;
    const amount = readAmount(record);
    const tokenId = readNumber(record.tokenId);
    if (amount === undefined && tokenId !== undefined) {
      return { ...right, asset: { ...asset, decimal: null }, amount: tokenId };
    }
    return { ...right, asset, amount, isEnd: amount !== undefined && toBN(amount).isZero() };
  };
  return findRecords(message)
    .filter(({ spender }) => isETHAddress(spender))
    .flatMap((permit) => {
      const named = findRecords(permit).filter(({ token }) => isETHAddress(token));
      return (named.length > 0 ? named : [permit]).map((record) => makeRight(permit, record));
    });
}

const PAYMENTS = ['TransferWithAuthorization', 'ReceiveWithAuthorization'];

/** A payment that anybody, or its payee alone, can hand in at the token. */
function readPayment(
  { primaryType }: TypedData,
  message: unknown,
  domain: Members,
  place: Place,
  source: FactSource,
): Payment[] {
  if (!PAYMENTS.includes(primaryType) || !isRecord(message)) return [];
  const amount = readNumber(message.value);
  const [from, to] = [toAddress(message.from), toAddress(message.to)];
  if (amount === undefined) return [];
  const asset = findToken(place, toAddress(domain.verifyingContract), source);
  const isOwn = isChecksumEqual('ETHEREUM', from, place.owner);
  return [{ kind: 'payment', asset, amount, ...(!isOwn && { from }), to }];
}

/** Orders of the exchange, which its own contracts carry out: whoever signs one gives the sold token away for it. */
function readTrade(message: unknown, domain: Members, place: Place, source: FactSource): Trade[] {
  const order = isRecord(message) ? message : {};
  const { takerAssetAddr, makerAssetAddr, receiverAddr } = order;
  const [sold, bought] = [order.takerAssetAmount, order.makerAssetAmount].map(readNumber);
  const isOrder = [takerAssetAddr, makerAssetAddr, receiverAddr].every(isETHAddress);
  if (!isOrder || sold === undefined || bought === undefined) return [];
  return [
    {
      kind: 'trade',
      contract: toAddress(domain.verifyingContract),
      sold: { asset: findToken(place, toAddress(takerAssetAddr), source), amount: sold },
      bought: { asset: findToken(place, toAddress(makerAssetAddr), source), amount: bought },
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
  const chainId = Number(readNumber(domain.chainId));
  const place = { chainId: String(chainId), owner: request.address };
  return {
    deeds: [
      ...readPayment(typedData, message, domain, place, source),
      ...readPermits(message, domain, place, source),
      ...readTrade(message, domain, place, source),
      { kind: 'message', text: spellOutMarks(JSON.stringify(message, null, 2) ?? '') },
    ],
    ...(isSafeChainId(chainId) && { chainId }),
  };
}
