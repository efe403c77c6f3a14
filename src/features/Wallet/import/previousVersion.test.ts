import { deflateSync } from 'node:zlib';
import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { isExistWalletAddress } from './importParams';
import * as migration from './previousVersion';

const app = vi.hoisted(() => ({
  navigate: vi.fn(),
  popToTop: vi.fn(),
  alert: vi.fn(),
  dispatch: vi.fn(),
  importKeystore: vi.fn(),
  removeWallet: vi.fn(async () => {}),
  syncDevice: vi.fn(async () => {}),
}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/store/storeAccessor', () => ({ dispatch: app.dispatch }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: app.syncDevice } }));
vi.mock('@/native/bridges/legacy', () => ({
  legacyKeyStore: {
    tryImportWalletFromUnknownKeystore: app.importKeystore,
    removeWallet: app.removeWallet,
  },
}));
vi.mock('@/wallet/accounts/identityWallets', () => ({
  randomName: () => 'ETH-1',
  isStoreInUse: () => false,
}));
vi.mock('@/store/wallets/sources', () => ({
  getExportMode: () => 'KEYSTORE',
  isWatchingWallet: (source: string) => source === 'WATCHING',
}));
vi.mock('@/store/networks/networkSelectors', () => ({
  selectDefaultNetworkByEnv: () => ({ id: 'mainnet' }),
}));
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectIdentity: () => ({ identifier: 'me' }),
  selectWalletsByChain: () => [{ address: ALICE }, { address: BOB, source: 'WATCHING' }],
}));

const ALICE = '0x00000000219ab540356cBB839Cbe05303d7705Fa';
const BOB = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';
const PREFIX = 'velmorav2://migration?';

const keystore = { address: BOB, ksData: { path: { encPrivKeys: { [ALICE.slice(2).toLowerCase()]: {} } } } };
const names = [{ name: 'Tea &ws=[ money', address: ALICE }];
const payload = encodeURI(`ks=${JSON.stringify([keystore])}&ws=${JSON.stringify(names)}`);
const data = { keystoreList: [keystore], nameAddressList: names };

beforeEach(() => vi.clearAllMocks());

describe('a scanned code', () => {
  test.each([
    ['compressed', deflateSync(payload)],
    ['plain', Buffer.from(payload)],
  ])('opens the import with its %s payload', (_, bytes) => {
    migration.handleMigrateFromQR(PREFIX + bytes.toString('base64'));
    expect(app.navigate).toHaveBeenCalledWith({
      screen: 'V1Migration',
      passProps: { scheme: PREFIX + payload },
    });
    expect(migration.decodeDataFromScheme(PREFIX + payload)).toEqual(data);
  });

  it('that swells beyond all measure is not unpacked', () => {
    const bomb = deflateSync(Buffer.alloc(50_000_000));
    migration.handleMigrateFromQR(PREFIX + bomb.toString('base64'));
    const [{ passProps }] = app.navigate.mock.calls[0] as [{ passProps: { scheme: string } }];
    expect(passProps.scheme.length).toBeLessThan(100_000);
  });
});

test.each([
  '',
  '%',
  'ks=[]&ws=[]',
  'ks=[1]&ws=[null]',
  'ks=[{}]&ws=[{"name":{},"address":"0x1"}]',
  'ks={}',
  payload.slice(0, -1),
])('a payload that can not be read is told: "%s"', (text) => {
  expect(migration.decodeDataFromScheme(PREFIX + text)).toBeUndefined();
  const [, message, [button]] = app.alert.mock.calls[0] as [null, string, [{ onPress: () => void }]];
  expect(message).toBe('v1_migration_wallet_data_decode_error');
  button.onPress();
  expect(app.popToTop).toHaveBeenCalled();
});

test('keystores, names and wallets are matched by address', () => {
  const { getAddressFromV1Keystore: addressOf, getInValidKeystoreListMsg: check } = migration;
  const lower = ALICE.toLowerCase();
  expect([addressOf(keystore), addressOf({ address: BOB.slice(2) }), addressOf({})]).toEqual([
    lower,
    BOB,
    '',
  ]);
  expect([migration.getV1WalletName(names, lower), migration.getV1WalletName(names, BOB)]).toEqual([
    names[0]?.name,
    'ETH-1',
  ]);
  expect(migration.getV1WalletAddress(names, lower)).toBe(ALICE);
  expect([isExistWalletAddress(lower), isExistWalletAddress(BOB)]).toEqual([true, false]);
  expect([check([keystore], names), check([], names), check([{ address: BOB }], names)]).toEqual([
    '',
    'v1_migration_wallet_num_invalid',
    `v1_migration_wallet_$addr_invalid ${BOB}`,
  ]);
});

describe('the import', () => {
  const request = { name: 'Tea', keystore, password: 'secret' };

  it('adds the wallet and makes it the current one', async () => {
    app.importKeystore.mockResolvedValue({
      id: 'file',
      address: ALICE,
      chainType: 'ETHEREUM',
      source: 'KEYSTORE',
    });
    const wallet = await migration.importWalletFromV1(request);
    expect(wallet).toMatchObject({
      fileId: 'file',
      exportMode: 'KEYSTORE',
      name: 'Tea',
      meta: 'v1Migration',
    });
    expect(app.importKeystore).toHaveBeenCalledWith({
      keystore: JSON.stringify(keystore),
      password: 'secret',
    });
    expect(app.dispatch.mock.calls.map(([{ type, payload: value }]) => [type, value])).toEqual([
      [
        'CREATE_WALLET',
        [expect.objectContaining({ address: ALICE, networkConfig: { currentId: 'mainnet' } })],
      ],
      ['SWITCH_CURRENT_WALLET', `ETHEREUM-${ALICE}`],
    ]);
    expect(app.syncDevice).toHaveBeenCalled();
  });

  it('refuses a keystore of another address', async () => {
    app.importKeystore.mockResolvedValue({ id: 'file', address: BOB, chainType: 'ETHEREUM' });
    await expect(migration.importWalletFromV1(request)).rejects.toThrow('v1_migration_import_error');
    expect(app.dispatch).not.toHaveBeenCalled();
    expect(app.removeWallet).toHaveBeenCalledWith({ id: 'file', password: 'secret' });
  });
});
