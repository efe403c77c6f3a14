import { act, renderHook, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { press, renderScreen, startScreenStore, type } from '@/features/Identity/testScreen';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import { getTimestamp } from '@/store/serverTime';
import {
  addEosPendingAccountCreatingName,
  createWallet,
  type NewWallet,
  switchCurrentWallet,
} from '@/store/wallets/walletActions';
import { selectCreatingEosAccounts } from '@/store/wallets/walletSelectors';
import type { ScreenNavigation, ScreenRoute } from '@/ui/navigation/withScreenComponent';
import { calcKeyPairList } from './EosExportPrivateKeys';
import { EosRegisterAccount } from './EosRegisterAccount';
import { EosRegisterStatus } from './EosRegisterStatus';
import { useRegistration } from './useRegistration';

const app = vi.hoisted(() => ({
  names: [] as string[],
  price: 0.01,
  isLocked: false,
  isOffline: false,
  pay: vi.fn(),
  navigate: vi.fn(),
  alert: vi.fn(),
  isValidNewAccountName: vi.fn(),
}));
vi.mock('@/chains/eos/accounts', () => app);
vi.mock('@/chains/providers/setProvider', () => ({ setProviderForWallet: () => {} }));
vi.mock('@/chains/eos/node', () => ({
  getAccountNames: async () => {
    if (app.isOffline) throw new Error('network_request_failed');
    return app.names;
  },
}));
vi.mock('@/features/Common/ShareImageView', () => ({ ShareImageView: () => null }));
vi.mock('@/features/sheets/walletSelector/walletSwitcher', () => ({ showWalletSwitcher: () => {} }));
vi.mock('@/services/support/pages', () => ({ getHelpCenterUrl: () => '', toFeedback: () => {} }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('./registration', () => ({
  getEOSCreation: async (terms: object) => app.price && { ...terms, needEth: app.price },
  pay: app.pay,
}));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    navigateWithoutThrottle: app.navigate,
    isLockScreen: () => app.isLocked,
    execDelayTaskSoon: () => {},
  },
}));

const NAME = 'savings12345';
const FILE = 'file';
const wallet = {
  chainType: 'EOS',
  fileId: FILE,
  source: 'NEW_IDENTITY',
  publicKeys: [{ publicKey: 'EOS7', derivedMode: 'PATH_DIRECTLY' }],
} as unknown as WalletRecord;

const pass = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));

beforeEach(() => {
  vi.clearAllMocks();
  vi.useFakeTimers();
  Object.assign(app, { names: [], isLocked: false, isOffline: false });
  return () => vi.useRealTimers();
});

it('checks the name that stands in the field, and shows no answer about an earlier one', async () => {
  renderScreen(<EosRegisterAccount wallet={wallet} />);
  let answer = (_: Error) => {};
  app.isValidNewAccountName.mockReturnValueOnce(new Promise((_, reject) => (answer = reject)));
  type('accountName', 'takenaccount');
  await pass(300);
  app.isValidNewAccountName.mockResolvedValue(true);
  type('accountName', NAME);
  press('askFriend');
  expect(app.alert).toHaveBeenCalledOnce();
  press('signup');
  expect(app.isValidNewAccountName).toHaveBeenLastCalledWith(NAME);
  answer(new Error('taken'));
  await pass(1000);
  expect(screen.getByTestId('accountNameHint').textContent).not.toBe('taken');
});

it('shows how a registration stands in place of taking a second payment', async () => {
  const store = renderScreen(<EosRegisterAccount wallet={wallet} />);
  act(() => void store.dispatch(addEosPendingAccountCreatingName(NAME, FILE, { payment: 'eth' })));
  type('accountName', NAME);
  press('signup');
  const creation = { accountName: NAME, fileId: FILE, payment: 'eth' };
  expect(app.navigate).toHaveBeenCalledWith({
    screen: 'EosRegisterStatus',
    passProps: { wallet, from: undefined, creation: expect.objectContaining(creation) },
  });
  expect(app.isValidNewAccountName).not.toHaveBeenCalled();
});

it('pays over the network of the wallet that pays, whichever is current', async () => {
  const store = startScreenStore();
  const mainnet = { ...selectNetworksByCaip2('eip155:1'), chainId: 1 } as NetworkRecord;
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [mainnet] });
  const payer = { chainType: 'ETHEREUM', address: '0xA11ce', source: 'NEW_IDENTITY' } as NewWallet;
  store.dispatch(createWallet({ wallet: payer, network: mainnet }));
  store.dispatch(createWallet({ wallet: { ...wallet, address: 'alice1234512' }, network: { id: 'eos' } }));
  store.dispatch(switchCurrentWallet('EOS-alice1234512'));
  const { result } = renderHook(() => useRegistration({ wallet, showStatus: () => {} }));
  await act(() => result.current.open(NAME));
  act(() => result.current.sheet.pay('eth'));
  await pass(1000);
  expect(app.pay).toHaveBeenCalledWith(expect.objectContaining({ accountName: NAME, chainId: 1 }));

  // At the price of the day.
  for (const price of [0.02, 0]) {
    app.price = price;
    await act(() => result.current.open(NAME));
    expect(result.current.sheet.ethCreation?.needEth).toBe(price || undefined);
  }
});

function follow(age: number) {
  const listeners: Record<string, () => void> = {};
  const navigation = {
    isFocused: () => true,
    setOptions: () => {},
    addListener: (name: string, listener: () => void) => {
      listeners[name] = listener;
      return () => {};
    },
  } as object as ScreenNavigation;
  const creation = { accountName: NAME, fileId: FILE, payment: 'eth', timestamp: getTimestamp() - age };
  const route = { key: 'status', name: 'EosRegisterStatus', params: { wallet, creation } } as ScreenRoute;
  const store = renderScreen(<EosRegisterStatus navigation={navigation} route={route} />);
  act(() => void store.dispatch(addEosPendingAccountCreatingName(NAME, FILE, { payment: 'eth' })));
  return {
    blur: () => act(() => listeners.blur?.()),
    read: () => screen.getByTestId('registerStatus').textContent,
  };
}

it('waits for the account for 20 minutes, also behind the lock', async () => {
  const { blur, read } = follow(1185);
  const waiting = read();
  app.isLocked = true;
  blur();
  await pass(10_000);
  expect(read()).toBe(waiting);
  expect(selectCreatingEosAccounts(FILE)).toHaveLength(1);
  await pass(10_000);
  expect(read()).not.toBe(waiting);
  expect(selectCreatingEosAccounts(FILE)).toEqual([]);
});

it('calls nothing failed while the node does not answer', async () => {
  const { read } = follow(5000);
  const waiting = read();
  app.isOffline = true;
  await pass(30_000);
  expect(read()).toBe(waiting);
  expect(selectCreatingEosAccounts(FILE)).toHaveLength(1);
});

it.each([
  [true, 0],
  [false, 1],
])('finds the account while the page is open: %s', async (isOpen, left) => {
  const { blur } = follow(5000);
  app.names = [NAME];
  if (!isOpen) blur();
  await pass(10_000);
  expect(selectCreatingEosAccounts(FILE)).toHaveLength(left);
});

it('exports also the keys that no permission of the account names', () => {
  const pair = (publicKey: string) => ({ publicKey, privateKey: `5${publicKey}` });
  const permission = (perm_name: string, key: string) => ({ perm_name, required_auth: { keys: [{ key }] } });
  const read = (...keys: [string, string]) =>
    calcKeyPairList(
      [permission('active', keys[0]), permission('owner', keys[1])],
      [pair('A'), pair('B')],
    ).map(({ role, privateKey }) => [role, privateKey]);
  const unknown = expect.stringMatching(/^(?!owner|active)/);
  expect(read('X', 'B')).toEqual([
    ['owner', '5B'],
    [unknown, '5A'],
  ]);
  expect(read('X', 'X')).toEqual([
    [unknown, '5A'],
    [unknown, '5B'],
  ]);
});
