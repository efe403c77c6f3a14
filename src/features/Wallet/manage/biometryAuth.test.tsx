/*
 * Checks biometric signing from two sides: the control that getHeaderRightBtnForBiometryAuth
 * offers to the sign sheets, and the switch on the WalletBiometryAuth screen. The store is real,
 * whereas the key store, the password prompt, the alert and the navigation are mocks. Tests
 * therefore play the user by calling the callbacks that the mocks were last given, then compare
 * the switch, the wallet record and the identity. The second group runs on fake timers and has to
 * let time pass after each action.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { renderScreen } from '@/features/Identity/testScreen';
import { updateBiometricMode } from '@/store/deviceActions';
import { globalIsOfflineDb } from '@/store/localData/globalStates';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { showLocalData } from '@/store/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectIdentity, selectWalletById } from '@/store/wallets/walletSelectors';
import { getHeaderRightBtnForBiometryAuth } from './biometryAuth';
import { WalletBiometryAuth } from './WalletBiometryAuth';

/**
 * Hoisted because vi.mock factories are moved above the imports and could not reach an ordinary
 * constant.
 */
const app = vi.hoisted(() => ({
  keyStore: { cacheDerivedKey: vi.fn(), deleteDerivedKey: vi.fn() },
  askPassword: vi.fn(),
  alert: vi.fn(),
  navigate: vi.fn(),
}));
vi.mock('@/native/bridges/legacy', () => ({ legacyKeyStore: app.keyStore, walletAPI: app.keyStore }));
vi.mock('@/ui/dialog/showPrompt', () => ({ passwordPrompt: app.askPassword, showPrompt: () => {} }));
vi.mock('@/platform/alert', () => ({ alert: app.alert }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { navigate: app.navigate } }));

/**
 * The id under which the store files the wallet of addWallet: chain type and address, joined by a
 * hyphen. A change of either there must be made here too.
 */
const ID = 'COSMOS-cosmos1';
const addWallet = (fields: Partial<WalletRecord> = {}) => {
  const wallet = { chainType: 'COSMOS', address: 'cosmos1', fileId: 'key', ...fields } as WalletRecord;
  dispatch(createWallet({ wallet, network: { id: 'cosmos' } }));
};

// This clears the recorded calls but keeps implementations, which is why the second group also
// resets its key store mocks.
beforeEach(() => void vi.clearAllMocks());

describe('the header control of the sign sheets', () => {
  const jumpTo = vi.fn();
  const start = (fields?: Partial<WalletRecord>, mode: string | null = 'faceID') => {
    renderScreen(<span />);
    dispatch(updateBiometricMode(mode));
    addWallet(fields);
  };

  // Each row spoils one condition. The first two omit the mode, so the default 'faceID' of start
  // applies and the source alone hides the control; an empty string is not undefined and therefore
  // reaches the store as it is.
  it.each<[string, Partial<WalletRecord>, (string | null)?, boolean?]>([
    ['a hardware wallet', { source: 'TORVI' }],
    ['a watched address', { source: 'WATCHING' }],
    ['a phone without a sensor', {}, ''],
    ['an offline phone', {}, 'faceID', true],
  ])('is not there for %s', (_, fields, mode, isOffline = false) => {
    start(fields, mode);
    showLocalData(globalIsOfflineDb, isOffline);
    expect(getHeaderRightBtnForBiometryAuth(ID, jumpTo)).toBeUndefined();
  });

  it('leads to the settings, or to the password where signing needs none', () => {
    start();
    // The spy does not run the function it gets, which shows that the navigation is left to
    // beforeLeave. Calling that function afterwards opens the settings.
    const leave = vi.fn();
    getHeaderRightBtnForBiometryAuth(ID, undefined, leave)?.action?.();
    expect(app.navigate).not.toHaveBeenCalled();
    leave.mock.lastCall?.[0]();
    expect(app.navigate).toHaveBeenCalledWith(
      expect.objectContaining({ childScreen: 'WalletBiometryAuth', passProps: { walletId: ID } }),
    );

    // With signing by biometrics on, the control can lead only to the password step, so without
    // jumpTo there is none.
    addWallet({ enableDK: true });
    expect(getHeaderRightBtnForBiometryAuth(ID)).toBeUndefined();
    getHeaderRightBtnForBiometryAuth(ID, jumpTo)?.action?.();
    expect(jumpTo).toHaveBeenCalledWith('password');
  });
});

describe('the settings of a wallet', () => {
  const updated = vi.fn();
  // Reads what the user sees; the stored flag is compared separately, since the two differ while a
  // password is being asked for.
  const isOn = () => screen.getByRole('switch').getAttribute('aria-checked') === 'true';
  // The async variant also lets pending promises settle between timers, and act applies the
  // resulting renders.
  const wait = () => act(() => vi.advanceTimersByTimeAsync(500));
  const toggle = async () => {
    fireEvent.keyDown(screen.getByRole('switch'), { key: ' ' });
    await wait();
  };
  // The prompt takes its confirm and cancel callbacks as third and fourth arguments. Leaving out
  // the password means cancelling.
  const answerPassword = async (password?: string) => {
    const [, , confirm, cancel] = app.askPassword.mock.lastCall ?? [];
    act(() => void (password === undefined ? cancel() : confirm(password)));
    await wait();
  };
  // Called from within a mock implementation, so that the rejected promise comes into being when
  // the code under test is there to handle it.
  const fail = (message: string) => Promise.reject(new Error(message));

  // Fake timers start before the render so that the screen's own timers are fake. Vitest runs the
  // returned function after each test.
  beforeEach(() => {
    vi.useFakeTimers();
    app.keyStore.cacheDerivedKey.mockReset().mockResolvedValue({});
    app.keyStore.deleteDerivedKey.mockReset().mockResolvedValue({});
    renderScreen(<WalletBiometryAuth walletId={ID} />);
    act(() => addWallet({ source: 'NEW_IDENTITY' }));
    eventBus.on('SignFlow/walletUpdated', updated);
    return () => {
      eventBus.removeListener('SignFlow/walletUpdated', updated);
      vi.useRealTimers();
    };
  });

  it('keep the key of the password, and forget it again', async () => {
    await toggle();
    await answerPassword('secret');
    expect(app.keyStore.cacheDerivedKey).toHaveBeenCalledWith({ id: 'key', password: 'secret' });
    expect([isOn(), selectWalletById(ID)?.enableDK, selectIdentity().enableDK]).toEqual([true, true, true]);
    expect(updated).toHaveBeenCalledWith(ID);

    await toggle();
    // The third argument of the alert is its list of buttons, and the second button confirms.
    const [, , [, confirm]] = app.alert.mock.lastCall ?? [];
    act(() => void confirm.onPress());
    await wait();
    expect(app.keyStore.deleteDerivedKey).toHaveBeenCalledWith('key');
    expect([isOn(), selectWalletById(ID)?.enableDK, selectIdentity().enableDK]).toEqual([
      false,
      false,
      false,
    ]);
  });

  // The last column counts alerts: a wrong password is reported, while a fingerprint the user has
  // cancelled passes silently.
  it.each([
    ['a wrong password', 'password_incorrect', 1],
    ['a refused fingerprint', 'biometrics_cancel', 0],
  ])('stay off after %s', async (_, message, alerts) => {
    app.keyStore.cacheDerivedKey.mockImplementation(() => fail(message));
    await toggle();
    // The switch already shows on while the password is awaited, and falls back after the failure.
    expect(isOn()).toBe(true);
    await answerPassword('wrong');
    expect([isOn(), selectWalletById(ID)?.enableDK]).toEqual([false, false]);
    expect(app.alert).toHaveBeenCalledTimes(alerts);
  });

  it('stay off when no password is given', async () => {
    await toggle();
    await answerPassword();
    expect(isOn()).toBe(false);
    // The event is sent after a cancelled attempt too, so listeners can't take it as a sign that
    // the setting changed.
    expect(updated).toHaveBeenCalledWith(ID);
  });

  it('replace a key that an old password has left', async () => {
    // Just the first attempt fails, so the expected sequence is store, delete, store again: two
    // calls to cacheDerivedKey around one deletion.
    app.keyStore.cacheDerivedKey.mockImplementationOnce(() => fail('keychain_duplicate'));
    await toggle();
    await answerPassword('new');
    expect(app.keyStore.deleteDerivedKey).toHaveBeenCalledWith('key');
    expect(app.keyStore.cacheDerivedKey).toHaveBeenCalledTimes(2);
    expect(isOn()).toBe(true);
  });
});
