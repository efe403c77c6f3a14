/*
 * Checks the helpers for zkSync accounts: cache keys and network lookup, the order of tokens, the
 * meaning of errors and the making of history items. They are called directly with small records,
 * with neither a store nor mocks. `makeToken` serves the tests of order and history, and `entry`
 * builds what the service would send.
 */
import { describe, expect, it } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import { getMatchdErrorMessage } from './failures';
import { toHistoryItems } from './historyItems';
import type { ZksyncHistoryTx } from './restClient';
import { getCacheKey, getZkConfig, getZkSyncEnvMatchedEthereum } from './zkConfig';
import { tokenDefaultSortFn } from './zksyncState';

/**
 * With 0 decimals a balance is a number of whole tokens, so its worth is simply balance times
 * price.
 */
const makeToken = (
  symbol: string,
  balance?: string,
  price?: number,
  address = `0x${symbol}`,
): ZksyncToken => ({
  ...{ symbol, balance, price, address },
  id: 1,
  decimal: 0,
});

// The chain id may be a number or a text, and case doesn't matter in the address. Chain 56 has no
// zkSync and shares the key of goerli.
it('names accounts by address and network', () => {
  expect([
    getCacheKey('0xAb', 1),
    getCacheKey('0xAb', '5'),
    getCacheKey('0xAb', 56),
    getCacheKey('', 1),
  ]).toEqual(['0xab-mainnet', '0xab-goerli', '0xab-goerli', '']);
  // The two lookups differ for an unsupported chain: one falls back to goerli, the other answers
  // undefined.
  expect([getZkConfig(56).network, getZkSyncEnvMatchedEthereum(56)]).toEqual(['goerli', undefined]);
});

// ETH leads although its balance of 0 is worth nothing. 'dear' is worth 1 × 5 = 5 and so comes
// before 'much', whose 20 have no price. 'a' and 'b' tie at 10 and go by symbol, against their
// order in the input.
it('lists ether, then what is worth most, then the largest balance', () => {
  const tokens = [
    makeToken('none'),
    makeToken('b', '10'),
    makeToken('a', '10'),
    makeToken('much', '20'),
    makeToken('dear', '1', 5),
    makeToken('ETH', '0', 2500, ADDRESS_ETH),
  ];
  expect(tokenDefaultSortFn(tokens).map(({ symbol }) => symbol)).toEqual([
    ...['ETH', 'dear', 'much', 'a', 'b', 'none'],
  ]);
});

// Code 104 is read from the text and 101 from `jrpcError`. The third case has a code as well but
// not zkSync's prefix, so its message comes back unchanged.
it.each([
  [{ message: 'zkSync API response error: code 104; message: x' }, 'zksync_tx_fee_too_low'],
  [{ message: 'zkSync API response error: x', jrpcError: { code: 101 } }, 'nonce_too_low'],
  [{ message: 'other: code 101' }, 'other: code 101'],
  [{ message: 'insufficient funds for gas' }, 'insufficient_funds'],
])('knows what a refusal means: %o', (error, message) => {
  expect(getMatchdErrorMessage(error)).toBe(message);
});

describe('the history of a token', () => {
  // Written in another case than the `0xABC` of the first transfer, which must still count as sent
  // by the owner.
  const OWNER = '0xAbc';
  // One decimal turns an amount of '15' into '1.5'.
  const ether = { ...makeToken('ETH', '0', 0, ADDRESS_ETH), decimal: 1 };
  // By default an entry is committed but not verified. That makes a transfer a SUCCESS, while a
  // withdrawal is still PENDING.
  const entry = (tx: ZksyncHistoryTx['tx'], state: Partial<ZksyncHistoryTx> = {}): ZksyncHistoryTx => ({
    ...{ hash: 'h', created_at: '2026-01-01T00:00:00Z', commited: true, verified: false, fail_reason: null },
    ...state,
    tx,
  });

  it.each([
    [
      entry({ type: 'Transfer', token: 'ETH', amount: '15', from: '0xABC' }),
      ['Transfer', 'Send', '1.5', 'SUCCESS'],
    ],
    [
      entry({ type: 'Transfer', token: 'ETH', amount: '15', from: '0x1' }),
      ['Transfer', 'Receive', '1.5', 'SUCCESS'],
    ],
    [entry({ type: 'Withdraw', token: 'ETH', amount: '20' }), ['Withdraw', 'Send', '2', 'PENDING']],
    [
      entry(
        { type: 'Deposit', priority_op: { token: 'ETH', amount: '30', from: OWNER, to: OWNER } },
        { verified: true },
      ),
      ['Deposit', 'Receive', '3', 'SUCCESS'],
    ],
    [entry({ type: 'ChangePubKey' }, { fail_reason: 'no' }), ['ChangePubKey', undefined, '0', 'FAILED']],
  ])('tells what an entry is', (tx, expected) => {
    const [item] = toHistoryItems([tx], ether, OWNER);
    expect([item?.type, item?.subType, item?.amount, item?.status]).toEqual(expected);
  });

  it('leaves out other tokens and unknown kinds', () => {
    const others = [entry({ type: 'Transfer', token: 'TSD' }), entry({ type: 'Swap', token: 'ETH' })];
    expect(toHistoryItems(others, ether, OWNER)).toEqual([]);
    // A change of key names no token: it is listed under ether, as the last case above shows, and
    // not under others.
    expect(toHistoryItems([entry({ type: 'ChangePubKey' })], makeToken('TSD'), OWNER)).toEqual([]);
  });
});
