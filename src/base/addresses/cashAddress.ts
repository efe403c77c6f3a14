import { bech32 } from '@scure/base';
import { base58check } from '@/base/addresses/bitcoinFormat';
import type { NetworkKind } from '@/base/caip2';

type Kind = 'keyHash' | 'scriptHash';

interface Parsed {
  network: NetworkKind;
  kind: Kind;
  hash: Uint8Array;
}

const PREFIXES: Record<NetworkKind, string> = { mainnet: 'bitcoincash', testnet: 'bchtest' };
const LEGACY_VERSIONS: Record<NetworkKind, Record<Kind, number>> = {
  mainnet: { keyHash: 0, scriptHash: 5 },
  testnet: { keyHash: 111, scriptHash: 196 },
};
const CASH_VERSIONS: Record<Kind, number> = { keyHash: 0, scriptHash: 8 };
/** "z…" and "r…": the payees of "q…" and "p…" say that they take tokens as well. */
const TAKES_TOKENS = 16;

const networkKinds = Object.keys(PREFIXES) as NetworkKind[];
const kinds = Object.keys(CASH_VERSIONS) as Kind[];

const DIGITS = 'qpzry9x8gf2tvdw0s3jn54khce6mua7l';
const GENERATORS = [0x98f2bc8e61n, 0x79b76d99e2n, 0xf33e5fb3c4n, 0xae2eabe2a8n, 0x1e4f43e470n];

/** The BCH code of CashAddr; 0 for a prefix and digits that end in their checksum. */
function polymod(prefix: string, values: number[]): bigint {
  let state = 1n;
  for (const value of [...Array.from(prefix, (letter) => letter.charCodeAt(0) & 31), 0, ...values]) {
    const top = state >> 35n;
    state = ((state & 0x07ffffffffn) << 5n) ^ BigInt(value);
    GENERATORS.forEach((generator, bit) => {
      if ((top >> BigInt(bit)) & 1n) state ^= generator;
    });
  }
  return state ^ 1n;
}

const checksum = (prefix: string, values: number[]): number[] => {
  const code = polymod(prefix, [...values, 0, 0, 0, 0, 0, 0, 0, 0]);
  return Array.from({ length: 8 }, (_, i) => Number((code >> BigInt(5 * (7 - i))) & 31n));
};

/** The checksum covers the prefix, so an address without one still tells its network. */
function parseCashAddress(address: string): Parsed | undefined {
  const text = address === address.toUpperCase() ? address.toLowerCase() : address;
  const [, prefix, payload = ''] = text.match(/^(?:([a-z]+):)?([02-9ac-hj-np-z]{42})$/) ?? [];
  if (!payload) return undefined;
  const values = Array.from(payload, (digit) => DIGITS.indexOf(digit));
  const network = networkKinds.find(
    (candidate) => (!prefix || prefix === PREFIXES[candidate]) && polymod(PREFIXES[candidate], values) === 0n,
  );
  if (!network) return undefined;
  const [version = -1, ...hash] = bech32.fromWords(values.slice(0, -8));
  const kind = kinds.find((candidate) => CASH_VERSIONS[candidate] === (version & ~TAKES_TOKENS));
  return kind && { network, kind, hash: new Uint8Array(hash) };
}

function parseLegacyAddress(address: string): Parsed | undefined {
  const [version, ...hash] = base58check.decode(address);
  if (hash.length !== 20) return undefined;
  for (const network of networkKinds) {
    const kind = kinds.find((candidate) => LEGACY_VERSIONS[network][candidate] === version);
    if (kind) return { network, kind, hash: new Uint8Array(hash) };
  }
  return undefined;
}

function parse(address: unknown): Parsed | undefined {
  if (typeof address !== 'string') return undefined;
  try {
    return parseCashAddress(address) ?? parseLegacyAddress(address);
  } catch {
    return undefined;
  }
}

/** A CashAddr, with or without its prefix, or the older Base58 form. */
export const isValidAddress = (address: unknown): boolean => parse(address) !== undefined;

export function isCashAddress(address: unknown): boolean {
  try {
    return typeof address === 'string' && parseCashAddress(address) !== undefined;
  } catch {
    return false;
  }
}

/** "3…": the older form of what a script guards, which Bitcoin writes alike. */
export const isLegacyScriptAddress = (address: string): boolean =>
  !isCashAddress(address) && parse(address)?.kind === 'scriptHash';

/** The CashAddr form with its network's prefix, one for each payee; a text that is no address stays unchanged. */
export function toCashAddress(address: string): string {
  const parsed = parse(address);
  if (!parsed) return address;
  const prefix = PREFIXES[parsed.network];
  const values = bech32.toWords(new Uint8Array([CASH_VERSIONS[parsed.kind], ...parsed.hash]));
  return `${prefix}:${[...values, ...checksum(prefix, values)].map((value) => DIGITS[value]).join('')}`;
}

/** How screens show a Bitcoin Cash address. One that takes tokens keeps the letters that its payee knows it by. */
export function cashPrefix(address: string): string {
  const network = isCashAddress(address) && detectAddressNetwork(address);
  return network
    ? `${PREFIXES[network]}:${replaceAddrPrefix(address).toLowerCase()}`
    : toCashAddress(address);
}

/** The Base58 form of older wallets; a text that is no address stays unchanged. */
export function toLegacyAddress(address: string): string {
  const parsed = parse(address);
  if (!parsed) return address;
  const version = LEGACY_VERSIONS[parsed.network][parsed.kind];
  return base58check.encode(new Uint8Array([version, ...parsed.hash]));
}

export const detectAddressNetwork = (address: string): NetworkKind | undefined => parse(address)?.network;

export const isAddressMatchNetwork = (address: string, network?: { network: NetworkKind }): boolean =>
  detectAddressNetwork(address) === (network?.network ?? 'mainnet');

/** The form that the wallet server takes. */
export const replaceAddrPrefix = (address: string): string => address.slice(address.indexOf(':') + 1);
