/*
 * Runs each slice reducer from a table of cases and compares the state it returns with the
 * expected one. The first table covers actions that change something and also checks that the
 * state passed in is left as it was. The second covers actions that have nothing to change and
 * asks for the very same state object back. Server time and token keys are mocked, so the expected
 * values can be written out literally.
 */
import type { UnknownAction } from 'redux';
import { expect, test, vi } from 'vitest';
import { assetTokenReducer } from './assetToken';
import { dappReducer } from './dapp';
import { exchangePairReducer } from './exchangePair';
import { identityReducer } from './identity';
import { instantExRecordsReducer } from './instantExRecords';
import { networkReducer } from './network';
import { quandrelReducer, quandrelTokensReducer } from './quandrel';
import { walletReducer } from './wallet';

// Vitest lifts these mocks above the imports, so the reducers load with them. The fixed 1700 is
// the timestamp that the creating-name case expects.
vi.mock('@/store/serverTime', () => ({ getTimestamp: () => 1700 }));
vi.mock('@/store/tokens/tokenSelectors', () => ({
  // The result has to match the keys of `TOKENS`: 'eos:main:alice' with the kind 'NewTokens' gives
  // 'eos:main:alice-NewTokens'.
  genTokenKey: (accountId: string, kind: string) => `${accountId}-${kind}`,
}));

/** One table holds the reducers of all slices. */
type AnyReducer = (state: never, action: UnknownAction) => unknown;

const ids = (...list: string[]) => list.map((id) => ({ id }));
const keywords = (...list: string[]) => list.map((keyword) => ({ keyword }));
/**
 * Thirty entries, ids '0' to '29'. Starring one more puts it first and drops '29', so the list
 * stays at thirty.
 */
const dapps = Array.from({ length: 30 }, (_, id) => ({ id: `${id}` }));
/**
 * The name alice12345 begins with alice, which shows that deleting the tokens of alice goes by the
 * whole account name and not by a prefix. Address 'a' is listed twice because removing a new token
 * takes out only the first match.
 */
const TOKENS = {
  'eos:main:alice-SourceData': [1],
  'eos:main:alice12345-SourceData': [2],
  'eos:main:alice-NewTokens': [{ address: 'a' }, { address: 'b' }, { address: 'a' }],
};

/**
 * Each case gives the reducer, the action type, the other action fields, the state before and the
 * state after. States hold only the fields that the handler touches. Some results show a rule: a
 * created identity replaces the slice, so `enableDK` is gone, and an upserted chain id '56'
 * becomes the number 56 while 'main' stays text.
 */
const cases: [AnyReducer, string, object, object, object][] = [
  [
    dappReducer,
    'ADD_SEARCH_HISTORY',
    { payload: { keyword: 'new' } },
    { searchHistory: keywords('a', 'b', 'c', 'd', 'e') },
    { searchHistory: keywords('new', 'a', 'b', 'c', 'd') },
  ],
  [
    dappReducer,
    'ADD_SEARCH_HISTORY',
    { payload: { keyword: 'c' } },
    { searchHistory: keywords('a', 'b', 'c') },
    { searchHistory: keywords('c', 'a', 'b') },
  ],
  [
    dappReducer,
    'ADD_RECENT_DAPP',
    { payload: { id: '2', name: 'again' } },
    { recentDapps: ids('1', '2') },
    { recentDapps: [{ id: '2', name: 'again' }, { id: '1' }] },
  ],
  [
    dappReducer,
    'ADD_STAR_DAPP',
    { payload: { id: 'new' } },
    { starDapps: dapps },
    { starDapps: [{ id: 'new' }, ...dapps.slice(0, 29)] },
  ],
  [
    networkReducer,
    'UPSERT_NETWORKS',
    {
      payload: [
        { id: 'b', chainId: '56' },
        { id: 'c', chainId: 'main' },
      ],
    },
    { networks: ids('b', 'a') },
    { networks: [{ id: 'b', chainId: 56 }, { id: 'a' }, { id: 'c', chainId: 'main' }] },
  ],
  [
    networkReducer,
    'DELTETE_NETWORKS',
    { payload: ['a'] },
    { networks: ids('a', 'b') },
    { networks: ids('b') },
  ],
  [
    identityReducer,
    'CREATE_IDENTITY',
    { payload: { identifier: 'me' } },
    { enableDK: true },
    { identifier: 'me' },
  ],
  [
    instantExRecordsReducer,
    'UPDATE_IEX_VISITED_RECORDS',
    { payload: '0xA' },
    { visited: ['1'] },
    { visited: [], iexVisited: ['0xa'] },
  ],
  [
    exchangePairReducer,
    'ADD_TO_OPTIONAL',
    { env: 'STAGING', id: 7 },
    { addedOptional: { STAGING: [1] }, removedOptional: { STAGING: ['7', '8'] } },
    { addedOptional: { STAGING: [1, 7] }, removedOptional: { STAGING: ['8'] } },
  ],
  [
    quandrelReducer,
    'UPDATE_QUANDREL_NEW_FEATURES',
    { key: 'b' },
    { newFeatures: { a: true } },
    { newFeatures: { a: true, b: true } },
  ],
  [
    walletReducer,
    'CREATE_EOS_PENDING_ACCOUNT',
    { payload: { fileId: 'f', step: 2 } },
    { eosPendingAccounts: [{ fileId: 'f', step: 1 }, { fileId: 'g' }] },
    { eosPendingAccounts: [{ fileId: 'f', step: 2 }, { fileId: 'g' }] },
  ],
  [
    walletReducer,
    'ADD_EOS_PENDING_ACCOUNT_CREATING_NAME',
    { accountName: 'alice', fileId: 'f', orderNo: '1', payment: 'eth' },
    { creatingEOSAccounts: [] },
    {
      creatingEOSAccounts: [
        { accountName: 'alice', fileId: 'f', orderNo: '1', payment: 'eth', timestamp: 1700 },
      ],
    },
  ],
  [
    walletReducer,
    'CREATE_TORVI',
    { payload: { id: 'a', name: 'new' } },
    { torvis: [{ id: 'a', name: 'old', seId: 1 }] },
    { torvis: [{ id: 'a', name: 'new', seId: 1 }] },
  ],
  [
    assetTokenReducer,
    'DELETE_WALLET_TOKENS',
    { payload: { walletAddress: 'alice' } },
    { token: TOKENS },
    {
      token: {
        'eos:main:alice-SourceData': [],
        'eos:main:alice12345-SourceData': [2],
        'eos:main:alice-NewTokens': [],
      },
    },
  ],
  [
    assetTokenReducer,
    'REMOVE_NEW_TOKEN',
    { payload: { accountId: 'eos:main:alice', address: 'a' } },
    { token: TOKENS },
    { token: { ...TOKENS, 'eos:main:alice-NewTokens': [{ address: 'b' }, { address: 'a' }] } },
  ],
];

test.each(cases)('%s %s %j', (reducer, type, action, before, after) => {
  // Copied before the reducer runs; a copy made later would already contain any change made in
  // place.
  const copy = structuredClone(before);
  // The fields are spread beside `type` because some handlers read a `payload` and others, such as
  // ADD_TO_OPTIONAL, read `env` and `id` from the action itself.
  expect(reducer(before as never, { type, ...action })).toEqual(after);
  expect(before).toEqual(copy);
});

// These compare by identity, since an equal but new object would still count as a change for
// subscribers. The type 'toString' is a name that plain objects inherit, so a handler lookup that
// reached the prototype would find a function there.
test.each<[AnyReducer, UnknownAction]>([
  [quandrelTokensReducer, { type: 'UPDATE_QUANDREL_TOKENS', payload: [] }],
  [walletReducer, { type: 'UPDATE_TORVI', payload: { id: 'missing' } }],
  [assetTokenReducer, { type: 'REMOVE_NEW_TOKEN', payload: { accountId: 'none', address: 'a' } }],
  [identityReducer, { type: 'toString' }],
])('%s %j changes nothing', (reducer, action) => {
  // An undefined state with a type that has no handler yields the initial state of the slice.
  const state = reducer(undefined as never, { type: 'INIT' });
  expect(reducer(state as never, action)).toBe(state);
});
