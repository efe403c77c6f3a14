/*
 * Runs importAccount against a mocked alert, key store, push service and account check, once with
 * the user refusing and once agreeing. The mocked check reports a permission held by a stranger,
 * so importAccount has to ask before it goes on. The outcome is then read from the wallet store
 * and from the calls that reached the key store.
 */
import { expect, test, vi } from 'vitest';
import { startScreenStore } from '@/features/Identity/testScreen';
import type { NetworkRecord } from '@/store/models/types';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { importAccount } from './switchAccount';

/**
 * Vitest moves the vi.mock calls above the imports, so the functions their factories use must be
 * hoisted as well.
 */
const app = vi.hoisted(() => ({ showAlert: vi.fn(), name: vi.fn(async () => {}) }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.showAlert }));
vi.mock('@/native/bridges/legacy', () => ({ legacyKeyStore: { updateEOSWalletAccountName: app.name } }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/features/Wallet/import/eosAccounts', () => ({
  handleImport: async () => ({
    result: true,
    account: { account_name: 'alice', permissions: [] },
    strangers: [{ permission: 'games', holder: 'EOS6stranger' }],
  }),
}));

test.each([
  ['no', []],
  ['yes', ['alice']],
])(
  'an account that others can use becomes a wallet only if the user has let them: %s',
  async (text, names) => {
    vi.clearAllMocks();
    startScreenStore();
    // Pressing a button settles the promise that importAccount waits for; if no button had the
    // row's text, the import would hang.
    app.showAlert.mockImplementation((_title, _message, buttons: { text: string; onPress: () => void }[]) =>
      buttons.find((button) => button.text === text)?.onPress(),
    );
    const outcome = importAccount({
      holder: { id: 'keys', chainType: 'EOS', source: 'RECOVERED_IDENTITY', fileId: 'keys' },
      item: { accountName: 'alice', isNew: true },
      network: selectDefaultNetworkByEnv('EOS') as NetworkRecord,
      isWanted: () => true,
    });
    if (text === 'no') await expect(outcome).rejects.toThrow('user_canceled');
    else await outcome;
    expect(app.showAlert.mock.lastCall?.[1]).toContain('games: EOS6stranger');
    expect(selectAllWallets().map(({ address }) => address)).toEqual(names);
    // The list of names also gives the count: 0 calls after a refusal, 1 after consent.
    expect(app.name).toHaveBeenCalledTimes(names.length);
  },
);
