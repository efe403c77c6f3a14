/*
 * Takes the create screen for a COSMOS wallet from the empty form to the stored wallet, with a
 * test key store and with alerts and navigation replaced by mocks. It shows that repeated presses
 * count once, that no wallet is recorded before the phrase is confirmed, and that a failed attempt
 * can be repeated with the same draft.
 */
import { act, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { isDisabled, press, renderScreen, type } from '@/features/Identity/testScreen';
import { testKeyStore } from '@/native/keyStore/testKeyStore';
import { selectAllWallets, selectCurrentWalletId } from '@/store/wallets/walletSelectors';
import { WalletCreateStep } from './WalletCreateStep';

/**
 * Hoisted because the vi.mock factories below are moved above the imports and need this object by
 * then. The test fills parts later, which is enough since nativeModule looks a part up at each
 * call.
 */
const app = vi.hoisted(() => ({
  parts: {} as Record<string, Record<string, unknown>>,
  alert: vi.fn(),
  navigate: vi.fn(),
  popToTop: vi.fn(),
}));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/platform/alert', () => ({ alert: app.alert }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigateWithoutThrottle: app.navigate, popToTop: app.popToTop },
}));

/**
 * Waiting inside act lets the state changes made meanwhile reach the screen before the next step.
 */
const until = (check: () => void) => act(() => vi.waitFor(check));

it('makes one wallet once its phrase is confirmed, however often the buttons are pressed', async () => {
  const { WalletAPI } = testKeyStore();
  // The first call fails with disk_full, later ones reach the test key store.
  const store = vi.fn(WalletAPI.importWalletFromMnemonic).mockRejectedValueOnce(new Error('disk_full'));
  app.parts.WalletAPI = { ...WalletAPI, importWalletFromMnemonic: store };
  renderScreen(<WalletCreateStep chainType="COSMOS" />);
  expect(isDisabled('create')).toBe(true);
  type('name', 'Savings');
  type('password', 'correct horse');
  type('passwordConfirm', 'correct horse');
  press('create');
  press('create');
  await until(() => expect(app.navigate).toHaveBeenCalledOnce());
  const [{ passProps }] = app.navigate.mock.lastCall ?? [];
  expect(passProps).toMatchObject({
    comeFrom: 'WalletCreateStep',
    data: expect.stringMatching(/^(\w+ ?){12}$/),
  });
  expect(selectAllWallets()).toEqual([]);

  // The user stays with the phrase and can confirm again.
  act(passProps.callback);
  await until(() => expect(app.alert).toHaveBeenCalledOnce());
  act(passProps.callback);
  // Comes while the confirmation before it is still running and must be dropped.
  act(passProps.callback);
  await until(() => expect(app.popToTop).toHaveBeenCalledOnce());
  // One failed call and one that succeeded, out of three confirmations.
  expect(store).toHaveBeenCalledTimes(2);
  const [wallet] = selectAllWallets();
  expect(wallet).toMatchObject({ name: 'Savings', address: expect.stringMatching(/^cosmos1/) });
  expect(selectCurrentWalletId()).toBe(wallet?.id);
  // The form is still drawn because popToTop is a mock and closes nothing.
  expect(screen.getByTestId('name')).toBeTruthy();
});
