import { act, fireEvent, screen } from '@testing-library/react';
import { encryptKeystoreJsonSync } from 'ethers';
import { beforeEach, expect, it, vi } from 'vitest';
import { isDisabled, press, renderScreen, type } from '@/features/Identity/testScreen';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { testKeyStore } from '@/native/keyStore/testKeyStore';
import { selectAllWallets, selectCurrentWalletId } from '@/store/wallets/walletSelectors';
import { MAX_WALLET_NUM_FOR_IMPORT } from '@/wallet/accounts/identityWallets';
import { recordWallet } from '../recordWallet';
import type { ImportScreenMode } from './scanRules';
import { WalletImport } from './WalletImport';

const app = vi.hoisted(() => ({
  parts: {} as Record<string, unknown>,
  alert: vi.fn(),
  navigate: vi.fn(),
  track: vi.fn(),
  banner: vi.fn(),
}));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/platform/alert', () => ({ alert: app.alert }));
vi.mock('@/services/analytics/analytics', () => ({ track: app.track }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigateWithoutThrottle: app.navigate, popToTop: () => {} },
}));
vi.mock('@/features/Common/useBanner', () => ({
  useBanner: () => ({ show: app.banner, hide: () => {} }),
}));

const PHRASE = 'test test test test test test test test test test test junk';
const HEX = 'ac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';
const ADDRESS = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';

const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

/** The key store takes its time, which the clock of the test doesn't know. */
const until = (check: () => unknown) => act(() => vi.waitFor(check));
const untilImported = (address: string) =>
  until(() => expect(selectAllWallets().map((wallet) => wallet.address)).toEqual([address]));

function fillIn(field: string, secret: string, password = 'correct horse', repeated = password) {
  type(field, secret);
  type('password', password);
  type('passwordConfirm', repeated);
}

const open = (mode?: ImportScreenMode) => renderScreen(<WalletImport chainType="ETHEREUM" mode={mode} />);

async function expectAlert(message: string) {
  await until(() => expect(app.alert).toHaveBeenCalled());
  const [, text, [button]] = app.alert.mock.lastCall ?? [];
  app.alert.mockClear();
  expect(text).toBe(message);
  await act(async () => button.onPress?.());
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  Object.assign(app.parts, testKeyStore());
  return () => vi.useRealTimers();
});

it.each([
  ['PRIVATE', 'privateKeyTextArea', ` 0x${HEX}\n`, 'privateKeySubmit'],
  [undefined, 'mnemonic', PHRASE.replaceAll(' ', ' \n '), 'submit'],
] as const)('imports once for any number of presses (%s)', async (mode, field, secret, button) => {
  open(mode);
  fillIn(field, secret);
  for (const pause of [0, 0, 50, 300, 900]) {
    press(button);
    await wait(pause);
  }
  await untilImported(ADDRESS);
  press(button);
  await wait(2000);

  expect(app.alert).not.toHaveBeenCalled();
  expect(selectCurrentWalletId()).toBe(`ETHEREUM-${ADDRESS}`);
  expect(app.navigate).toHaveBeenCalledExactlyOnceWith({ screen: 'AssetsTab' });
  expect(app.track).toHaveBeenCalledExactlyOnceWith(
    'wallet_manage_import_wallet',
    expect.objectContaining({ to_chainType: 'ETHEREUM', is_success: true }),
  );
});

it('tells what is wrong, imports nothing and lets the user try again', async () => {
  open('MNEMONIC');
  const refused = [
    [PHRASE.slice(5), 'correct horse', 'correct horse', 'invalid_mnemonic_length'],
    [PHRASE.replace('junk', 'junk1'), 'correct horse', 'correct horse', 'invalid_mnemonic'],
    [PHRASE.replace('junk', 'junc'), 'correct horse', 'correct horse', 'invalid_mnemonic'],
    [PHRASE, 'seven77', 'seven77', 'at_least_8_characters'],
    [PHRASE, 'correct horse', 'correct house', 'password_dont_match'],
  ] as const;
  for (const [phrase, password, repeated, message] of refused) {
    fillIn('mnemonic', phrase, password, repeated);
    press('submit');
    await expectAlert(message);
  }
  expect(selectAllWallets()).toEqual([]);
  fillIn('mnemonic', PHRASE);
  press('submit');
  await untilImported(ADDRESS);
});

it('offers no further try when the chain has as many wallets as there may be', async () => {
  open('PRIVATE');
  act(() => {
    for (let number = 0; number < MAX_WALLET_NUM_FOR_IMPORT; number += 1) {
      recordWallet({ chainType: 'ETHEREUM', address: `other ${number}`, source: 'PRIVATE' });
    }
  });
  fillIn('privateKeyTextArea', HEX);
  press('privateKeySubmit');
  await expectAlert('over_$chainType_wallet_limit ETHEREUM');
  await until(async () => expect(await legacyKeyStore.listStores()).toEqual([]));
  await wait(1000);
  expect(isDisabled('privateKeySubmit')).toBe(true);
});

it('names a wrong word while the phrase is typed', () => {
  open('MNEMONIC');
  type('mnemonic', 'test tset ju');
  expect(app.banner.mock.lastCall?.[0]()).toMatchObject({ message: expect.stringContaining('tset') });
});

it('imports at a path that the user has typed, unless it is none', async () => {
  open('MNEMONIC');
  fillIn('mnemonic', PHRASE);
  press('advancedMode');
  press('path');
  fireEvent.click(screen.getByText('custom_path'));
  await wait(500);
  type('pathInput', "m/44'/60'/x'/0/1");
  press('submit');
  await expectAlert('invalid_mnemonic_path');
  type('pathInput', "m/44'/60'/0'/0/1");
  // What the closed section holds still counts, so it has to show again.
  press('advancedMode');
  press('advancedMode');
  expect(screen.getByTestId('pathInput')).toHaveProperty('value', "m/44'/60'/0'/0/1");
  press('submit');
  await untilImported('0x70997970C51812dc3A010C7d01b50e0d17dc79C8');
});

it('imports a keystore once, after telling what is wrong', async () => {
  const account = { address: ADDRESS, privateKey: `0x${HEX}` };
  const keystore = encryptKeystoreJsonSync(account, 'pw', { scrypt: { N: 2 } });
  open('KEYSTORE');
  const refused = [
    ['{"address":"0x1"}', 'pw', 'invalid_keystore'],
    [keystore, 'p'.repeat(129), 'invalid_password_length'],
    [keystore, 'no', 'password_incorrect'],
  ] as const;
  for (const [text, password, message] of refused) {
    type('keystore', text);
    type('password', password);
    press('keystoreSubmit');
    await expectAlert(message);
  }
  type('keystore', ` ${keystore}\n`);
  type('password', 'pw');
  press('keystoreSubmit');
  press('keystoreSubmit');
  await untilImported(ADDRESS);
  press('keystoreSubmit');
  await wait(2000);
  expect(app.alert).not.toHaveBeenCalled();
  expect(app.track.mock.calls.map(([, { type: kind, is_success }]) => [kind, is_success])).toEqual([
    ['keystore', true],
  ]);
});
