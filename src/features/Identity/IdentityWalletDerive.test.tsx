/*
 * Tests the wallet screen with both key stores mocked, on its two ways in: opened by itself, where
 * the password is asked for, and opened after a creation, where it comes as a parameter. What the
 * mocked key store answers is read back through the store's selectors, as wallets or as pending
 * accounts.
 */
import { act } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { selectAllWallets, selectEosPendingAccounts } from '@/store/wallets/walletSelectors';
import { IdentityWalletDerive } from './IdentityWalletDerive';
import { isDisabled, press, renderScreen } from './testScreen';

const app = vi.hoisted(() => ({
  keyStore: { exportIdentity: vi.fn(), deriveWalletsFromIdentity: vi.fn() },
  deriveNative: vi.fn(async () => []),
  askPassword: vi.fn(),
  alert: vi.fn(),
  back: vi.fn(),
}));
vi.mock('@/native/bridges/legacy', () => ({ legacyKeyStore: app.keyStore, walletAPI: app.keyStore }));
vi.mock('@/wallet/accounts/identityWallets', () => ({ deriveWalletByMnemonicUseKPX: app.deriveNative }));
vi.mock('@/ui/dialog/showPrompt', () => ({ passwordPrompt: app.askPassword, showPrompt: () => {} }));
vi.mock('@/platform/alert', () => ({ alert: app.alert }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { back: app.back } }));

/**
 * The key's id and the wallet's id differ: key-EOS turns up as fileId, while a wallet goes by
 * chain and address, as in COSMOS-cosmos1.
 */
const answer = (chainType: string, address: string) => ({
  id: `key-${chainType}`,
  chainType,
  address,
  source: 'NEW_IDENTITY',
});

/**
 * Zero milliseconds still lets pending promises settle, without bringing on the later timers.
 */
const wait = (milliseconds = 0) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

async function confirm(password: string) {
  press('confirm');
  // The third argument of passwordPrompt is the screen's add, called here as if the user had typed
  // the password.
  await act(async () => app.askPassword.mock.lastCall?.[2](password));
  await wait();
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  app.keyStore.exportIdentity.mockImplementation(async ({ password }) => {
    if (password !== 'right') throw new Error('password_incorrect');
    return { mnemonic: 'test junk' };
  });
  return () => vi.useRealTimers();
});

it('adds nothing under a wrong password, then each chain through its own key store', async () => {
  renderScreen(<IdentityWalletDerive />);
  expect(isDisabled('confirm')).toBe(true);
  for (const chain of ['TEZOS', 'EOS', 'COSMOS', 'TRON']) press(`chain-${chain}`);
  await confirm('wrong');
  expect(app.alert).toHaveBeenCalledOnce();
  // exportIdentity is what turns the password down, ahead of either derivation.
  expect(app.deriveNative).not.toHaveBeenCalled();

  app.keyStore.deriveWalletsFromIdentity.mockResolvedValue([answer('EOS', ''), answer('COSMOS', 'cosmos1')]);
  await confirm('right');
  // Two of the four chains go to the native derivation, in the order of the presses; EOS and
  // COSMOS take the legacy key store.
  const order = { mnemonic: 'test junk', password: 'right', kpxChains: ['TEZOS', 'TRON'] };
  expect(app.deriveNative).toHaveBeenCalledWith(expect.objectContaining(order));
  expect(selectAllWallets().map(({ id }) => id)).toEqual(['COSMOS-cosmos1']);
  expect(selectEosPendingAccounts()).toEqual([expect.objectContaining({ fileId: 'key-EOS' })]);
  expect(isDisabled('chain-EOS') && isDisabled('chain-COSMOS')).toBe(true);

  await wait(2000);
  expect(app.back).toHaveBeenCalledOnce();
});

it('goes straight on after the creation when nothing is picked', async () => {
  const goOn = vi.fn();
  renderScreen(<IdentityWalletDerive fromIdentityScreenStack password="right" blurCallback={goOn} />);
  press('confirm');
  // finish leaves the form busy, so the second press must not call goOn again.
  press('confirm');
  expect(goOn).toHaveBeenCalledOnce();
  expect(app.askPassword).not.toHaveBeenCalled();
  expect(app.keyStore.exportIdentity).not.toHaveBeenCalled();
});
