import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { NetworkRecord } from '@/store/models/types';
import type { DeFiAssets } from '@/store/tokens/types';
import { DeFiPortfolioTab } from './DeFiPortfolioTab';

const app = vi.hoisted(() => ({
  getDeFiPortfolio: vi.fn(),
  dispatch: vi.fn(),
  currency: { unit: 'USD', symbol: '$' },
}));
vi.mock('@/features/Assets/home/list/defiPortfolio', () => app);
vi.mock('@/store/tokens/fiatValues', () => ({ watchCurrency: () => () => true }));
vi.mock('react-redux', async (load) => ({ ...(await load<object>()), useSelector: () => app.currency }));
vi.mock('@/store/storeAccessor', async (load) => ({ ...(await load<object>()), dispatch: app.dispatch }));

const network = { chainId: 1, caip2: 'eip155:1' } as NetworkRecord;
const open = (defiAssets: DeFiAssets, privacyMode = false) =>
  render(
    <DeFiPortfolioTab address="0xa" network={network} privacyMode={privacyMode} defiAssets={defiAssets} />,
  );

beforeEach(() => void vi.clearAllMocks());

const nothing = { total_value: 0, protocol_list: [] };
const portfolio = { total_value: 5, protocol_list: [{ protocol: 'Pool', total_value: 1234.5 }] };

test.each([
  ['an answer', () => Promise.resolve({ status: 200, data: portfolio }), [portfolio]],
  ['a refusal', () => Promise.resolve({ status: 500, data: nothing }), []],
  ['no connection', () => Promise.reject(new Error()), [{ ...nothing, hasError: true }]],
])('a retry that ends with %s', async (_, answer, stored) => {
  app.getDeFiPortfolio.mockImplementation(answer);
  open({ ...nothing, hasError: true });
  fireEvent.click(screen.getByTestId('retry'));
  expect(screen.getByRole('progressbar')).toBeTruthy();
  await act(async () => {});
  expect(screen.getByTestId('retry')).toBeTruthy();
  expect(app.dispatch.mock.calls.map(([{ payload }]) => payload)).toEqual(
    stored.map((defiAssets) => ({ address: '0xa', chainId: 1, defiAssets })),
  );
});

test.each([
  ['$1 234.5', false, '$'],
  ['$1 234.5', false, ''],
  ['€1 234.5', false, '€'],
  ['****', true, '€'],
])('shows a value as %s', (text, privacyMode, symbol) => {
  app.currency = { unit: 'USD', symbol };
  open(portfolio, privacyMode);
  expect(screen.getByText(text)).toBeTruthy();
});
