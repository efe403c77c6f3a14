import { act, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { isDisabled, press, renderScreen, type } from '@/features/Identity/testScreen';
import { testKeyStore } from '@/native/keyStore/testKeyStore';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectAllWallets, selectCurrentWalletId } from '@/store/wallets/walletSelectors';
import { WalletImport } from './WalletImport';

const app = vi.hoisted(() => ({
  parts: {} as Record<string, unknown>,
  alert: vi.fn(),
  popToTop: vi.fn(),
  getAccountNames: vi.fn(),
}));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/platform/alert', () => ({ alert: app.alert }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { popToTop: app.popToTop } }));

const PRIVATE_KEY = '5KQwrPbwdL6PhXujxW37FSSQZ1JiwsST4cqQzDeyXtP79zkvFD3';
const PUBLIC_KEY = 'EOS6MRyAjQq8ud7hVNYcfnVPJqcVpscN5So8BhtHuGYqET5GDW5CV';
const permissions = ['active', 'owner'].map((perm_name) => ({
  perm_name,
  required_auth: { keys: [{ key: PUBLIC_KEY }] },
}));

vi.mock('@/chains/eos/node', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  getAccountNames: app.getAccountNames,
  getAccount: async (name: string) => ({ account_name: name, permissions, ram_quota: 5 }),
}));

const wait = (milliseconds = 50) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

async function submit(key = PRIVATE_KEY) {
  type('privateKeyTextArea', key);
  type('password', 'correct horse');
  type('passwordConfirm', 'correct horse');
  press('privateKeySubmit');
  await wait();
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  Object.assign(app.parts, testKeyStore());
  renderScreen(<WalletImport chainType="EOS" mode="PRIVATE" />);
  return () => vi.useRealTimers();
});

it.each([
  ['', PRIVATE_KEY],
  [', with a blank behind it', `${PRIVATE_KEY} `],
  [", as today's tools write it", 'PVT_K1_2bfGi9rYsXQSXXTvJbDAPhHLQUojjaNLomdm3cEJ1XTzMqUt3V'],
])('imports the only account of the key%s', async (_name, key) => {
  app.getAccountNames.mockResolvedValue(['alice']);
  await submit(key);
  await wait(2000);
  expect(app.getAccountNames).toHaveBeenCalledExactlyOnceWith(PUBLIC_KEY);
  expect(selectAllWallets()).toEqual([
    expect.objectContaining({ address: 'alice', name: 'EOS', source: 'WIF', exportMode: 'WIF', permissions }),
  ]);
  expect(selectCurrentWalletId()).toBe('EOS-alice');
  expect(app.popToTop).toHaveBeenCalledOnce();
});

it('asks for the new password of an account that is imported again', async () => {
  app.getAccountNames.mockResolvedValue(['alice']);
  await submit();
  await wait(2000);
  act(() => void dispatch(updateWallet({ id: 'EOS-alice', enableDK: true })));
  await submit();
  const [, , [, confirm]] = app.alert.mock.lastCall ?? [];
  act(() => confirm.onPress());
  await wait(2000);
  expect(selectAllWallets()).toEqual([expect.objectContaining({ address: 'alice', enableDK: false })]);
});

it('lets the user choose among several accounts, or none', async () => {
  app.getAccountNames.mockResolvedValue(['alice', 'bob', 'carol']);
  await submit();
  fireEvent.click(screen.getByText('cancel'));
  await wait(1000);
  expect(selectAllWallets()).toEqual([]);
  expect(isDisabled('privateKeySubmit')).toBe(false);

  await submit();
  fireEvent.click(screen.getByText('bob'));
  await wait(1000);
  expect(selectAllWallets().map(({ address }) => address)).toEqual(['bob']);
});

it('refuses a key that is not exactly one, and one without an account', async () => {
  await submit(`${PRIVATE_KEY}3`);
  expect(app.alert.mock.lastCall?.[1]).toBe('invalid_private_key');
  expect(app.getAccountNames).not.toHaveBeenCalled();

  app.getAccountNames.mockRejectedValue(new Error('account_name_is_not_exist'));
  await submit();
  expect(app.alert.mock.lastCall?.[1]).toBe('account_name_is_not_exist');
  expect(isDisabled('privateKeySubmit')).toBe(false);
  expect(selectAllWallets()).toEqual([]);
});
