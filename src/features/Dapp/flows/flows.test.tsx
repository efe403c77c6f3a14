import { beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import type { DAppBridge, DAppMessageAnswer } from '@/features/Dapp/bridge/types';
import type { WalletRecord } from '@/store/models/types';
import { storeAccessor } from '@/store/storeAccessor';
import { ALICE, BOB, bitcoin, eos, mainnet, polygon, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { setLinkRouter } from '@/ui/navigation/links';
import { getBitcoinAccounts, getEthereumAccounts, getNetwork, getScatterIdentity } from './accounts';
import { DAppFlowBase, PAGE_LEFT_EVENT } from './DAppFlowBase';
import { dappAction } from './dappAction';
import { openPageLink } from './pageLinks';
import { forgive, ask as putQuestion } from './questions';

interface Question {
  name: string;
  question?: string;
  onCancel: () => void;
  onComfirm: () => void;
}

const app = vi.hoisted(() => ({
  questions: [] as Question[],
  approved: {} as Record<string, boolean>,
  sign: vi.fn(),
  transferSend: vi.fn(),
  askNode: vi.fn(),
  openUrl: vi.fn(async () => {}),
}));
vi.mock('@/platform/linking', () => ({ openUrl: app.openUrl }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    navigateWithoutThrottle: ({ passProps }: { passProps: Question }) => app.questions.push(passProps),
  },
}));
vi.mock('@/store/dapps/dappSelectors', () => ({
  selectIsApproved: (host: string) => Boolean(app.approved[host]),
  selectDappByHost: () => null,
}));
vi.mock('@/store/dapps/dappActions', () => ({
  updateApproveCache: (hosts: object) => Object.assign(app.approved, hosts),
  removeApproveCache: (host: string) => delete app.approved[host],
}));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: {
    ethereumSignTransaction: app.sign,
    ethereumPersonalSign: app.sign,
    hide: async () => {},
  },
  signApproveAndSwapFlowService: {},
}));
vi.mock('@/wallet/transfer/transferSend', () => ({ transferSend: app.transferSend }));
vi.mock('@/services/http/ethRpcClient', async (load) => ({
  ...(await load<object>()),
  ethRpcClient: { send: app.askNode },
}));

beforeEach(async () => {
  // By then the refusals of earlier runs are there.
  await putQuestion('nobody', async () => {});
  for (const host of ['shop.com', 'game.com']) forgive(host);
  vi.clearAllMocks();
  DAppFlowBase.resetApproveQueue();
  app.questions = [];
  app.approved = {};
  startWalletStore();
  const { dispatch } = storeAccessor;
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: BOB }, network: mainnet }));
  for (const address of ['1A', '1B', '1C']) {
    dispatch(createWallet({ wallet: { chainType: 'BITCOIN', address }, network: bitcoin }));
  }
});

const alice = { id: `ETHEREUM-${ALICE}`, chainType: 'ETHEREUM', address: ALICE } as WalletRecord;

function openPage(host: string, network = mainnet, wallet = alice) {
  const page = { host, scheme: 'https', isCovered: false, answers: [] as unknown[] };
  const bridge = {
    dappView: {
      getOriginHost: () => page.host,
      getPageUrl: () => `${page.scheme}://${page.host}/`,
      getOriginTitle: () => '',
      isCovered: () => page.isCovered,
    },
    webView: { unmounted: false },
    invokeAPICallback: ({ err, result }: DAppMessageAnswer) => page.answers.push(err ?? result),
    ask: (question: Parameters<typeof putQuestion>[1]) => putQuestion(page.host, question),
  } as unknown as DAppBridge;
  const ask = (scope: string, actionName: string, payload?: unknown) =>
    dappAction[scope]?.(bridge, 1, { actionName, payload }, wallet, network);
  const request = (method: string, ...params: unknown[]) => ask('ethereum', 'sendAsync', { method, params });
  return { page, bridge, ask, request };
}
const settle = () => new Promise((resolve) => setTimeout(resolve));
const refused = { message: expect.stringContaining('not_approved'), code: 4001 };

test('the user is asked once for each site, one after the other', async () => {
  const [shop, game] = [openPage('shop.com'), openPage('game.com')];
  for (const page of [shop, game, shop, game, shop]) page.request('eth_accounts');
  await settle();
  expect(app.questions.map(({ name }) => name)).toEqual(['shop.com']);
  app.questions[0]?.onComfirm();
  await settle();
  expect(shop.page.answers).toEqual([[ALICE]]);
  expect(app.questions.map(({ name }) => name)).toEqual(['shop.com', 'game.com']);
  app.questions[1]?.onCancel();
  await settle();
  expect(game.page.answers).toEqual([refused, refused]);
  expect(shop.page.answers).toEqual([[ALICE], [ALICE], [ALICE]]);
  expect(app.questions).toHaveLength(2);
});

test('no page waits for ever, and none that has gone has a sheet', async () => {
  const [shop, game] = [openPage('shop.com'), openPage('game.com')];
  shop.request('eth_accounts');
  game.request('eth_accounts');
  game.page.host = 'bank.com';
  app.questions[0]?.onCancel();
  await settle();
  expect(app.questions).toHaveLength(1);
  shop.request('eth_accounts');
  DAppFlowBase.resetApproveQueue();
  await settle();
  expect(shop.page.answers).toEqual([refused, refused]);
});

test('a question goes with the page that has asked it', async () => {
  const left: unknown[] = [];
  eventBus.on(PAGE_LEFT_EVENT, (host) => left.push(host));
  const { page, request } = openPage('shop.com');
  request('eth_accounts');
  await settle();
  DAppFlowBase.closeLeftSheet();
  expect(left).toEqual([]);
  page.host = 'bank.com';
  DAppFlowBase.closeLeftSheet();
  expect(left).toEqual(['shop.com']);
  app.questions[0]?.onCancel();
  await settle();
  DAppFlowBase.closeLeftSheet();
  expect(left).toHaveLength(1);
  expect(app.approved).toEqual({});
});

test('a page beneath another screen may see the account, but lays no sheet over that screen', async () => {
  const { page, request } = openPage('shop.com');
  page.isCovered = true;
  request('eth_accounts');
  await settle();
  app.approved = { 'shop.com': true };
  request('eth_accounts');
  request('eth_sendTransaction', { to: BOB });
  request('wallet_switchEthereumChain', { chainId: '0x89' });
  await settle();
  expect([app.questions, app.sign.mock.calls]).toEqual([[], []]);
  const canceled = expect.objectContaining({ code: 4001 });
  expect(page.answers).toEqual([refused, [ALICE], canceled, canceled]);
});

test('a page that may see the address learns of no other wallet', async () => {
  app.approved = { 'shop.com': true };
  const { dispatch } = storeAccessor;
  const create = (chainType: 'POLKADOT' | 'KUSAMA' | 'EOS', address: string) =>
    dispatch(createWallet({ wallet: { chainType, address, name: 'Holiday' }, network: eos }));
  for (const address of ['1dot', '1dotToo']) create('POLKADOT', address);
  create('KUSAMA', 'Ksm');
  for (const address of ['alice', 'bob']) create('EOS', address);
  const ask = async (
    scope: string,
    wallet: Partial<WalletRecord>,
    actionName = 'getAccounts',
    payload?: object,
  ) => {
    const { page, ask } = openPage('shop.com', mainnet, wallet as WalletRecord);
    ask(scope, actionName, payload);
    await settle();
    return page.answers[0];
  };
  expect(await ask('bitcoin', alice)).toEqual(['1A']);
  expect(await ask('bitcoin', { chainType: 'BITCOIN', address: '1C' })).toEqual(['1C']);
  expect(await ask('polkadot', alice)).toEqual([{ address: '1dot', name: 'Polkadot' }]);
  expect(await ask('kusama', alice)).toEqual([{ address: 'Ksm', name: 'Kusama' }]);
  expect(await ask('polkadot', { chainType: 'KUSAMA', address: 'Ksm' })).toEqual([
    { address: 'Ksm', name: 'Kusama' },
  ]);
  const accounts = ['eos', 'bitcoin', 'ethereum'].map((blockchain) => ({ blockchain }));
  expect(await ask('eos', alice, 'getIdentity', { accounts })).toMatchObject({
    accounts: [{ name: 'alice' }, { name: 'bob' }],
  });
});

test('a page leads into the app or to another one only where its user agrees, and pauses after a refusal', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  const handleUrl = vi.fn(() => true);
  setLinkRouter({ handleUrl, preHandleUrl: () => {} });
  const { bridge } = openPage('shop.com');
  const link = `ethereum:${BOB}?value=1`;
  const lead = async (link: string) => {
    openPageLink(link, bridge, alice, mainnet).catch(() => {});
    await vi.advanceTimersByTimeAsync(0);
  };
  await lead(link);
  expect(app.questions).toMatchObject([{ name: 'shop.com', question: '$dapp_wants_to_open_another_page' }]);
  app.questions[0]?.onCancel();
  await vi.advanceTimersByTimeAsync(0);
  await lead(link);
  expect(app.questions).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(3000);
  expect([app.questions.length, handleUrl.mock.calls]).toEqual([2, []]);
  app.questions[1]?.onComfirm();
  await vi.advanceTimersByTimeAsync(0);
  expect(handleUrl).toHaveBeenCalledExactlyOnceWith(link, alice, mainnet);
  await lead('tg://resolve?domain=shop');
  expect([app.questions[2]?.question, app.openUrl.mock.calls]).toEqual([
    '$dapp_wants_to_open_another_app',
    [],
  ]);
  app.questions[2]?.onComfirm();
  await vi.advanceTimersByTimeAsync(0);
  expect(app.openUrl).toHaveBeenCalledExactlyOnceWith('tg://resolve?domain=shop');
  expect(app.approved).toEqual({});
  vi.useRealTimers();
});

test('what shows no account needs no approval', async () => {
  app.askNode.mockResolvedValue({ id: 1, result: '0x5' });
  const { page, ask, request } = openPage('shop.com', polygon);
  request('eth_chainId');
  request('net_version');
  request('eth_blockNumber');
  ask('ethereum', 'isApproved');
  ask('ethereum', 'approveAndSwap', {});
  ask('tron', 'constructor');
  await settle();
  expect(page.answers).toEqual(
    expect.arrayContaining([
      '0x89',
      137,
      { id: 1, result: '0x5' },
      false,
      { message: 'approveAndSwap is a private api' },
      { message: 'API constructor is invalid.' },
    ]),
  );
  expect(app.questions).toEqual([]);
});

test("only the exchange's own page, and nobody who answers in its place, says what an order is about", async () => {
  const { page, ask } = openPage('shop.velmora.example');
  page.scheme = 'http';
  ask('ethereum', 'approveAndSwap', {});
  await settle();
  expect([page.answers, app.questions]).toEqual([[{ message: 'approveAndSwap is a private api' }], []]);
  page.scheme = 'https';
  ask('ethereum', 'approveAndSwap', {});
  await settle();
  expect(app.questions).toHaveLength(1);
});

test('a payment is sent on the chain that was signed, and a closed sheet is a refusal', async () => {
  app.approved = { 'shop.com': true };
  const { page, request } = openPage('shop.com', polygon);
  const signed = { chainType: 'ETHEREUM', from: ALICE, chainId: 1, nonce: 7 };
  app.sign.mockResolvedValueOnce({ signResult: { sign: 'aa' }, signParams: signed });
  app.transferSend.mockResolvedValue('0xhash');
  request('eth_sendTransaction', { from: ALICE, to: BOB, chainId: '0x1' });
  await settle();
  expect(app.sign.mock.lastCall).toMatchObject([
    { to: BOB, chainId: '0x1' },
    {},
    { asker: { host: 'shop.com' } },
  ]);
  const sent = { ...signed, mode: 'dapp', referrer: 'shop.com' };
  expect(app.transferSend).toHaveBeenCalledExactlyOnceWith({ sign: 'aa' }, sent);

  app.sign.mockRejectedValueOnce(new Error('user_canceled'));
  request('personal_sign', '0x12', ALICE);
  await settle();
  app.sign.mockRejectedValueOnce({ message: 'Exceed the task queue limit.', code: 1002 });
  request('personal_sign', '0x12', ALICE);
  await settle();
  expect(page.answers).toEqual([
    '0xhash',
    { message: expect.any(String), code: 4001 },
    { message: 'Exceed the task queue limit.', code: 1002 },
  ]);
});

test('the current wallet comes first', () => {
  expect(getBitcoinAccounts('1C')).toEqual(['1C', '1A', '1B']);
  expect([getEthereumAccounts(BOB), getEthereumAccounts('1A')]).toEqual([[BOB], [ALICE]]);
  const identity = getScatterIdentity('1B', eos, { accounts: [{ blockchain: 'bitcoin' }] });
  expect(identity.accounts[0]).toEqual({ blockchain: 'bitcoin', address: '1B' });
  expect(getScatterIdentity('1B', eos, { accounts: [{ blockchain: 'eth' }] }).accounts).toEqual([]);
});

test.each([
  ['https://node.eos:8888', { protocol: 'https', host: 'node.eos', port: '8888' }],
  ['https://node.eos/v1', { protocol: 'https', host: 'node.eos/v1' }],
  ['https://node.eos:8888/v1', { protocol: null, host: null, port: null }],
])('a page finds the node at %s', (url, address) => {
  const network = { ...eos, selectedRpc: url, rpcUrlObjs: [{ url }] };
  expect(getNetwork(network)).toEqual({ ...address, chainId: eos.chainId });
});
