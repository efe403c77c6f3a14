/*
 * Mounts the market tab with its heavy children replaced by plain text and drives it through a
 * fake navigation object, fake timers and a real store. The mocks read one shared, mutable object,
 * which the tests change to move the user to another screen or to switch network support. The
 * tests then look at the events on the bus, the calls to the toast and the visible sub-tab.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { eventBus } from '@/base/eventBus';
import type { AppStore } from '@/store/configureStore';
import { Market } from './Market';

/**
 * Hoisted because the mock factories are lifted above the imports and need this object by then.
 */
const app = vi.hoisted(() => ({
  screen: 'MarketTab',
  isSupported: true,
  events: [] as string[],
  warn: vi.fn(),
}));

vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { getCurrentScreenName: () => app.screen, execDelayTaskSoon: () => {} },
}));
vi.mock('@/ui', () => ({ Toast: { show: app.warn }, Modal: { MODAL_VISIBLE_CHANGED_EVENT: 'modal' } }));
vi.mock('@/features/Exchange/rules/marketRules', () => ({ isNetworkSupported: () => app.isSupported }));
vi.mock('@/features/Common/grayScale/GrayScalesGate', () => ({
  GrayScalesGate: ({ children }: { children: unknown }) => children,
}));
vi.mock('@/features/Exchange/ExchangeView', () => ({ ExchangeView: () => 'exchange' }));
vi.mock('@/features/Common/walletConnect/WCEntry', () => ({ WCEntry: () => null }));
vi.mock('./QuotationView', () => ({ QuotationView: () => 'lists' }));
vi.mock('./MarketHeader', () => ({
  subTabs: ['trade', 'markets'],
  MarketHeader: ({ index, onSelect }: { index: number; onSelect: (index: number) => void }) => (
    <Text role="button" onPress={() => onSelect(1 - index)}>
      {`tab ${index}`}
    </Text>
  ),
}));

const listeners = new Map<string, () => void>();
const navigation = {
  isFocused: () => false,
  addListener: (name: string, listener: () => void) => {
    listeners.set(name, listener);
    return () => listeners.delete(name);
  },
};

let store: AppStore;
let rerender: ReturnType<typeof render>['rerender'];
const page = (params?: object) => (
  <Provider store={store}>
    <Market {...({ navigation, route: { key: 'market', name: 'MarketTab', params } } as object)} />
  </Provider>
);

/** The user is on another screen from then on, or back on the tab. */
const goTo = async (name: string) => {
  // The name has to change before the listener runs, since the blur handler asks which screen is
  // now in front.
  app.screen = name;
  act(() => listeners.get(name === 'MarketTab' ? 'focus' : 'blur')?.());
  // 60 ms outlasts the 50 ms that the tab waits before it emits its focus event.
  await act(() => vi.advanceTimersByTimeAsync(60));
};

beforeEach(async () => {
  vi.useFakeTimers();
  // The screen name isn't reset, so a test has to end on 'MarketTab' for the next one to start
  // there.
  Object.assign(app, { isSupported: true, events: [] });
  app.warn.mockClear();
  for (const name of ['focus', 'blur'] as const)
    eventBus.on(`MarketTab/${name}`, () => void app.events.push(name));
  // The page reads this variable when it is built, so the store comes first.
  store = startStore();
  ({ rerender } = render(page()));
});
afterEach(() => {
  vi.useRealTimers();
  eventBus.removeAllListeners();
});

it('tells the exchange of the tab alone, not of the pages above it', async () => {
  await goTo('MarketTab');
  // This screen is no tab, so its blur is ignored and the return emits no second focus.
  await goTo('PairsAdd');
  await goTo('MarketTab');
  expect(app.events).toEqual(['focus']);
  await goTo('AssetsTab');
  await goTo('MarketTab');
  expect(app.events).toEqual(['focus', 'blur', 'focus']);
});

it('warns once of a network that the exchange does not serve, and again after a change to one', async () => {
  const setSupported = async (isSupported: boolean) => {
    app.isSupported = isSupported;
    // The flag lives outside the store and changing it notifies nobody; the dispatch does.
    act(() => void store.dispatch({ type: 'UPDATE_EXCHANGE_RATE', payload: { rates: {} } }));
    await act(() => vi.advanceTimersByTimeAsync(60));
  };
  await setSupported(false);
  expect(app.warn).toHaveBeenCalledTimes(1);
  await goTo('MarketTab');
  await goTo('AssetsTab');
  await goTo('MarketTab');
  expect(app.warn).toHaveBeenCalledTimes(1);
  await setSupported(true);
  await setSupported(false);
  expect(app.warn).toHaveBeenCalledTimes(2);
});

it('shows the sub-tab that a navigation names, until the user chooses another', () => {
  const params = { tabIndex: '1' };
  rerender(page(params));
  expect(screen.getByText('tab 1')).toBeTruthy();
  fireEvent.click(screen.getByRole('button'));
  // The same params object is no new navigation, so the user's choice of 0 stays. The copy further
  // down has equal content but a new identity, and brings back 1.
  rerender(page(params));
  expect(screen.getByText('tab 0')).toBeTruthy();
  rerender(page({ ...params }));
  expect(screen.getByText('tab 1')).toBeTruthy();
});
