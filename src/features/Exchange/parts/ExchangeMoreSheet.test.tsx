/*
 * Checks the sheet against mocked stores and a mocked referral service. The tests steer it through
 * the shared app object: which chain the wallet is on, when each address gets its answer, which
 * pages were seen and which were opened.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { ExchangeMoreSheet, type ExchangeMoreSheetHandle } from './ExchangeMoreSheet';

/**
 * Mock factories are moved above the imports, so the state they share must be hoisted with them.
 */
const app = vi.hoisted(() => ({
  chainType: 'ETHEREUM',
  answers: {} as Record<string, (pool: object) => void>,
  seen: {} as Record<string, boolean>,
  pages: [] as string[],
}));
vi.mock('react-redux', async (original) => ({
  ...(await original<object>()),
  // An empty state will do, because the mocked selectors read from app instead.
  useSelector: (select: (state: object) => unknown) => select({}),
}));
vi.mock('@/store/storeHooks', () => ({ useCurrentWallet: () => ({ chainType: app.chainType }) }));
vi.mock('@/store/localData/globalSetters', () => ({ updateQuandrelGuideVisible: () => {} }));
vi.mock('@/store/storeAccessor', () => ({
  // The mocked action creator returns the bare key, so that is what arrives here. The object is
  // replaced, as a reducer would do.
  dispatch: (key: string) => {
    app.seen = { ...app.seen, [key]: true };
  },
}));
vi.mock('@/services/support/pages', () => ({
  toDappView: (url: string) => app.pages.push(url),
  getQuandrelHelpCenterUrl: () => '',
}));
vi.mock('@/services/exchange/quandrelStore', () => ({
  selectQuandrelNewFeatures: () => app.seen,
  selectQuandrelUrlConfig: () => ({ buyback: 'https://buyback.example' }),
  updateQuandrelNewFeature: (key: string) => key,
}));
vi.mock('@/services/exchange/quandrelApi', () => ({
  quandrelApi: {
    // The promise stays open until a test resolves it by address, which lets answers arrive in an
    // order of the test's choosing.
    getReferralPool: ({ userAddr }: { userAddr: string }) =>
      new Promise((resolve) => {
        app.answers[userAddr] = resolve;
      }),
  },
}));

const sheet = createRef<ExchangeMoreSheetHandle>();
const show = (address: string) => <ExchangeMoreSheet ref={sheet} currentWallet={{ address }} />;
const answer = (address: string, feeFactor: number, qdxBalance: string, totalEqualQdx: string) =>
  act(async () => app.answers[address]?.({ feeFactor, qdxBalance, totalEqualQdx }));

beforeEach(() => {
  // Changes the object in place, since the mocks hold on to this very one.
  Object.assign(app, { chainType: 'ETHEREUM', answers: {}, seen: {}, pages: [] });
});

it('tells the standing of the wallet that is shown, not of the one before', async () => {
  const { rerender } = render(show('0xalice'));
  rerender(show('0xbob'));
  act(() => sheet.current?.show());
  // A fee factor of 25 is shown as 0.25%. The balances add up to a number with more digits than a
  // double can hold, so the sum ending in .3 proves that they are added as decimals.
  await answer('0xbob', 25, '1000000000000000000000.1', '0.2');
  // Alice's answer comes after Bob's and must not replace it.
  await answer('0xalice', 30, '7', '0');
  expect(screen.getByText('0.25%')).toBeTruthy();
  expect(screen.getByText('1000000000000000000000.3')).toBeTruthy();

  rerender(show('0xcarol'));
  // Carol's request is still open, so zeros stand in and not Bob's figures.
  expect(screen.getByText('0%')).toBeTruthy();
  app.chainType = 'BITCOIN';
  rerender(show('bc1carol'));
  // Off the exchange's chain the three figures are dashes, and no request is sent for that
  // address.
  expect(screen.getAllByText('-')).toHaveLength(3);
  expect(Object.keys(app.answers)).not.toContain('bc1carol');
});

it('marks a page as new until it has been opened', async () => {
  render(show('0xalice'));
  act(() => sheet.current?.show());
  expect(screen.getByTestId('new-buyback')).toBeTruthy();
  fireEvent.click(screen.getByTestId('more-buyback'));
  expect(app.pages).toEqual(['https://buyback.example']);
  // Opening a page closed the sheet, so it has to be shown again before the dots can be checked.
  act(() => sheet.current?.show());
  expect(screen.queryByTestId('new-buyback')).toBeNull();
  expect(screen.getByTestId('new-trade_mining')).toBeTruthy();
});
