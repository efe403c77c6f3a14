/*
 * Plays two visits to the settings sheet, one to the slippage page and one to the relayer switch.
 * A small owner component holds the visibility, so closing and reopening work as they would in the
 * app. The store is replaced by an array that collects what is dispatched, and fake timers carry
 * the sheet through its animations.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { SendOrderMode } from '@/features/Exchange/rules/sendOrderModes';
import { ConfigModal } from './ConfigModal';

/**
 * The mocked action creators return their arguments, so the array holds plain values instead of
 * actions.
 */
const app = vi.hoisted(() => ({
  config: { min: 0.1, max: 1, step: 0.1, default: 0.5 },
  stored: [] as unknown[],
}));
vi.mock('./SendOrderModesIntroModal', () => ({ sendOrderModesIntroModal: {} }));
vi.mock('@/store/storeAccessor', () => ({ dispatch: (payload: unknown) => app.stored.push(payload) }));
vi.mock('@/services/exchange/quandrelStore', () => ({
  selectQuandrelLatestOrUserUpdatedSlippageConfig: () => app.config,
  updateQuandrelSlippageValue: (value: number) => value,
  updateTokenSlippageConfig: (config: object) => config,
}));
// A click reports 0.7000001, an uneven number like those a slider gives. The tests expect 0.70% on
// screen and 0.7 in the store, so the page has to round.
vi.mock('@react-native-community/slider', () => ({
  default: ({ onValueChange }: { onValueChange: (value: number) => void }) => (
    <button type="button" data-testid="move" onClick={() => onValueChange(0.700_000_1)} />
  ),
}));

const modes: SendOrderMode[] = [];
function Owner() {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <>
      <button type="button" data-testid="open" onClick={() => setIsOpen(true)} />
      <ConfigModal
        modalVisible={isOpen}
        showBadge={false}
        payeeEnable={false}
        handleOpen={() => setIsOpen(true)}
        handleCancelPress={() => setIsOpen(false)}
        setSendOrderMode={(mode) => modes.push(mode)}
        setPayeeVisible={() => {}}
      />
    </>
  );
}

/**
 * Advancing inside act lets React apply the state changes that the timers cause.
 */
const wait = () => act(() => vi.advanceTimersByTimeAsync(500));
const press = async (id: string) => {
  fireEvent.click(screen.getByTestId(id));
  await wait();
};
const value = () => screen.getByTestId('slippageValue').textContent;

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it('keeps a slippage only once it is confirmed', async () => {
  render(<Owner />);
  await press('openSlippage');
  await press('move');
  expect(value()).toBe('0.70%');
  // Leaving by the backdrop must drop the moved value: nothing is stored, and the next visit shows
  // 0.50% again.
  await press('modalBackdrop');
  await press('open');
  await press('openSlippage');
  expect([value(), app.stored]).toEqual(['0.50%', []]);

  await press('move');
  await press('saveSlippage');
  // Saving dispatches twice, first the value and then the configuration with its new default.
  expect(app.stored).toEqual([0.7, { ...app.config, default: 0.7 }]);
  expect(screen.queryByTestId('slippageValue')).toBeNull();
});

it('lets the exchange send the trades, and closes', async () => {
  render(<Owner />);
  // Relies on the relayer switch being the first of the two in the sheet.
  const [relayer] = screen.getAllByRole('switch');
  expect(relayer?.getAttribute('aria-checked')).toBe('false');
  fireEvent.keyDown(relayer as HTMLElement, { key: 'Enter' });
  await wait();
  await wait();
  expect(modes).toEqual(['SendOrderByRelayer']);
  expect(screen.queryAllByRole('switch')).toEqual([]);
});
