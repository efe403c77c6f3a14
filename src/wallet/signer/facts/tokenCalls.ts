import {
  APPROVE_METHOD_ID,
  CRYPTO_PUNKS_TRANSFER_METHOD_ID,
  DECREASE_ALLOWANCE_METHOD_ID,
  DECREASE_APPROVAL_METHOD_ID,
  ERC1155_TRANSFER_METHOD_ID,
  INCREASE_ALLOWANCE_METHOD_ID,
  INCREASE_APPROVAL_METHOD_ID,
  SAFE_TRANSFER_FROM_METHOD_ID,
  SET_APPROVAL_FOR_ALL_METHOD_ID,
  TRANSFER_FROM_METHOD_ID,
  TRANSFER_METHOD_ID,
} from '@/base/constants';
import { toBN } from '@/base/math';
import type { Asset, Payment, Right } from './facts';

const WORD = 64;
const METHOD_ID = 10;
/** Nobody writes anything in front of one: contracts disagree on what that means. */
const ADDRESS = /^0{24}([\da-f]{40})$/i;

interface Arguments {
  token: Asset;
  address: (index: number) => string;
  /** As a decimal text. */
  number: (index: number) => string;
}

interface TokenCall {
  /** How many arguments it has at least. */
  words: number;
  read: (call: Arguments) => Payment | Right;
}

const allowance = (change?: Right['change']): TokenCall => ({
  words: 2,
  read: ({ token, address, number }) => ({
    kind: 'right',
    holder: address(0),
    asset: token,
    amount: number(1),
    ...(change && { change }),
    // Of a collection 0 is its first piece.
    isEnd: !change && Boolean(token.decimal) && toBN(number(1)).isZero(),
  }),
});

const piece = (to: number, id: number, from?: number, amount?: number): TokenCall => ({
  words: Math.max(to, id, amount ?? 0) + 1,
  read: ({ token, address, number }) => ({
    kind: 'payment',
    asset: { ...token, decimal: null },
    amount: amount === undefined ? '1' : number(amount),
    tokenId: number(id),
    ...(from !== undefined && { from: address(from) }),
    to: address(to),
  }),
});

const calls: Record<string, TokenCall> = {
  [TRANSFER_METHOD_ID]: {
    words: 2,
    read: ({ token, address, number }) => ({
      kind: 'payment',
      asset: token,
      amount: number(1),
      to: address(0),
    }),
  },
  [TRANSFER_FROM_METHOD_ID]: {
    words: 3,
    read: (call) => {
      const { token, address, number } = call;
      // Tokens and collections share this call.
      if (token.decimal === null || token.decimal === 0) return piece(1, 2, 0).read(call);
      return { kind: 'payment', asset: token, amount: number(2), from: address(0), to: address(1) };
    },
  },
  [SAFE_TRANSFER_FROM_METHOD_ID]: piece(1, 2, 0),
  [ERC1155_TRANSFER_METHOD_ID]: piece(1, 2, 0, 3),
  [CRYPTO_PUNKS_TRANSFER_METHOD_ID]: piece(0, 1),
  [APPROVE_METHOD_ID]: allowance(),
  [INCREASE_ALLOWANCE_METHOD_ID]: allowance('raise'),
  [INCREASE_APPROVAL_METHOD_ID]: allowance('raise'),
  [DECREASE_ALLOWANCE_METHOD_ID]: allowance('lower'),
  [DECREASE_APPROVAL_METHOD_ID]: allowance('lower'),
  [SET_APPROVAL_FOR_ALL_METHOD_ID]: {
    words: 2,
    read: ({ token, address, number }) => ({
      kind: 'right',
      holder: address(0),
      asset: { ...token, decimal: null },
      isEnd: toBN(number(1)).isZero(),
    }),
  },
};

const findCall = (data: string) => {
  const methodId = data.slice(0, METHOD_ID).toLowerCase();
  return Object.hasOwn(calls, methodId) ? calls[methodId] : undefined;
};

/** Whether the data call a token or a collection, so that its name is worth asking for. */
export const isTokenCall = (data: string): boolean => findCall(data) !== undefined;

/**
 * What a call of a token or a collection does; nothing for another call. Data that end too early are refused:
 * contracts read on in zeros, and turn a small amount into a large one.
 */
export function readTokenCall(
  data: string,
  token: Asset,
  toAddress: (digits: string) => string,
): Payment | Right | undefined {
  const call = findCall(data);
  if (!call) return undefined;
  if (data.length < METHOD_ID + call.words * WORD) throw new Error('invalid_data');
  const word = (index: number) => data.slice(METHOD_ID + index * WORD, METHOD_ID + (index + 1) * WORD);
  return call.read({
    token,
    address: (index) => {
      const [, digits] = ADDRESS.exec(word(index)) ?? [];
      if (!digits) throw new Error('invalid_data');
      return toAddress(digits);
    },
    number: (index) => toBN(`0x${word(index)}`).toFixed(),
  });
}
