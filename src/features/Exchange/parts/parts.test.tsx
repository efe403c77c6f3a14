/*
 * Renders the exchange parts against a real reducer and store, while the exchange API, key-value
 * storage, balance refresh and a few selectors are replaced by fakes. The fakes share one `world`
 * object: a test puts answers and balances in, the components query them, and the test reads back
 * what was asked or refreshed. Time is faked as well, so polls, pauses and late answers happen
 * when `wait` moves the clock. Answers must be in place before the render that asks for them,
 * since a query without one is rejected.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { type ComponentProps, createRef, type ReactElement } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { toBN } from '@/base/math';
import type { MakerOrder } from '@/features/Exchange/rules/types';
import type { OrderRecord } from '@/services/exchange/types';
import type { AppStore } from '@/store/configureStore';
import type { WalletRecord } from '@/store/models/types';
import { makeRootReducer } from '@/store/rootReducer';
import { bindTestStore } from '@/store/testStore';
import { FeeDetailModal } from './FeeDetailModal';
import { formatRate } from './formatRate';
import { MarketSnapshotBar } from './MarketSnapshotBar';
import { RateArea } from './RateArea';
import { RollingOrdersBar, type RollingOrdersHandle } from './RollingOrdersBar';
import { SwitchTokenPopup } from './SwitchTokenPopup';
import { updateQuandrelVisitedRecords } from './visitedOrders';

type Answer = (query: Record<string, unknown>) => Promise<unknown>;
/**
 * `vi.mock` factories are lifted above the imports, so what they use must be lifted too; a plain
 * constant wouldn't be set yet when they run.
 */
const world = vi.hoisted(() => ({
  answers: {} as Record<string, (query: Record<string, unknown>) => Promise<unknown>>,
  asked: [] as unknown[],
  refreshed: 0,
  balances: {} as Record<string, number>,
  stored: new Map<string, string>(),
}));
vi.mock('@/services/exchange/quandrelApi', () => ({
  quandrelApi: new Proxy(
    {},
    {
      // The proxy turns every property into a query function, so no method has to be declared. The
      // call is recorded before it is answered, which lets failed queries count as well.
      get: (_, name: string) => (query: Record<string, unknown>) => {
        world.asked.push({ name, ...query });
        return world.answers[name]?.(query) ?? Promise.reject(new Error('down'));
      },
    },
  ),
}));
vi.mock('@/platform/keyValueStorage', () => ({
  keyValueStorage: {
    // A missing key gives null, on which `readRecentSearches` falls back to an empty list.
    getItem: async (key: string) => world.stored.get(key) ?? null,
    setItem: async (key: string, value: string) => world.stored.set(key, value),
  },
}));
vi.mock('@/wallet/tokens/refresh', () => ({
  updateWalletTokenListAndBalance: async () => {
    world.refreshed += 1;
  },
}));
vi.mock('@/store/networks/selectNetwork', async (original) => ({
  ...(await original<object>()),
  // One fixed chain, whatever wallet is passed; the other exports of the module stay real.
  selectNetworkByWallet: () => ({ caip2: 'eip155:1', chainId: 1 }),
}));
vi.mock('@/store/wallets/walletSelectors', async (original) => {
  // Made once, outside the selector, so that each call returns the same object and `useSelector`
  // sees no change.
  const current = { address: '0xa', chainType: 'ETHEREUM' };
  return { ...(await original<object>()), selectCurrentWallet: () => current };
});
vi.mock('@/store/tokens/tokenSelectors', async (original) => {
  // Looks the balance up by the exact address string; an address that isn't listed has a balance
  // of 0.
  const getBalance = (address: string) => toBN(world.balances[address] ?? 0);
  return {
    ...(await original<object>()),
    getAssetBalanceBN: getBalance,
    getSourceTokenBalanceBN: getBalance,
  };
});

let store: AppStore;
const withStore = (element: ReactElement) => <Provider store={store}>{element}</Provider>;
/**
 * The async form lets pending promises run between timers, and `act` lets React apply the state
 * they set. With 0 it just lets answers that are already due arrive.
 */
const wait = (milliseconds = 0) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const askedFor = (name: string) => world.asked.filter((query) => (query as { name: string }).name === name);
/** An answer for each query, to be given when the test wants it. */
function holdBack(name: string, keyOf: (query: Record<string, unknown>) => string) {
  // Filled only when a query is made, hence the `?.` at the calls. A second query with the same
  // key replaces the resolver of the first.
  const give: Record<string, (answer: unknown) => void> = {};
  const answer: Answer = (query) => new Promise((resolve) => (give[keyOf(query)] = resolve));
  world.answers[name] = answer;
  return give;
}

beforeEach(() => {
  vi.useFakeTimers();
  // The fields are replaced on the same object because the mocks hold on to it. `stored` isn't
  // among them and outlives a test, so a test that relies on its content sets it first.
  Object.assign(world, { answers: {}, asked: [], refreshed: 0, balances: {} });
  const reduce = makeRootReducer();
  // Reducing from undefined gives the initial state, so no test sees the visited orders or the fee
  // settings of another.
  store = bindTestStore(reduce(undefined, { type: 'start' }), reduce).store;
});
afterEach(() => vi.useRealTimers());

const wallet = (address: string) => ({ address, chainType: 'ETHEREUM' }) as WalletRecord;
/**
 * The digit fills the whole address, so '1' gives 0x111… and tokens with different digits can't
 * collide.
 */
const token = (symbol: string, digit: string) => ({
  symbol,
  contractAddress: `0x${digit.repeat(40)}`,
  decimal: 6,
  precision: 6,
  logo: '',
});
const WETH = token('WETH', '1');
const USDT = token('USDT', '2');

describe('the market bar', () => {
  const show = (props: Partial<ComponentProps<typeof MarketSnapshotBar>> = {}) =>
    withStore(
      <MarketSnapshotBar
        baseSymbol="ETH"
        quoteSymbol="USDT"
        baseAmount={0}
        quoteAmount={0}
        screenIsVisible
        inputFocus={false}
        {...props}
      />,
    );
  // The volume tells one answer from another on screen.
  const snapshot = (volume: string) => ({
    marketSnapshot: { symbol: '$', volumeOf24h: volume, lastTrade: '1 ETH \u2911 2000 USDT' },
  });

  it('asks every 10 seconds while it is seen, and once typing has paused', async () => {
    world.answers.getRateAndPrice = async () => snapshot('7');
    world.answers.getMarketsQuote = async () => [
      { market: 'One', price: 10 },
      { market: 'Two', price: 10.5 },
    ];
    const { rerender, unmount } = render(show());
    await wait();
    expect(screen.getByText('24H quandrel_volume $7')).toBeTruthy();
    // Each amount replaces the one before after 999 ms, 1 ms short of the typing pause, so its
    // timer is cleared. Nearly 3 seconds pass without a new quote, and the next poll isn't due
    // yet.
    for (const baseAmount of [1, 12, 123]) {
      rerender(show({ baseAmount }));
      await wait(999);
    }
    expect(askedFor('getMarketsQuote')).toHaveLength(1);
    await wait(1);
    // The last millisecond completes the pause for 123; 1 and 12 are never asked for.
    expect(askedFor('getMarketsQuote').slice(1)).toMatchObject([{ baseAmount: 123 }]);
    // A price of exactly 10 isn't above the limit and keeps six places, while 10.5 is and gets
    // four.
    expect(screen.getByText('10.000000')).toBeTruthy();
    expect(screen.getByText('10.5000')).toBeTruthy();

    await wait(10_000);
    expect(askedFor('getMarketsQuote')).toHaveLength(3);
    // Hiding the screen empties the pair, which removes the poll: a minute adds no query.
    rerender(show({ baseAmount: 123, screenIsVisible: false }));
    await wait(60_000);
    expect(askedFor('getMarketsQuote')).toHaveLength(3);
    // In view again, the pair is new to the hook, so it asks at once instead of waiting for the
    // next interval.
    rerender(show({ baseAmount: 123 }));
    await wait();
    expect(askedFor('getMarketsQuote')).toHaveLength(4);
    unmount();
    await wait(60_000);
    expect(askedFor('getMarketsQuote')).toHaveLength(4);
  });

  it('leaves the deals of the former pair until this one has answered, and drops late answers', async () => {
    const give = holdBack('getRateAndPrice', ({ base }) => String(base));
    const { rerender } = render(show());
    await wait();
    give.ETH?.(snapshot('7'));
    await wait();
    rerender(show({ baseSymbol: 'DAI' }));
    // DAI is left before it has answered, so its query is still open when QDX asks.
    rerender(show({ baseSymbol: 'QDX' }));
    await wait();
    expect(screen.getByText('24H quandrel_volume $7')).toBeTruthy();
    // An answer without a snapshot still counts as one for the new pair: it clears the deals of
    // ETH.
    give.QDX?.({});
    await wait();
    // The effect that asked for DAI has been cleaned up, so its answer must not bring a volume
    // back.
    give.DAI?.(snapshot('8'));
    await wait();
    expect(screen.getByText('no_data')).toBeTruthy();
  });
});

describe('the recent orders', () => {
  const order = (hash: string, status: string, fields: Partial<OrderRecord> = {}): OrderRecord => ({
    executeTxHash: hash,
    status,
    timestamp: 1,
    from: '',
    to: '',
    fromToken: { symbol: 'eth' },
    toToken: { symbol: 'USDT' },
    fromTokenAmountUnit: '1',
    actualTokenUnit: '1994',
    actualTokenSymbol: 'usdt',
    ...fields,
  });
  const bar = createRef<RollingOrdersHandle>();
  const show = ({ address = '0xa', screenIsVisible = true } = {}) =>
    withStore(
      <RollingOrdersBar ref={bar} currentWallet={wallet(address)} screenIsVisible={screenIsVisible} />,
    );

  it('are followed until they have settled, which refreshes the balances once', async () => {
    // The answer reads this variable anew at each query, so assigning it later changes what the
    // next poll finds.
    let orders = [order('0xA1', 'success'), order('0xB2', 'PENDING')];
    world.answers.getOrdersHistory = async () => orders;
    // Marked as visited before the first render, so of the two orders just the pending one is
    // shown.
    store.dispatch(updateQuandrelVisitedRecords('0xA1'));
    const { rerender } = render(show());
    await wait();
    expect(screen.getAllByText('1 ETH')).toHaveLength(1);
    expect(screen.getByText('quandrel_exchange_pending')).toBeTruthy();

    rerender(show({ screenIsVisible: false }));
    await wait(60_000);
    // Just the first query: a pending order isn't followed while the screen is hidden.
    expect(world.asked).toHaveLength(1);
    rerender(show());
    await wait(10_000);
    expect(world.asked).toHaveLength(3);
    // The pending order succeeds. The next poll sees that, the fourth query in all, and the two
    // intervals after it ask nothing more.
    orders = [order('0xA1', 'success'), order('0xB2', 'success', { txHash: '0xf' })];
    for (let poll = 0; poll < 3; poll += 1) await wait(10_000);
    expect([world.asked.length, world.refreshed]).toEqual([4, 1]);

    fireEvent.click(screen.getByTestId('closeRecentOrders'));
    expect(screen.queryByTestId('recentOrder')).toBeNull();
    await wait();
    expect(world.refreshed).toBe(1);
    // Closing the bar marks the order it showed as visited too; hashes are kept in lower case, so
    // 0xB2 becomes 0xb2.
    expect(store.getState().instantExRecords.quandrelVisited).toEqual(['0xa1', '0xb2']);

    // It has settled before the first look at it.
    orders = [...orders, order('0xC3', 'success')];
    // Asks through the ref, as polling has ended by now. The two visited orders stay hidden, and
    // the new settled one brings a second refresh.
    bar.current?.getRecords();
    await wait();
    expect([screen.getAllByText('1 ETH').length, world.refreshed]).toEqual([1, 2]);
  });

  it('are those of the wallet, as the latest look has found them', async () => {
    // Resolvers in the order of the queries: 0 for wallet 0xa, 1 for 0xb, 2 for the look asked for
    // through the ref.
    const give: ((orders: OrderRecord[]) => void)[] = [];
    world.answers.getOrdersHistory = () => new Promise((resolve) => give.push(resolve));
    const { rerender } = render(show());
    rerender(show({ address: '0xb' }));
    bar.current?.getRecords();
    // The latest query is answered first. The two older answers arrive after it and must change
    // nothing, though one is empty and the other belongs to the former wallet.
    give[2]?.([order('0x3', 'canceled')]);
    await wait();
    give[1]?.([]);
    give[0]?.([order('0x1', 'failed')]);
    await wait();
    expect(screen.getByText('exchange_cancel')).toBeTruthy();
    expect(screen.queryByText('exchange_failed')).toBeNull();
    // Checked without waiting: the order of 0xb has to go in the same render that changes the
    // wallet.
    rerender(show({ address: '0xa' }));
    expect(screen.queryByTestId('recentOrder')).toBeNull();
  });
});

describe('rate and fee', () => {
  // Drops the 0x and pads the 40 digits of the address with 24 zeros to 64, behind a fixed prefix.
  const pad = (address: string) => `0xf47261b0${address.slice(2).padStart(64, '0')}`;
  // With 6 decimals the amounts are 1000 USDT against 1 WETH. Fees count in ten-thousandths, so a
  // factor of 45 is 1000 * 45 / 10000 = 4.5 USDT.
  const order = (feeFactor: number, gasFee: number, stdFee: number, makerToken = WETH): MakerOrder =>
    ({
      protocol: 'AMMV2',
      makerAssetAddress: USDT.contractAddress,
      takerAssetAddress: makerToken.contractAddress,
      makerAssetData: pad(USDT.contractAddress),
      takerAssetData: pad(makerToken.contractAddress),
      makerAssetAmount: '1000000000',
      takerAssetAmount: '1000000',
      feeFactor,
      feeDetail: { gasFee, stdFee },
    }) as MakerOrder;

  it('writes a rate with the places that it needs', () => {
    // The first rate is under 1e-8 and gets 12 places; the third is cut to 8, not rounded. Zero,
    // the placeholder and undefined all count as no rate.
    const rates = ['0.000000005123', 0.5, '0.1234567891', 0, '~', undefined];
    expect(rates.map(formatRate)).toEqual(['0.000000005123', '0.5', '0.12345678', '~', '~', '~']);
  });

  it('splits the fee into what is charged for what', () => {
    const rowsOf = (offer: MakerOrder) => {
      const { unmount } = render(
        <FeeDetailModal
          modalVisible
          handleModalVisible={() => {}}
          order={offer}
          rate={1}
          takerToken={USDT}
        />,
      );
      const texts = screen.getByText('charge_detail').parentElement?.textContent;
      // Unmounted before the next offer, or `getByText` would find two headings and throw.
      unmount();
      return texts;
    };
    const note = 'quandrel_fee_modal_notation_of_amm';
    // Of the 45 charged, 20 are for the miner, which leaves 25 for the trade: 2.5 USDT. The
    // standard is 35, or 3.5 USDT, so the discount is 2.5 - 3.5 = -1 USDT.
    expect(rowsOf(order(45, 20, 35))).toBe(
      `charge_detailcharge4.5 USDTtrade_fee2.5 USDTstand_fee3.5 USDTdiscount (0.35% 0.25%)-1 USDTminer_fee2 USDT${note}`,
    );
    // A charge of 15 doesn't even cover the miner fee of 20, so no trade fee, standard fee or
    // discount is listed.
    expect(rowsOf(order(15, 20, 35))).toBe(`charge_detailcharge1.5 USDTminer_fee2 USDT${note}`);
    // Without a miner fee its row is left out, and a trade fee equal to the standard one needs no
    // discount row.
    expect(rowsOf(order(35, 0, 35))).toBe(`charge_detailcharge3.5 USDTtrade_fee3.5 USDT${note}`);
  });

  it('waits for an order of the pair, and shows the fee of the wallet that is asked for', async () => {
    const give = holdBack('getReferralPool', ({ userAddr }) => String(userAddr));
    // The configured 0.29 is already a percentage; it stands in until the wallet's own factor
    // arrives, where 25 means 0.25%.
    store.dispatch({ type: 'UPDATE_QUANDREL_CONFIG', payload: { showFeeFactor: true, feeFactor: 0.29 } });
    const show = (props: Partial<ComponentProps<typeof RateArea>> = {}) =>
      withStore(
        <RateArea
          rate={2000}
          makerToken={WETH}
          takerToken={USDT}
          makerTokenAmount=""
          tradeableState="ok"
          currentWallet={wallet('0xa')}
          {...props}
        />,
      );
    const { rerender } = render(show());
    expect(screen.getByTestId('feeRate').textContent).toContain('0.29%');
    // A Bitcoin wallet makes no query, as the keys checked below confirm.
    rerender(show({ currentWallet: { ...wallet('bc1q'), chainType: 'BITCOIN' } }));
    rerender(show({ currentWallet: wallet('0xb') }));
    give['0xb']?.({ feeFactor: 25 });
    await wait();
    // The answer for the former wallet comes last and must not replace the 0.25% of the present
    // one.
    give['0xa']?.({ feeFactor: 10 });
    await wait();
    expect(screen.getByTestId('feeRate').textContent).toContain('0.25%');
    expect(Object.keys(give)).toEqual(['0xa', '0xb']);

    // Neither a missing order nor one that takes DAI instead of WETH may show a fee for this pair.
    for (const offer of [null, order(30, 0, 30, token('DAI', '3'))]) {
      rerender(show({ makerTokenAmount: '1', order: offer }));
      expect(screen.queryByTestId('fee')).toBeNull();
    }
    rerender(show({ makerTokenAmount: '1', order: order(30, 0, 30) }));
    expect(screen.getByTestId('fee').textContent).toBe('3 USDT');
  });

  it('shows the rates of the reversed pair, or none', async () => {
    world.answers.getMarketPriceHistory = async ({ base }) => {
      // The reversed pair has USDT as its base and so fails, which must show the placeholder
      // instead of the old rates.
      if (base !== 'WETH') throw new Error('down');
      return [
        { timestamp: 2, price: 2001 },
        { timestamp: 1, price: 1999 },
      ];
    };
    render(
      withStore(
        <RateArea
          rate={2000}
          makerToken={WETH}
          takerToken={USDT}
          makerTokenAmount=""
          tradeableState="ok"
          currentWallet={wallet('0xa')}
        />,
      ),
    );
    fireEvent.click(screen.getByTestId('rate'));
    await wait(300);
    expect(screen.getByText('2001 USDT')).toBeTruthy();
    fireEvent.click(screen.getByTestId('reversePair'));
    await wait();
    expect(screen.getByText('~ WETH')).toBeTruthy();
  });
});

describe('the choice of a token', () => {
  const DAI = token('DAI', '3');
  const onSelect = vi.fn();
  const open = async () => {
    // The price of WETH is listed under an address in upper case, and GONE is suggested without
    // being in `data`.
    const sheet = (visible: boolean) =>
      withStore(
        <SwitchTokenPopup
          visible={visible}
          mode="maker"
          data={[USDT, WETH, DAI]}
          tokenPrices={[
            { address: WETH.contractAddress.toUpperCase(), price: 2000 },
            { address: USDT.contractAddress, price: 1 },
          ]}
          recommendTokens={[DAI, token('GONE', '9')]}
          selectedItem={USDT}
          onSelect={onSelect}
          onClosed={() => {}}
        />,
      );
    const { unmount } = render(sheet(true));
    await wait(300);
    return unmount;
  };
  // Cuts the six characters of `token-` off, leaving the symbols in the order shown. The hyphen in
  // the pattern keeps `tokenOrder` out.
  const rows = () => screen.getAllByTestId(/^token-/).map(({ dataset }) => dataset.testid?.slice(6));
  const field = () => screen.getByPlaceholderText('input_token_name');
  const search = (value: string) => fireEvent.change(field(), { target: { value } });

  it('begins with what is traded most, or with what is worth most', async () => {
    // Worth 2000 for WETH and 100 for USDT; DAI has no price and comes last by value, whatever its
    // balance.
    world.balances = { [WETH.contractAddress]: 1, [USDT.contractAddress]: 100, [DAI.contractAddress]: 5 };
    world.answers.getOrdersHistory = async () => [{ fromToken: { symbol: 'DAI' } }];
    await open();
    // The past trade puts DAI first; the two tokens without trades follow by worth, not in the
    // order of `data`.
    expect(rows()).toEqual(['DAI', 'WETH', 'USDT']);
    fireEvent.click(screen.getByTestId('tokenOrder'));
    expect(rows()).toEqual(['WETH', 'USDT', 'DAI']);
    expect(screen.queryByTestId('suggested-GONE')).toBeNull();
    fireEvent.click(screen.getByTestId('suggested-DAI'));
    fireEvent.click(screen.getByTestId('token-USDT'));
    // The first argument tells whether the pressed token was the selected one already, which is
    // true of USDT alone.
    expect(onSelect.mock.calls.map(([isSelected, { symbol }]) => [isSelected, symbol])).toEqual([
      [false, 'DAI'],
      [true, 'USDT'],
    ]);
  });

  it('remembers the last five tokens that were found by a search', async () => {
    // Five entries fill the list, so adding WETH must push out D, the oldest.
    world.stored.set('RECENT_SEARCH_KEY', '["A","DAI","B","C","D"]');
    const close = await open();
    fireEvent.focus(field());
    // Matches inside the symbol and regardless of case: WETH contains it, USDT and DAI don't.
    search('et');
    expect(rows()).toEqual(['WETH']);
    fireEvent.click(screen.getByTestId('token-WETH'));
    // The press stores the symbol asynchronously; this lets the write end before the sheet is
    // opened again.
    await wait();
    search('xyz');
    expect(screen.getByText('no_matching_relative_token')).toBeTruthy();
    // A new mount has to read the list from storage, which proves that it was saved and not just
    // held in state.
    close();
    await open();
    fireEvent.focus(field());
    expect(screen.getAllByTestId(/^search-/).map(({ textContent }) => textContent)).toEqual([
      'WETH',
      'A',
      'DAI',
      'B',
      'C',
    ]);
    // Pressing a remembered symbol searches for it, so the list narrows to DAI.
    fireEvent.click(screen.getByTestId('search-DAI'));
    expect(rows()).toEqual(['DAI']);
  });
});
