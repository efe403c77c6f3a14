/*
 * Renders the search, install and manage screens over a Torvi module made of stubs, which by
 * default describe a connected, bound and finished device. The tests choose what checkUpdate
 * offers, send native events through DeviceEventEmitter, and hold some promises open to look at a
 * screen in the middle of its work. Results are read from the rendered rows, the alerts and the
 * calls that reached the stubs.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { DeviceEventEmitter } from 'react-native';
import { Provider } from 'react-redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { renderScreen, startScreenStore } from '@/features/Identity/testScreen';
import { dispatch } from '@/store/storeAccessor';
import { createWallet } from '@/store/wallets/walletActions';
import { HardWalletAppletManage } from './HardWalletAppletManage';
import { HardWalletSearchDevice } from './HardWalletSearchDevice';
import { AppletInstallStep } from './SetupFlow/AppletInstallStep';

/**
 * Hoisted for the mock factories below, which vitest runs before the rest of the module.
 */
const app = vi.hoisted(() => ({
  showAlert: vi.fn(),
  navigate: vi.fn(),
  torvi: {
    initBluetooth: vi.fn(async () => {}),
    startScan: vi.fn(async () => {}),
    stopScan: vi.fn(async () => {}),
    isTorviConnected: vi.fn(async () => true),
    connect: vi.fn(async () => true),
    bindCheck: vi.fn(async () => 'bound_this'),
    checkDevice: vi.fn(async () => {}),
    getLifeTime: vi.fn(async () => ({ status: 'life_time_wallet_ready' })),
    checkUpdate: vi.fn<() => Promise<object>>(),
    downloadApp: vi.fn<(name: string) => Promise<{ addressRegisterList: string[] }>>(),
    updateApp: vi.fn<(name: string) => Promise<{ addressRegisterList: string[] }>>(),
    getWallet: vi.fn(),
    setWalletAddress: vi.fn(async () => {}),
  },
}));
// The stubs replace the whole module, so a function that the screens newly import from it has to
// be added to app.torvi.
vi.mock('@/wallet/hardware/torvi', () => app.torvi);
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.showAlert }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigateWithoutThrottle: app.navigate, pop: vi.fn(), execDelayTaskSoon: vi.fn() },
}));

const device = { id: 'AA:BB', name: 'Torvi' };
const ADDRESS = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';

/**
 * Without versions given the applet is up to date, with '1' on both sides.
 */
const applet = (name: string, installMode: string, installedVersion = '1', latestVersion = '1') => ({
  ...{ name, installMode, installedVersion, latestVersion },
  ...{ logo: '', lastUpdated: '' },
});
/**
 * Called without applets it describes a device for which nothing waits.
 */
const offer = (...availableAppList: object[]) => ({ sdkMode: 'none', status: '', availableAppList });

/**
 * The fileId ties the wallet to the device 'AA:BB', which makes that device count as bound.
 */
const addWallet = () =>
  dispatch(
    createWallet({
      wallet: { chainType: 'ETHEREUM', address: ADDRESS, source: 'TORVI', fileId: device.id },
      network: { id: 'eip155:1' },
    }),
  );

beforeEach(() => {
  vi.clearAllMocks();
  // Both stubs are declared without an answer, and a bare one would return undefined where the
  // code expects a promise of an object.
  app.torvi.downloadApp.mockResolvedValue({ addressRegisterList: [] });
  app.torvi.updateApp.mockResolvedValue({ addressRegisterList: [] });
});

test('searches in turns until a device is chosen, and never after it has closed', async () => {
  vi.useFakeTimers();
  try {
    // Timers are advanced inside act so that the state changes they cause are rendered before the
    // next expectation.
    const wait = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));
    const emit = (event: string, payload?: object) => act(() => void DeviceEventEmitter.emit(event, payload));
    const store = startScreenStore();
    const { unmount } = render(
      <Provider store={store}>
        <HardWalletSearchDevice />
      </Provider>,
    );
    // The two waits pin the start of the first search to 2000 ms: nothing at 1999, one scan a
    // millisecond later.
    await wait(1999);
    expect(app.torvi.startScan).not.toHaveBeenCalled();
    await wait(1);
    expect(app.torvi.startScan).toHaveBeenCalledTimes(1);

    // Three events carry two addresses, so the repeated 'AA:BB' must not add a row. The first
    // device found is selected by itself.
    for (const address of ['AA:BB', 'CC:DD', 'AA:BB']) emit('torvi_found', { address, name: address });
    const found = screen.getAllByTestId('foundDevice');
    expect(found.map((row) => row.getAttribute('aria-checked'))).toEqual(['true', 'false']);

    act(() => void addWallet());
    fireEvent.click(screen.getByTestId('connectDevice'));
    expect(app.showAlert).toHaveBeenCalledWith(null, 'hardware_has_been_bound');
    // The refusal must come before the device is touched.
    expect(app.torvi.isTorviConnected).not.toHaveBeenCalled();

    // The next search waits its turn, and a connection takes that away.
    emit('torvi_scan_finished');
    let fail = (_error: Error) => {};
    // Holding this answer open keeps the connection in progress, so the test can send events and
    // let time pass during it.
    app.torvi.checkUpdate.mockReturnValueOnce(
      new Promise((_, reject) => {
        fail = reject;
      }),
    );
    fireEvent.click(screen.getByText('CC:DD'));
    fireEvent.click(screen.getByTestId('connectDevice'));
    emit('torvi_scan_finished');
    await wait(10_000);
    // Ten seconds go by and a scan has ended, yet no new search starts while the connection is
    // going on.
    expect(app.torvi.startScan).toHaveBeenCalledTimes(1);
    fail(new Error('torvi_disconnected'));
    await wait(0);
    expect(app.showAlert).toHaveBeenLastCalledWith(null, 'torvi_disconnected');

    emit('torvi_scan_failed', {});
    expect(screen.getByText('no_hardware')).toBeTruthy();
    fireEvent.click(screen.getByTestId('retry'));
    // Closing right after the retry leaves a search that is still to come, and the unchanged count
    // of one shows that it was dropped.
    unmount();
    await wait(10_000);
    expect(app.torvi.startScan).toHaveBeenCalledTimes(1);
  } finally {
    vi.useRealTimers();
  }
});

test('applets are installed in the order of the table, and the rest again after a failure', async () => {
  const onSuccess = vi.fn();
  // The device lists Bitcoin before TRV, but TRV ranks first in the table. 'Other' is not in the
  // table and must never be installed.
  const waiting = [
    applet('Bitcoin', 'update', '1', '2'),
    applet('Other', 'install'),
    applet('TRV', 'install', '', '2'),
  ];
  app.torvi.checkUpdate.mockResolvedValue(offer(...waiting));
  // The first update fails after TRV has been downloaded, so the retry starts from a half-finished
  // state.
  app.torvi.updateApp.mockRejectedValueOnce(new Error('torvi_disconnected'));
  renderScreen(<AppletInstallStep device={device} onSuccess={onSuccess} />);
  expect(await screen.findByText('torvi_disconnected')).toBeTruthy();
  expect(app.torvi.downloadApp.mock.calls).toEqual([['TRV']]);

  // The retry is offered Bitcoin and 'Other', as TRV is done, and any later question finds nothing
  // waiting.
  app.torvi.checkUpdate.mockResolvedValueOnce(offer(...waiting.slice(0, 2))).mockResolvedValue(offer());
  fireEvent.click(screen.getByTestId('retry'));
  await vi.waitFor(() => expect(onSuccess).toHaveBeenCalledWith('ready'));
  expect(app.torvi.downloadApp).toHaveBeenCalledTimes(1);
  // Bitcoin appears twice, for the failed and the repeated try, while TRV was downloaded once.
  expect(app.torvi.updateApp.mock.calls).toEqual([['Bitcoin'], ['Bitcoin']]);
});

test('the device works on one applet after the other, and each row tells what it needs', async () => {
  const store = startScreenStore();
  addWallet();
  app.torvi.checkUpdate.mockResolvedValue(
    offer(
      applet('Tezos', 'none', '1', '2'),
      applet('TRON', 'none'),
      applet('Other', 'install'),
      applet('EOS', 'none', 'none'),
      applet('Bitcoin', 'install', '', '2'),
      applet('Ethereum', 'update', '1', '2'),
      applet('TRV', 'none'),
    ),
  );
  let finish = (_answer: { addressRegisterList: string[] }) => {};
  // The Ethereum update stays open until finish is called, which keeps Bitcoin waiting behind it.
  app.torvi.updateApp.mockReturnValueOnce(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  app.torvi.downloadApp.mockRejectedValueOnce(new Error('torvi_disconnected'));
  render(
    <Provider store={store}>
      <HardWalletAppletManage {...({ device, updateNow: true } as object)} />
    </Provider>,
  );
  await screen.findByText('applet_updating');
  const rows = screen.getAllByTestId(/^applet-/);
  // The last child of a row holds its state or action. It is read anew on each call, so the same
  // rows can be compared before and after the work.
  const read = () => rows.map((row) => row.lastElementChild?.textContent);
  // The rows follow the table: TRV, Ethereum, Bitcoin, EOS, TRON, Tezos. EOS has the version
  // 'none' and can be installed, TRON is current but has no wallet yet, and Tezos has '1' against
  // '2'. 'Other' gets no row.
  expect(read()).toEqual([
    ...['installed', 'applet_updating', 'applet_installing'],
    ...['install', 'import', 'upgrade'],
  ]);
  // Bitcoin already reads as installing, though its download must not begin before the Ethereum
  // update has ended.
  expect(app.torvi.downloadApp).not.toHaveBeenCalled();

  finish({ addressRegisterList: [] });
  await vi.waitFor(() => expect(app.showAlert).toHaveBeenCalledWith(null, 'torvi_disconnected'));
  // After the failure Bitcoin offers its install again, while the finished Ethereum update stands.
  await vi.waitFor(() => expect(read().slice(0, 3)).toEqual(['installed', 'installed', 'install']));
  expect(app.torvi.setWalletAddress).toHaveBeenCalledTimes(1);
  // The phone already has the Ethereum wallet of this device, so the account is not read from it
  // again.
  expect(app.torvi.getWallet).not.toHaveBeenCalled();
});

test('an applet is up to date also where the phone holds the key of its account', async () => {
  const store = startScreenStore();
  const wallet = { chainType: 'ETHEREUM', address: ADDRESS, source: 'MNEMONIC', fileId: 'phone' } as const;
  dispatch(createWallet({ wallet, network: { id: 'eip155:1' } }));
  app.torvi.checkUpdate.mockResolvedValue(offer(applet('Ethereum', 'update', '1', '2')));
  // The device reports the same address that the phone holds under its own mnemonic.
  app.torvi.getWallet.mockResolvedValue({ chainType: 'ETHEREUM', address: ADDRESS, source: 'TORVI' });
  render(
    <Provider store={store}>
      <HardWalletAppletManage {...({ device, updateNow: true } as object)} />
    </Provider>,
  );
  // Whoever wants the account itself is told.
  fireEvent.click(await screen.findByText('import'));
  // Comparing the complete list of alerts also proves that the update before the press raised
  // none.
  await vi.waitFor(() => expect(app.showAlert.mock.calls).toEqual([[null, 'wallet_exists']]));
});

test('without the internet nobody is sent to look for his device', async () => {
  // The message is that of a failed name lookup, so the alert must speak of the network and not of
  // the device.
  app.torvi.checkUpdate.mockRejectedValueOnce(new Error('error trying to connect: dns error: no address'));
  renderScreen(<HardWalletAppletManage {...({ device } as object)} />);
  await vi.waitFor(() =>
    expect(app.showAlert).toHaveBeenCalledWith(null, 'network_error', expect.anything()),
  );
});
