/*
 * Runs the real store, gate, queue, connection and wallet code against a simulated device. The
 * native module is replaced by a thin layer that forwards calls to the bridge of app.device, while
 * dialogs, navigation and push are stubs. Tests steer the outcome by changing the device's state
 * or applets and then look at the store, the stubs or the returned value. A new store and device
 * are made before each test, so the starting point is a finished device owned by this phone.
 */
import { DeviceEventEmitter } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { decodeFromCAIP2 } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { eventBus } from '@/base/eventBus';
import type { NetworkRecord } from '@/store/models/types';
import { networks } from '@/store/networks/builtIn';
import { dispatch } from '@/store/storeAccessor';
import { createTorvi, createWallet } from '@/store/wallets/walletActions';
import {
  selectAllWallets,
  selectCurrentWallet,
  selectEosPendingAccounts,
  selectTorvis,
} from '@/store/wallets/walletSelectors';
import { isDeviceAtWork } from '@/wallet/hardware/device';
import * as torvi from '@/wallet/hardware/torvi';
import { type LocalDevice, makeDevice } from '../../../local/device/device';
import { isAppletInstallSupported, isAppletUpdateSupported, sortApplets } from './applets';
import { bindingCodes } from './bindingCodes';
import { getLifecycle, handleConnect } from './connection';
import { deviceQueue } from './deviceQueue';
import { type Account, createWallets, getWallet } from './deviceWallets';
import { connectWithCheck } from './gate';
import { unbindDevice } from './unbind';

/**
 * The name under which this phone talks to the simulated device. An owner equal to it means bound
 * here, another text means bound elsewhere, and an empty one means unbound.
 */
const PHONE = 'this phone';

/**
 * Hoisted because vitest moves the vi.mock calls above the imports, where an ordinary constant
 * would not be initialised yet. The device itself is filled in by beforeEach.
 */
const app = vi.hoisted(() => ({
  device: undefined as unknown as LocalDevice,
  showAlert: vi.fn(),
  showBottomConfirm: vi.fn(),
  restartApp: vi.fn(),
  navigate: vi.fn(),
}));
vi.mock('@/native', () => ({
  // The functions read app.device when they are called, so they reach the device of the running
  // test although the mock is set up once.
  nativeModule: () => ({
    initBluetooth: async () => {},
    startScan: async () => {},
    connect: async (options: { torviAddress: string }) =>
      app.device.bridge.connect(PHONE, options.torviAddress),
    isTorviConnected: async (options: { torviAddress: string }) =>
      app.device.bridge.isConnected(PHONE, options.torviAddress),
    disconnect: async () => app.device.bridge.disconnect(PHONE),
    callTorviApi: (message: string) => app.device.bridge.call(PHONE, message),
  }),
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.showAlert }));
vi.mock('@/ui/dialog/showBottomConfirm', () => ({ showBottomConfirm: app.showBottomConfirm }));
vi.mock('./BackToHomeModal', () => ({ BackToHomeModal: () => {} }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { restartApp: app.restartApp, navigateWithoutThrottle: app.navigate },
}));

/**
 * A function, since app.device does not exist before beforeEach has run.
 */
const getDevice = () => ({ id: app.device.address, name: 'Torvi' });

beforeEach(async () => {
  vi.clearAllMocks();
  startStore(
    networks.map((network) => {
      // The id and chainId of a record both come from its CAIP-2 name: 'eip155:1' is the id, and
      // the part after the colon gives the chain id.
      const place = { id: network.caip2, chainId: decodeFromCAIP2(network.caip2)?.chainId };
      return { ...network, ...place } as NetworkRecord;
    }),
  );
  app.device = makeDevice();
  // The cases below override these defaults, so a case with an empty state object stands for a
  // device that is set up.
  Object.assign(app.device.state, { lifeTime: 'life_time_wallet_ready', owner: PHONE });
  app.device.install('TRV', 'Ethereum');
});

// The last case fixes an order of checks: a waiting applet is reported before the binding is
// looked at, hence 'update' and not 'bound_other'. A fresh device skips the applet check, and its
// owner alone decides between 'unbound' and 'inactivated'.
test.each<[string, object, string]>([
  ['a fresh device', { lifeTime: 'life_time_device_inited', owner: '' }, 'unbound'],
  ['a fresh device of this phone', { lifeTime: 'life_time_device_inited' }, 'inactivated'],
  ['one without a wallet', { lifeTime: 'life_time_device_activated' }, 'activated'],
  ['one that is set up', {}, 'ready'],
  ['one of another phone', { owner: 'another phone' }, 'bound_other'],
  [
    'one with a waiting applet, whosever it is',
    { owner: 'another phone', applets: { Ethereum: { installed: '1', latest: '2' } } },
    'update',
  ],
])('%s tells what it needs next', async (_name, state, expected) => {
  Object.assign(app.device.state, state);
  await handleConnect(getDevice());
  expect(await getLifecycle()).toBe(expected);
});

// The columns are mode, installed version, latest version, and whether update and install are
// expected. Mode 'none' blocks an update from '1' to '2', an empty mode lets the versions decide,
// and 'UPDATE' is enough even with equal versions. 'Install' with no installed version satisfies
// both rules.
test.each([
  ['none', '1', '2', false, false],
  ['', '1', '2', true, false],
  ['', '2', '2', false, false],
  ['UPDATE', '2', '2', true, false],
  ['Install', '', '2', true, true],
])('mode "%s" with versions "%s" and "%s"', (installMode, installedVersion, latestVersion, update, isNew) => {
  const applet = {
    name: 'Ethereum',
    logo: '',
    lastUpdated: '',
    installMode,
    installedVersion,
    latestVersion,
  };
  expect([isAppletUpdateSupported(applet), isAppletInstallSupported(applet)]).toEqual([update, isNew]);
  // 'Ether' is the beginning of a known name and must still be refused, which shows that names are
  // matched whole.
  const unknown = { ...applet, name: 'Ether' };
  expect([isAppletUpdateSupported(unknown), isAppletInstallSupported(unknown)]).toEqual([false, false]);
  expect(sortApplets([applet, { ...applet, name: 'TRV' }]).map(({ name }) => name)).toEqual([
    'TRV',
    'Ethereum',
  ]);
});

/**
 * The applets in old get a newer release, and state overrides the device defaults. A case with
 * neither isReady nor prompt expects a refusal, told by one alert.
 */
interface GateCase {
  old?: string[];
  state?: object;
  chainType?: ChainType;
  isReady?: boolean;
  prompt?: string;
}

test.each<[string, GateCase]>([
  ['lets an update of another chain wait', { old: ['Bitcoin'], chainType: 'ETHEREUM', isReady: true }],
  [
    'asks for the update of its chain',
    { old: ['Bitcoin'], chainType: 'BITCOIN', prompt: 'found_renewable_$applets Bitcoin' },
  ],
  ['asks for any update without a chain', { old: ['Bitcoin'], prompt: 'found_renewable_$applets Bitcoin' }],
  [
    'needs the connection applet',
    { old: ['TRV'], chainType: 'ETHEREUM', prompt: 'found_renewable_$applets TRV' },
  ],
  [
    'names three applets at most',
    {
      old: ['Ethereum', 'TRV', 'Bitcoin', 'Cosmos'],
      prompt: 'found_renewable_$applets Ethereum、TRV、Bitcoin...',
    },
  ],
  ['asks for a newer app alone', { old: ['TRV'], state: { sdkMode: 'Update' }, prompt: 'please_update_sdk' }],
  ['refuses a device of another phone', { old: ['TRV'], state: { owner: 'another phone' } }],
])('the gate %s', async (_name, { old = [], state, chainType, isReady = false, prompt }) => {
  // The gate shows its prompt with a delay after it has answered. Fake timers let the test see
  // that nothing is shown at first and that the prompt is there 2000 ms later.
  vi.useFakeTimers();
  try {
    app.device.install(...old);
    // Releasing 1.1.0 after the install leaves the installed version behind, which makes the
    // applet one that waits for an update.
    for (const name of old) app.device.release(name, '1.1.0');
    Object.assign(app.device.state, state);
    expect(await connectWithCheck(getDevice(), chainType)).toBe(isReady);
    expect(app.showBottomConfirm).not.toHaveBeenCalled();
    vi.advanceTimersByTime(2000);
    // Comparing the whole list of messages also catches a second prompt, such as one for TRV next
    // to 'please_update_sdk'.
    expect(app.showBottomConfirm.mock.calls.map(([{ message }]) => message)).toEqual(prompt ? [prompt] : []);
    expect(app.showAlert).toHaveBeenCalledTimes(isReady || prompt ? 0 : 1);
  } finally {
    vi.useRealTimers();
  }
});

// These failures reject, unlike a refusal, which resolves to false after an alert. The caller has
// to handle both.
test.each([
  ['out of reach', { isInReach: false }, 'torvi_ble_find_device_failed'],
  ['away from its home page', { isInMenu: true }, 'torvi_in_menu_page'],
])('the gate hands on what a device %s fails with', async (_name, state, text) => {
  Object.assign(app.device.state, state);
  await expect(connectWithCheck(getDevice())).rejects.toThrow(text);
  await expect(connectWithCheck(undefined)).rejects.toThrow('please_connect_torvi_first');
});

test('a device that never answers holds up nobody once its connection has ended', async () => {
  await connectWithCheck(getDevice());
  // Just the next call hangs; later ones reach the simulated device again.
  vi.spyOn(app.device.bridge, 'call').mockReturnValueOnce(new Promise(() => {}));
  const hanging = deviceQueue.run(() => torvi.getBatteryPower());
  const next = deviceQueue.run(async () => 'next');
  // The event must not be sent before the call is under way, or there would be nothing pending for
  // it to end.
  await vi.waitFor(() => expect(isDeviceAtWork()).toBe(true));
  DeviceEventEmitter.emit('torvi_disconnected');
  await expect(hanging).rejects.toThrow('torvi_disconnected');
  // The array is evaluated from left to right, so the busy flag is read after the second piece of
  // work has finished.
  expect([await next, isDeviceAtWork()]).toEqual(['next', false]);
});

test('a lost device can be removed though nothing answers for it', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  dispatch(createTorvi(getDevice()));
  // The disconnect never settles, so the removal has to stop waiting by itself.
  vi.spyOn(app.device.bridge, 'disconnect').mockReturnValue(new Promise(() => {}) as never);
  const removal = unbindDevice(getDevice().id);
  // The removal is not awaited before this line, because its timeout runs on the fake clock and
  // would never fire. The async variant also lets promise callbacks run between timers.
  await vi.advanceTimersByTimeAsync(5000);
  await removal;
  expect(selectTorvis()).toEqual([]);
  vi.useRealTimers();
});

// EOS is judged by its public keys and the other chains by their address. The cases cover empty
// values, text that is no address or key, and an address in the format of another chain.
test.each<[ChainType, object]>([
  ['ETHEREUM', { address: 'constructor' }],
  ['ETHEREUM', { address: '' }],
  ['BITCOIN', { address: '0x00000000219ab540356cBB839Cbe05303d7705Fa' }],
  ['EOS', { publicKeys: [] }],
  ['EOS', { publicKeys: [{ path: '', derivedMode: '', publicKey: 'constructor' }] }],
])('an account on %s is none with %j', async (chainType, fields) => {
  app.device.install('Bitcoin', 'EOS');
  await connectWithCheck(getDevice());
  const read = vi
    .spyOn(torvi, 'getWallet')
    .mockResolvedValue({ chainType, address: '', source: 'TORVI', ...fields });
  await expect(getWallet(getDevice().id, chainType)).rejects.toThrow('unexpected_error_occurred');
  // The spy sits on the shared module, and clearAllMocks does not take it off, so the next test
  // would otherwise read this false account.
  read.mockRestore();
});

test('accounts that are new to the phone become wallets, and go with their device', async () => {
  const { id } = getDevice();
  app.device.install('Bitcoin', 'EOS', 'Tezos', 'Polkadot', 'Nervos');
  dispatch(createTorvi(getDevice()));
  await bindingCodes.set(id, 'ABCDEFGH');
  await connectWithCheck(getDevice());
  // The order matters, as accounts are picked by index below: 1 is EOS, 2 is ETHEREUM and 3 is
  // TEZOS.
  const chains = ['BITCOIN', 'EOS', 'ETHEREUM', 'TEZOS', 'POLKADOT', 'NERVOS'] as const;
  const accounts: Account[] = [];
  for (const chainType of chains) accounts.push(await getWallet(id, chainType));

  // The slice holds the EOS account alone, which becomes a pending account and not a wallet.
  createWallets(id, accounts.slice(1, 2));
  expect([selectAllWallets().length, selectEosPendingAccounts().length]).toEqual([0, 1]);
  // One that is only watched gives way, one whose key the phone holds stays.
  const keep = (account: Account | undefined, source: string) => {
    const { chainType, address } = account as Account;
    // The source doubles as fileId, which is why the kept TEZOS wallet shows 'NEW_MNEMONIC' twice
    // in the list below.
    dispatch(createWallet({ wallet: { chainType, address, source, fileId: source }, network: { id: '' } }));
  };
  keep(accounts[2], 'WATCHING');
  keep(accounts[3], 'NEW_MNEMONIC');
  createWallets(id, accounts);
  // The watched ETHEREUM wallet is replaced by the device's own, TEZOS is left as it was, and the
  // three new wallets follow in the order of the accounts.
  expect(selectAllWallets().map(({ chainType, source, fileId }) => [chainType, source, fileId])).toEqual([
    ['ETHEREUM', 'TORVI', id],
    ['TEZOS', 'NEW_MNEMONIC', 'NEW_MNEMONIC'],
    ...['BITCOIN', 'POLKADOT', 'NERVOS'].map((chainType) => [chainType, 'TORVI', id]),
  ]);
  expect(selectCurrentWallet().chainType).toBe('ETHEREUM');
  expect(selectEosPendingAccounts()).toHaveLength(1);
  // With nothing left to add, the same accounts are reported as existing.
  expect(() => createWallets(id, accounts)).toThrow('wallet_exists');

  // The device was given to another phone, and no longer answers; the user lets it go.
  vi.spyOn(app.device.bridge, 'disconnect').mockImplementation(() => {
    throw new Error('torvi_ble_find_device_failed');
  });
  const onDeleted = vi.fn();
  eventBus.once('wallet/deleted', onDeleted);
  app.device.state.owner = 'another phone';
  expect(await connectWithCheck(getDevice())).toBe(false);
  // The third argument of the alert holds its buttons, and the last of them lets the device go.
  app.showAlert.mock.lastCall?.[2].at(-1).onPress();
  // The work behind the button is not awaited by the press, so the test waits for the navigation
  // before it looks at the store.
  await vi.waitFor(() => expect(app.navigate).toHaveBeenCalledWith({ screen: 'HardWalletSearchDevice' }));
  expect(selectAllWallets().map(({ chainType }) => chainType)).toEqual(['TEZOS']);
  expect([selectTorvis(), selectEosPendingAccounts()]).toEqual([[], []]);
  expect(await bindingCodes.get(id)).toBeNull();
  // The listener was added with once, so it hears the first deletion, that of the ETHEREUM wallet.
  expect(onDeleted).toHaveBeenCalledWith(accounts[2]?.address);
});
