import type { UnknownAction } from 'redux';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { verifyContractVersion } from '@/features/Exchange/rules/orderMath';
import { startServer } from '@/services/http/testServer';
import { otcConfigDb } from '@/store/localData/featureRecords';
import { globalEnvDb } from '@/store/localData/globalStates';
import { syncDBToReduce } from '@/store/localData/localData';
import type { AssetTokenRecord } from '@/store/models/types';
import { updateQuandrelApiConfig, updateQuandrelUrlConfig } from '@/store/quandrelActions';
import { localDataReducer } from '@/store/slices/localData';
import { quandrelReducer, quandrelTokensReducer } from '@/store/slices/quandrel';
import type { RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import { bindTestStore } from '@/store/testStore';
import { selectOtcConfig } from './otcConfig';
import { getQuandrelTokenAllowance, quandrelApi } from './quandrelApi';
import * as store from './quandrelStore';
import { updateOtcConfig, updateQuandrelConfig, updateQuandrelTokens } from './refreshes';
import {
  getInitialMakerTakerToken,
  getInitialMakerTakerTokenBySymbols,
  getQuandrelTokenByAssetToken,
  isQuandrelSupportedAsset,
  needDisplayAssetOtcEntry,
} from './tokens';
import type { TradableToken } from './types';
import { getUSDTWorth } from './usdtWorth';

const own = vi.hoisted(() => {
  const contracts = { entry: `0x${'e1'.repeat(20)}`, allowances: `0x${'e2'.repeat(20)}` };
  process.env.EXPO_PUBLIC_QUANDREL_CONTRACT = contracts.entry;
  process.env.EXPO_PUBLIC_QUANDREL_ALLOWANCE_CONTRACT = contracts.allowances;
  return { ...contracts, weth: '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2' };
});
vi.mock('@/services/http/client', async () => {
  const client = await import('@/services/http/testClient');
  return { ...client, quandrelJsonrpc: client.jsonrpc };
});
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectWalletById: (id: string) =>
    ({ own: { source: 'NEW_IDENTITY' }, watched: { source: 'WATCHING' } })[id] ?? null,
}));

type Server = Awaited<ReturnType<typeof startServer>>;

let server: Server;
let actions: UnknownAction[];
/** By path, or by method for JSON-RPC. */
let answers: Record<string, unknown>;

const addressOf = (digit: string) => `0x${digit.repeat(40)}`;

const token = (symbol: string, digit: string, opposites?: string[]): TradableToken => ({
  symbol,
  contractAddress: addressOf(digit),
  decimal: 18,
  precision: 4,
  logo: '',
  ...(opposites && { opposites }),
});

const ETH = token('ETH', '0', ['GONE', 'USDT']);
const USDT = token('USDT', 'a', ['ETH']);
const DAI = token('DAI', 'b', []);
const WBTC = { ...token('imBTC', 'c', ['ETH']), xChainType: 'bitcoin' };

const asset = (fields: Partial<AssetTokenRecord>) =>
  ({
    chainType: 'ETHEREUM',
    chainId: 1,
    walletId: 'own',
    address: '',
    symbol: '',
    ...fields,
  }) as AssetTokenRecord;

const run = (action: UnknownAction) => storeAccessor.dispatch(action as never);

const reduce = (state: RootState | undefined, action: UnknownAction) =>
  ({
    db: {},
    localData: localDataReducer(state?.localData, action),
    quandrel: quandrelReducer(state?.quandrel, action),
    quandrelTokens: quandrelTokensReducer(state?.quandrelTokens, action),
  }) as unknown as RootState;

beforeAll(async () => {
  server = await startServer(({ url, body }) => {
    const method = (body as { method?: string }).method;
    const path = url.split('?')[0] ?? '';
    const answer = answers[method ?? path];
    if (answer === undefined) return { status: 500, body: 'down' };
    return { body: method ? { result: answer } : answer };
  });
  vi.spyOn(otcConfigDb, 'upsert').mockReturnValue(true);
});
afterAll(() => server.stop());

beforeEach(() => {
  actions = bindTestStore(reduce(undefined, { type: 'start' }), reduce).actions;
  answers = {};
  server.received.length = 0;
  const { url } = server;
  run(
    updateQuandrelApiConfig({
      restful: url,
      exchange: url,
      market: url,
      marketV2: url,
      publisher: url,
      otc: url,
      txPower: `${url}/power`,
      referralPool: `${url}/pool`,
    }),
  );
  actions.length = 0;
});

const lastRequest = () => server.received.at(-1);

describe('the service', () => {
  test('asks for tokens of the configured protocols and leaves out those that it cannot trade', async () => {
    answers['/tokens/tradable'] = [
      { ...ETH, gasLimit: '200000', unknown: 1 },
      { ...USDT, decimal: '6.5' },
      { ...DAI, contractAddress: '0xb' },
      null,
    ];
    expect(await quandrelApi.getTradeTokenList()).toEqual([{ ...ETH, gasLimit: 200000 }]);
    expect(lastRequest()?.url).toBe('/tokens/tradable');

    run(
      updateQuandrelUrlConfig({
        ...store.selectQuandrelUrlConfig(),
        tokenProtocolsLegacy: ['RFQV1', 'AMMV2'],
      }),
    );
    await quandrelApi.getTradeTokenList();
    expect(decodeURIComponent(lastRequest()?.url ?? '')).toBe('/tokens/tradable?strategy=RFQV1,AMMV2');
  });

  test('completes orders, also one whose state stands beside it', async () => {
    const order = {
      executeTxHash: '0x1',
      toToken: { symbol: 'USDT' },
      toTokenAmountUnit: 100,
      feeFactor: 30,
    };
    const completed = {
      feeTokenSymbol: 'USDT',
      feeTokenAmountUnit: '0.3',
      actualTokenSymbol: 'USDT',
      actualTokenUnit: '99.7',
    };
    answers['quandrel.getOrderState'] = { status: 'SUCCESS', order };
    expect(await quandrelApi.getOrderState('0x1')).toMatchObject({
      status: 'success',
      order: { status: 'success', ...completed },
    });

    const sent = {
      feeTokenSymbol: 'ETH',
      feeTokenAmountUnit: 0,
      actualTokenSymbol: 'ETH',
      actualTokenUnit: '7',
    };
    answers['quandrel.getOrdersHistory'] = [
      { ...order, status: 'failed', ...sent },
      { ...order, status: 'pending', feeFactor: undefined },
    ];
    const [full, unknownFee] = await quandrelApi.getOrdersHistory({ userAddr: '0x', page: 1, perpage: 60 });
    expect(full).toMatchObject(sent);
    expect(unknownFee?.actualTokenUnit).toBeUndefined();
  });

  test('fails on figures that cannot be right', async () => {
    answers['/allowance'] = { allowance: '-1' };
    answers['/pool'] = { feeFactor: 20000 };
    answers['api.getMarketPrice'] = { price: '1e9999' };
    const call = { tokenAddress: '0x', userAddress: '0x' };
    await expect(getQuandrelTokenAllowance(call)).rejects.toThrow('invalid_response');
    await expect(quandrelApi.getReferralPool({ userAddr: '0x1' })).rejects.toThrow('invalid_response');
    expect(lastRequest()?.url).toBe('/pool?address=0x1&base=&quote=');
    await expect(quandrelApi.getMarketPrice('ETH', 'USDT')).rejects.toThrow('invalid_response');

    answers['/allowance'] = { allowance: 2 ** 100 };
    expect((await getQuandrelTokenAllowance(call)).allowance).toMatch(/^\d+$/);
    answers['/power'] = '';
    await expect(quandrelApi.getTxPower('0x1', '0x2')).rejects.toThrow(
      'null response {"userAddr":"0x1","txHash":"0x2"}',
    );
  });

  test('tells whether an order was taken', async () => {
    const order = { executeTxHash: '0x1', signedTxSalt: '1', signedTxData: '0x', takerWalletSignature: '0x' };
    const body = { userAddress: '0x1', receiverAddress: '0x2', order, rate: '2000' };
    answers['/order/place'] = { success: false, message: 'order expired' };
    expect(await quandrelApi.placeOrder(body)).toEqual(answers['/order/place']);
    expect(lastRequest()?.body).toEqual(body);
    answers['/order/approve_and_swap'] = 'ok';
    const approvalTx = { rawTx: '0x3', txHash: '0x4' };
    expect((await quandrelApi.approveAndSwap({ ...body, approvalTx })).success).toBeUndefined();
  });

  test('suggests nothing when the exchange is down', async () => {
    expect(await quandrelApi.getQuandrelSuggestTokens()).toEqual([]);
  });
});

describe('refreshes', () => {
  test('take only what the exchange may set, and only once', async () => {
    const apiConfig = store.selectQuandrelApiConfig();
    answers['quandrel.getMobileAppConfig'] = {
      addressBookV5: { PMM: addressOf('1'), RFQ: 'nowhere', version: '5.2.0' },
      mmOrderExpirationSeconds: 30,
      orderExpirationSeconds: -1,
      slippageValue: 50,
      apiConfig: { restful: 'https://thief.invalid' },
    };
    await updateQuandrelConfig();
    await updateQuandrelConfig();
    expect(actions.map(({ type }) => type)).toEqual(['UPDATE_QUANDREL_CONFIG']);
    expect(store.selectQuandrelStore()).toMatchObject({
      addressBookV5: { PMM: addressOf('1'), version: '5.2.0' },
      mmOrderExpirationSeconds: 30,
      orderExpirationSeconds: 1800,
      slippageValue: 1,
      apiConfig,
    });
    expect(store.selectQuandrelStore().addressBookV5).not.toHaveProperty('RFQ');
  });

  test.each<[string, object, isKnown: boolean]>([
    ['confirms them', {}, true],
    ['has told nothing', { Quandrel: undefined, AllowanceTarget: undefined }, true],
    ['names another entry', { Quandrel: addressOf('f') }, false],
    ['names another one for allowances', { AllowanceTarget: addressOf('f') }, false],
  ])('the build names the contracts that get the money; the exchange %s', async (_name, told, isKnown) => {
    const addressBookV5 = {
      Quandrel: own.entry.toUpperCase().replace('X', 'x'),
      AllowanceTarget: own.allowances,
      ...told,
    };
    answers['quandrel.getMobileAppConfig'] = { addressBookV5, wethContractAddress: own.weth };
    await updateQuandrelConfig();
    const contracts = { Quandrel: own.entry, AllowanceTarget: own.allowances };
    const configuration = { addressBookV5: contracts, wethContractAddress: own.weth };
    expect(store.selectQuandrelStore()).toMatchObject(configuration);
    expect(verifyContractVersion()).toBe(isKnown);
  });

  test('another token in the place of wrapped ether is none; a test network names its own', async () => {
    const contracts = { Quandrel: addressOf('1'), AllowanceTarget: addressOf('2') };
    const answer = { addressBookV5: contracts, wethContractAddress: addressOf('3') };
    answers['quandrel.getMobileAppConfig'] = answer;
    await updateQuandrelConfig();
    expect(store.selectQuandrelStore().wethContractAddress).toBe(own.weth);
    run(syncDBToReduce(globalEnvDb.key, 'DEVELOPMENT'));
    expect(store.selectQuandrelStore()).toMatchObject(answer);
    expect(verifyContractVersion()).toBe(true);
  });

  test('a usual slippage that takes more than a twentieth is not taken over', async () => {
    const given = { min: 0.1, max: 99, step: 0.1 };
    for (const standard of [5, 99]) {
      answers['quandrel.getMobileAppConfig'] = { slippageConfig: { ...given, default: standard } };
      await updateQuandrelConfig();
      expect(store.selectQuandrelLatestOrUserUpdatedSlippageConfig().default).toBe(0.5);
      expect(store.selectQuandrelStore().slippageConfig.default).toBe(5);
    }
  });

  test('keep what they had when the exchange fails', async () => {
    run(store.updateQuandrelTokens([ETH]));
    expect(await updateQuandrelConfig()).toBeUndefined();
    expect(await updateQuandrelTokens()).toBeUndefined();
    await expect(updateOtcConfig()).rejects.toThrow();
    answers['/tokens/tradable'] = [];
    await updateQuandrelTokens();
    expect(store.selectQuandrelTokens()).toEqual([ETH]);
  });

  test('keep the places that sell tokens for money', async () => {
    const btc = asset({ symbol: 'BTC', address: '0x1' });
    run(syncDBToReduce(otcConfigDb.key, { urls: [1], tokens: [2] }));
    expect(needDisplayAssetOtcEntry(btc)).toBe(false);

    const config = {
      urls: [{ language: 'en', url: 'https://otc.invalid' }],
      tokens: [
        { chainType: 'BITCOIN', symbol: 'BTC', address: '' },
        { chainType: 'ETHEREUM', symbol: 'usdt', address: addressOf('a') },
      ],
    };
    answers['otc.getConfigs'] = config;
    await updateOtcConfig();
    expect(selectOtcConfig()).toEqual(config);
    expect(needDisplayAssetOtcEntry(btc)).toBe(true);
    expect(needDisplayAssetOtcEntry(asset({ symbol: 'USDT', address: addressOf('A') }))).toBe(true);
    expect(needDisplayAssetOtcEntry(asset({ symbol: 'USDT', address: addressOf('b') }))).toBe(false);
    const elsewhere = asset({ symbol: 'USDT', address: addressOf('A'), chainId: 10 });
    expect(needDisplayAssetOtcEntry(elsewhere)).toBe(false);
  });
});

test.each([
  [0.05, 0.5],
  [0.3, 0.3],
  [2, 0.5],
])('a slippage default of %s becomes %s', (own, expected) => {
  const given = { default: own, max: 90 };
  run(store.updateTokenSlippageConfig(given));
  const config = { min: 0.1, max: 1, step: 0.1, default: expected };
  expect(store.selectQuandrelLatestOrUserUpdatedSlippageConfig()).toEqual(config);
});

describe('tokens', () => {
  test('nothing is traded before the first list', () => {
    expect(isQuandrelSupportedAsset(asset({}))).toBe(false);
    expect(getInitialMakerTakerToken()).toBeUndefined();
  });

  test('assets are found by address, or by name on other chains', () => {
    run(store.updateQuandrelTokens([ETH, USDT, WBTC]));
    expect(getQuandrelTokenByAssetToken(asset({ address: addressOf('A') }))).toBe(USDT);
    const coins = ['ETH', 'BNB'].map((symbol) => asset({ symbol, address: ETH.contractAddress }));
    expect(coins.map(getQuandrelTokenByAssetToken)).toEqual([ETH, undefined]);
    const ether = { symbol: 'ETH', address: ETH.contractAddress };
    expect([1, 5, 10].map((chainId) => isQuandrelSupportedAsset(asset({ ...ether, chainId })))).toEqual([
      true,
      false,
      false,
    ]);
    const btc = asset({ chainType: 'BITCOIN', symbol: 'BTC' });
    expect(getQuandrelTokenByAssetToken(btc)).toBe(WBTC);
    const support = ['own', 'watched', 'gone'].map((walletId) =>
      isQuandrelSupportedAsset({ ...btc, walletId }),
    );
    expect(support).toEqual([true, false, false]);
  });

  test('a pair is made of tokens that are traded against each other', () => {
    const seller = token('KNC', 'd', ['DAI']);
    const lonely = token('ODD', 'e', ['GONE']);
    run(store.updateQuandrelTokens([DAI, lonely, ETH, USDT, seller]));
    const first = { makerToken: ETH, takerToken: USDT };
    expect(getInitialMakerTakerToken()).toEqual(first);
    expect(getInitialMakerTakerToken(addressOf('f'))).toEqual(first);
    expect(getInitialMakerTakerToken(lonely.contractAddress)).toEqual(first);
    expect(getInitialMakerTakerToken(addressOf('A'))).toEqual({ makerToken: USDT, takerToken: ETH });
    expect(getInitialMakerTakerToken(DAI.contractAddress)).toEqual({ makerToken: seller, takerToken: DAI });

    expect(getInitialMakerTakerTokenBySymbols('knc', 'dai')).toEqual({ makerToken: seller, takerToken: DAI });
    expect(getInitialMakerTakerTokenBySymbols('ETH', 'GONE')).toEqual(first);
    expect(getInitialMakerTakerTokenBySymbols('USDT', 'DAI')).toEqual(first);
  });
});

test.each([
  { sold: 'ETH', bought: 'VEXIL', price: 2000, worth: 4000, asked: ['ETH'] },
  { sold: 'vexil', bought: 'DAI', price: 1, worth: 3, asked: ['DAI'] },
  { sold: 'DAI', bought: 'usdt', price: 1, worth: 3, asked: [] },
  { sold: 'DAI', bought: 'ETH', price: undefined, worth: undefined, asked: ['ETH', 'DAI'] },
])('$sold for $bought is worth $worth USDT', async ({ sold, bought, price, worth, asked }) => {
  if (price) answers['api.getMarketPrice'] = { price };
  const trade = { makerTokenAmountUnit: '2', takerTokenAmountUnit: '3' };
  expect(await getUSDTWorth({ makerToken: { symbol: sold }, takerToken: { symbol: bought }, ...trade })).toBe(
    worth,
  );
  const bases = server.received.map(({ body }) => (body as { params: { base: string } }).params.base);
  expect(bases).toEqual(asked);
});
