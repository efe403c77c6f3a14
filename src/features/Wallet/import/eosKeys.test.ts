import { beforeEach, expect, it, vi } from 'vitest';
import { startScreenStore } from '@/features/Identity/testScreen';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE, testKeyStore } from '@/native/keyStore/testKeyStore';
import { dispatch } from '@/store/storeAccessor';
import { HW_EOS_DEFAULT_PATH } from '@/store/wallets/paths';
import { createEosPendingAccount, updateWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { MAX_WALLET_NUM_FOR_IMPORT } from '@/wallet/accounts/identityWallets';
import { recordWallet } from '../recordWallet';
import { fromMnemonic, fromPrivateKey, importAccount } from './eosKeys';
import { NO_ROOM } from './replaceWallet';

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
const KEYS = [
  '5KQwrPbwdL6PhXujxW37FSSQZ1JiwsST4cqQzDeyXtP79zkvFD3',
  '5HpHagT65TZzG1PH3CSu63k8DbpvD8s5ip4nEB3kEsreAnchuDf',
].map(fromPrivateKey);
const secrets = { password: PASSWORD, passwordHint: '' };

async function take(name: string, password = PASSWORD, secret = key) {
  const wallet = await importAccount(
    secret,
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
  app.showAlert.mockReset();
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

it('an account takes several keys, and tells what another password would take away', async () => {
  const answer = (place: number) =>
    app.showAlert.mockImplementationOnce((_title, _message, buttons) => buttons[place].onPress());
  const [first, second] = KEYS;
  await take('alice', PASSWORD, first);
  dispatch(updateWallet({ id: selectAllWallets()[0]?.id ?? '', name: 'Savings' }));
  answer(1);
  await take('alice', PASSWORD, second);
  answer(0);
  await take('alice', 'another password', first);
  answer(0);
  await take('alice', PASSWORD, key);
  expect(app.showAlert.mock.calls.map(([, message]) => message)).toEqual([
    'wallet_exists\n\nimport_sets_password',
    'wallet_exists\n\nimport_deletes_key',
    'wallet_exists\n\nimport_deletes_key',
  ]);
  const [alice, ...others] = selectAllWallets();
  expect(others).toEqual([]);
  expect(alice?.name).toBe('Savings');
  const pairs = await legacyKeyStore.exportPrivateKey({ id: alice?.fileId ?? '', password: PASSWORD });
  expect(pairs).toHaveLength(2);
});

it('whoever has as many accounts as there may be can import each again, but no further one', async () => {
  await take('alice');
  for (let number = 1; number < MAX_WALLET_NUM_FOR_IMPORT; number += 1) {
    recordWallet({ chainType: 'EOS', address: `other${number}`, source: 'WIF' });
  }
  await expect(take('bob')).rejects.toThrow(NO_ROOM);
  expect(app.showAlert).toHaveBeenCalledExactlyOnceWith('', 'over_$chainType_wallet_limit EOS');
  app.showAlert.mockImplementationOnce((_title, _message, [, confirm]) => confirm.onPress());
  expect(await take('alice', 'another password')).toMatchObject({ address: 'alice' });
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
