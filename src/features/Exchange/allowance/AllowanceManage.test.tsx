/*
 * Drives the allowance screen through its rows, with the store, the reader and the sender of
 * changes mocked. `app` is the shared state: tests set what a read returns and inspect what the
 * screen asked, sent and told. A recorded change keeps its callbacks, so a test decides when a
 * transaction counts as sent by calling `sendCallback` itself. Polling is followed on a fake
 * clock, where reads come 5 seconds apart.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AllowanceManage } from './AllowanceManage';
import type { AllowanceAndPending } from './readAllowance';

type Change = { token: { symbol: string }; enable: boolean };
type Callbacks = { sendCallback: (hash: string) => void };

const app = vi.hoisted(() => ({
  states: {} as Record<string, AllowanceAndPending>,
  read: undefined as undefined | (() => Promise<void>),
  reads: 0,
  asked: [] as string[],
  changes: [] as [Change, Callbacks][],
  alerts: [] as string[],
  notices: [] as string[],
}));
/**
 * The last three entries are there to be left out of the list, while 'aave' shows that capitals
 * sort before small letters.
 */
const tokens = vi.hoisted(() =>
  ['USDT', 'aave', 'DAI', 'ETH', 'BTC', ''].map((symbol) => ({
    symbol,
    contractAddress: symbol === 'ETH' ? `0x${'0'.repeat(40)}` : symbol,
    decimal: 6,
    xChainType: symbol === 'BTC' ? 'BITCOIN' : undefined,
  })),
);
vi.mock('react-redux', async (original) => ({
  ...(await original<object>()),
  useSelector: (select: (state: object) => unknown) => select({}),
}));
vi.mock('@shopify/flash-list', async () => ({ FlashList: (await import('react-native')).FlatList }));
vi.mock('@/services/exchange/quandrelStore', () => ({ selectQuandrelTokens: () => tokens }));
vi.mock('@/features/Exchange/rules/exchangeUtils', () => ({
  getTokenBalance: ({ symbol }: { symbol: string }) => (symbol === 'DAI' ? '0' : '5'),
}));
vi.mock('@/store/storeHooks', () => ({ useCurrentWallet: () => ({ id: 'w', address: '0xa' }) }));
vi.mock('@/store/networks/selectNetwork', () => ({ selectNetworkByWallet: () => ({ chainId: 5 }) }));
vi.mock('@/base/errorReporter', () => ({ captureQuandrelException: () => {} }));
vi.mock('@/services/support/pages', () => ({ toHelpCenter: () => {} }));
vi.mock('@/ui/dialog/showAlert', () => ({
  showAlert: (_: null, text: string) => app.alerts.push(text),
}));
vi.mock('./changeAllowance', () => ({
  changeAllowance: async (...change: [Change, Callbacks]) => void app.changes.push(change),
  showPendingNotice: ({ symbol }: { symbol: string }) => app.notices.push(symbol),
}));
vi.mock('./readAllowance', () => ({
  isHeld: ({ symbol }: { symbol: string }) => symbol !== 'DAI',
  getAllAllowanceAndPendingsByTokensAsync: async (query: { tokens: { symbol: string }[] }) => {
    app.reads += 1;
    app.asked.push(query.tokens.map(({ symbol }) => symbol).join(' '));
    // The states are picked before the wait, so a read held open by `app.read` answers with what
    // was true when it was asked.
    const states = query.tokens.map(({ symbol }) => app.states[symbol]);
    await app.read?.();
    return states;
  },
}));

const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const row = (symbol: string) => screen.getByTestId(`allowance-${symbol}`);
/**
 * Gives [open, pending], so [false, true] is a switch that is still closed while its change is on
 * the way.
 */
const readRow = (symbol: string) => {
  const element = row(symbol);
  return ['aria-checked', 'aria-busy'].map((name) => element.getAttribute(name) === 'true');
};

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(app, { read: undefined, reads: 0, asked: [], changes: [], alerts: [], notices: [] });
  app.states = {
    USDT: { enough: false, pendingTx: '' },
    aave: { enough: true, pendingTx: '' },
    DAI: { enough: false, pendingTx: '' },
  };
});
afterEach(() => vi.useRealTimers());

it('lists what can be approved, and opens, closes or refuses', async () => {
  render(<AllowanceManage />);
  await wait(0);
  expect(screen.getAllByTestId(/^allowance-/).map(({ textContent }) => textContent)).toEqual([
    'DAI',
    'USDT',
    'aave',
  ]);
  // DAI has a balance of 0 and is closed, so opening it ends in an alert; the other two go on to a
  // change that reverses their state.
  for (const symbol of ['DAI', 'USDT', 'aave']) {
    fireEvent.click(row(symbol));
    await wait(0);
  }
  expect(app.alerts).toEqual(['$token_empty_balance DAI']);
  expect(app.changes.map(([{ token, enable }]) => [token.symbol, enable])).toEqual([
    ['USDT', true],
    ['aave', false],
  ]);
});

it('shows a change as soon as it is sent, whatever was read before', async () => {
  render(<AllowanceManage />);
  await wait(0);
  let answer = () => {};
  // This read starts before the click and answers after `sendCallback`. Its states still say that
  // nothing is pending and must not wipe the new hash.
  app.read = () => new Promise((resolve) => (answer = resolve));
  await wait(5000);
  fireEvent.click(row('USDT'));
  act(() => app.changes[0]?.[1].sendCallback('0xf'));
  expect(readRow('USDT')).toEqual([false, true]);
  app.read = undefined;
  answer();
  await wait(0);
  expect(readRow('USDT')).toEqual([false, true]);
  fireEvent.click(row('USDT'));
  expect([app.notices, app.changes.length]).toEqual([['USDT'], 1]);

  // A read asked after the change is believed again and ends the pending state.
  app.states.USDT = { enough: true, pendingTx: '' };
  await wait(5000);
  expect(readRow('USDT')).toEqual([true, false]);
});

it('keeps its switches through a failure, and reads no more once it has gone', async () => {
  const { unmount } = render(<AllowanceManage />);
  await wait(0);
  app.read = () => Promise.reject(new Error('down'));
  // One read at the start and two polls in 10 seconds make 3; the failed ones neither clear the
  // rows nor stop the polling.
  await wait(10_000);
  expect([app.reads, readRow('aave')]).toEqual([3, [true, false]]);
  unmount();
  await wait(20_000);
  expect(app.reads).toBe(3);
});

it('asks about tokens that the wallet lacks once, until one of them changes', async () => {
  app.states.DAI = { enough: true, pendingTx: '' };
  render(<AllowanceManage />);
  await wait(5000);
  fireEvent.click(row('DAI'));
  // DAI is open with a balance of 0: closing needs no balance, and the sent change brings DAI back
  // into the next read.
  act(() => app.changes[0]?.[1].sendCallback('0xf'));
  expect(app.changes[0]?.[0].enable).toBe(false);
  await wait(5000);
  expect(app.asked).toEqual(['DAI USDT aave', 'USDT aave', 'DAI USDT aave']);
});
