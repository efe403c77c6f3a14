/*
 * Checks which host, method and params each API call produces, and what it makes of an empty or
 * failed answer. The HTTP client is replaced by one that records every request and returns a
 * single shared result, and the host getters return short names that the expectations can spell
 * out. The record is emptied and the result set back to null before each test, so a test that
 * needs an answer sets the result itself.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { NetworkRecord } from '@/store/models/types';
import { addressApi } from './address';
import { authApi } from './auth';
import { dappsApi } from './dapps';
import { globalApi } from './global';
import { identityApi } from './identity';
import { marketApi } from './market';
import { notificationsApi } from './notifications';
import { tokensApi } from './tokens';
import { txsApi } from './txs';

/**
 * One result serves every mocked client call of a test, whatever its method.
 */
const calls = vi.hoisted(() => ({ sent: [] as unknown[][], result: null as unknown }));

vi.mock('@/services/http/client', () => {
  const get = async (host: string, method: string, params: unknown) => {
    // The JSON round trip drops undefined fields, as sending would, and keeps a copy that later
    // changes to the params can't touch.
    calls.sent.push([host, method, JSON.parse(JSON.stringify(params))]);
    return calls.result;
  };
  return {
    jsonrpc: { get },
    quandrelJsonrpc: { get },
    // Plain GET requests are recorded with the URL in the place of the host and 'GET' in that of
    // the method. A null result becomes an empty object here, unlike in the JSON-RPC mocks.
    get: async (url: string, query: object) => (await get(url, 'GET', query)) ?? {},
  };
});
vi.mock('@/services/http/hosts', () => ({
  getBlockchainHost: (name: string) => name,
  getRailsHost: () => 'rails',
  getMarketHost: () => 'market',
  getQuandrelMarketHostV2: () => 'marketV2',
  getSecurityHost: () => 'security',
  getAuthHost: () => 'auth',
  getPortfolioHost: () => 'portfolio',
  getWalletJsonrpcV3Host: () => 'wallet',
}));
vi.mock('@/services/api/walletApi', () => ({
  // Recorded under 'account' with two items instead of three, which shows that a call took this
  // way and not the JSON-RPC client.
  getAccountTokenList: async (params: unknown) => {
    calls.sent.push(['account', params]);
    return [];
  },
}));
vi.mock('@/chains/cosmos/client', () => ({ cosmosClient: {} }));
vi.mock('@/base/caip2', () => ({
  MAINNET_CHAIN_ID: 1,
  GOERLI_CHAIN_ID: 5,
  genEthereumCaip2FromChainId: (id: number) => `eip155:${id}`,
  isEqualChainId: (a: unknown, b: unknown) => Number(a) === Number(b),
  isEthereumMainnetOrEthereumGoerli: (caip2: string) => ['eip155:1', 'eip155:5'].includes(caip2),
  // Chain 10 alone counts as upgraded. With 1 as mainnet and 137 as neither, the three chains lead
  // the token list to three different sources.
  isEthereumTransactionNeedUpgrade: (caip2: string) => caip2 === 'eip155:10',
}));

beforeEach(() => {
  calls.sent.length = 0;
  calls.result = null;
});

/**
 * Holds only the two fields these tests need; the cast hides the rest of the record from the type
 * check.
 */
const network = (chainId: number) => ({ chainId, caip2: `eip155:${chainId}` }) as NetworkRecord;
/**
 * The address carries a prefix so that the expectations show where it is cut off: the Ethereum
 * lookup sends 'qa', the Omni one the full text.
 */
const tx = { address: 'bitcoincash:qa', txHash: '0xh', eventIndex: 2 };
/**
 * Has more fields than any one chain sends. The Ethereum history turns chainId 1 into '1' and
 * takes the first address, while Bitcoin Cash keeps the list and the number and leaves out the
 * contract.
 */
const list = { addresses: ['bitcoincash:qa'], contractAddress: 'c', propertyId: 1, rowId: 7, chainId: 1 };

// Each row gives a title, the call and the one request it must lead to. The result is null
// throughout, so a row also fails if the call can't cope with an empty answer. In the token
// search, the risk level 2 passed for chain 137 is expected to go out as -1.
it.each<[string, () => Promise<unknown>, unknown[]]>([
  [
    'an Ethereum transaction by name',
    () => txsApi.getTxByHash('ETHEREUM', tx),
    ['ETHEREUM', 'wallet.getTxByHash', { address: 'qa', txHash: '0xh', eventIndex: 2 }],
  ],
  [
    'a Bitcoin transaction by extended key',
    () => txsApi.getTxByHash('BITCOIN', { ...tx, encXPub: 'x', segWit: 'P2WPKH' }),
    ['BITCOIN', 'wallet.getTxByHash', [{ encXPub: 'x', txHash: '0xh', segWit: 'P2WPKH' }]],
  ],
  [
    'an Omni transaction from the Omni host',
    () => txsApi.getTxByHash('BITCOIN', { ...tx, contractAddress: 'omni_31' }),
    ['OMNI', 'wallet.getTxByHash', [{ addresses: ['bitcoincash:qa'], txHash: '0xh' }]],
  ],
  [
    'an Ethereum history',
    () => txsApi.getTxListByAddress('ETHEREUM', { ...list, encXPub: 'x' }),
    [
      'ETHEREUM',
      'wallet.getTxListByAddress',
      [{ address: 'bitcoincash:qa', contractAddress: 'c', rowId: 7, chainId: '1' }],
    ],
  ],
  [
    'a Bitcoin Cash history without prefix',
    () => txsApi.getTxListByAddress('BITCOINCASH', list),
    ['BITCOINCASH', 'wallet.getTxListByAddress', [{ addresses: ['qa'], rowId: 7, chainId: 1 }]],
  ],
  [
    'the tokens of Ethereum mainnet',
    () => tokensApi.getTokenListByAddress('ETHEREUM', '0xa', network(1)),
    ['ETHEREUM', 'wallet.getTokenListByAddress', [{ address: '0xa', chainId: '1', rawLogo: true }]],
  ],
  [
    'the tokens of an upgraded network',
    () => tokensApi.getTokenListByAddress('ETHEREUM', '0xa', network(10), 2),
    ['account', [{ account: '0xa', caip2: 'eip155:10', getByRiskLevel: 2 }]],
  ],
  [
    'the tokens of another network',
    () => tokensApi.getTokenListByAddress('ETHEREUM', '0xa', network(137)),
    ['portfolio/defi/tokens', 'GET', { address: '0xa', chainId: 137 }],
  ],
  [
    'tokens by name, of every risk off mainnet',
    () => tokensApi.searchToken('ETHEREUM', 'usd', 137, 2),
    ['wallet', 'wallet.searchToken', [{ query: 'usd', caip2: 'eip155:137', getByRiskLevel: -1 }]],
  ],
  [
    'notifications of all groups',
    () => notificationsApi.getNotifications({ timeRange: [5] }),
    ['rails', 'notification.getList', [{ displayGroup: 'all', timeRange: [5] }]],
  ],
  [
    'prices of Bitcoin',
    () => marketApi.getPriceByTimeRange('BITCOIN', 'x', 1, 2),
    ['market', 'market.getPriceByTimeRange', { contractAddress: '', beginTime: 1, endTime: 2, coin: 'BTC' }],
  ],
  [
    'pairs by a bare symbol',
    () => marketApi.getRelatedPairs('ETH'),
    ['marketV2', 'assets.getPairsBySymbol', 'eth'],
  ],
  ['risky domains', () => dappsApi.getBalcklist(0), ['security', 'domain.getList', [{ since_id: 0 }]]],
])('asks for %s and takes an empty answer', async (_name, call, sent) => {
  await call();
  // The outer array holds a single entry, so a second request would fail the row too.
  expect(calls.sent).toEqual([sent]);
});

it('turns empty answers into empty values', async () => {
  // The chain id comes from the query, since the answer holds nothing.
  await expect(txsApi.getTxByHash('TRON', { txHash: 'h', chainId: 195 })).resolves.toEqual({ chainId: 195 });
  await expect(addressApi.getInfo([])).resolves.toEqual([]);
  await expect(identityApi.updateIdentityProfile()).resolves.toBeUndefined();
  const signed = { accessTime: 1, identifier: 'i', deviceToken: 'd', signature: 's' };
  await expect(authApi.getAuthTokenBySignature(signed)).resolves.toBeUndefined();
  // The rejection is a bare string and not an Error, so toBe can compare it.
  await expect(globalApi.getGlobal()).rejects.toBe('api is abnormal');
  // Drops the requests made so far, so that the last check proves that an empty list of pairs
  // sends none.
  calls.sent.length = 0;
  await expect(marketApi.getPairPrice([])).resolves.toEqual([]);
  expect(calls.sent).toEqual([]);
});

it('marks history with the chain and token asked for, and reports Litecoin without a token', async () => {
  calls.result = [{ rowId: 1 }];
  // The row in the answer has only rowId; the chain and the contract are copied from the query,
  // with chainId still the number 1.
  await expect(txsApi.getTxListByAddress('ETHEREUM', list)).resolves.toEqual([
    { rowId: 1, chainId: 1, contractAddress: 'c' },
  ]);
  const record = { txHash: 'h', contractAddress: 'ADDRESS_LTC' };
  await txsApi.createTx('LITECOIN', record);
  // Entry 0 is the history request above. The contract 'ADDRESS_LTC' is gone from the record that
  // is sent.
  expect(calls.sent[1]).toEqual(['LITECOIN', 'wallet.createTx', [{ txHash: 'h' }]]);
});

it('answers no tokens when the portfolio service fails', async () => {
  // An error answer without a list must count as no tokens, both in the search by contract and in
  // the portfolio listing.
  calls.result = { error: 'unknown', data: {} };
  await expect(tokensApi.searchContract('0xa', 137)).resolves.toEqual([]);
  await expect(tokensApi.getTokenListByAddress('ETHEREUM', '0xa', network(137))).resolves.toEqual([]);
});
