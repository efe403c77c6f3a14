import { expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import type { TradableToken } from '@/features/ExchangeOrders/service/types';
import { handleInputChange, handleShortcutPress } from './amountInput';
import { createTrade } from './trade';

const app = vi.hoisted(() => ({ estimates: [] as ((gasLimit: number) => void)[] }));
vi.mock('@/features/Exchange/rules/gasLimits', () => ({
  getEstimatedGasLimit: () => new Promise((resolve) => app.estimates.push(resolve)),
}));
vi.mock('@/features/Exchange/rules/nonceAndGasPrice', () => ({
  getNonceAndGasPrice: () => ({ gasPrice: '1e9' }),
  updateNonceAsync: vi.fn(),
}));
vi.mock('@/features/sheets/walletSelector/walletSwitcher', () => ({}));
vi.mock('@/services/analytics/analytics', () => ({ track: vi.fn() }));
vi.mock('@/store/storeAccessor', () => ({ storeAccessor: { getState: () => ({ quandrel: {} }) } }));
vi.mock('@/store/tokens/tokenSelectors', async () => {
  const { toBN } = await import('@/base/math');
  return { getSourceTokenBalanceBN: () => toBN(8) };
});
vi.mock('./liveQuote', () => ({ updateRateAndPriceDebounce: vi.fn(), wakeUpFromIDLE: () => true }));
vi.mock('./trader', () => ({
  getTrader: () => ({ currentWallet: { address: '0x' }, currentNetwork: { chainId: 1 } }),
}));

const token = (symbol: string, contractAddress: string): TradableToken => {
  return { symbol, contractAddress, decimal: 18, precision: 4, logo: '' };
};

test('the amount that was entered last stays, however long a shortcut before it takes', async () => {
  const trade = createTrade({
    makerToken: token('ETH', ADDRESS_ETH),
    takerToken: token('DAI', '0x1'),
    rate: 2,
  });
  const answer = async () => {
    for (const estimate of app.estimates.splice(0)) estimate(21_000);
    await new Promise((resolve) => setTimeout(resolve));
    return trade.getState().makerTokenAmountUnit;
  };
  handleShortcutPress(trade, 0.75);
  handleShortcutPress(trade, 0.25);
  expect(await answer()).toBe('2');

  handleShortcutPress(trade, 0.75);
  handleInputChange(trade, 'maker', '3');
  expect(await answer()).toBe('3');
});
