import { act } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { toMigrate } from '@/features/Wallet/manage/toMigrate';
import type { WalletRecord } from '@/store/models/types';
import { fitPicture } from './NotificationPopup';
import { shouldOfferVersion } from './versionOffer';

const app = vi.hoisted(() => ({
  passwordPrompt: vi.fn(),
  navigateWithoutThrottle: vi.fn(),
  dispatch: vi.fn(),
  migrateEOSDerivingToMnemonicPath: vi.fn(),
}));
vi.mock('@/ui/dialog/showPrompt', () => app);
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));
vi.mock('@/store/storeAccessor', async (load) => ({ ...(await load<object>()), dispatch: app.dispatch }));
vi.mock('@/native/bridges/legacy', () => ({ legacyKeyStore: app }));
vi.mock('@/store/wallets/walletActions', () => ({ updateWallet: (fields: object) => fields }));

const DAY = 86_400;
const NOW = 1_700_000_000_000;
const skips = (secondsAgo: number) => ({
  '2.10.0': { version: '2.10.0', lastTimestamp: NOW - secondsAgo * 1000 },
});

test.each([
  ['alerted', true, { alert: true }, {}],
  ['not alerted', false, {}, {}],
  ['asked for', true, {}, { isPassive: true }],
  ['the same', false, { version: '2.9.8', forceUpdate: true }, { isPassive: true }],
  ['put off today', false, { alert: true, checkFrequency: DAY }, { skips: skips(DAY - 1) }],
  ['put off yesterday', true, { alert: true, checkFrequency: DAY }, { skips: skips(DAY) }],
  ['put off for good', false, { alert: true }, { skips: skips(DAY * 900) }],
  ['needed, and put off before this start', true, { forceUpdate: true }, { skips: skips(61) }],
  ['needed, but put off since', false, { forceUpdate: true }, { skips: skips(60) }],
  ['needed, put off since, and asked for', true, { forceUpdate: true }, { skips: skips(1), isPassive: true }],
])('a version that is %s is offered: %s', (_, isOffered, latest, circumstances) => {
  const usual = { appVersion: '2.9.8', isPassive: false, skips: {}, now: NOW, startedAt: NOW - 60_000 };
  const offered = shouldOfferVersion({ version: '2.10.0', ...latest }, { ...usual, ...circumstances });
  expect(offered).toBe(isOffered);
});

test.each([
  [
    { width: 1000, height: 4000 },
    { width: 151.75, height: 607 },
  ],
  [
    { width: 1000, height: 500 },
    { width: 295, height: 147.5 },
  ],
])('fits a picture of %o into the window', (picture, size) => {
  expect(fitPicture(picture, { width: 375, height: 667 })).toEqual(size);
});

test('the upgrade of EOS keys leaves the account its name', async () => {
  const wallet = {
    ...{ id: 'EOS-velmora12345', chainType: 'EOS', address: 'velmora12345', fileId: 'file' },
    source: 'NEW_IDENTITY',
  } as WalletRecord;
  const publicKeys = [{ publicKey: 'EOS7', derivedMode: 'PATH_DIRECTLY' }];
  app.migrateEOSDerivingToMnemonicPath.mockResolvedValue({ id: 'file', address: '', publicKeys });
  toMigrate(wallet);
  await act(async () => app.passwordPrompt.mock.lastCall?.[2]('password'));
  expect(app.dispatch).toHaveBeenCalledWith({ id: wallet.id, address: wallet.address, publicKeys });
  const target = { screen: 'EosMigrateAccount', passProps: { wallet: { ...wallet, publicKeys } } };
  expect(app.navigateWithoutThrottle).toHaveBeenCalledWith(target);
});
