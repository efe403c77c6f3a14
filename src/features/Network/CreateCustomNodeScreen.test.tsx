/*
 * Tests the form for custom networks against a real store and database, with only navigation and
 * alerts mocked. Before each test both are filled with the same two networks, and a wallet on the
 * system network becomes the current one. The tests never open the page of RPC settings: they take
 * the callbacks that the form passes to it and call them as that page would.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import type { AppStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import type { NetworkRecord } from '@/store/models/types';
import { selectNetworkById } from '@/store/networks/networkSelectors';
import { createNetworksDb, deleteNetworksDb, getNetworksDb } from '@/store/networks/networkStore';
import { dispatch } from '@/store/storeAccessor';
import { ALICE, BOB } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { CreateCustomNodeScreen } from './CreateCustomNodeScreen';

/**
 * Vitest moves the vi.mock calls above the imports, so the functions they use have to be created
 * by vi.hoisted to exist by then.
 */
const app = vi.hoisted(() => ({ navigate: vi.fn(), pop: vi.fn(), alert: vi.fn() }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));

/**
 * The given fields are spread last and so replace the defaults. The id also serves as name and as
 * part of the node URL, which is both the selected one and the only custom one.
 */
const makeNetwork = (id: string, chainId: number, fields: Partial<NetworkRecord> = {}): NetworkRecord => ({
  ...{ id, chainId, caip2: `eip155:${chainId}`, chainName: id, chainType: 'ETHEREUM', network: 'mainnet' },
  ...{ isSystem: false, isVisible: true, category: 'EVM', selectedRpc: `https://${id}.example` },
  ...{ rpcUrls: [], rpcUrlObjs: [], customRpcUrlObjs: [{ url: `https://${id}.example` }] },
  ...{ blockExplorers: [], iconUrls: [], nativeCurrency: { symbol: 'ETH', decimals: 18 } },
  ...fields,
});

const mainnet = makeNetwork('mainnet', 1, { isSystem: true, category: 'Layer1' });
const own = makeNetwork('own', 1337);

let store: AppStore;

beforeEach(async () => {
  vi.clearAllMocks();
  await openRealm();
  // Clears what an earlier test has stored; the tests compare the whole list of networks or its
  // length.
  deleteNetworksDb(getNetworksDb().map(({ id }) => id));
  createNetworksDb([mainnet, own]);
  store = startStore([mainnet, own]);
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  dispatch(switchCurrentWallet(`ETHEREUM-${ALICE}`));
});

function open(selectedNetwork?: NetworkRecord) {
  let header: () => React.ReactNode = () => null;
  const navigation = {
    // Options without headerRight leave the one that was set before.
    setOptions: ({ headerRight = header }) => {
      header = headerRight;
    },
    addListener: () => () => {},
    isFocused: () => false,
  };
  const params = { chainType: 'ETHEREUM', selectedNetwork };
  const props = { navigation, route: { key: 'form', name: 'CreateCustomNode', params } };
  render(
    <Provider store={store}>
      <CreateCustomNodeScreen {...(props as object)} />
    </Provider>,
  );
  return { showHeader: () => render(<Provider store={store}>{header()}</Provider>) };
}

/**
 * Each call clicks the row again and returns the props of that latest navigation, so a second call
 * shows what the form would pass on after a change.
 */
const openRpcSettings = () => {
  fireEvent.click(screen.getByTestId('rpcUrl'));
  return app.navigate.mock.lastCall?.[0].passProps;
};

test('the URLs of a stored network are kept at once, and nothing else of an unsaved form', () => {
  open(own);
  fireEvent.change(screen.getByTestId('chainName'), { target: { value: 'Other' } });
  const { selectedNetwork, onSelectedNetworkChange } = openRpcSettings();
  const added = { url: 'https://added.example' };
  const customRpcUrlObjs = [...selectedNetwork.customRpcUrlObjs, added];
  act(() => onSelectedNetworkChange({ ...selectedNetwork, customRpcUrlObjs, selectedRpc: added.url }));

  // The name is still that of `own`: the typed 'Other' must reach neither the store nor the
  // database, which are checked separately.
  const expected = { ...own, customRpcUrlObjs, selectedRpc: added.url };
  expect(selectNetworkById('own')).toMatchObject(expected);
  expect(getNetworksDb().find(({ id }) => id === 'own')).toMatchObject(expected);
  // The next visit begins with them.
  expect(openRpcSettings().selectedNetwork.customRpcUrlObjs).toEqual(customRpcUrlObjs);
});

test('a new network takes its URLs along, but is stored only when it is saved', () => {
  open();
  const customRpcUrlObjs = [{ url: 'https://new.example' }];
  // The change carries no id, as the network has none yet, and that is what keeps the form from
  // storing it.
  act(() => openRpcSettings().onSelectedNetworkChange({ customRpcUrlObjs }));
  expect(openRpcSettings().selectedNetwork).toEqual({ customRpcUrlObjs });
  expect(getNetworksDb()).toHaveLength(2);
});

/**
 * A button without the attribute counts as enabled, since null differs from 'true'.
 */
const canSave = () => screen.getByTestId('saveNode').getAttribute('aria-disabled') !== 'true';

test('a new network can be saved once it has a name, a chain and a node, in whatever order', () => {
  open();
  fireEvent.change(screen.getByTestId('chainName'), { target: { value: 'New' } });
  fireEvent.change(screen.getByTestId('chainId'), { target: { value: '56' } });
  expect(canSave()).toBe(false);
  act(() => openRpcSettings().onRPCChange('https://new.example'));
  expect(canSave()).toBe(true);
  // Emptying a required field must disable the button again, even though the form remains changed.
  fireEvent.change(screen.getByTestId('chainName'), { target: { value: '' } });
  expect(canSave()).toBe(false);
});

test('a system network has nothing to save: its node is stored when it is chosen', () => {
  open(mainnet);
  // This marks the form as changed and leaves name, chain and node filled, so only the system flag
  // can keep the button disabled.
  act(() => openRpcSettings().onRPCChange('https://other.example'));
  expect(canSave()).toBe(false);
});

test.each([
  ['the current wallet', 'delete_network_conflict_error_in_current_wallet', ALICE],
  ['another wallet', 'delete_network_conflict_error_in_other_wallet', BOB],
  ['no wallet', 'delete_current_network_tip', undefined],
])('to delete a network that is used by %s: %s', (_, message, address) => {
  // ALICE is the address of the current wallet and BOB that of another; without an address, no
  // wallet is put on `own`.
  if (address) dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address }, network: own }));
  const { showHeader } = open(own);
  showHeader();
  fireEvent.click(screen.getByTestId('deleteNode'));
  const [, text, buttons] = app.alert.mock.lastCall ?? [];
  expect(text).toBe(message);
  // Showing the alert must not delete anything by itself.
  expect(selectNetworkById('own').id).toBe('own');
  // Only the question has buttons, the second of which confirms. The conflict messages come
  // without any, so the optional chaining skips the press and both networks must remain.
  act(() => buttons?.[1].onPress());
  expect(getNetworksDb().map(({ id }) => id)).toEqual(address ? ['mainnet', 'own'] : ['mainnet']);
});
