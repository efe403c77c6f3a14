import { isETHAddress } from '@/base/addresses/addresses';
import { UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { toBN } from '@/base/math';
import { type Right, readLimit } from '@/wallet/signer/facts/facts';
import { findRecords, type Members, readNumber, type SignedData, toAddress } from './signedData';
import { findAsset } from './tokens';

/** Names for the amount in the permits that tokens take. */
const AMOUNTS = ['amount', 'value', 'wad', 'rawAmount'];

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

/** Permits of lending markets and of Uniswap's positions have names of their own for the spender, and for a yes. */
const OTHER_NAMES: { type: string; names: Record<string, string> }[] = [
  { type: 'DelegationWithSig', names: { delegatee: 'spender', value: 'value' } },
  { type: 'PermitForAll', names: { operator: 'spender', approved: 'allowed' } },
  { type: 'Authorization', names: { authorized: 'spender', isAuthorized: 'allowed' } },
  { type: 'Authorization', names: { manager: 'spender', isAllowed: 'allowed' } },
];

const findNames = ({ primaryType, message }: SignedData): Record<string, string> | undefined =>
  OTHER_NAMES.find(
    ({ type, names }) => type === primaryType && Object.keys(names).every((name) => name in message),
  )?.names;

/** The same with the names that all others have. */
function rename(data: SignedData): Members {
  const names = findNames(data);
  if (!names) return data.message;
  return Object.fromEntries(Object.entries(names).map(([given, name]) => [name, data.message[given]]));
}

/** Whoever is named as a spender can spend: this is how tokens take allowances without a transaction. */
const findPermits = (data: SignedData): Members[] =>
  findRecords(rename(data)).filter(({ spender }) => isETHAddress(spender));

export function readPermits(data: SignedData): Right[] {
  const makeRight = (permit: Members, record: Members): Right => {
    const asset = findAsset(data, record.token || data.domain.verifyingContract);
    const right = { kind: 'right', holder: toAddress(permit.spender) } as const;
    const amount = readAmount(record);
    const tokenId = readNumber(record.tokenId);
    if (amount === undefined && tokenId !== undefined) {
      return { ...right, asset: { ...asset, decimal: null }, amount: tokenId };
    }
    return { ...right, asset, amount, isEnd: amount !== undefined && toBN(amount).isZero() };
  };
  return findPermits(data).flatMap((permit) => {
    const named = findRecords(permit).filter(({ token }) => isETHAddress(token));
    return (named.length > 0 ? named : [permit]).map((record) => makeRight(permit, record));
  });
}

/** Of other permits an order is part, which can name who else gets something, and how little comes back. */
const PLAIN_PERMIT = /^Permit(Single|Batch|(Batch)?TransferFrom)?$/;

/** They tell everybody who gets something. */
export const isPlainPermit = (data: SignedData): boolean =>
  (PLAIN_PERMIT.test(data.primaryType) || Boolean(findNames(data))) && findPermits(data).length > 0;
