import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { createElement, type ReactElement } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { renderScreen, type } from '@/features/Identity/testScreen';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PHRASE, testKeyStore } from '@/native/keyStore/testKeyStore';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createWallet } from '@/store/wallets/walletActions';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { WalletPasswordChange } from './WalletPasswordChange';

const app = vi.hoisted(() => ({
  parts: {} as Record<string, unknown>,
  showAlert: vi.fn(),
  showSuccess: vi.fn(),
}));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.showAlert }));
vi.mock('@/ui/toast/successToast', () => ({ showSuccess: app.showSuccess }));

const LONG = 'correct horse battery staple correct horse battery staple';

beforeEach(() => {
  vi.clearAllMocks();
  Object.assign(app.parts, testKeyStore());
});

const options: { headerRight?: () => ReactElement } = {};

function open(wallet: Partial<WalletRecord>): void {
  const place = {
    route: { key: 'page', name: 'WalletPasswordChange' },
    navigation: {
      addListener: () => () => {},
      isFocused: () => true,
      setOptions: (change: object) => void Object.assign(options, change),
    },
  };
  renderScreen(createElement(WalletPasswordChange, { ...place, wallet } as never));
}

test.each([
  ['that was cut by an earlier version gives way to the whole one', LONG.slice(0, 42), 'change_success'],
  ['stays when the new one is the same', LONG, 'same_as_old_password'],
  ['stays when another one is typed', 'another one', 'password_incorrect'],
])('a password %s', async (_name, present, message) => {
  const { id } = await legacyKeyStore.importWalletFromMnemonic({
    name: '',
    chainType: 'ETHEREUM',
    mnemonic: PHRASE,
    path: "m/44'/60'/0'/0/0",
    network: 'MAINNET',
    source: 'MNEMONIC',
    password: present,
    passwordHint: '',
    overwrite: false,
  });
  open({ fileId: id });
  for (const field of ['oldPassword', 'newPassword', 'repeatNewPassword']) type(field, LONG);
  render(options.headerRight?.() as ReactElement);
  fireEvent.click(screen.getByTestId('done'));
  await waitFor(() =>
    expect([...app.showAlert.mock.calls.flat(), ...app.showSuccess.mock.calls.flat()]).toContain(message),
  );
  const isChanged = message === 'change_success';
  await legacyKeyStore.verifyPassword({ id, password: isChanged ? LONG : present });
});

test.each<[string, Partial<WalletRecord>, string | undefined]>([
  ['the phrase of an older chain', { chainType: 'ETHEREUM', source: 'MNEMONIC' }, 'MNEMONIC'],
  ['a private key', { chainType: 'TRON', source: 'PRIVATE', apiVersion: 2.5 }, 'PRIVATE'],
  ['the private key in a keystore', { chainType: 'ETHEREUM', source: 'KEYSTORE' }, 'PRIVATE'],
  ['the phrase of a newer chain', { chainType: 'TRON', source: 'MNEMONIC', apiVersion: 2.5 }, 'MNEMONIC'],
  [
    'a phrase that a staking wallet lives from, too,',
    { chainType: 'TRON', source: 'MNEMONIC', fileId: 'shared' },
    undefined,
  ],
  ["the identity's phrase", { chainType: 'ETHEREUM', source: 'RECOVERED_IDENTITY' }, undefined],
])('whoever has forgotten the password of %s is sent to an import that takes it', (_key, wallet, mode) => {
  const navigate = vi.spyOn(NavigationService, 'navigate').mockReturnValue(undefined);
  open(wallet);
  const staking = { chainType: 'ETHEREUM2', address: '2', source: 'MNEMONIC', fileId: 'shared' } as const;
  dispatch(createWallet({ wallet: staking, network: { id: 'eip155:1' } }));
  type('oldPassword', 'a guess');
  const link = screen.queryByTestId('import');
  if (link) fireEvent.click(link);
  const passProps = { chainType: wallet.chainType, mode };
  expect(navigate.mock.calls).toEqual(mode ? [[{ screen: 'WalletImport', passProps }]] : []);
});
