import { getAddress } from 'ethers/address';
import type { ChainType } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { getSystemVersion } from '@/base/device';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import { matches, textOf } from '@/base/text';

// Versions

/** A server can name a version as a number. */
const versionPart = (version: string, index: number): number =>
  Number(String(version).split('.')[index] ?? Number.NaN);

/** Compares the first three parts as numbers: 1, 0 or -1. A part that is no number comes before any other. */
export function compareSemver(a: string, b: string): -1 | 0 | 1 {
  for (const index of [0, 1, 2]) {
    const [ours, theirs] = [versionPart(a, index), versionPart(b, index)];
    const [weAreNone, theyAreNone] = [Number.isNaN(ours), Number.isNaN(theirs)];
    if (ours > theirs || (theyAreNone && !weAreNone)) return 1;
    if (ours < theirs || (weAreNone && !theyAreNone)) return -1;
  }
  return 0;
}

export const isColdWalletMeetVersion = (version?: string | null, required?: string | null): boolean =>
  Boolean(version && required) && compareSemver(version ?? '', required ?? '') !== -1;

export const isAndroidVersionLessThan = (version: string): boolean =>
  is.android() && compareSemver(getSystemVersion(), version) === -1;

// Texts

export const isStrongPassword = (password: unknown, minimum = 8): boolean =>
  textOf(password).length >= Math.max(minimum, 1);

export const isValidURL = matches(/^https?:\/\/\S/i);
export const isValidDomain = matches(/^([a-z0-9-]+\.)+[a-z0-9-]+$/i);
export const isValidEmail = matches(/[^@\s]+@([a-z0-9-]+\.)+[a-z]{2,}/i);
export const isHexMessage = matches(/^(0x)?[0-9a-f]+$/i);
export const isOffline = (connectionType: unknown): boolean =>
  !/wifi|cellular|ethernet|wimax/i.test(textOf(connectionType));

/** Characters beyond Latin-1 take the width of two. */
export const lte = (text: string, width: number): boolean =>
  Array.from({ length: text.length }, (_, i): number => (text.charCodeAt(i) > 255 ? 2 : 1)).reduce(
    (sum, one) => sum + one,
    0,
  ) <= width;

// Amounts

/** Numbers in exponent form are counted by their plain digits. */
const decimalsOf = (value: unknown): number => {
  const text = String(value);
  // Written out, "1e999999999" would stop the app.
  if (/e/i.test(text)) return toBN(text).decimalPlaces() ?? 0;
  return text.includes('.') ? text.length - text.indexOf('.') - 1 : 0;
};

export const isAmount = (value: unknown) => is.numberLike(value) && toBN(value as string).gte(0);

export const validatePrecision = (value: unknown, decimals: number): boolean =>
  isAmount(value) && decimalsOf(value) <= decimals;

// Mnemonics, keystores and private keys

const wordsOf = (text: unknown) => textOf(text).trim().split(/\s+/);

export const isValidMnemonicWord = (text: unknown): boolean => {
  const words = wordsOf(text);
  return words.length > 1 && words.every((word) => /^[a-z]+$/i.test(word));
};
export const isValidMnemonicCount = (text: unknown): boolean =>
  [12, 15, 18, 21, 24].includes(wordsOf(text).length);
export const isMnemonic = (text: unknown): boolean => isValidMnemonicWord(text) && isValidMnemonicCount(text);

function parseObject(text: unknown): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(textOf(text));
    return is.objectLike(value) ? (value as Record<string, unknown>) : {};
  } catch {
    return {};
  }
}

export function isEthKeystore(text: unknown): boolean {
  const { crypto, Crypto } = parseObject(text);
  return Boolean(crypto || Crypto);
}
export const isSubstrateKeystore = (text: unknown): boolean => Boolean(parseObject(text).encoded);
export const isKeystore = (text: unknown, chainType: ChainType = 'ETHEREUM'): boolean =>
  chainType === 'POLKADOT' || chainType === 'KUSAMA' ? isSubstrateKeystore(text) : isEthKeystore(text);

/** A signed order of the exchange. */
export function isOrder(text: unknown): boolean {
  const { maker, signature, exchangeContract } = parseObject(text);
  return Boolean(maker && signature && exchangeContract);
}

/** A derivation path of at most five levels, one of them above 0. */
export function isValidPath(text: unknown): boolean {
  const levels = textOf(text).split('/');
  return (
    /^m(\/\d+|')+$/.test(textOf(text)) &&
    levels.length <= 6 &&
    levels.some((level) => is.positiveIntegerLike(level.replace("'", '')))
  );
}

// Records

interface Identified {
  id: string | number;
}

export function hasDiffIds(a: Identified[], b: Identified[]): boolean {
  const [ours, theirs] = [new Set(a.map(({ id }) => id)), new Set(b.map(({ id }) => id))];
  return a.some(({ id }) => !theirs.has(id)) || b.some(({ id }) => !ours.has(id));
}

/** A native transaction without value to another account calls a contract. */
interface Payment {
  address?: string;
  counterparty?: string;
  amount?: Numeric | null;
  contractAddress?: string | null;
}

export const isContractTx = (tx: Payment): boolean =>
  tx.address !== tx.counterparty && toBN(tx.amount).eq(0) && tx.contractAddress === ADDRESS_ETH;

export const isPromise = (value: unknown): value is Promise<unknown> =>
  is.objectLike(value) && 'then' in value && typeof value.then === 'function';

// IBAN payment URIs

function decodeIban(iban: string): string {
  try {
    // The Ethereum form of IBAN is read along with plain addresses.
    return iban.startsWith('XE') ? getAddress(iban) : '';
  } catch {
    return '';
  }
}

export type IbanScheme = Record<string, string> & { to: string };

/** The address and the query of an "iban:" URI; `to` is empty when the IBAN is not valid. */
export function decodeIbanScheme(text: unknown): IbanScheme | false {
  const [, iban, query] = textOf(text).match(/^iban:([^?]+)(?:\?(.*))?$/s) ?? [];
  if (!iban) return false;
  return { ...Object.fromEntries(new URLSearchParams(query)), to: decodeIban(iban) };
}

export function isIbanScheme(text: unknown): boolean {
  const scheme = decodeIbanScheme(text);
  return scheme !== false && scheme.to !== '';
}
