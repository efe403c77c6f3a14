import { getBigInt } from 'ethers/utils';
import { isChecksumEqual, isETHAddress, toChecksumAddress } from '@/base/addresses/addresses';
import { textOf } from '@/base/text';
import type { Deed } from '@/wallet/signer/facts/facts';
import type { FactSource } from '@/wallet/signer/facts/source';

export type Members = Record<string, unknown>;

/** Where a signature counts. */
export interface Place {
  chainId: string;
  /** Who signs. */
  owner: string;
  source: FactSource;
}

/** What it covers of typed data. */
export interface SignedData extends Place {
  primaryType: string;
  domain: Members;
  message: Members;
}

/** Each knows some forms of typed data, and finds nothing in all others. */
export type Reader = (data: SignedData) => Deed[];

export const isRecord = (value: unknown): value is Members => typeof value === 'object' && value !== null;

/** Of a permit that names what it gives, nothing else gives anything away, such as the order that it is for. */
function getParts(record: Members): unknown[] {
  const given = record.permitted ?? record.details;
  return isETHAddress(record.spender) && isRecord(given) ? [given] : Object.values(record);
}

/** The record and all that lie in it. */
export const findRecords = (value: unknown): Members[] =>
  isRecord(value) ? [value, ...getParts(value).flatMap(findRecords)] : [];

/** As the signature writes it, in whatever form the number is given; nothing for what is none. */
export function readNumber(value: unknown): string | undefined {
  try {
    return getBigInt(value as string).toString();
  } catch {
    return undefined;
  }
}

export const toAddress = (address: unknown): string => toChecksumAddress(textOf(address), 'ETHEREUM');

export const isOwner = ({ owner }: Place, address: unknown): boolean =>
  isChecksumEqual('ETHEREUM', textOf(address), owner);
