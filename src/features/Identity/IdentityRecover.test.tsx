/*
 * Runs the recovery screen against a test key store, with alert, navigation and the surrounding
 * services replaced. One test goes the whole way: a phrase that is turned down, the same form sent
 * again with a good one, the recorded identity and wallets, and at last the emptied fields once
 * another screen covers this one.
 */
import { act, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { beforeEach, expect, it, vi } from 'vitest';
import { PHRASE, testKeyStore } from '@/native/keyStore/testKeyStore';
import { selectAllWallets, selectCurrentWalletId, selectIdentity } from '@/store/wallets/walletSelectors';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';
import { IdentityRecover } from './IdentityRecover';
import { isDisabled, press, startScreenStore, type } from './testScreen';

const app = vi.hoisted(() => ({
  parts: {} as Record<string, unknown>,
  alert: vi.fn(),
  navigate: vi.fn(),
}));
// Looks the part up when called, so it finds the key store that beforeEach puts into app.parts.
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/platform/alert', () => ({ alert: app.alert }));
vi.mock('@/services/login/login', () => ({ autoAuthByPassword: async () => {} }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/features/Identity/quiz', () => ({ quiz: { init: async () => {} } }));
vi.mock('@/store/localData/globalSetters', () => ({ updateTerms: () => {} }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigateWithoutThrottle: app.navigate, execDelayTaskSoon: () => {} },
}));

const ETHEREUM = 'ETHEREUM-0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
const FIELDS = ['mnemonic', 'password', 'passwordConfirm', 'passwordHint'];

/** The key store takes its time, which the clock of the test doesn't know. */
const until = (check: () => void) => act(() => vi.waitFor(check));

/** Shows the screen as the navigator does; gives what covers it with another one. */
function open(): () => void {
  // Keeps the listener registered for each event name, so that calling blur by hand stands for
  // another screen covering this one.
  const listeners: Record<string, () => void> = {};
  const navigation = {
    addListener: (name: string, listener: () => void) => {
      listeners[name] = listener;
      return () => {};
    },
    isFocused: () => true,
    setOptions: () => {},
  } as unknown as ScreenProps['navigation'];
  render(
    <Provider store={startScreenStore()}>
      <IdentityRecover navigation={navigation} />
    </Provider>,
  );
  return () => act(() => listeners.blur?.());
}

function submit(phrase: string) {
  const values = [phrase, 'correct horse', 'correct horse', 'a horse'];
  for (const [index, field] of FIELDS.entries()) type(field, values[index] ?? '');
  press('submit');
  // The second press falls into the running recovery and must do nothing: the test expects one
  // alert for the bad phrase and one navigation for the good one.
  press('submit');
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  Object.assign(app.parts, testKeyStore());
  // Vitest runs a function returned from beforeEach after the test, which brings the real clock
  // back.
  return () => vi.useRealTimers();
});

it('brings an identity back from its phrase alone, and keeps neither phrase nor password', async () => {
  const cover = open();
  press('agree');
  // Each word is one of the list, but they don't belong together.
  submit(PHRASE.replace('junk', 'jump'));
  await until(() => expect(app.alert).toHaveBeenCalledOnce());
  const [, message, [button]] = app.alert.mock.lastCall ?? [];
  expect(message).toBe('invalid_mnemonic');
  expect(selectIdentity().identifier).toBe('');
  await act(async () => button.onPress());

  // Puts a space in front and a line break before each further word; the navigation below must
  // still carry PHRASE itself.
  submit(` ${PHRASE.replaceAll(' ', '\n ')}`);
  await until(() => expect(selectIdentity().identifier).not.toBe(''));
  // Gives the success message its time on the fake clock, as the wallet screen opens from its
  // callback.
  await act(() => vi.advanceTimersByTimeAsync(2000));
  expect(selectIdentity()).toMatchObject({ name: 'identity_name', isBackup: true });
  expect(selectAllWallets().map(({ id }) => id)).toContain(ETHEREUM);
  expect(selectAllWallets()[0]).toMatchObject({ id: selectCurrentWalletId(), passwordHint: 'a horse' });
  expect(app.navigate).toHaveBeenCalledExactlyOnceWith({
    screen: 'IdentityWalletDerive',
    passProps: expect.objectContaining({ mnemonic: PHRASE, password: 'correct horse' }),
  });
  // The fields are still filled and the agreement is still ticked; isDone keeps the button
  // disabled all the same.
  expect(isDisabled('submit')).toBe(true);

  cover();
  expect(FIELDS.map((field) => (screen.getByTestId(field) as HTMLInputElement).value).join('')).toBe('');
});
