/*
 * Drives the form for a new identity against a mocked native key store, and reads the outcome from
 * the real wallet selectors. Each test starts with a newly rendered form whose terms are agreed
 * to, and with fake timers, so delays pass only when a test moves the clock. The answers of the
 * key store are set first, then submit fills in and sends the form, and closeAlert presses the
 * first button of the latest alert.
 */
import { act, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { selectAllWallets, selectCurrentWalletId, selectIdentity } from '@/store/wallets/walletSelectors';
import { IdentityNew } from './IdentityNew';
import { isDisabled, press, renderScreen, type } from './testScreen';

/**
 * Vitest moves the vi.mock calls above the imports, so the mocks that their factories use have to
 * be made in vi.hoisted; an ordinary constant would not be set yet.
 */
const app = vi.hoisted(() => ({
  keyStore: { createIdentity: vi.fn(), exportIdentity: vi.fn() },
  alert: vi.fn(),
  enterMainStack: vi.fn(),
  navigate: vi.fn(),
  authenticate: vi.fn(async () => {}),
}));
// Both exports share one mock, so a call counts the same whichever of them the code goes through.
vi.mock('@/native/bridges/legacy', () => ({ legacyKeyStore: app.keyStore, walletAPI: app.keyStore }));
vi.mock('@/platform/alert', () => ({ alert: app.alert }));
vi.mock('./enterMainStack', () => ({ enterMainStack: app.enterMainStack }));
vi.mock('@/services/login/login', () => ({ autoAuthByPassword: app.authenticate }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/features/Identity/quiz', () => ({ quiz: { init: async () => {} } }));
vi.mock('@/store/localData/globalSetters', () => ({ updateTerms: () => {} }));
// Only navigateWithoutThrottle is recorded. A plain navigate does nothing and does not show up in
// the calls that the tests look at.
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigate: () => {}, navigateWithoutThrottle: app.navigate },
}));

const wallet = (chainType: string, address: string) => ({
  id: `key-${chainType}`,
  chainType,
  address,
  source: 'NEW_IDENTITY',
});
const WALLETS = [
  wallet('BITCOIN', '2N2bjA9C1maBSJQJgeLGgcfLJvmEdTL7xXW'),
  wallet('ETHEREUM', '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266'),
];
const answerWith = (wallets: object[]) =>
  app.keyStore.createIdentity.mockResolvedValue({ identifier: 'me', ipfsId: 'Qm', wallets });

/**
 * Even with 0 this lets timers that are due and settled promises run inside act, so React has
 * redrawn before the next line of the test.
 */
const wait = (milliseconds = 0) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

async function closeAlert() {
  const [, , [button]] = app.alert.mock.lastCall ?? [];
  await act(async () => button.onPress());
}

/**
 * The defaults make a valid form, so a test names only what it changes. An empty repeated stands
 * for the same text as the password, which means that this helper cannot leave the confirmation
 * blank.
 */
async function submit({ password = 'correct horse', repeated = '', hint = '' } = {}) {
  type('name', 'Anna');
  type('password', password);
  type('passwordConfirm', repeated || password);
  type('passwordHint', hint);
  await wait(300);
  press('submit');
  await wait();
}

beforeEach(() => {
  vi.useFakeTimers();
  // Comes before the answers are set and the form is rendered, so the call counts of one test do
  // not run into the next.
  vi.clearAllMocks();
  answerWith(WALLETS);
  app.keyStore.exportIdentity.mockResolvedValue({ mnemonic: 'test junk' });
  renderScreen(<IdentityNew />);
  press('agree');
  // Vitest calls a function returned from beforeEach once the test is over, so the real timers
  // come back even after a failure.
  return () => vi.useRealTimers();
});

it('refuses a password that is weak or repeated wrongly, and a hint that is too long', async () => {
  expect(isDisabled('submit')).toBe(true);
  // Each entry breaks one rule and sits next to its limit: seven77 has 7 characters where the 8 of
  // aaaaaaaa pass below, and a hint of 43 is one longer than the 42 accepted there.
  const refused = [
    { password: 'seven77' },
    { password: 'eight888', repeated: 'eight889' },
    { hint: 'x'.repeat(43) },
  ];
  for (const values of refused) {
    await submit(values);
    await closeAlert();
  }
  expect(app.alert).toHaveBeenCalledTimes(refused.length);
  expect(app.keyStore.createIdentity).not.toHaveBeenCalled();

  await submit({ password: 'aaaaaaaa', hint: 'x'.repeat(42) });
  expect(app.keyStore.createIdentity).toHaveBeenCalledOnce();
});

it('creates one identity for two presses, makes its first wallet current and goes on once', async () => {
  let finish = (_answer: object) => {};
  app.keyStore.createIdentity.mockReturnValue(
    new Promise((resolve) => {
      // The promise runs this function at once, so finish is already the real resolve before the
      // form is sent, and the test decides when the key store answers.
      finish = resolve;
    }),
  );
  await submit({ hint: 'a horse' });
  // The key store has not answered yet, so this press and the one 400 ms later both meet a
  // creation that is still under way.
  press('submit');
  await wait(400);
  press('submit');
  finish({ identifier: 'me', ipfsId: 'Qm', wallets: WALLETS });
  await wait(2000);

  expect(app.keyStore.createIdentity).toHaveBeenCalledOnce();
  expect(selectIdentity()).toMatchObject({ identifier: 'me', name: 'Anna', isBackup: false });
  // The store builds a wallet's id from chain and address. The key store's own id, such as
  // key-BITCOIN, is kept as fileId instead.
  expect(selectCurrentWalletId()).toBe(`BITCOIN-${WALLETS[0]?.address}`);
  expect(selectAllWallets()).toEqual([
    expect.objectContaining({ fileId: 'key-BITCOIN', name: 'BTC', passwordHint: 'a horse' }),
    expect.objectContaining({ fileId: 'key-ETHEREUM', name: 'ETH', passwordHint: 'a horse' }),
  ]);
  const selections = app.navigate.mock.calls.filter(([{ screen }]) => screen === 'IdentityWalletDerive');
  expect(selections).toEqual([
    [expect.objectContaining({ passProps: expect.objectContaining({ mnemonic: 'test junk' }) })],
  ]);
  expect(isDisabled('submit')).toBe(true);
});

it('records nothing of an identity with too many wallets and lets the user try again', async () => {
  // Answers with four wallets, the usual pair twice. The identity and the wallet list must both
  // stay empty, so the answer has to be checked before any part of it is stored.
  answerWith([...WALLETS, ...WALLETS]);
  await submit();
  expect(app.alert).toHaveBeenCalledOnce();
  expect(selectIdentity().identifier).toBe('');
  expect(selectAllWallets()).toEqual([]);
  await closeAlert();
  expect(isDisabled('submit')).toBe(false);
});

it('opens the wallet when the phrase of the new identity could not be read', async () => {
  app.keyStore.exportIdentity.mockRejectedValue(new Error('invalid_identity'));
  await submit();
  // The identity is already stored when the export of its phrase fails, so the way leads on into
  // the app, but not before the user has closed the alert.
  expect(app.enterMainStack).not.toHaveBeenCalled();
  await closeAlert();
  expect(app.enterMainStack).toHaveBeenCalled();
  expect(selectIdentity().identifier).toBe('me');
  expect(screen.queryByText('Loading')).toBeNull();
});
