import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import type { EosTxOptions } from '@/wallet/eos/transactions';
import { useEosTransaction } from './useEosTransaction';

const { handleTransaction, showAlert } = vi.hoisted(() => ({
  handleTransaction: vi.fn<(payload: object, options: EosTxOptions) => Promise<void>>(async () => {}),
  showAlert: vi.fn(),
}));
vi.mock('@/wallet/eos/transactions', () => ({ handleTransaction }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));

beforeEach(() => vi.clearAllMocks());

const open = () => renderHook(() => useEosTransaction({ network: { chainId: 'eos' } } as never));
const request = { payload: { payinfo: {}, actions: [] } as never, previewType: 'PreviewTransfer' };

it('opens no signing sheet for a page that has gone', async () => {
  const { result, unmount } = open();
  await act(() => result.current.start(() => request));
  expect(handleTransaction).toHaveBeenCalledOnce();
  const { isWanted } = handleTransaction.mock.lastCall?.[1] ?? {};
  expect(isWanted?.()).toBe(true);

  let answer = (_: typeof request) => {};
  void act(() => result.current.start(() => new Promise((resolve) => (answer = resolve))));
  unmount();
  await act(async () => answer(request));
  expect(handleTransaction).toHaveBeenCalledOnce();
  expect([isWanted?.(), showAlert.mock.calls]).toEqual([false, []]);
});
