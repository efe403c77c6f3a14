/*
 * Checks the custom token form: that a late or failed contract read can't mix one token's data
 * into another's, and which typed values the form reader accepts. The first test renders the real
 * screen with store, client, toast and navigation mocked, and drives it by fake timers. The mocks
 * record the latest header button and handlers, so the test can look at the save button and press
 * it without a navigator.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { HeaderButton } from '@/ui/navigation/headerButtons';
import type { ScreenHandlers, ScreenProps } from '@/ui/navigation/withScreenComponent';
import { CustomAssetToken } from './CustomAssetToken';
import { readTokenForm } from './customToken';

/**
 * Hoisted because vi.mock factories are moved above the imports and could not reach ordinary
 * constants.
 */
const app = vi.hoisted(() => ({
  handlers: {} as ScreenHandlers,
  button: {} as Partial<HeaderButton>,
  dispatch: vi.fn(),
  warning: vi.fn(),
  getTokenDecimals: vi.fn(),
}));
vi.mock('@/store/storeHooks', () => ({
  useCurrentWallet: () => ({ id: 'w', chainType: 'ETHEREUM', address: '0xme' }),
  useCurrentNetwork: () => ({ chainId: 56 }),
}));
vi.mock('@/store/storeAccessor', async (load) => ({ ...(await load<object>()), dispatch: app.dispatch }));
// The symbol read succeeds at once, so the outcome of a contract read hangs on getTokenDecimals
// alone.
vi.mock('@/chains/ethereum/client', () => ({
  ethereumClient: { getTokenDecimals: app.getTokenDecimals, getTokenSymbol: async () => 'ABC' },
}));
vi.mock('@/ui', async (load) => ({ ...(await load<object>()), Toast: { warning: app.warning } }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { pop: vi.fn() } }));
// Keeps the button's latest properties instead of drawing it; disabled then tells whether the form
// can be saved.
vi.mock('@/ui/navigation/headerButtons', () => ({
  renderHeaderButtons: (_route: unknown, button: HeaderButton) => {
    app.button = button;
  },
}));
vi.mock('@/ui/navigation/withScreenComponent', () => ({
  withScreenComponent: (Screen: unknown) => Screen,
  useScreenHandlers: (handlers: ScreenHandlers) => {
    app.handlers = handlers;
  },
}));

const A = '0x00000000000000000000000000000000000000aa';
const B = '0x00000000000000000000000000000000000000bb';

beforeEach(() => {
  vi.clearAllMocks();
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

/**
 * Calls headerRight immediately, as no navigator is there to render it.
 */
const navigation = { setOptions: ({ headerRight }: { headerRight: () => void }) => headerRight() };
/**
 * Waits 1000 ms, longer than the form's pause of 400, so the contract read has started by the time
 * this returns. Running it within act applies the state changes.
 */
const type = async (field: string, text: string) => {
  fireEvent.change(screen.getByTestId(field), { target: { value: text } });
  await act(async () => void (await vi.advanceTimersByTimeAsync(1000)));
};

test('what one contract told never counts for another', async () => {
  render(<CustomAssetToken {...({ navigation, route: { key: 'k' } } as unknown as ScreenProps)} />);
  let answerA = (_decimals: object) => {};
  app.getTokenDecimals.mockReturnValueOnce(
    new Promise((resolve) => {
      // Keeps the first answer open, so that it can be given after the second address has been
      // read.
      answerA = resolve;
    }),
  );
  await type('tokenAddress', A);
  app.getTokenDecimals.mockResolvedValueOnce({ toFixed: () => '6' });
  await type('tokenAddress', B);
  // The 18 decimals of A arrive while B is in the field, and the 6 of B must stay.
  await act(async () => answerA({ toFixed: () => '18' }));
  expect((screen.getByTestId('decimals') as HTMLInputElement).value).toBe('6');
  expect(app.button.disabled).toBe(false);

  app.getTokenDecimals.mockRejectedValue(new Error());
  // The fields still hold B's symbol and decimals after the failed read, yet saving is blocked
  // until both have been typed anew. One of them isn't enough.
  await type('tokenAddress', A);
  expect(app.warning).toHaveBeenCalledExactlyOnceWith('cant_get_token_symbol_and_decimals');
  expect(app.button.disabled).toBe(true);
  await type('symbol', 'ODD');
  expect(app.button.disabled).toBe(true);
  await type('decimals', '3');
  expect(app.button.disabled).toBe(false);

  act(() => void app.handlers.handleSave?.({ type: 'focus' }));
  expect(app.dispatch.mock.lastCall?.[0].payload).toMatchObject({
    address: A,
    symbol: 'ODD',
    decimal: 3,
    chainId: 56,
    mode: 'USER',
    visible: 'OPEN',
  });
});

// Accepted are whole numbers from 0 to 255, the range of an unsigned byte, with spaces around them
// allowed. Signs, fractions and exponents are refused, even 1e1, which Number would read as 10.
test.each([
  ['0', 0],
  [' 18 ', 18],
  ['255', 255],
  ['256', undefined],
  ['-1', undefined],
  ['1.5', undefined],
  ['1e1', undefined],
  ['abc', undefined],
])('decimals typed as "%s"', (decimals, decimal) => {
  const address = ` ${A} `;
  expect(readTokenForm({ address, symbol: 'ABC', decimals })).toEqual(
    decimal === undefined ? undefined : { address: A, symbol: 'ABC', decimal },
  );
});

test('the place of the native coin is no contract', () => {
  // Symbol and decimals are acceptable here, so the address alone must cause the refusal.
  const address = `0x${'0'.repeat(40)}`;
  expect(readTokenForm({ address, symbol: 'ETH', decimals: '1' })).toBeUndefined();
});
