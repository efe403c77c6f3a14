/*
 * Runs the requests of pages to add or switch networks from validation to the stored result. A
 * local HTTP server plays the node and a real database holds the networks, while navigation,
 * toasts, alerts and the wallet are mocks that write to one shared object. A test sends a request,
 * waits until the sheet has been recorded, calls its callbacks as the user would, and then
 * compares the outcome with the database and the recorded effects. The tests at the end cover the
 * form's chain id check and the helpers for lists of networks.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { pipeToTaskName } from '@/base/globalTasks';
import { validateChain, validateChainIdOnSubmit } from '@/chains/networks/chainValidation';
import {
  compareNetwork,
  getNetworkSections,
  getSortNetworks,
  maskInfuraKey,
} from '@/chains/networks/networkLists';
import { type Answer, startServer } from '@/services/http/testServer';
import { closeRealm, getRealm, openRealm } from '@/store/database/realm';
import type { NetworkRecord } from '@/store/models/types';
import { selectNetworkById } from '@/store/networks/networkSelectors';
import { createNetworksDb, deleteNetworksDb, getNetworksDb } from '@/store/networks/networkStore';
import { compareRPC } from '@/store/networks/rpcUrls';
import { addEthereumChainHandler, switchChain } from './dappNetworks';
import type { NodePreviewParams } from './nodePreview';
import { switchEthereumChainHandler } from './switchChain';
import { startNetworkStore } from './testStore';

/**
 * Hoisted because vitest moves the mock factories above the imports, where an ordinary constant
 * would not be initialized yet. The mocks hold on to this object, so tests change its fields and
 * never replace it.
 */
const app = vi.hoisted(() => ({
  wallet: { id: 'wallet', chainType: 'ETHEREUM', networkConfig: { currentId: 'mainnet' } },
  sheets: [] as unknown[],
  pops: 0,
  toasts: [] as string[],
  alerts: [] as string[],
}));

vi.mock('@/ui/navigation/NavigationService', () => {
  // Both ways to leave a screen raise the same counter, so a test can tell that the sheet was
  // closed exactly once, whichever way was used.
  const close = () => {
    app.pops += 1;
  };
  return {
    NavigationService: {
      // Records the props of each opened sheet; they carry the callbacks through which the tests
      // answer.
      navigateWithoutThrottle: ({ passProps }: { passProps: unknown }) => app.sheets.push(passProps),
      pop: close,
      back: close,
    },
  };
});
vi.mock('@/ui/modal/withModal', () => ({
  withModalName: (name: string, passProps: object) => ({ name, passProps }),
}));
vi.mock('@/ui/toast/Toast', () => {
  // Info and warning share one list, so an empty list proves that neither was shown.
  const show = (message: string) => void app.toasts.push(message);
  return { Toast: { info: show, warning: show, hide: () => {} } };
});
vi.mock('@/ui/dialog/showAlert', () => ({
  showAlert: (_: null, message: string) => app.alerts.push(message),
}));
// Has to return a promise, as switchChain chains a catch to the result.
vi.mock('@/chains/networks/rpcHealth', () => ({ detectCurrentNetworkHealthStateWithLogger: async () => {} }));
// Reads the wallet at the time of the call, which lets a test change it between the request and
// the user's answer.
vi.mock('@/store/wallets/walletSelectors', () => ({ selectCurrentWallet: () => app.wallet }));
// The change takes effect when the action is made, not when it is dispatched; the returned object
// merely gives dispatch something to handle.
vi.mock('@/store/wallets/walletActions', () => ({
  updateWallet: (fields: object) => {
    Object.assign(app.wallet, fields);
    return { type: 'WALLET' };
  },
}));

/**
 * The defaults describe Ethereum's mainnet, and a test names only the fields in which its network
 * differs.
 */
const makeNetwork = (fields: Partial<NetworkRecord>): NetworkRecord => ({
  id: 'mainnet',
  isSystem: true,
  isVisible: true,
  selectedRpc: 'https://node.example',
  chainId: 1,
  chainName: 'Ethereum',
  network: 'mainnet',
  rpcUrls: [],
  rpcUrlObjs: [{ url: 'https://node.example' }],
  customRpcUrlObjs: [],
  blockExplorers: [],
  nativeCurrency: { symbol: 'ETH', decimals: 18 },
  iconUrls: [],
  caip2: 'eip155:1',
  category: 'Layer1',
  chainType: 'ETHEREUM',
  ...fields,
});
const mainnet = makeNetwork({});
/**
 * Hidden at first, so that a switch can be seen to make it visible. Its id 137 is 0x89 in the
 * requests below.
 */
const polygon = makeNetwork({
  id: 'polygon',
  chainId: 137,
  caip2: 'eip155:137',
  chainName: 'Polygon',
  isVisible: false,
});
const networks = [mainnet, polygon];

let node: Awaited<ReturnType<typeof startServer>>;
let answer: Answer;

beforeAll(async () => {
  // The callback reads the variable for each request, so assigning a new answer in a test changes
  // the node's next reply.
  node = await startServer(() => answer);
  await openRealm();
});
afterAll(() => {
  closeRealm();
  // Returned so that vitest can wait for the server to stop.
  return node.stop();
});
beforeEach(() => {
  // Assigns into the same object, since the mocks keep a reference to it.
  Object.assign(app, { pops: 0, sheets: [], toasts: [], alerts: [] });
  app.wallet.chainType = 'ETHEREUM';
  app.wallet.networkConfig = { currentId: 'mainnet' };
  // 0x2a is 42, the chain id that makeRequest names by default, so a test that changes nothing
  // meets a matching node.
  answer = { body: { result: '0x2a' } };
  // Emptied in place because the array belongs to the server, which goes on adding to it.
  node.received.length = 0;
  // Removes whatever an earlier test created before the two known networks are put back; the store
  // then starts from the same list as the database.
  deleteNetworksDb(getNetworksDb().map(({ id }) => id));
  createNetworksDb(networks);
  startNetworkStore({ networks });
});

/**
 * Valid as a whole, yet with traps: the id has a capital letter that must be lowered before the
 * comparison, and the first URL is unusable, so the node is found in second place. The third URL
 * must stay unasked.
 */
const makeRequest = (fields: object = {}) => ({
  chainId: '0x2A',
  chainName: 'Answer',
  nativeCurrency: { symbol: 'ANS', decimals: 18 },
  rpcUrls: ['ftp://no', `${node.url}/rpc`, 'https://other.example'],
  ...fields,
});

describe('a request to add a network', () => {
  it.each<[string, unknown, string]>([
    ['no object', null, 'Expected single, object parameter. Received:\nnull'],
    ['other keys', { a: 1, b: 2 }, 'Received unexpected keys on object parameter. Unsupported keys:\na,b'],
    ['no usable node', { rpcUrls: ['x', 'y'] }, "'rpcUrls', Received:\nx,y"],
    ['no usable explorer', { blockExplorerUrls: [] }, "'blockExplorerUrl'. Received: "],
    ['a padded chain id', { chainId: '0x02a' }, "hexadecimal string 'chainId'. Received:\n0x02a"],
    [
      'a chain id that is too large',
      { chainId: '0X20000000000000' },
      'Invalid chain ID "0x20000000000000": numerical value greater than max safe value. Received:\n0X20000000000000',
    ],
    ['the chain id of another node', { chainId: '0x2b' }, '/rpc does not match 0x2b'],
    ['no name', { chainName: '' }, "Expected non-empty string 'chainName'. Received:\n"],
    ['a list as currency', { nativeCurrency: [] }, "Expected null or object 'nativeCurrency'"],
    ['other decimals', { nativeCurrency: { symbol: 'ANS', decimals: 8 } }, 'is provided. Received: 8'],
    ['no symbol', { nativeCurrency: { decimals: 18 } }, "'nativeCurrency.symbol'. Received: undefined"],
    ['a long symbol', { nativeCurrency: { symbol: 'ANSWERS', decimals: 18 } }, 'Received:\nANSWERS'],
  ])('is refused with %s', async (_name, fields, message) => {
    // Null and the object with key 'a' are sent as the entire parameter. The other rows are laid
    // over a valid request, so that just the named part can cause the refusal.
    const isWhole = fields === null || Object.hasOwn(fields as object, 'a');
    const result = await validateChain(isWhole ? fields : makeRequest(fields as object), networks);
    // A fragment is enough, as the address of the test server is known only at run time.
    expect(result).toEqual({ valid: false, message: expect.stringContaining(message) });
  });

  it('may name a coin by one letter', async () => {
    const request = makeRequest({ nativeCurrency: { symbol: 'S', decimals: 18 } });
    expect(await validateChain(request, networks)).toMatchObject({ valid: true });
  });

  it('asks the first usable node, once, and only about an unknown chain', async () => {
    expect(await validateChain(makeRequest({ nativeCurrency: null }), networks)).toEqual({
      valid: true,
      message: '',
    });
    // The second URL of the request was asked, and the body has no params because a page's request
    // passes none on.
    expect(node.received.map(({ url, body }) => [url, body])).toEqual([
      ['/rpc', { jsonrpc: '2.0', id: 1, method: 'eth_chainId' }],
    ]);
    // 0x89 is 137, a known chain, so the empty name is no fault and the stored record comes back.
    expect(await validateChain(makeRequest({ chainId: '0x89', chainName: '' }), networks)).toEqual({
      valid: true,
      message: '',
      network: polygon,
    });
    // Still the one call from before: the known chain was settled without the node.
    expect(node.received).toHaveLength(1);
    answer = { status: 500 };
    expect(await validateChain(makeRequest(), networks)).toMatchObject({
      message: 'node_can_not_connect_network',
    });
  });
});

const dappInfo = { dappUrl: 'https://dapp.example' };
const add = (fields?: object) =>
  addEthereumChainHandler({ chain: makeRequest(fields), dappInfo, networks, currentNetwork: mainnet });
const switchTo = (chain: unknown, currentNetwork = mainnet) =>
  switchEthereumChainHandler({ chain, dappInfo, networks, currentNetwork });

/**
 * The sheet opens only after the asynchronous validation, so the tests must poll for it. The list
 * grows within a test; the count says which sheet is meant.
 */
async function waitForSheet(count = 1): Promise<NodePreviewParams> {
  await vi.waitFor(() => expect(app.sheets).toHaveLength(count));
  return app.sheets[count - 1] as NodePreviewParams;
}

/**
 * New networks get a random id, so they are found by leaving out the two known ones.
 */
const getCreated = () => getNetworksDb().filter(({ id }) => id !== 'mainnet' && id !== 'polygon');

describe('the answer of the user', () => {
  it('creates the network that was shown, once', async () => {
    // Mainnet is the template of a created network. Hiding it here proves that the new one is
    // visible by its own setting and not by a copied one.
    startNetworkStore({ networks: [{ ...mainnet, isVisible: false }] });
    const outcome = add({ chainName: 'N'.repeat(60), blockExplorerUrls: ['https://scan.example/x'] });
    const sheet = await waitForSheet();
    expect(sheet).toMatchObject({ mode: 'create', chain: { rpcUrls: [`${node.url}/rpc`] } });
    // The first answer settles the request: it creates without switching, and the three calls
    // after it must neither create again, switch, nor cancel.
    sheet.onConfirm(false);
    sheet.onConfirm(true);
    sheet.onCancel();
    sheet.onDismiss();
    expect(await outcome).toEqual({ result: null });
    expect(getCreated()).toEqual([
      expect.objectContaining({
        caip2: 'eip155:42',
        chainId: 42,
        chainName: sheet.chain.chainName,
        isSystem: false,
        isVisible: true,
        category: 'EVM',
        selectedRpc: `${node.url}/rpc`,
        rpcUrlObjs: [],
        blockExplorers: [expect.objectContaining({ name: 'scan.example', url: 'https://scan.example/x' })],
      }),
    ]);
    // One closed screen and one toast, although four callbacks were called.
    expect([app.pops, app.toasts]).toEqual([1, ['add_successful']]);
    expect(app.wallet.networkConfig.currentId).toBe('mainnet');
  });

  it.each([
    ['Polygon', 'Polygon (42)'],
    [' poly\u200bgon\n(137)', 'Polygon (42)'],
    ['Polygon Answer', 'Polygon Answer'],
  ])('creates no second network with the name of a built-in one: %j', async (chainName, shown) => {
    // The id of the request is 42. The second name reduces to 'polygon' once its odd characters
    // and the '(137)' are gone, so it is shown with 42 and not with the id it claims; 'Polygon
    // Answer' matches no built-in name and stays.
    const outcome = add({ chainName });
    const sheet = await waitForSheet();
    expect(sheet.chain.chainName).toBe(shown);
    sheet.onConfirm(false);
    await outcome;
    expect(getCreated()).toMatchObject([{ chainName: shown }]);
  });

  it('creates a network without currency and explorer, and switches to it', async () => {
    const outcome = add({ nativeCurrency: undefined });
    (await waitForSheet()).onConfirm(true);
    expect(await outcome).toEqual({ result: null });
    const [created] = getCreated();
    // Accepts null as well as undefined for the missing currency.
    expect(created?.nativeCurrency ?? null).toBeNull();
    expect(app.wallet.networkConfig.currentId).toBe(created?.id);
    // Switching leaves the screen by itself and shows no toast; the success toast belongs to
    // creating without a switch.
    expect([app.pops, app.toasts]).toEqual([1, []]);
  });

  it('switches to a known network, which is shown as stored', async () => {
    // The page calls the chain 'Ethereum', but the sheet must show the stored name and node.
    const outcome = add({ chainId: '0x89', chainName: 'Ethereum', nativeCurrency: null });
    const sheet = await waitForSheet();
    expect(sheet).toMatchObject({
      mode: 'switch',
      chain: { chainName: 'Polygon', rpcUrls: ['https://node.example'] },
    });
    sheet.onConfirm(true);
    expect(await outcome).toEqual({ result: null });
    expect(app.wallet.networkConfig.currentId).toBe('polygon');
    expect(selectNetworkById('polygon').isVisible).toBe(true);
    expect(app.pops).toBe(1);
  });

  it('fails when the network could not be stored', async () => {
    const outcome = add();
    const sheet = await waitForSheet();
    // Only the next write fails. The new id then can't be found in the store, which addCustomChain
    // reports as 'add_failed'.
    vi.spyOn(getRealm(), 'write').mockImplementationOnce(() => {
      throw new Error('disk full');
    });
    sheet.onConfirm(true);
    await expect(outcome).rejects.toThrow('add_failed');
    // The sheet closes even though storing failed, and the wallet stays where it was.
    expect([app.pops, app.alerts, app.wallet.networkConfig.currentId]).toEqual([1, [], 'mainnet']);
  });

  it('is a refusal, too, when the sheet is left or replaced without one', async () => {
    const first = add();
    await waitForSheet();
    // A second request while the first sheet is open takes its place, which settles the first as
    // canceled.
    const second = switchTo({ chainId: 137 });
    await expect(first).rejects.toThrow('user_canceled');
    const sheet = await waitForSheet(2);
    sheet.onDismiss();
    await expect(second).rejects.toThrow('user_canceled');
    // Neither a replaced nor a dismissed sheet is popped; below, the cancel callback does pop its
    // sheet once.
    expect(app.pops).toBe(0);

    const third = switchTo({ chainId: 137 });
    (await waitForSheet(3)).onCancel();
    await expect(third).rejects.toThrow('user_canceled');
    expect(app.pops).toBe(1);
  });

  it('never moves a wallet of another chain type', async () => {
    const offers: unknown[] = [];
    eventBus.on(pipeToTaskName('webviewSwitchWallet'), (chainType) => {
      // Notes the number of closed screens at the moment of the event, so that the order of the
      // two can be checked afterwards.
      offers.push([chainType, app.pops]);
    });
    const outcome = switchTo({ chainId: 137 });
    const sheet = await waitForSheet();
    // The wallet changes after the request has passed its first checks, so only a second look at
    // approval can refuse it.
    app.wallet.chainType = 'BITCOIN';
    sheet.onConfirm(true);
    await expect(outcome).rejects.toThrow('Invalid chainType. Received:\nBITCOIN');
    expect(app.wallet.networkConfig.currentId).toBe('mainnet');
    // The sheet has gone before the page offers another wallet.
    expect(offers).toEqual([['ETHEREUM', 1]]);
    // The bus is shared by the tests, and a listener left on it would hear later ones.
    eventBus.removeAllListeners();
  });
});

it.each<[string, unknown, object]>([
  ['no parameter', undefined, { message: 'Expected object parameter. Received:\nundefined' }],
  ['null', null, { message: 'Expected object parameter. Received:\nnull' }],
  [
    'a chain id that is too large',
    { chainId: '0x20000000000000' },
    {
      message: 'Invalid chain ID: numerical value greater than max safe value. Received:\n0x20000000000000',
    },
  ],
  [
    'an unknown chain',
    { chainId: '0x2a' },
    {
      code: 4902,
      message: 'Unrecognized chain ID "0x2a". Try adding the chain using wallet_addEthereumChain first.',
    },
  ],
])('a request to switch with %s is refused without a question', async (_name, chain, error) => {
  await expect(switchTo(chain)).rejects.toMatchObject(error);
  // The refusal comes before the user is asked anything.
  expect(app.sheets).toEqual([]);
});

it('a request for the current network is answered at once, and refused as one to add it', async () => {
  // 0x1 is mainnet, where the wallet already is: a switch succeeds with nothing to do, while
  // adding the same chain is an error.
  expect(await switchTo({ chainId: '0x1' })).toEqual({ result: null });
  await expect(add({ chainId: '0x1' })).rejects.toThrow('Chain ID already exists. Received:\n1');
  expect(app.sheets).toEqual([]);
});

it('switching to a network that has gone changes nothing', () => {
  expect(switchChain('gone')).toBe(false);
  // The alert is shown, but the screen is not left.
  expect([app.alerts, app.pops]).toEqual([['rpc_network_alert_does_not_exist'], 0]);
  expect(app.wallet.networkConfig.currentId).toBe('mainnet');
});

it('compares the chain id of a form with that of its node', async () => {
  // The form holds decimal text and the node answers in hexadecimal; 42 and 0x2a must count as
  // equal.
  expect(await validateChainIdOnSubmit('42', node.url)).toBe(true);
  // This is 10^19, whose 20 digits are cut to nine and three dots in the toast.
  answer = { body: { result: '0x8ac7230489e80000' } };
  expect(await validateChainIdOnSubmit('42', node.url)).toBe(false);
  // A body without a result gives no string to compare, which has a message of its own.
  answer = { body: { error: {} } };
  expect(await validateChainIdOnSubmit('42', node.url)).toBe(false);
  answer = { status: 404 };
  expect(await validateChainIdOnSubmit('42', node.url)).toBe(false);
  // Three refusals, three toasts; the matching id at the start shows none.
  expect(app.toasts).toEqual([
    'chain_id_not_match 42 100000000...',
    'fail_to_validate_chain_id',
    'fail_to_validate_chain_id: request failed with status $code 404',
  ]);
});

it('sorts, groups and compares networks', () => {
  // Its order of 0 would put it first if order alone decided, but the system's networks go ahead
  // of it.
  const custom = makeNetwork({ id: 'custom', isSystem: false, category: 'EVM', order: 0 });
  const [late, early] = [makeNetwork({ id: 'late', order: 2 }), makeNetwork({ id: 'early', order: 1 })];
  expect(getSortNetworks([custom, late, early])).toEqual([early, late, custom]);
  // Layer2 has no network here, so its section is left out.
  expect(getNetworkSections({ networks: [custom, late], chainType: 'ETHEREUM' })).toEqual([
    { category: 'Layer1', title: 'layer1_network', data: [late] },
    { category: 'EVM', title: 'evm_network', data: [custom] },
  ]);
  const [first] = getNetworkSections({ networks: [late], chainType: 'BITCOIN' });
  expect(first?.title).toBe('mainnet_network');

  const urls = (...names: string[]) => ({ customRpcUrlObjs: names.map((url) => ({ url })) });
  // The order of the URLs doesn't matter, but their number does.
  expect(compareNetwork({ ...custom, ...urls('a', 'b') }, { ...custom, ...urls('b', 'a') })).toBe(true);
  expect(compareNetwork({ ...custom, ...urls('a', 'b') }, { ...custom, ...urls('a') })).toBe(false);
  expect(compareNetwork(custom, { ...custom, nativeCurrency: null })).toBe(false);
  // One trailing slash is ignored, two are not.
  expect([compareRPC('https://a/', 'https://a'), compareRPC('https://a//', 'https://a')]).toEqual([
    true,
    false,
  ]);
});

it.each([
  ['https://mainnet.infura.io/v3/0123456789abcdef', 'https://mainnet.infura.io/v3'],
  ['http://mainnet.infura.io/v3/0123456789abcdef', 'http://mainnet.infura.io/v3/0123456789abcdef'],
  ['https://node.example/v3/key', 'https://node.example/v3/key'],
])('shows %s as %s', (url, shown) => {
  expect(maskInfuraKey(url)).toBe(shown);
});
