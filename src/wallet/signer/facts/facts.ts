import { UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';

/** A coin, a token or a collection, as the wallet's own record names it, else the chain. */
export interface Asset {
  symbol: string;
  /** Null for a collection, which has none. Where they aren't known, amounts stand in base units. */
  decimal?: number | null;
  /** A coin has none. */
  contract?: string;
  /** The chain writes all places of its amounts. */
  hasAllPlaces?: true;
  /**
   * Whose word symbol and decimals are, where the wallet has no record. On the side of whoever asks are codes, and the
   * nodes of networks that anybody can add.
   */
  toldBy?: 'contract' | 'asker';
}

/** In the chain's own names. */
export interface Operation {
  name: string;
  rows: [label: string, value: string][];
}

export interface Payment {
  kind: 'payment';
  /** Where the chain has more to tell of it. Null when the payment before it has told it too. */
  operation?: Operation | null;
  asset: Asset;
  /** In base units. */
  amount: string;
  /** Of the one piece of a collection that moves. */
  tokenId?: string;
  /** Another account than the signer's, from which it is taken. */
  from?: string;
  to: string;
  /** The signature does nothing else. */
  isAll?: boolean;
}

/** What somebody else may take from now on. */
export interface Right {
  kind: 'right';
  /** Address 0 is nobody, but of an unlimited amount whoever comes first, as for a Safe's refund of gas. */
  holder: string;
  asset: Asset;
  /** In base units; nothing for every piece of a collection. */
  amount?: string;
  /** The amount comes to what there is, or goes from it. */
  change?: 'raise' | 'lower';
  /** It ends. */
  isEnd?: boolean;
}

export type Goods = Pick<Payment, 'asset' | 'amount' | 'tokenId'>;

/** An order: the exchange's contract can carry it out for as long as it holds. */
export interface Trade {
  kind: 'trade';
  contract: string;
  sold: Goods[];
  /** The least that is given for all of it; nothing where the order doesn't tell. */
  bought: Goods[];
  /** Who else than the signer gets what is bought. */
  to?: string;
}

/** A contract is called that the wallet can't read; without one, a contract is created. */
export interface Call {
  kind: 'call';
  contract?: string;
  data: string;
}

/** What only the chain's own names tell. */
export interface Action extends Operation {
  kind: 'action';
  /** What is called. */
  contract?: string;
  /** It gives the account itself away: whoever stands in `holders` can then sign for it. */
  holders?: string[];
  /** Who else gets something by it. */
  receivers?: string[];
}

export interface Message {
  kind: 'message';
  /** Whole, with its line breaks; bytes that are no text in hexadecimal. */
  text: string;
  /** The text that tells what it is worth. */
  warning?: 'sign_zksync_key_warning' | 'sign_zksync_payment_warning' | 'sign_account_key_warning';
  /** Other addresses in it: what they get only the text tells. */
  named?: string[];
}

/** Bytes whose meaning nobody can tell. */
export interface Blind {
  kind: 'blind';
  data: string;
}

export type Deed = Payment | Right | Trade | Call | Action | Message | Blind;

/** What a signature does, read from the very bytes that are signed. No word of whoever asks is in it. */
export interface Facts {
  deeds: Deed[];
  /** The highest that it can cost, in base units; nothing where the signature fixes none. */
  fee?: { amount: string; asset: Asset };
  memo?: string;
  /** Of the Ethereum network that signed data name for themselves: the wallet can be on another. */
  chainId?: number;
}

/** In whole units with every digit; in base units where the decimals aren't known. */
export function formatAmount({ decimal, hasAllPlaces }: Asset, amount: string): string {
  const units = fromDecimalToUnit(amount, decimal ?? 0);
  return hasAllPlaces ? units.toFixed(decimal ?? 0) : units.toFixed();
}

/** The highest fee, as the signature fixes it. */
export const formatFeeLimit = ({ asset, amount }: NonNullable<Facts['fee']>): string =>
  `${formatAmount(asset, amount)} ${asset.symbol}`;

export function formatPayment({ asset, amount, tokenId }: Goods): string {
  if (tokenId === undefined) return `${formatAmount(asset, amount)} ${asset.symbol}`;
  const piece = `${asset.symbol} #${tokenId}`;
  return toBN(amount).eq(1) ? piece : `${amount} x ${piece}`;
}

/** Contracts that count in fewer bits have a smaller number for "any amount". */
const LARGEST = [160, 128, 96].map((bits) => (2n ** BigInt(bits) - 1n).toString());

/** How much a right is for, in base units. */
export const readLimit = (amount: Numeric): string =>
  toBN(LARGEST.includes(toBN(amount).toFixed()) ? UNLIMITED_APPROVE_VALUE : amount).toFixed();

/** The largest number that a contract can hold stands for any amount. */
export const isUnlimited = ({ amount }: Pick<Right, 'amount'>): boolean =>
  toBN(amount).gte(UNLIMITED_APPROVE_VALUE);

export const findPayments = ({ deeds }: Facts): Payment[] =>
  deeds.filter((deed): deed is Payment => deed.kind === 'payment');

/** A payment can come in parts: the payee gets the same asset in several of them. */
export function joinParts(payment: Payment, facts: Facts): { payment: Payment; parts: Deed[] } {
  if (payment.tokenId !== undefined) return { payment, parts: [payment] };
  const toKey = ({ asset, from, to, tokenId }: Payment) =>
    JSON.stringify([asset.contract, asset.symbol, from, to, tokenId]);
  const parts = findPayments(facts).filter((part) => toKey(part) === toKey(payment));
  const amount = parts.reduce((total, part) => total.plus(part.amount), toBN(0)).toFixed();
  return { payment: { ...payment, amount }, parts };
}

/** What a record of the transaction names: nothing that another account pays. */
export function findMainPayment(facts: Facts): Payment | undefined {
  const first = findPayments(facts).find(({ from }) => !from);
  if (!first) return undefined;
  const { payment, parts } = joinParts(first, facts);
  return parts.length === facts.deeds.length ? { ...payment, isAll: true } : payment;
}

export const findRights = ({ deeds }: Facts): Right[] =>
  deeds.filter((deed): deed is Right => deed.kind === 'right');

/** Everybody who gets something out of the signature. */
export const findReceivers = ({ deeds }: Facts): string[] => {
  const receivers = deeds.flatMap((deed) => {
    if (deed.kind === 'payment' || deed.kind === 'trade') return deed.to ?? [];
    if (deed.kind === 'right') return deed.isEnd ? [] : [deed.holder];
    return deed.kind === 'action' ? [...(deed.holders ?? []), ...(deed.receivers ?? [])] : [];
  });
  return [...new Set(receivers)];
};
