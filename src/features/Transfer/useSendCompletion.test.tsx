import { renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { txStatus } from '@/store/transactions/statuses';
import { useSendCompletion } from './useSendCompletion';

const { transferSend, showAlert, notices, steps } = vi.hoisted(() => ({
  notices: { showInfo: vi.fn(), showSuccess: vi.fn() },
  transferSend: vi.fn<(...sent: unknown[]) => Promise<string>>(),
  showAlert: vi.fn(),
  steps: [] as string[],
}));
vi.mock('@/wallet/transfer/transferSend', () => ({ transferSend }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/ui/toast/successToast', () => notices);
vi.mock('@/store/transactions/txSelectors', () => ({
  selectAllTxs: () => [
    { txHash: '0x1', status: txStatus.pending },
    { txHash: '0x2', status: txStatus.unsubmit },
  ],
}));
vi.mock('@/store/localData/configHooks', () => ({
  createConfigHooks: () => ({ syncNameServiceConfig: async (services: object) => services }),
  getFallbackData: () => ({
    OStaticNameService: { das: { name: 'DAS', labelName: '.bit', domains: ['bit'] } },
  }),
}));
vi.mock('@/wallet/transfer/accountHistoryToast', () => ({ navigate2EthAccountHistory: () => {} }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { holdSheet: () => async () => void steps.push('hide') },
}));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    back: () => steps.push('back'),
    navigateWithoutThrottle: ({ screen }: { screen: string }) => steps.push(screen),
  },
}));

const sender = {
  wallet: { chainType: 'TRON' } as WalletRecord,
  token: { symbol: 'TRX', id: 'trx' } as AssetTokenRecord,
  network: { chainType: 'TRON', chainId: 1, caip2: 'tron:1' } as unknown as NetworkRecord,
};
const signed = { chainType: 'TRON' } as const;
const LEAVING = ['hide', 'back', 'AssetTxsScreen'];

const open = (receiver = { address: '', to: '' }) =>
  renderHook(() => useSendCompletion(sender, () => receiver));
const start = (receiver?: { address: string; to: string }) => open(receiver).result.current;

beforeEach(() => {
  vi.clearAllMocks();
  steps.length = 0;
});

test.each([
  [' alice.bit\n', { domain: 'alice.bit', domainType: '.bit' }],
  ['alice.x', {}],
])('a payment to %j names the service that knows the receiver', async (address, service) => {
  transferSend.mockResolvedValue('0x1');
  await start({ address, to: 'T1' }).handleSignComplete({}, signed);
  expect(transferSend).toHaveBeenCalledExactlyOnceWith(
    {},
    { ...signed, ...service, chainId: 1, mode: 'transfer' },
  );
});

test('a payment that the network has not taken yet is not called sent', async () => {
  for (const hash of ['0x1', '0x2']) {
    transferSend.mockResolvedValue(hash);
    await start().handleSignComplete({}, signed);
  }
  expect(notices.showSuccess).toHaveBeenCalledOnce();
  expect(notices.showInfo).toHaveBeenCalledOnce();
});

test('a payment whose form has gone is sent, and only its sheet closes', async () => {
  transferSend.mockResolvedValue('0x1');
  const { result, unmount } = open();
  unmount();
  await result.current.handleSignComplete({}, signed);
  await notices.showSuccess.mock.lastCall?.[1]();
  expect(transferSend).toHaveBeenCalledOnce();
  expect(steps).toEqual(['hide']);
});

test('a payment that was refused can be made again', async () => {
  const failure = { message: 'refused', key: 'nonce_too_low', isUnknown: false };
  transferSend.mockRejectedValue(failure);
  const { handleSignComplete, isUnsent } = start();
  // The sheet, which stays open, learns what to do better.
  expect(await handleSignComplete({}, signed)).toBe(failure);
  expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, 'refused');
  expect([isUnsent(), steps]).toEqual([true, []]);
});

test('a payment that may have arrived is not made again, and the form is left behind its sheet', async () => {
  transferSend.mockRejectedValue({ message: 'timeout', isUnknown: true });
  const { handleSignComplete, isUnsent } = start();
  await handleSignComplete({}, signed);
  await handleSignComplete({}, signed);
  expect(transferSend).toHaveBeenCalledOnce();
  expect([isUnsent(), steps]).toEqual([false, []]);
  await showAlert.mock.lastCall?.[2][0].onPress();
  expect(steps).toEqual(LEAVING);
});

test('the sheet of a hardware wallet tells the failure, and the form is left all the same', async () => {
  const error = { message: 'timeout', isUnknown: true };
  transferSend.mockRejectedValue(error);
  const { handleSignComplete, isUnsent } = start();
  await expect(handleSignComplete({}, signed, true)).rejects.toBe(error);
  await vi.waitFor(() => expect(steps).toEqual(LEAVING));
  expect([isUnsent(), showAlert.mock.calls]).toEqual([false, []]);
});
