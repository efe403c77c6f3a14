import { AbiCoder } from 'ethers/abi';
import { keccak256 } from 'ethers/crypto';
import { concat, toUtf8Bytes } from 'ethers/utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { ethereumClient } from '@/chains/ethereum/client';
import type { TradableToken } from '@/services/exchange/types';
import { storeAccessor } from '@/store/storeAccessor';
import { eip712Utils, getTransactionHex } from './orderProtocol';
import { toastInfo } from './toastInfo';
import type { MakerOrder } from './types';
import { findReceiverProblem, isOrderMatchTokens, validateMakerOrderAsync } from './validateOrder';

vi.mock('./toastInfo', () => ({ toastInfo: vi.fn() }));

const WETH = '0xc02aaa39b223fe8d0a0e5c4f27ead9083c756cc2';
const USDT = `0x${'Da'.repeat(20)}`;
const OTHER = `0x${'0e'.repeat(20)}`;

beforeEach(() => {
  vi.mocked(toastInfo).mockClear();
  storeAccessor.getState = () => ({ quandrel: { wethContractAddress: WETH } }) as never;
});

const tokenAt = (contractAddress: string) => ({ contractAddress }) as TradableToken;
const assetData = (address: string) => `0xf47261b0${'0'.repeat(24)}${address.slice(2)}`;
const sell = (sold: string, fields: Partial<MakerOrder> = {}): MakerOrder => ({
  protocol: 'RFQV1',
  makerAddress: OTHER,
  makerAssetAddress: USDT.toLowerCase(),
  takerAssetAddress: sold,
  makerAssetData: assetData(USDT),
  takerAssetData: assetData(sold),
  makerAssetAmount: '1000',
  takerAssetAmount: '1',
  feeFactor: 0,
  ...fields,
});

test.each<[string, MakerOrder, boolean]>([
  ['wrapped ether from a market maker', sell(WETH), true],
  ['wrapped ether from a pool', sell(WETH, { protocol: 'AMMV2' }), false],
  ['ether from a pool', sell(ADDRESS_ETH, { protocol: 'AMMV2' }), true],
  ['another address than its data', sell(WETH, { makerAssetAddress: OTHER }), false],
  ['other data than its address', sell(WETH, { makerAssetData: assetData(OTHER) }), false],
  ['data of another kind', sell(WETH, { takerAssetData: '0x02571792' }), false],
])('an order that names %s', (_name, order, isMatch) =>
  expect(isOrderMatchTokens(order, tokenAt(ADDRESS_ETH), tokenAt(USDT))).toBe(isMatch),
);

test('on a test network without a known address of wrapped ether nothing matches ether', () => {
  const quandrel = { wethContractAddress: '' };
  storeAccessor.getState = () => ({ localData: { globalEnv: 'DEVELOPMENT' }, quandrel }) as never;
  expect(isOrderMatchTokens(sell(ADDRESS_ETH), tokenAt(ADDRESS_ETH), tokenAt(USDT))).toBe(false);
});

test.each<[string, MakerOrder | null, Promise<string> | Error, string?]>([
  ['enough', sell(WETH), Promise.resolve('1000')],
  ['too little', sell(WETH), Promise.resolve('999'), 'INSUFFICIENT_MAKER_BALANCE'],
  ['who knows what', sell(WETH), new Error('offline')],
  ['no order', null, Promise.resolve('0'), 'maker_order_not_exist'],
  ['other tokens', sell(OTHER), Promise.resolve('1000'), 'token_not_match'],
])('a market maker with %s', async (_name, makerOrder, answer, notice) => {
  vi.spyOn(ethereumClient, 'getTokenBalance').mockImplementation(async () => {
    if (answer instanceof Error) throw answer;
    return answer;
  });
  const offer = { makerOrder, makerToken: tokenAt(ADDRESS_ETH), takerToken: tokenAt(USDT) };
  expect(await validateMakerOrderAsync(offer)).toBe(!notice);
  expect(vi.mocked(toastInfo).mock.calls).toEqual(notice ? [[notice]] : []);
});

test('a market maker gives ether out of its wrapped ether', async () => {
  const getBalance = vi.spyOn(ethereumClient, 'getTokenBalance').mockResolvedValue('1000');
  const bought = { makerAssetAddress: ADDRESS_ETH, makerAssetData: assetData(ADDRESS_ETH) };
  const makerOrder = sell(USDT, bought);
  const offer = { makerOrder, makerToken: tokenAt(USDT), takerToken: tokenAt(ADDRESS_ETH) };
  expect(await validateMakerOrderAsync(offer)).toBe(true);
  expect(getBalance.mock.lastCall?.[1]?.toLowerCase()).toBe(WETH);
});

test.each([
  ['BITCOIN', '', 'input_btc_address'],
  ['BITCOIN', ' 1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2 ', undefined],
  ['bitcoin', OTHER, 'input_btc_address'],
  ['TRON', 'T', 'input_TRON_address'],
  ['ETHEREUM', '', undefined],
  [undefined, '', undefined],
] as const)('a token of %s for "%s"', (xChainType, receiver, problem) =>
  expect(findReceiverProblem({ ...tokenAt(USDT), xChainType }, receiver)).toBe(problem),
);

test('the contract computes the same hash of a transaction', () => {
  const hashText = (text: string) => keccak256(toUtf8Bytes(text));
  const hashWords = (types: string[], values: unknown[]) =>
    keccak256(AbiCoder.defaultAbiCoder().encode(types, values));
  // The type hashes stand as constants in the deployed contracts.
  const domain = hashWords(
    ['bytes32', 'bytes32', 'bytes32', 'address'],
    [
      '0x91ab3d17e3a50a9d89e63fd30b92be7f5336b03b287bb946787a83a9d62a2766',
      hashText('0x Protocol'),
      hashText('2'),
      WETH,
    ],
  );
  const transaction = hashWords(
    ['bytes32', 'uint256', 'address', 'bytes32'],
    ['0x213c6f636f3ea94e701c0adf9b2624aa45a6c694f9a292c094f9a81c24b5df4c', 12, OTHER, keccak256('0x1234')],
  );
  expect(getTransactionHex(WETH, '0x1234', 12, OTHER)).toBe(
    keccak256(concat(['0x1901', domain, transaction])),
  );
  const { message } = eip712Utils.createZeroExTransactionTypedData(
    { salt: 12, signerAddress: OTHER, data: '0x' },
    WETH,
  );
  expect(message.salt).toBe('12');
});
