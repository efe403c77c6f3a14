import { AbiCoder, type Result } from 'ethers/abi';
import {
  AAVE_WITHDRAW_METHOD_ID,
  ADD_OWNER_METHOD_ID,
  ALLOW_METHOD_ID,
  APPROVE_AND_CALL_METHOD_ID,
  APPROVE_DELEGATION_METHOD_ID,
  APPROVE_METHOD_ID,
  AUTHORIZE_OPERATOR_METHOD_ID,
  CRYPTO_PUNKS_TRANSFER_METHOD_ID,
  DECREASE_ALLOWANCE_METHOD_ID,
  DECREASE_APPROVAL_METHOD_ID,
  ENABLE_MODULE_METHOD_ID,
  ERC777_SEND_METHOD_ID,
  ERC1155_BATCH_TRANSFER_METHOD_ID,
  ERC1155_TRANSFER_METHOD_ID,
  INCREASE_ALLOWANCE_METHOD_ID,
  INCREASE_APPROVAL_METHOD_ID,
  MOVE_METHOD_ID,
  MULTICALL_METHOD_ID,
  PERMIT2_APPROVE_METHOD_ID,
  PLAIN_APPROVE_AND_CALL_METHOD_ID,
  PLAIN_TRANSFER_AND_CALL_METHOD_ID,
  PLAIN_TRANSFER_FROM_AND_CALL_METHOD_ID,
  PUSH_METHOD_ID,
  SAFE_TRANSFER_FROM_METHOD_ID,
  SAFE_TRANSFER_WITH_DATA_METHOD_ID,
  SET_APPROVAL_FOR_ALL_METHOD_ID,
  SET_AUTHORIZATION_METHOD_ID,
  SET_FALLBACK_HANDLER_METHOD_ID,
  SET_OWNER_METHOD_ID,
  SWAP_OWNER_METHOD_ID,
  TRANSFER_AND_CALL_METHOD_ID,
  TRANSFER_FROM_AND_CALL_METHOD_ID,
  TRANSFER_FROM_METHOD_ID,
  TRANSFER_METHOD_ID,
  TRANSFER_OWNERSHIP_METHOD_ID,
  TRANSFER_SHARES_METHOD_ID,
  UNLIMITED_APPROVE_VALUE,
  VAULT_REDEEM_METHOD_ID,
  VAULT_WITHDRAW_METHOD_ID,
} from '@/base/constants';
import { toBN } from '@/base/math';
import { type Action, type Asset, type Call, type Payment, type Right, readLimit } from './facts';

const METHOD_ID = 10;

interface Arguments {
  contract: string;
  /** The whole call. */
  data: string;
  /** The token or collection that is called, else the one at the address. */
  token: (address?: string) => Asset;
  address: (index: number) => string;
  /** Whose account it is that calls. */
  owner: string;
  /** As a decimal text. */
  number: (index: number) => string;
  numbers: (index: number) => string[];
}

type TokenDeed = Payment | Right | Action | Call;

interface TokenCall {
  /** Data at their end go along to the receiver. */
  types: string;
  read: (call: Arguments) => TokenDeed[];
}

const transfer = (types: string): TokenCall => ({
  types,
  read: ({ token, address, number }) => [
    { kind: 'payment', asset: token(), amount: number(1), to: address(0) },
  ],
});

const allowance = (types: string, change?: Right['change']): TokenCall => ({
  types,
  read: ({ token, address, number }) => [
    {
      kind: 'right',
      holder: address(0),
      asset: token(),
      amount: number(1),
      ...(change && { change }),
      // Of a collection 0 is its first piece.
      isEnd: !change && Boolean(token().decimal) && toBN(number(1)).isZero(),
    },
  ],
});

/** Over all that the account has there. Nobody gets it where the signer keeps it, or the last who had it goes. */
const control = (types: string, to = 0): TokenCall => ({
  types,
  read: ({ token, address, number, owner }) => {
    const holder = address(to);
    if (holder === owner || Number(holder) === 0) return [];
    const isEnd = types === 'address,uint256' && toBN(number(1)).isZero();
    return [{ kind: 'right', holder, asset: { ...token(), decimal: null }, isEnd }];
  },
});

/** What is taken out for somebody else. Many contracts count in shares: how much it is, only the data tell. */
const payout = (types: string, to: number, asset?: number): TokenCall => ({
  types,
  read: ({ contract, data, token, address, owner }) => {
    const receiver = address(to);
    if (receiver === owner) return [];
    const place = asset === undefined ? contract : address(asset);
    const { symbol, toldBy } = token(place);
    const rows: Action['rows'] = [
      ['token', toldBy === 'asker' ? place : symbol],
      ['payee_address', receiver],
    ];
    return [
      { kind: 'action', name: 'transfer', rows, receivers: [receiver] },
      { kind: 'call', contract, data },
    ];
  },
});

/** Most contracts hold nothing of their owner's: he loses the contract, and no more that could be told. */
const ownership: TokenCall = {
  types: 'address',
  read: ({ contract, address }) => {
    const receiver = address(0);
    const rows: Action['rows'] = [
      ['method', 'transferOwnership'],
      ['contract', contract],
      ['payee_address', receiver],
    ];
    return [{ kind: 'action', name: 'transfer', contract, rows, receivers: [receiver] }];
  },
};

const piece = (types: string, to: number, id: number, from?: number, amount?: number): TokenCall => ({
  types,
  read: ({ token, address, number }) => [
    {
      kind: 'payment',
      asset: { ...token(), decimal: null },
      amount: amount === undefined ? '1' : number(amount),
      tokenId: number(id),
      ...(from !== undefined && { from: address(from) }),
      to: address(to),
    },
  ],
});

const transferFrom = (types: string): TokenCall => ({
  types,
  read: (call) => {
    const { token, address, number } = call;
    // Tokens and collections share this call.
    if (token().decimal === null || token().decimal === 0) return piece('', 1, 2, 0).read(call);
    return [{ kind: 'payment', asset: token(), amount: number(2), from: address(0), to: address(1) }];
  },
});

const pieces: TokenCall = {
  types: 'address,address,uint256[],uint256[],bytes',
  read: ({ token, address, numbers }) => {
    const [ids, amounts] = [numbers(2), numbers(3)];
    if (ids.length === 0 || ids.length !== amounts.length) throw new Error('invalid_data');
    const asset = { ...token(), decimal: null };
    const [from, to] = [address(0), address(1)];
    return ids.map((tokenId, index) => ({
      kind: 'payment',
      asset,
      amount: amounts[index] ?? '',
      tokenId,
      from,
      to,
    }));
  },
};

const calls: Record<string, TokenCall> = {
  [TRANSFER_METHOD_ID]: transfer('address,uint256'),
  [TRANSFER_AND_CALL_METHOD_ID]: transfer('address,uint256,bytes'),
  [ERC777_SEND_METHOD_ID]: transfer('address,uint256,bytes'),
  [PLAIN_TRANSFER_AND_CALL_METHOD_ID]: transfer('address,uint256'),
  [PUSH_METHOD_ID]: transfer('address,uint256'),
  [TRANSFER_FROM_METHOD_ID]: transferFrom('address,address,uint256'),
  [MOVE_METHOD_ID]: transferFrom('address,address,uint256'),
  [TRANSFER_FROM_AND_CALL_METHOD_ID]: transferFrom('address,address,uint256,bytes'),
  [PLAIN_TRANSFER_FROM_AND_CALL_METHOD_ID]: transferFrom('address,address,uint256'),
  [SAFE_TRANSFER_FROM_METHOD_ID]: piece('address,address,uint256', 1, 2, 0),
  [SAFE_TRANSFER_WITH_DATA_METHOD_ID]: piece('address,address,uint256,bytes', 1, 2, 0),
  [ERC1155_TRANSFER_METHOD_ID]: piece('address,address,uint256,uint256,bytes', 1, 2, 0, 3),
  [ERC1155_BATCH_TRANSFER_METHOD_ID]: pieces,
  [CRYPTO_PUNKS_TRANSFER_METHOD_ID]: piece('address,uint256', 0, 1),
  [APPROVE_METHOD_ID]: allowance('address,uint256'),
  [APPROVE_AND_CALL_METHOD_ID]: allowance('address,uint256,bytes'),
  [PLAIN_APPROVE_AND_CALL_METHOD_ID]: allowance('address,uint256'),
  [INCREASE_ALLOWANCE_METHOD_ID]: allowance('address,uint256', 'raise'),
  [INCREASE_APPROVAL_METHOD_ID]: allowance('address,uint256', 'raise'),
  [DECREASE_ALLOWANCE_METHOD_ID]: allowance('address,uint256', 'lower'),
  [DECREASE_APPROVAL_METHOD_ID]: allowance('address,uint256', 'lower'),
  [APPROVE_DELEGATION_METHOD_ID]: allowance('address,uint256'),
  [SET_APPROVAL_FOR_ALL_METHOD_ID]: control('address,uint256'),
  [SET_AUTHORIZATION_METHOD_ID]: control('address,uint256'),
  [ALLOW_METHOD_ID]: control('address,uint256'),
  [SET_OWNER_METHOD_ID]: control('address'),
  [TRANSFER_OWNERSHIP_METHOD_ID]: ownership,
  [ADD_OWNER_METHOD_ID]: control('address,uint256'),
  [SWAP_OWNER_METHOD_ID]: control('address,address,address', 2),
  [ENABLE_MODULE_METHOD_ID]: control('address'),
  [SET_FALLBACK_HANDLER_METHOD_ID]: control('address'),
  [TRANSFER_SHARES_METHOD_ID]: payout('address,uint256', 0),
  [AAVE_WITHDRAW_METHOD_ID]: payout('address,uint256,address', 2, 0),
  [VAULT_WITHDRAW_METHOD_ID]: payout('uint256,address,address', 1),
  [VAULT_REDEEM_METHOD_ID]: payout('uint256,address,address', 1),
  [AUTHORIZE_OPERATOR_METHOD_ID]: {
    types: 'address',
    read: ({ token, address }) => [
      { kind: 'right', holder: address(0), asset: token(), amount: readLimit(UNLIMITED_APPROVE_VALUE) },
    ],
  },
  [PERMIT2_APPROVE_METHOD_ID]: {
    types: 'address,address,uint160,uint48',
    read: ({ contract, token, address, number }) => {
      const amount = readLimit(number(2));
      const asset = token(address(0));
      const right = {
        kind: 'right',
        holder: address(1),
        asset,
        amount,
        isEnd: toBN(amount).isZero(),
      } as const;
      return [right, { kind: 'call', contract, data: '' }];
    },
  },
};

const getMethodId = (data: string) => data.slice(0, METHOD_ID).toLowerCase();

const findCall = (data: string) => {
  const methodId = getMethodId(data);
  return Object.hasOwn(calls, methodId) ? calls[methodId] : undefined;
};

const WORD = 64;

/** Each argument begins with a word of its own, and an address fills the last 40 digits of it. */
const withoutMark = (types: string[], words: string, mark: string): string =>
  types.reduce((rest, type, index) => {
    const start = (index + 1) * WORD - 40 - mark.length;
    const isMarked = type === 'address' && rest.startsWith(mark, start);
    return isMarked ? rest.slice(0, start) + '0'.repeat(mark.length) + rest.slice(start + mark.length) : rest;
  }, words);

/**
 * Only what is packed as the standard does: of anything in front of an address, lists that overlap or data that end too
 * early contracts don't all think alike.
 */
export function unpack(types: string[], data: string, mark = ''): Result {
  const digits = `0x${withoutMark(types, data.slice(METHOD_ID).toLowerCase(), mark)}`;
  const coder = AbiCoder.defaultAbiCoder();
  try {
    const values = coder.decode(types, digits);
    if (digits.startsWith(coder.encode(types, values))) return values;
  } catch {
    // Refused below.
  }
  throw new Error('invalid_data');
}

const getReceiver = (deed?: TokenDeed) => {
  if (deed?.kind === 'payment') return deed.to;
  return deed?.kind === 'right' ? deed.holder : undefined;
};

interface Place {
  contract: string;
  /** Whose account it is that calls, as the chain writes it. */
  owner: string;
  findToken: (contract: string) => Asset;
  /** As the chain writes them. */
  toAddress: (digits: string) => string;
  /** Stands before the chain's own addresses: contracts take no notice of it. */
  addressMark?: string;
  /** In how many lists of calls the call lies. */
  depth?: number;
}

/** All that lies below is read again in each list: hundreds of them, one in the other, would hold the app up for minutes. */
export function checkDepth(depth: number): void {
  if (depth > 8) throw new Error('invalid_data');
}

/** Calls that a contract carries out as if the sender had made each of them. */
function readCalls(data: string, place: Place): TokenDeed[] | undefined {
  const { depth = 0 } = place;
  checkDepth(depth);
  const [calls = []] = unpack(['bytes[]'], data);
  const deeds = [...calls].flatMap(
    (call) => readTokenCall(String(call), { ...place, depth: depth + 1 }) ?? [],
  );
  return deeds.length > 0 ? [...deeds, { kind: 'call', contract: place.contract, data }] : undefined;
}

/** What a call of a token or a collection does; nothing for another call. */
export function readTokenCall(data: string, place: Place): TokenDeed[] | undefined {
  const { contract, owner, findToken, toAddress, addressMark } = place;
  if (getMethodId(data) === MULTICALL_METHOD_ID) return readCalls(data, place);
  const call = findCall(data);
  if (!call) return undefined;
  const types = call.types.split(',');
  const values = unpack(types, data, addressMark);
  const deeds = call.read({
    contract,
    data,
    owner,
    token: (address = contract) => findToken(address),
    address: (index) => toAddress(String(values[index]).slice(2)),
    number: (index) => String(values[index]),
    numbers: (index) => [...values[index]].map(String),
  });
  if (deeds.length === 0) return undefined;
  const sent = types.at(-1) === 'bytes' ? String(values.at(-1)) : '0x';
  return sent === '0x' ? deeds : [...deeds, { kind: 'call', contract: getReceiver(deeds[0]), data: sent }];
}
