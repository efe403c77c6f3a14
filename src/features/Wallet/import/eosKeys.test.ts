import { beforeEach, expect, it, vi } from 'vitest';
import { startScreenStore } from '@/features/Identity/testScreen';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE, testKeyStore } from '@/native/keyStore/testKeyStore';
import { dispatch } from '@/store/storeAccessor';
import { HW_EOS_DEFAULT_PATH } from '@/store/wallets/paths';
import { createEosPendingAccount } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { recordWallet } from '../recordWallet';
import { fromMnemonic, importAccount } from './eosKeys';

const app = vi.hoisted(() => ({
  parts: {} as Record<string, unknown>,
  showAlert: vi.fn(),
  getAccountNames: vi.fn(),
}));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.showAlert }));
vi.mock('@/chains/eos/node', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  getAccountNames: app.getAccountNames,
  getAccount: async (name: string) => ({ account_name: name, permissions: [] }),
}));

const key = fromMnemonic(PHRASE, HW_EOS_DEFAULT_PATH);
const secrets = { password: PASSWORD, passwordHint: '' };

async function take(name: string, password = PASSWORD) {
  const wallet = await importAccount(
    key,
    name,
    { ...secrets, password, passwordConfirm: password },
    () => {},
  );
  if (wallet) recordWallet(wallet);
  return wallet;
}

const storeKey = (source: string) =>
  legacyKeyStore.importWalletFromMnemonic({
    ...secrets,
    name: '',
    chainType: 'EOS',
    mnemonic: PHRASE,
    path: HW_EOS_DEFAULT_PATH,
    network: 'MAINNET',
    source,
    overwrite: false,
  });

beforeEach(() => {
  vi.clearAllMocks();
  Object.assign(app.parts, testKeyStore());
  startScreenStore();
});

it('takes one account of a phrase after the other, and asks before one is replaced', async () => {
  await take('alice');
  await take('bob', 'another password');
  expect(app.showAlert).not.toHaveBeenCalled();
  const [alice, bob] = selectAllWallets();
  await legacyKeyStore.verifyPassword({ id: alice?.fileId ?? '', password: PASSWORD });
  await legacyKeyStore.verifyPassword({ id: bob?.fileId ?? '', password: 'another password' });

  app.showAlert.mockImplementation((_title, _message, [cancel]) => cancel.onPress());
  expect(await take('alice', 'another password')).toBeUndefined();
  await legacyKeyStore.verifyPassword({ id: alice?.fileId ?? '', password: PASSWORD });
});

it('leaves keys of the identity alone that wait for their account', async () => {
  const { id } = await storeKey('NEW_IDENTITY');
  dispatch(createEosPendingAccount({ fileId: id } as never));
  expect(await take('alice')).toBeUndefined();
  expect(app.showAlert).toHaveBeenCalledExactlyOnceWith('', 'wallet_exists');
  await legacyKeyStore.verifyPassword({ id, password: PASSWORD });
});

it.each([
  ['account_name_is_not_exist', 'mnemonic_not_found_eos_account'],
  ['network_request_failed', 'network_request_failed'],
])('tells why no account was found: %s', async (failure, message) => {
  app.getAccountNames.mockRejectedValue(new Error(failure));
  await expect(key.findNames()).rejects.toThrow(message);
});
