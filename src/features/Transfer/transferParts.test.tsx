import { act, fireEvent, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus, openEventBus } from '@/base/eventBus';
import type { ScreenRoute } from '@/ui/navigation/withScreenComponent';
import { TransferAdvanceSettingBitcoin } from './TransferAdvanceSettingBitcoin';
import { TransferAdvanceSettingEthereum } from './TransferAdvanceSettingEthereum';
import {
  shouldEmitTransactionWarning,
  type TransferWarningHandle,
  TransferWarningModal,
} from './TransferWarningModal';

const { getItem, setItem, pop, showAlert } = vi.hoisted(() => ({
  getItem: vi.fn<() => Promise<string | null>>(),
  setItem: vi.fn(async () => {}),
  pop: vi.fn(),
  showAlert: vi.fn(),
}));
vi.mock('@/base/storage', () => ({
  storage: { KEYS: { TRANSFER_WARNING_STORAGE_KEY: 'TransferWarningIgnoreKey' }, getItem, setItem },
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { pop } }));
vi.mock('@/services/support/pages', () => ({ toHelpCenter: () => {} }));

beforeEach(() => {
  vi.clearAllMocks();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

// The warning before the first transfer

async function wait(seconds: number) {
  for (let second = 0; second < seconds; second++) await act(() => vi.advanceTimersByTimeAsync(1000));
  await act(async () => {});
}

function renderWarning() {
  const ref = createRef<TransferWarningHandle>();
  const { unmount } = render(<TransferWarningModal ref={ref} />);
  const ask = async () => {
    const answer = vi.fn<(isConfirmed: boolean) => void>();
    act(() => ref.current?.check());
    ref.current?.process().then(answer);
    await wait(0);
    return answer;
  };
  return { ask, unmount };
}

const confirmButton = () => screen.getByTestId('confirmTransferWarning');
const countListeners = () =>
  (['Confirm', 'Close'] as const).map((signal) => eventBus.listenerCount(`onTransferWarning${signal}`));

test('the warning can be confirmed after five seconds, which run once', async () => {
  const { ask } = renderWarning();
  const first = await ask();
  await wait(2);
  expect(confirmButton().textContent).toBe('transfer_warning_btn_text (3)');
  fireEvent.click(confirmButton());
  fireEvent.click(screen.getByTestId('closeTransferWarning'));
  await wait(1);
  expect(first).toHaveBeenCalledExactlyOnceWith(false);
  expect(setItem).not.toHaveBeenCalled();

  const second = await ask();
  expect(confirmButton().textContent).toBe('transfer_warning_btn_text (2)');
  await wait(2);
  fireEvent.click(confirmButton());
  await wait(1);
  expect(second).toHaveBeenCalledExactlyOnceWith(true);
  expect(first).toHaveBeenCalledOnce();
  expect(setItem).toHaveBeenCalledExactlyOnceWith('TransferWarningIgnoreKey', '1');
  expect(countListeners()).toEqual([0, 0]);
});

test('a form that goes away while it asks gets a refusal', async () => {
  const { ask, unmount } = renderWarning();
  const answer = await ask();
  unmount();
  await wait(0);
  expect(answer).toHaveBeenCalledExactlyOnceWith(false);
  expect(countListeners()).toEqual([0, 0]);
});

test('the warning is due until a mark is stored, and not when that is unknown', async () => {
  getItem.mockResolvedValueOnce(null).mockResolvedValueOnce('1').mockRejectedValueOnce(new Error('locked'));
  const answers = [await shouldEmitTransactionWarning(), await shouldEmitTransactionWarning()];
  expect([...answers, await shouldEmitTransactionWarning()]).toEqual([true, false, false]);
});

// Raw data of a transfer

const route = { key: 'advanced', name: 'Advanced' } as ScreenRoute;

function save(text: string) {
  fireEvent.change(screen.getByTestId('customHexData'), { target: { value: text } });
  act(() => void openEventBus.emit(route.key, 'doSave'));
}

test.each([
  ['', true],
  ['0x', true],
  ['0xAb12', true],
  ['0x123', false],
  ['ab12', false],
  ['0xzz', false],
])('call data %j is taken: %s', (text, isTaken) => {
  const onChangeData = vi.fn();
  render(<TransferAdvanceSettingEthereum route={route} data="0x00" onChangeData={onChangeData} />);
  save(text);
  expect(onChangeData.mock.calls).toEqual(isTaken ? [[text]] : []);
  expect(pop).toHaveBeenCalledTimes(isTaken ? 1 : 0);
  expect(showAlert.mock.calls).toEqual(isTaken ? [] : [[null, 'invalid_data']]);
});

test.each([
  ['', 'BITCOIN', true],
  ['0x', 'BITCOIN', false],
  ['abcd', 'BITCOIN', true],
  ['0xabcd', 'BITCOIN', true],
  ['abc', 'BITCOIN', false],
  ['a'.repeat(160), 'BITCOIN', true],
  ['a'.repeat(162), 'BITCOIN', false],
  ['a'.repeat(440), 'BITCOINCASH', true],
] as const)('OP_RETURN %j on %s is taken: %s', (text, chainType, isTaken) => {
  const onOpReturnChange = vi.fn();
  render(
    <TransferAdvanceSettingBitcoin
      route={route}
      opReturn="ff"
      chainType={chainType}
      onOpReturnChange={onOpReturnChange}
    />,
  );
  save(text);
  expect(onOpReturnChange.mock.calls).toEqual(isTaken ? [[text]] : []);
  expect(showAlert.mock.calls).toEqual(isTaken ? [] : [[null, 'invalid_opreturn']]);
});
