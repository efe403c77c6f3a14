/*
 * Checks what the analytics functions hand to the client, using a mock that records its calls in a
 * shared array. The mocks read the hoisted state when called, so a test changes wallet, token or
 * salt by assigning to it. Only the array is emptied between tests: the other fields, and the user
 * id remembered inside the analytics module, carry over, so the tests depend on their order.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { WalletRecord } from '@/store/models/types';
import { analytics, encryptAddress, encryptIdentifier, trackScreenView } from './analytics';

/**
 * Hoisted because vi.mock factories run before the module's ordinary constants exist.
 */
const app = vi.hoisted(() => ({
  wallet: undefined as Partial<WalletRecord> | undefined,
  deviceToken: 'first',
  salt: 'one',
  events: [] as unknown[][],
}));

vi.mock('@/store/wallets/walletSelectors', () => ({ selectCurrentWallet: () => app.wallet }));
vi.mock('@/base/device', () => ({
  getDeviceToken: () => app.deviceToken,
  getReadableVersion: () => '2.13.0.1',
}));
vi.mock('@/base/buildConfig', async (load) => ({
  ...(await load<object>()),
  // A getter, so that a salt assigned later in a test takes effect; a plain property would stay at
  // 'one'.
  get ANALYTICS_ADDRESS_SALT() {
    return app.salt;
  },
  ANALYTICS_IDENTIFIER_SALT: 'two',
}));
vi.mock('@/platform/analyticsClient', () => ({
  analyticsClient: {
    setUserId: (id: string) => app.events.push(['user', id]),
    logEvent: async (name: string, params: object) => {
      app.events.push([name, params]);
      // Fails after recording, so the tests that call track also run through its swallowed
      // rejection.
      throw new Error('service down');
    },
    logScreenView: async (screen: object) => app.events.push(['screen', screen]),
  },
}));

const ADDRESS = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';

beforeEach(() => {
  app.events.length = 0;
});

it('names the user by the device token of the moment', async () => {
  await trackScreenView('Home', 'Home');
  app.deviceToken = 'settled';
  await trackScreenView('Home', 'Home');
  await trackScreenView('Home', 'Home');
  expect(app.events.filter(([name]) => name === 'user')).toEqual([
    ['user', 'first'],
    ['user', 'settled'],
  ]);
});

it.each([
  ['transfer_send_next$error', 'transfer_send_next_error', { actionType: 'click' }],
  ['wallet_manage_add_identity_wallet_success', 'wallet_manage_add_identity_wallet_succes', {}],
  ['market-detail page.é', 'marketdetailpage', {}],
])('sends %s as %s', (name, sent, added) => {
  app.wallet = { id: 'no such wallet' };
  analytics.track(name, { symbol: 'ETH', wallet_address: 'own' });
  // No 'user' entry is expected, since the first test already made 'settled' the known token. The
  // caller's 'own' address loses to the wallet's empty one.
  expect(app.events).toEqual([
    [
      sent,
      { symbol: 'ETH', wallet_address: '', wallet_type: '', app_readable_version: '2.13.0.1', ...added },
    ],
  ]);
});

it('tells the wallet by a digest that ignores letter case', () => {
  app.wallet = { address: ADDRESS.toLowerCase(), chainType: 'ETHEREUM' };
  analytics.track('scan_result');
  const digest = encryptAddress(ADDRESS, 'ETHEREUM');
  expect(digest).toMatch(/^[0-9a-f]{64}$/);
  expect(app.events[0]?.[1]).toMatchObject({ wallet_address: digest, wallet_type: 'ETHEREUM' });
  expect(encryptIdentifier(ADDRESS)).not.toBe(digest);
  app.salt = '';
  expect(encryptAddress(ADDRESS, 'ETHEREUM')).toBe('');
});
