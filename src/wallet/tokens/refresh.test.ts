import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { eventBus } from '@/base/eventBus';
import type { EthRequest } from '@/services/http/ethRpcClient';
import type { AssetTokenRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken, updateAssetToken, updateSourceData } from '@/store/tokens/tokenRecords';
import { selectAllAssetTokens, selectNewTokens, selectSourceData } from '@/store/tokens/tokenSelectors';
import type { SourceToken } from '@/store/tokens/types';
import { ALICE, BOB, mainnet, startWalletStore, tron, USDC } from '@/store/wallets/testStore';
import { createWallet, deleteWallet, switchCurrentWallet, updateWallet } from '@/store/wallets/walletActions';
import { updateSourceDataTokenBalance, updateWalletTokenListAndBalance } from '@/wallet/tokens/refresh';
import {
  updateAssetsPriceChunk,
  updateBatchAssetTokenBalanceChunk,
  updateTokenListChunk,
} from './tokenActions';

interface Sent {
  url: string;
  requests: EthRequest<unknown>[];
}

const { sent, api, clients } = vi.hoisted(() => {
  const request = (walletAddress: string, address: string, onResult: () => void, onError: () => void) => ({
    method: walletAddress,
    params: [address],
    onResult,
    onError,
  });
  return {
    sent: [] as Sent[],
    api: {
      tokens: { getTokenListByAddress: vi.fn(), getBitcoinLikeTokenListByAddress: vi.fn() },
      market: { getPrices: vi.fn() },
    },
    clients: {
      ETHEREUM: { getEtherBalanceRequest: request, getTokenBalanceRequest: request },
      TRON: { getBalance: vi.fn() },
      COSMOS: { getBalance: vi.fn() },
      POLKADOT: { getBalance: vi.fn() },
      BITCOIN: { getBalance: vi.fn() },
      request: vi.fn(),
    },
  };
});
vi.mock('@/services/api/api', () => ({ api }));
vi.mock('@/chains/chainClients', () => ({ chainClients: clients }));
vi.mock('@/services/http/ethRpcClient', () => ({
  createEthClient: (url: string) => ({
    request: clients.request,
    createBatch: () => {
      const requests: EthRequest<unknown>[] = [];
      return {
        add: (request: never) => requests.push(request),
        execute: async () => sent.push({ url, requests }),
      };
    },
  }),
}));

const token = (address: string, fields: Partial<SourceToken> = {}): SourceToken => ({
  address,
  symbol: address,
  decimal: 0,
  chainType: 'ETHEREUM',
  walletAddress: ALICE,
  chainId: 1,
  ...fields,
});
const own = (address: string, fields: Partial<SourceToken> = {}) =>
  ({ ...token(address, fields), visible: 'OPEN' }) as unknown as AssetTokenRecord;
const account = `eip155:1:${ALICE}`;
const balances = () => selectAllAssetTokens().map(({ address, balance }) => `${address} ${balance}`);

beforeEach(() => {
  startWalletStore();
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  sent.length = 0;
  vi.resetAllMocks();
});

test("balances are asked in batches of 20 from each token's own network", async () => {
  const many = Array.from({ length: 45 }, (_, index) => own(`t${index}`));
  dispatch(createAssetToken([...many, own('elsewhere', { chainId: 137 })]));
  const refresh = dispatch(updateBatchAssetTokenBalanceChunk(selectAllAssetTokens()));
  expect(sent.map(({ url, requests }) => `${url} ${requests.length}`)).toEqual([
    'https://mainnet 20',
    'https://mainnet 20',
    'https://mainnet 5',
    'https://polygon 1',
  ]);
  for (const { onResult } of sent.flatMap(({ requests }) => requests)) onResult('12');
  expect(await refresh).toEqual(Array(46).fill('12'));
  expect(balances().every((text) => text.endsWith(' 12'))).toBe(true);
});

test('a balance that was not found leaves the token as it is by then, and deleted tokens stay deleted', async () => {
  dispatch(
    createAssetToken([own('a', { balance: '1' }), own('b', { balance: '1' }), own('c', { balance: '1' })]),
  );
  const [a, , c] = selectAllAssetTokens();
  const refresh = dispatch(updateBatchAssetTokenBalanceChunk([...selectAllAssetTokens(), token('unsaved')]));
  dispatch(updateAssetToken({ id: a?.id ?? '', balance: '2' }));
  dispatch({ type: 'DELETE_ASSETTOKEN', payload: c?.id });
  const [first, ...others] = sent.flatMap(({ requests }) => requests);
  first?.onError(new Error('timeout'));
  for (const { onResult } of others) onResult('3');
  expect(await refresh).toEqual(['1', '3', '3', '3']);
  expect(balances()).toEqual(['a 2', 'b 3']);
});

test('a slow answer does not bring back the balance from before a payment', async () => {
  dispatch(createAssetToken(own('a', { balance: '9' })));
  const refreshes = [1, 2].map(() => dispatch(updateBatchAssetTokenBalanceChunk(selectAllAssetTokens())));
  const [slow, fast] = sent.flatMap(({ requests }) => requests);
  fast?.onResult('4');
  await refreshes[1];
  slow?.onResult('9');
  await refreshes[0];
  expect(balances()).toEqual(['a 4']);
});

test('other chains answer in their own forms', async () => {
  const tronToken = (address: string) =>
    own(address, { chainType: 'TRON', chainId: 195, walletAddress: 'T1', balance: '1' });
  dispatch(createAssetToken([tronToken('_'), tronToken('broken')]));
  clients.TRON.getBalance.mockResolvedValue([5, null]);
  await dispatch(updateBatchAssetTokenBalanceChunk(selectAllAssetTokens()));
  expect(balances()).toEqual(['_ 5', 'broken 1']);
  clients.TRON.getBalance.mockRejectedValue(new Error('offline'));
  await expect(dispatch(updateBatchAssetTokenBalanceChunk(selectAllAssetTokens()))).rejects.toThrow(
    'offline',
  );

  const of = (chainType: SourceToken['chainType'], address: string) => token(address, { chainType });
  clients.COSMOS.getBalance.mockResolvedValue([{ denom: 'uatom', amount: '8' }]);
  clients.POLKADOT.getBalance.mockResolvedValue({ availableBalance: '4', freeBalance: '9' });
  expect(
    await dispatch(
      updateBatchAssetTokenBalanceChunk([
        of('COSMOS', 'uatom'),
        of('COSMOS', 'ibc/1'),
        of('POLKADOT', 'DOT'),
      ]),
    ),
  ).toEqual(['8', '0', { balance: '4', availableBalance: '4', freeBalance: '9' }]);
});

test.each([
  ['BITCOIN', { balance: '5' }],
  ['POLKADOT', { balance: '4', availableBalance: '4', lockedBalance: '2' }],
] as const)('an answer about a balance on %s tells nothing else of the token', async (chainType, told) => {
  const coin = own('coin', { chainType, walletAddress: 'W1', decimal: 8 });
  dispatch(createAssetToken(coin));
  const [before] = selectAllAssetTokens();
  const lies = { decimal: 7, symbol: 'X', address: 'other', chainId: 9, price: 3, isDecimalConfirmed: true };
  const answer = { ...lies, balance: '5', availableBalance: '4', lockedBalance: 2, freeBalance: 'much' };
  clients[chainType].getBalance.mockResolvedValue(answer);
  await dispatch(updateBatchAssetTokenBalanceChunk(selectAllAssetTokens()));
  expect(selectAllAssetTokens()).toEqual([{ ...before, ...told }]);
});

test('what a client tells after its move to another network belongs to none of the tokens', async () => {
  const testnet = { ...tron, id: 'shasta', chainId: 1, caip2: 'tip174:0000000000000000de1aa88295e1fcf9' };
  startWalletStore([tron, testnet]);
  for (const [address, network] of [
    ['T1', tron],
    ['T2', testnet],
  ] as const) {
    dispatch(createWallet({ wallet: { chainType: 'TRON', address }, network }));
  }
  dispatch(
    createAssetToken(own('_', { chainType: 'TRON', chainId: 195, walletAddress: 'T1', balance: '9' })),
  );
  clients.TRON.getBalance.mockResolvedValue([0]);
  dispatch(switchCurrentWallet('TRON-T2'));
  expect(await dispatch(updateBatchAssetTokenBalanceChunk(selectAllAssetTokens()))).toEqual(['9']);
  expect(balances()).toEqual(['_ 9']);
  dispatch(switchCurrentWallet('TRON-T1'));
  await dispatch(updateBatchAssetTokenBalanceChunk(selectAllAssetTokens()));
  expect(balances()).toEqual(['_ 0']);
});

test('prices belong to chain and address; test networks have none', async () => {
  dispatch(createAssetToken([own(USDC, { price: 3 }), own('unlisted', { price: 3 })]));
  const prices = () => selectAllAssetTokens().map(({ price }) => price);
  const refresh = (network = mainnet) => dispatch(updateAssetsPriceChunk(selectAllAssetTokens(), network));

  api.market.getPrices.mockRejectedValueOnce(new Error('offline'));
  await refresh();
  expect(prices()).toEqual([3, 3]);
  api.market.getPrices.mockResolvedValue([
    { chainType: 'BITCOIN', address: USDC, price: 9 },
    { chainType: 'ETHEREUM', address: USDC.toLowerCase(), price: '1.01' },
  ]);
  await refresh();
  expect(prices()).toEqual(['1.01', undefined]);
  await refresh({ ...mainnet, network: 'testnet' });
  expect(prices()).toEqual([0, 0]);
});

/** A backend list that answers when the test says so. */
const delayList = () => {
  let answer: (list: Partial<SourceToken>[]) => void = () => {};
  api.tokens.getTokenListByAddress.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  return (list: Partial<SourceToken>[]) => answer(list);
};

test('a token list goes to the network it was asked for, also when the wallet has moved on', async () => {
  dispatch(createAssetToken([own('coin'), own('a', { chainId: 137, balance: '1' })]));
  dispatch(updateSourceData(account, [token('a', { balance: '5' })]));
  const answer = delayList();
  const sync = dispatch(updateTokenListChunk('ETHEREUM', ALICE, mainnet, 2));
  dispatch(updateWallet({ id: `ETHEREUM-${ALICE}`, networkConfig: { currentId: 'polygon' } }));
  answer([
    { address: 'a', symbol: 'a', decimal: 0, balance: '0', price: 1, associated: true, verified: true },
    { address: 'b', symbol: 'b', decimal: 0, associated: true },
  ]);
  await sync;
  expect(selectSourceData(account).map(({ balance, price, chainId }) => [balance, price, chainId])).toEqual([
    ['5', undefined, 1],
    [undefined, undefined, 1],
  ]);
  expect(selectNewTokens(account, `ETHEREUM-${ALICE}`).map(({ address }) => address)).toEqual(['b']);
  expect(selectAllAssetTokens().map(({ address, chainId, visible }) => [address, chainId, visible])).toEqual([
    ['coin', 1, 'OPEN'],
    ['a', 137, 'OPEN'],
    ['a', 1, 'OPEN'],
  ]);
});

test('neither a list nor a single node changes what amounts mean', async () => {
  const urls = ['https://mainnet', 'https://other'];
  const network = { ...mainnet, rpcUrlObjs: urls.map((url) => ({ url })) };
  dispatch(createAssetToken([own(ADDRESS_ETH, { decimal: 2 }), own(USDC, { decimal: 6 })]));
  const decimals = () => selectAllAssetTokens().map(({ decimal }) => decimal);
  const sync = async () => {
    api.tokens.getTokenListByAddress.mockResolvedValue(
      [ADDRESS_ETH, USDC].map((address) => ({
        address,
        symbol: 'X',
        decimal: 16,
        isDecimalConfirmed: true,
        walletAddress: BOB,
      })),
    );
    await dispatch(updateTokenListChunk('ETHEREUM', ALICE, network));
    await new Promise((resolve) => setTimeout(resolve));
  };
  /** What the nodes say in turn; none names the token. */
  const say = (...answers: string[]) =>
    clients.request.mockImplementation(async (_method: string, [{ data }]: [{ data: string }]) => {
      const answer = data === '0x313ce567' && answers.shift();
      if (!answer) throw new Error('offline');
      return answer;
    });
  say();
  await sync();
  expect(decimals()).toEqual([18, 6]);
  say('0x08');
  await sync();
  expect(decimals()).toEqual([18, 6]);
  say('0x08', '0x08');
  await sync();
  expect(decimals()).toEqual([18, 8]);
  say('0x09', '0x09');
  await sync();
  expect(decimals()).toEqual([18, 8]);
  expect(selectSourceData(account)[0]?.decimal).toBe(18);
});

test("a new wallet's tokens don't wait for its node", async () => {
  dispatch(createAssetToken(own(ADDRESS_ETH)));
  const listed = { symbol: 'USDC', decimal: 6, associated: true, verified: true };
  api.tokens.getTokenListByAddress.mockResolvedValue([{ ...listed, address: USDC }]);
  clients.request.mockReturnValue(new Promise(() => {}));
  await dispatch(updateTokenListChunk('ETHEREUM', ALICE, mainnet));
  expect(selectAllAssetTokens().map(({ symbol }) => symbol)).toEqual(['ETH', 'USDC']);
});

test('an answer for a wallet that is gone by then brings nothing back', async () => {
  const answer = delayList();
  const sync = dispatch(updateTokenListChunk('ETHEREUM', ALICE, mainnet));
  dispatch(deleteWallet(`ETHEREUM-${ALICE}`));
  answer([{ address: 'a', symbol: 'a', decimal: 0, associated: true, verified: true }]);
  await sync;
  expect([selectAllAssetTokens(), selectSourceData(account)]).toEqual([[], []]);
});

test('tokens of a Tron account show at once, and those the user hides stay hidden', async () => {
  dispatch(createWallet({ wallet: { chainType: 'TRON', address: 'T1' }, network: tron }));
  const listed = (address: string) => ({ address, symbol: address, decimal: 0 });
  const visible = () => selectAllAssetTokens().map((token) => `${token.address} ${token.visible}`);
  const sync = () => dispatch(updateTokenListChunk('TRON', 'T1', tron));
  api.tokens.getTokenListByAddress.mockResolvedValue([listed('_'), listed('spam')]);
  await sync();
  expect(visible()).toEqual(['_ OPEN', 'spam OPEN']);
  dispatch(updateAssetToken({ id: 'TRON-195-T1-spam', visible: 'CLOSE' }));
  await sync();
  expect(visible()).toEqual(['_ OPEN', 'spam CLOSE']);
  expect(selectSourceData(`${tron.caip2}:T1`)).toHaveLength(2);
});

test('balances are refreshed even when the backend has no token list', async () => {
  dispatch(createWallet({ wallet: { chainType: 'TRON', address: 'T1' }, network: tron }));
  dispatch(createAssetToken(own('_', { chainType: 'TRON', chainId: 195, walletAddress: 'T1' })));
  api.tokens.getTokenListByAddress.mockRejectedValue(new Error('offline'));
  api.market.getPrices.mockResolvedValue([]);
  clients.TRON.getBalance.mockResolvedValue([7]);
  const stopped = new Promise((resolve) => eventBus.once('assetListStopLoading', () => resolve(balances())));
  const wallet = { id: 'TRON-T1', chainType: 'TRON', address: 'T1' } as const;
  await expect(updateWalletTokenListAndBalance(wallet, tron)).rejects.toThrow('offline');
  expect(await stopped).toEqual(['_ 7']);
});

test("balances join the backend's list as it is when they arrive", async () => {
  const wallet = {
    id: `ETHEREUM-${ALICE}`,
    chainType: 'ETHEREUM',
    address: ALICE,
    networkConfig: { currentId: 'mainnet' },
  } as const;
  const listed = () => selectSourceData(account).map(({ address, balance }) => `${address} ${balance}`);
  dispatch(updateSourceData(account, [token('a', { balance: '1' }), token('b', { balance: '1' })]));
  const refresh = updateSourceDataTokenBalance(wallet);
  dispatch(
    updateSourceData(account, [token('b', { balance: '2' }), token('a', { balance: '1' }), token('new')]),
  );
  const [first, second] = sent.flatMap(({ requests }) => requests);
  first?.onResult('6');
  second?.onError(new Error('timeout'));
  await refresh;
  expect(listed()).toEqual(['b 2', 'a 6', 'new undefined']);

  const given = updateSourceDataTokenBalance(wallet, [token('B', { balance: '9' })]);
  sent.at(-1)?.requests[0]?.onResult('9');
  await given;
  expect(listed()).toEqual(['b 9', 'a 6', 'new undefined']);
});
