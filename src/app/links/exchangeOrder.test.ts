/*
 * Checks that an order survives the way into a code and back, and that altered codes are refused
 * with the right reason. One code is written from signedOrder when the suite is set up; the cases
 * read it back whole or with one part changed. Network, pairs and navigation come from the shared
 * app object, which beforeEach resets.
 */
import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { getZeroExJsonData, navigateToFillOrderByJsonData } from './exchangeOrder';

/**
 * Mock factories are moved above the imports, so the state they use has to be made by vi.hoisted.
 * The same object is also the mocked NavigationService.
 */
const app = vi.hoisted(() => ({ navigate: vi.fn(), chainId: 1, pairs: [] as object[] }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));
vi.mock('@/store/networks/selectNetwork', () => ({
  selectNetworkByWallet: () => ({ chainId: app.chainId }),
}));
vi.mock('@/store/wallets/walletSelectors', () => ({ selectCurrentWallet: () => ({}) }));
vi.mock('@/features/Market/pairMemory', () => ({ getQuandrelTradingPairsAsync: async () => app.pairs }));

describe('an exchange order', () => {
  const ZERO = `0x${'0'.repeat(40)}`;
  const WETH = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';
  const USDC = '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48';
  // The quote address is lower case while the order has it in mixed case, so finding the pair
  // depends on a comparison that ignores case.
  const pair = {
    base: { symbol: 'WETH', decimal: 18, contractAddress: WETH },
    quote: { symbol: 'USDC', decimal: 6, contractAddress: USDC.toLowerCase() },
  };
  const signedOrder = {
    maker: '0x00000000219ab540356cBB839Cbe05303d7705Fa',
    makerTokenAddress: USDC,
    makerTokenAmount: '1500000',
    makerFee: '0',
    taker: ZERO,
    takerTokenAddress: WETH,
    takerTokenAmount: '1000000000000000000000',
    takerFee: '0',
    ecSignature: { v: 27, r: '0x1', s: '0x2' },
    salt: '99999999999999999999999999999999999999',
    feeRecipient: ZERO,
    expirationUnixTimestampSec: '1700000000',
    exchangeContractAddress: '0x12459C951127e0c374FF9105DdA097662A027093',
  };
  const code = JSON.parse(getZeroExJsonData({ side: 'buy', signedOrder }, pair));

  beforeEach(() => {
    vi.clearAllMocks();
    // The first pair shares WETH with the order but lacks USDC, so a search that compares one
    // token alone would pick the wrong pair.
    Object.assign(app, { chainId: 1, pairs: [{ base: pair.base, quote: pair.base }, pair] });
  });

  it('has the hash of its protocol', () => {
    // The reference order of the 0x protocol, version 1.
    const nothing = { maker: ZERO, makerTokenAddress: ZERO, takerTokenAddress: ZERO, makerTokenAmount: 0 };
    const order = {
      ...{ ...signedOrder, ...nothing, takerTokenAmount: 0, salt: 0, expirationUnixTimestampSec: 0 },
      exchangeContractAddress: '0xb69e673309512a9d726f87304c6984054f87a93b',
    };
    const { signature } = JSON.parse(getZeroExJsonData({ side: 'sell', signedOrder: order }, pair));
    expect(signature.hash).toBe('0x39da987067a3c9e5f1617694f1301326ba8c8b0498ebef5df4863bed394e3c83');
  });

  it('opens the market of its pair with the order that was written', async () => {
    expect([code.maker.token.symbol, code.taker.token.symbol, code.taker.address]).toEqual([
      'USDC',
      'WETH',
      '',
    ]);
    // A network ID written as text must match the number 1.
    const json = JSON.stringify({ ...code, networkId: '1' });
    expect(await navigateToFillOrderByJsonData(json)).toBe('');
    // The empty taker has to come back as the zero address, or the order would differ from the
    // signed one.
    const toFilledOrder = { ...signedOrder, ecSignature: code.signature };
    expect(app.navigate).toHaveBeenCalledWith({ screen: 'MarketDetail', passProps: { toFilledOrder, pair } });
  });

  // JSON.stringify drops the undefined taker, so that case tests a missing side. An amount of 1
  // has the right shape, network and pair and fails at the hash alone, since code.signature still
  // holds the hash for 1500000.
  test.each<[string, unknown]>([
    ['invalid_format', 'no object'],
    ['invalid_format', null],
    ['invalid_format', { ...code, taker: undefined }],
    ['invalid_format', { ...code, maker: { address: ZERO } }],
    ['network_not_match', { ...code, networkId: 5 }],
    ['unsupported_pair', { ...code, maker: { ...code.maker, token: { address: ZERO } } }],
    ['invalid_order', { ...code, maker: { ...code.maker, amount: '1' } }],
    ['invalid_order', { ...code, salt: 'no number' }],
    ['invalid_order', { ...code, salt: '1e999999999' }],
    ['invalid_order', { ...code, feeRecipient: '0x1' }],
  ])('is refused as %s', async (reason, order) => {
    expect(await navigateToFillOrderByJsonData(JSON.stringify(order))).toBe(reason);
    expect(app.navigate).not.toHaveBeenCalled();
  });
});
