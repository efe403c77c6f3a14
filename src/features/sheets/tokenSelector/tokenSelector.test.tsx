/*
 * Renders the token sheet with a mocked navigator and privacy mode, and checks searching, what the
 * rows reveal, and the order of closing and answering. The state shared by the mocks lives in
 * `app`, while the rows and formatters run for real.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import type { AssetTokenRecord } from '@/store/models/types';
import { TokenSelectorModal, type TokenSelectorParams } from './TokenSelectorModal';

/**
 * Hoisted because the `vi.mock` factories are moved above the imports and need it there.
 */
const app = vi.hoisted(() => ({ pop: vi.fn(), isPrivate: false }));
// Answers any selector with the privacy flag, so no store provider is needed.
vi.mock('react-redux', async (load) => ({ ...(await load<object>()), useSelector: () => app.isPrivate }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));

/**
 * The balance is 2 after 18 decimals, and at a price of 3 the value is $6. Without a level
 * `riskInfo` is undefined.
 */
const makeToken = (symbol: string, riskLevel?: number) =>
  ({
    address: symbol,
    symbol,
    chainType: 'ETHEREUM',
    decimal: 18,
    balance: '2000000000000000000',
    price: '3',
    riskInfo: riskLevel && { riskLevel },
  }) as AssetTokenRecord;

/**
 * Levels 1 and 2 stand on both sides of the limit: only FAKE counts as risky.
 */
const tokens = [
  makeToken('WETH'),
  makeToken('DAI', 1),
  makeToken('ETH'),
  makeToken('FAKE', 2),
  makeToken('A B'),
];

function openSheet(more: Partial<TokenSelectorParams> = {}) {
  const onSelected = vi.fn();
  render(
    <TokenSelectorModal
      route={{ key: 'own', params: { tokens, currencySymbol: '$', onSelected, ...more } }}
    />,
  );
  return onSelected;
}

// Clears recorded calls only; `app.isPrivate` must be put back by the test that sets it.
beforeEach(() => void vi.clearAllMocks());

it.each([
  ['', ['WETH', 'DAI', 'ETH', 'FAKE', 'A B']],
  ['  ', ['WETH', 'DAI', 'ETH', 'FAKE', 'A B']],
  ['eth', ['WETH', 'ETH']],
  [' b', ['A B']],
  [' eth ', ['WETH', 'ETH']],
])('a search for "%s" keeps the caller\'s order', (search, symbols) => {
  openSheet();
  fireEvent.change(screen.getByPlaceholderText('search_token'), { target: { value: search } });
  const rows = screen.queryAllByTestId('tokenRow').map(({ textContent }) => textContent);
  // The count has to be checked too, since "WETH" also contains "ETH" and surplus rows would go
  // unnoticed.
  expect(rows).toHaveLength(symbols.length);
  for (const [index, symbol] of symbols.entries()) expect(rows[index]).toContain(symbol);
});

it('shows the value of a token only without a risk', () => {
  openSheet();
  const [weth, dai, , fake] = screen.getAllByTestId('tokenRow').map(({ textContent }) => textContent);
  expect([weth, dai]).toEqual([expect.stringContaining('$6'), expect.stringContaining('$6')]);
  expect(fake).toContain('risk_token_label_with_warning');
  expect(fake).not.toContain('$');
});

it('tells by its address a token that a list has given the name of another', () => {
  const address = '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48';
  // The symbols are equal, so only the shortened address, its first six and last four characters,
  // tells the rows apart.
  openSheet({ tokens: [makeToken('QDX'), { ...makeToken('QDX'), address, isMisnamed: true }] });
  const rows = screen.getAllByTestId('tokenRow').map(({ textContent }) => textContent);
  expect(rows.map((text) => text?.includes('0xA0b8...eB48'))).toEqual([false, true]);
});

it('keeps hidden balances hidden', () => {
  app.isPrivate = true;
  openSheet();
  // Put back before the expectations, so that a failure here can't hide balances in later tests.
  app.isPrivate = false;
  const rows = screen.getAllByTestId('tokenRow').map(({ textContent }) => textContent);
  expect(rows.join()).not.toMatch(/[0-9$]/);
});

it('closes before it answers, once; or leaves both to the caller', () => {
  const order: string[] = [];
  app.pop.mockImplementation(() => order.push('pop'));
  openSheet({ onSelected: ({ symbol }) => order.push(symbol) });
  // The mocked `pop` leaves the sheet on the screen, so the second click reaches a live row and
  // must be ignored.
  fireEvent.click(screen.getByText('ETH'));
  fireEvent.click(screen.getByText('DAI'));
  expect(order).toEqual(['pop', 'ETH']);
});

it('stays open for a caller that closes it', () => {
  const onSelected = openSheet({ autoClose: false });
  fireEvent.click(screen.getByText('ETH'));
  fireEvent.click(screen.getByText('DAI'));
  expect(onSelected.mock.calls.map(([{ symbol }]) => symbol)).toEqual(['ETH', 'DAI']);
  expect(app.pop).not.toHaveBeenCalled();
});
