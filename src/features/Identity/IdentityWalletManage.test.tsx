/*
 * Tests how the identity screen hands out the phrase and removes the identity, against a test key
 * store in which that identity exists. Both ways end at the password prompt, which the helpers
 * answer. A wrong password must bring an alert and nothing else; the right one leads to the backup
 * guide, or to the removal of the keys and then the reset of the store.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { keyValueStorage } from '@/platform/keyValueStorage';
import { createIdentity } from '@/store/identityActions';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { IdentityWalletManage } from './IdentityWalletManage';
import { press, renderScreen } from './testScreen';

const PASSWORD = 'correct horse battery';

const app = vi.hoisted(() => ({
  native: {} as ReturnType<typeof import('@/native/keyStore/testKeyStore').testKeyStore>,
  alert: vi.fn(),
  navigate: vi.fn(),
  restart: vi.fn(),
  prompt: vi.fn(),
}));
// Reads app.native at the time of the call, so it finds the key store that open has made for the
// test.
vi.mock('@/native', () => ({ nativeModule: (name: 'KpxAPI' | 'WalletAPI') => app.native[name] }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/ui/dialog/showPrompt', () => ({ passwordPrompt: app.prompt }));
vi.mock('@/services/translations/overTheAir', () => ({ initTranslations: async () => {} }));
vi.mock('@/native/biometricMode', () => ({ updateMode: async () => {} }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigateWithoutThrottle: app.navigate, restartApp: app.restart },
}));

const reset = vi.fn();
const request = { name: 'Anna', password: PASSWORD, passwordHint: '', network: 'MAINNET', segWit: 'P2WPKH' };

/**
 * The identity is made in the key store first and its identifier goes into the record, so that
 * screen and keys speak of the same one.
 */
async function open(isBackup: boolean) {
  const { testKeyStore } = await import('@/native/keyStore/testKeyStore');
  app.native = testKeyStore();
  const { identifier, ipfsId } = await app.native.WalletAPI.createIdentity({
    ...request,
    source: 'NEW_IDENTITY',
  });
  renderScreen(<IdentityWalletManage />);
  dispatch(createIdentity({ identifier, ipfsId, name: 'Anna', isBackup, email: '', quizPassed: false }));
  return identifier;
}

/** Answers the question for the password, which comes once the dialog has gone. */
async function enter(password: string) {
  await waitFor(() => expect(app.prompt).toHaveBeenCalledOnce());
  const [, , confirm] = app.prompt.mock.lastCall ?? [];
  // Cleared so that the next question counts as the first again; the check above would fail on a
  // second call.
  app.prompt.mockClear();
  confirm(password);
}

async function pressInDialog(testId: string) {
  const button = await screen.findByTestId(testId);
  // A button is drawn a moment before it listens.
  await act(async () => {});
  fireEvent.click(button);
}

async function quit(password: string) {
  press('quit');
  await pressInDialog('confirmQuit');
  await enter(password);
}

/**
 * Exporting with the right password serves as the probe: success means the keys are there, and a
 * rejection becomes false instead of failing the test.
 */
const hasKeys = (identifier: string) =>
  app.native.WalletAPI.exportIdentity({ identifier, password: PASSWORD }).then(
    () => true,
    () => false,
  );

beforeEach(async () => {
  // Drops implementations as well as calls, such as the one the last test gives reset.
  vi.resetAllMocks();
  await keyValueStorage.clear();
  Object.assign(storeAccessor, { reset });
});

it('catches up on a skipped backup, and offers nothing but that in place of quitting', async () => {
  await open(false);
  press('quit');
  await pressInDialog('goBackup');
  expect(screen.queryByTestId('confirmQuit')).toBeNull();
  await enter('wrong');
  await waitFor(() => expect(app.alert).toHaveBeenCalledOnce());
  expect(app.navigate).not.toHaveBeenCalled();

  press('backup');
  await enter(PASSWORD);
  await waitFor(() => expect(app.navigate).toHaveBeenCalledOnce());
  const [{ screen: guide, passProps }] = app.navigate.mock.lastCall ?? [];
  expect([guide, passProps.comeFrom]).toEqual(['MnemonicGuide', 'identityDetail']);
  expect(passProps.data.split(' ')).toHaveLength(12);
});

it('keeps everything for a wrong password, and removes keys before records for the right one', async () => {
  const identifier = await open(true);
  await quit('wrong');
  await waitFor(() => expect(app.alert).toHaveBeenCalledOnce());
  expect([await hasKeys(identifier), await keyValueStorage.getAllKeys()]).toEqual([true, []]);
  expect(reset).not.toHaveBeenCalled();

  // The check sits inside the mock because the order matters: at the moment the store is reset,
  // the keys must already be gone.
  reset.mockImplementation(async () => expect(await hasKeys(identifier)).toBe(false));
  await quit(PASSWORD);
  await waitFor(() => expect(app.restart).toHaveBeenCalledOnce());
  expect(reset).toHaveBeenCalledOnce();
  // Still the one alert of the wrong password; the successful quit adds none.
  expect(app.alert).toHaveBeenCalledOnce();
});
