import { act } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { press, renderScreen, type } from '@/features/Identity/testScreen';
import { storeAccessor } from '@/store/storeAccessor';
import { ALICE, BOB, mainnet } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectAllWallets, selectCurrentWalletId } from '@/store/wallets/walletSelectors';
import type { ProofParams } from '@/wallet/signRequest/signParams';
import type { SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { WatchImportForm } from './WatchImportForm';

type Proof = [ProofParams, object, SignFlowOptions];

const { alert, navigate, ethereumSignAddColdWallet } = vi.hoisted(() => ({
  alert: vi.fn(),
  navigate: vi.fn(),
  ethereumSignAddColdWallet: vi.fn<(...proof: Proof) => Promise<void>>(async () => {}),
}));
vi.mock('@/base/buildConfig', async (load) => ({ ...(await load<object>()), BUILD_ENV: 'PRODUCTION' }));
vi.mock('@/platform/alert', () => ({ alert }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigateWithoutThrottle: navigate, popToTop: () => {} },
}));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { ethereumSignAddColdWallet, hide: async () => {} },
}));

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  return () => vi.useRealTimers();
});

const open = () => renderScreen(<WatchImportForm chainType="ETHEREUM" chainId={1} importContent="" />);
const wait = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));

async function submit(address: string) {
  type('watchAddress', address);
  press('watchSubmit');
  await wait(0);
}

test.each([
  ['no address', '0x12', 'invalid_address'],
  ['an address of another chain', 'TJRabPrwbZy45sbavfcjinPJC18kjpRTv8', 'invalid_address'],
  ['the address of a wallet in another case', ALICE.toLowerCase(), 'duplicated_address'],
])('%s is refused', async (_name, address, text) => {
  open();
  storeAccessor.dispatch(
    createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }),
  );
  await submit(address);
  expect(alert.mock.lastCall?.[1]).toBe(text);
  expect(ethereumSignAddColdWallet).not.toHaveBeenCalled();
});

test('the address is added once its keys have been proved, each time with another text', async () => {
  open();
  await submit(` ${BOB.toLowerCase()}\n`);
  await submit(BOB.toLowerCase());
  const proofs = ethereumSignAddColdWallet.mock.calls;
  const texts = proofs.map(([{ typedData }]) => (typedData as [{ value: string }])[0].value);
  expect(new Set(texts).size).toBe(2);
  expect(texts[0]).toHaveLength(10);
  expect(selectAllWallets()).toEqual([]);

  void proofs[1]?.[2].onSignComplete?.({ sign: '0x' }, { chainType: 'ETHEREUM' });
  await wait(3000);
  expect(selectAllWallets()).toMatchObject([
    { address: BOB, source: 'WATCHING', name: 'ETH', exportMode: '' },
  ]);
  expect(selectCurrentWalletId()).toBe(`ETHEREUM-${BOB}`);
  expect(navigate).toHaveBeenCalledExactlyOnceWith({ screen: 'AssetsTab' });
});
