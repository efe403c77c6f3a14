import { createContext, runInContext } from 'node:vm';
import { beforeEach, expect, test, vi } from 'vitest';
import type { DAppError } from '@/features/Dapp/bridge/types';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { makeEthereumProviderScript } from './ethereumProvider';
import { historyHookScript, makeEosAccountScript } from './pageScripts';
import { pageSdkScripts } from './pageSdk';
import { makePolkadotScript } from './polkadot';
import { makeScatterScript } from './scatter';
import { makeTronProviderScript } from './tronProvider';

const ACCOUNT = '0xA11CE';
const approved = vi.hoisted(() => new Set<string>());
vi.mock('@/store/dapps/dappSelectors', () => ({ selectIsApproved: (host: string) => approved.has(host) }));
vi.mock('@/features/Dapp/flows/accounts', () => ({
  getEthereumAccounts: (address: string) => [address],
  getTronAccounts: (address: string) => [address],
  getScatterIdentity: (address: string) => ({ accounts: [{ name: address }] }),
}));
vi.mock('@/store/networks/selectNetwork', () => ({ selectNetworkByWallet: () => ({}) }));
vi.mock('@/store/networks/rpcUrls', () => ({ getSelectedRpcUrl: () => 'https://node.example' }));

beforeEach(() => approved.clear());

interface Message {
  apiName: string;
  messageId: string;
  payload?: unknown;
}

/**
 * A page of the host in which the scripts have run, behind the page's own ones; `serve` stands for the app and throws
 * what it refuses with.
 */
function openPage(
  host: string,
  scripts: string,
  serve: (message: Message) => unknown = () => null,
  ownScripts = '',
) {
  const posted: [apiName: string, payload: unknown][] = [];
  const answer = (message: Message) => {
    try {
      return { err: null, result: serve(message) };
    } catch (err) {
      return { err: err as DAppError, result: null };
    }
  };
  const postMessage = (text: string) => {
    const message: Message = JSON.parse(text);
    posted.push([message.apiName, message.payload]);
    const answered = JSON.stringify({ messageId: message.messageId, ...answer(message) });
    setTimeout(() => run(`Velmora._handleApiCallback(${answered})`));
  };
  const document = { title: 'Page', addEventListener: () => {} };
  const history = { pushState: () => 'pushed', replaceState: () => {} };
  const location = { protocol: 'https:', hostname: host, href: `https://${host}/` };
  const heard: ((event: { isTrusted: boolean }) => void)[] = [];
  const events = new EventTarget();
  const addEventListener = (name: string, listener: (typeof heard)[number] & EventListener) =>
    name === 'pointerdown' ? void heard.push(listener) : events.addEventListener(name, listener);
  const dispatchEvent = (event: Event) => events.dispatchEvent(event);
  const page = createContext({
    ...{
      crypto,
      setTimeout,
      document,
      history,
      location,
      addEventListener,
      dispatchEvent,
      CustomEvent,
      Event,
    },
    ReactNativeWebView: { postMessage },
  });
  const run = (script: string) => runInContext(script, page);
  run(`var window = globalThis;${ownScripts}`);
  run(`'use strict';${pageSdkScripts.join('')}${scripts}`);
  /** The outcome as this side of the page can compare it. */
  const ask = async (expression: string) => {
    const outcome = await run(
      `Promise.resolve().then(() => ${expression}).then((done) => ({ done }), ({ message, code, data }) => ({ message, code, data }))`,
    );
    return JSON.parse(JSON.stringify(outcome));
  };
  /** Pages can make up what nobody has done. */
  const touch = (isTrusted = true) => {
    for (const listener of heard) listener({ isTrusted });
  };
  return { posted, run, ask, touch };
}

const ethereum = (host: string, chainId: number | string = 1) =>
  makeEthereumProviderScript(host, false, chainId, ACCOUNT);

test('only the approved site knows the account, also when another one comes to stand in its place', async () => {
  approved.add('shop.example');
  const script = ethereum('shop.example');
  const read = "[ethereum.selectedAddress, ethereum.send({ method: 'eth_accounts' }).result]";
  const shop = openPage('shop.example', script);
  expect(await shop.ask(read)).toEqual({ done: [ACCOUNT, [ACCOUNT]] });
  expect(shop.posted).toEqual([]);
  const stranger = openPage('evil.example', script);
  expect(await stranger.ask(read)).toEqual({ done: [null, []] });
  await stranger.ask(read);
  expect(stranger.posted).toEqual([['native.toastInfo', expect.stringContaining('ethereum.enable()')]]);
});

test('a page hears of the wallet that comes after its scripts, and finds it among others', async () => {
  const look = `var found = [];
    addEventListener('eip6963:announceProvider', ({ detail }) => found.push(detail));
    addEventListener('ethereum#initialized', () => found.push({ provider: window.ethereum }));`;
  const { ask } = openPage('shop.example', ethereum('shop.example'), undefined, look);
  const wallets = 'found.map(({ info, provider }) => [info?.name, provider === ethereum])';
  const [named, unnamed] = [
    ['Velmora', true],
    [null, true],
  ];
  expect(await ask(wallets)).toEqual({ done: [named, unnamed] });
  await ask("dispatchEvent(new Event('eip6963:requestProvider'))");
  expect(await ask(wallets)).toEqual({ done: [named, unnamed, named] });
});

test('a page keeps the Ethereum object that it has made before the wallet came', async () => {
  const own =
    "function Web3(url) { this.url = url; this.eth = {}; } var web3 = new Web3('https://node.example');";
  const { ask } = openPage('shop.example', ethereum('shop.example'), undefined, own);
  expect(await ask('[web3.url, ethereum.isVelmora]')).toEqual({ done: ['https://node.example', true] });
});

test.each(["Object.defineProperty(window, 'ethereum', { value: null });", 'window.Web3 = { version: 4 };'])(
  'what a page has made for itself keeps the wallet from nobody: %s',
  async (own) => {
    const look = "var found = 0; addEventListener('eip6963:announceProvider', () => (found += 1));";
    const { ask } = openPage('shop.example', ethereum('shop.example'), undefined, own + look);
    expect(await ask('found')).toEqual({ done: 1 });
  },
);

test('a page that was refused the address is refused at once until the user touches it', async () => {
  let isWilling = false;
  const { posted, ask, touch } = openPage('shop.example', ethereum('shop.example'), () => {
    if (isWilling) return [ACCOUNT];
    throw { message: 'no', code: 4001 };
  });
  expect(await ask("ethereum.request({ method: 'eth_requestAccounts' })")).toEqual({
    message: 'no',
    code: 4001,
  });
  const refusal = { message: 'user_canceled', code: 4001 };
  expect(await ask('ethereum.enable()')).toEqual(refusal);
  const old = `new Promise((_, fail) => {
    ethereum.sendAsync({ method: 'eth_accounts' }, fail).catch(() => {});
  })`;
  expect(await ask(old)).toEqual(refusal);
  touch(false);
  expect(await ask('ethereum.enable()')).toEqual(refusal);
  expect(posted).toEqual([['ethereum.enable', undefined]]);

  touch();
  expect(await ask(old)).toEqual(refusal);
  expect(await ask('ethereum.enable()')).toEqual({ message: 'no', code: 4001 });
  expect(await ask('ethereum.enable()')).toEqual(refusal);
  expect(posted).toHaveLength(2);

  touch();
  isWilling = true;
  const connect = `new Promise((done) =>
    ethereum.sendAsync({ method: 'eth_requestAccounts' }, (_, { result }) => done(result)))`;
  expect(await ask(connect)).toEqual({ done: [ACCOUNT] });
  expect(await ask('ethereum.enable()')).toEqual({ done: [ACCOUNT] });
  expect(await ask("ethereum.request({ method: 'eth_accounts' })")).toEqual({ done: [ACCOUNT] });
});

test('a page that was refused the address can still ask for all else', async () => {
  const { ask } = openPage('shop.example', ethereum('shop.example'), ({ apiName }) => {
    if (apiName === 'ethereum.sendAsync') return '0x5';
    throw { message: 'no', code: 4001 };
  });
  await ask('ethereum.enable()');
  const read = `new Promise((done) =>
    ethereum.sendAsync({ method: 'eth_blockNumber' }, (_, { result }) => done(result)))`;
  expect(await ask(read)).toEqual({ done: '0x5' });
});

test('a page that only looks whether it is connected asks once, and can still connect', async () => {
  let isConnecting = false;
  const { posted, ask, touch } = openPage('shop.example', ethereum('shop.example'), ({ apiName }) => {
    if (apiName === 'ethereum.enable' && isConnecting) return [ACCOUNT];
    throw { message: 'no', code: 4001 };
  });
  const look = `Promise.all([
    ethereum.request({ method: 'eth_accounts' }),
    ethereum.send('personal_listAccounts'),
    new Promise((done) => ethereum.sendAsync({ method: 'eth_accounts' }, (_, { result }) => done(result))),
  ])`;
  expect(await ask(look)).toEqual({ done: [[], [], []] });
  expect(await ask(look)).toEqual({ done: [[], [], []] });
  expect(posted).toHaveLength(1);
  expect(await ask("ethereum.request({ method: 'eth_requestAccounts' })")).toMatchObject({ code: 4001 });
  expect(await ask(look)).toEqual({ done: [[], [], []] });
  expect(posted.map(([apiName]) => apiName)).toEqual(['ethereum.sendAsync', 'ethereum.enable']);

  touch();
  isConnecting = true;
  expect(await ask('ethereum.enable()')).toEqual({ done: [ACCOUNT] });
  await ask("ethereum.request({ method: 'eth_accounts' })");
  expect(posted.at(-1)?.[0]).toBe('ethereum.sendAsync');
});

test.each([
  ['a result of the node', { jsonrpc: '2.0', id: 1, result: '0x5' }, { done: '0x5' }],
  ['an answer of the app', { id: 7 }, { done: { id: 7 } }],
  [
    'a call that the node refuses',
    { jsonrpc: '2.0', id: 1, error: { code: 3, message: 'reverted', data: '0x08' } },
    { code: 3, message: 'reverted', data: '0x08' },
  ],
])('%s reaches the page as what it is', async (_name, answer, outcome) => {
  const { ask } = openPage('shop.example', ethereum('shop.example'), () => answer);
  expect(await ask("ethereum.request({ method: 'eth_call', params: [] })")).toEqual(outcome);
});

test.each([
  ['wallet_switchEthereumChain', '0x1', '0x89'],
  ['wallet_addEthereumChain', '0x89', '0x89'],
  // The user has added the network and stays on the old one.
  ['wallet_addEthereumChain', '0x1', '0x1'],
])('after %s the page stands on the chain of the app (%s)', async (method, current, expected) => {
  const { run, ask } = openPage('shop.example', ethereum('shop.example'), ({ payload }) =>
    (payload as { method: string }).method === 'eth_chainId' ? current : { result: null },
  );
  run("var heard = []; ethereum.on('chainChanged', (chainId) => heard.push(chainId));");
  await ask(`ethereum.request({ method: '${method}', params: [{ chainId: '0x89' }] })`);
  expect(await ask('[ethereum.chainId, heard]')).toEqual({
    done: [expected, expected === '0x89' ? ['0x89'] : []],
  });
});

test('pages load under wallets whose chains have no numbers', async () => {
  const { ask } = openPage('shop.example', ethereum('shop.example', 'cosmoshub-4'));
  expect(await ask('[ethereum.chainId, ethereum.networkVersion]')).toEqual({ done: ['0x0', 'cosmoshub-4'] });
});

test('a Tron page has texts and transactions signed, with each way to hear of it', async () => {
  const library = `window.TronWeb = function () {
    this.address = { toHex: () => '41' };
    this.trx = {};
  };`;
  const wallet = { chainType: 'TRON', address: 'T1' } as WalletRecord;
  const page = openPage('dex.example', library + makeTronProviderScript(wallet), () => 'signed');
  expect(await page.ask("tronWeb.trx.sign('48')")).toEqual({ done: 'signed' });
  const call = (name: string, ...others: string[]) =>
    page.ask(
      `new Promise((done) => tronWeb.trx.${name}({ id: 1 }, ${others.join('')} (...answer) => done(answer.map(String))))`,
    );
  expect(await call('sign')).toEqual({ done: ['null', 'signed'] });
  expect(await call('sign', 'null,', 'false,')).toEqual({ done: ['null', 'signed'] });
  expect(page.posted).toEqual([
    ['tron.signMessage', { tx: '48', from: 'T1', useTronHeader: true }],
    ['tron.signTransaction', { tx: { id: 1 }, from: 'T1', useTronHeader: true }],
    ['tron.signTransaction', { tx: { id: 1 }, from: 'T1', useTronHeader: false }],
  ]);
  const message = 'multiSign is not supported';
  expect(await call('multiSign', 'null,')).toEqual({ done: [`Error: ${message}`] });
  expect(await page.ask("tronWeb.trx.multiSign({ id: 1 }, 'key')")).toEqual({ message });
});

test('no page that comes to stand in the place of an EOS resource site gets its account', async () => {
  const script = makeEosAccountScript('vote.example', {
    accountName: 'alice',
    provider: '',
    chainId: 'aca3',
  });
  const read = '[Velmora.eosAccountName, Velmora.eosChainId]';
  expect(await openPage('vote.example', script).ask(read)).toEqual({ done: ['alice', 'aca3'] });
  expect(await openPage('evil.example', script).ask(read)).toEqual({ done: [null, null] });
});

test('an EOS page hands its client over to the signer', async () => {
  const script = makeScatterScript('game.example', 'alice', {} as NetworkRecord);
  const page = openPage('game.example', script, () => ({
    serializedTransaction: { 0: 1, 1: 2 },
    signatures: ['SIG'],
  }));
  const options = `scatter.eos({ host: 'node', port: 443, chainId: 'aca3' }, function (given) { this.given = given; })`;
  expect(await page.ask(`(({ given }) => [given.httpEndpoint, given.expireInSeconds])(${options})`)).toEqual({
    done: ['https://node:443', 60],
  });
  expect(await page.ask(`${options}.given.signProvider({ buf: [1] })`)).toEqual({
    done: { serializedTransaction: [1, 2], signatures: ['SIG'] },
  });
  expect(page.posted).toEqual([
    ['eos.signTransaction', { signargs: { buf: [1] }, txObject: {}, chainId: 'aca3' }],
  ]);
  expect(await page.ask('scatter.identity')).toEqual({ done: null });
});

test('an EOS page keeps a login of its first seconds, until the user ends it', async () => {
  vi.useFakeTimers();
  const script = makeScatterScript('game.example', 'alice', {} as NetworkRecord);
  const page = openPage('game.example', script, () => ({ name: 'alice' }));
  const login = page.ask('scatter.getIdentity()');
  await vi.advanceTimersByTimeAsync(3000);
  expect(await login).toEqual({ done: { name: 'alice' } });
  expect(await page.ask('scatter.identity')).toEqual({ done: { name: 'alice' } });
  expect(await page.ask('scatter.checkLogin()')).toEqual({ done: { name: 'alice' } });
  page.run('scatter.logout()');
  expect(await page.ask('scatter.identity')).toEqual({ done: null });
  vi.useRealTimers();
});

test('a Polkadot page hears of the accounts, tells its signatures apart and sees what it can ask for', async () => {
  const page = openPage('council.example', makePolkadotScript(), ({ apiName }) =>
    apiName === 'polkadot.getAccounts' ? [{ address: '1A' }] : '0x01',
  );
  const enable = "injectedWeb3['polkadot-js'].enable('x')";
  const sign = `${enable}.then(({ signer }) => signer.signPayload({}))`;
  const answers = [await page.ask(sign), await page.ask(sign)];
  expect(answers).toEqual([1, 2].map((id) => ({ done: { signature: '0x01', id } })));
  const hear = `${enable}.then(({ accounts }) => new Promise((done) => accounts.subscribe(done)))`;
  expect(await page.ask(hear)).toEqual({ done: [{ address: '1A' }] });
  expect(await page.ask(`${enable}.then(({ signer }) => Object.keys(signer))`)).toEqual({
    done: ['signPayload'],
  });
});

test('a site of one document tells where it goes', async () => {
  const page = openPage('shop.example', historyHookScript);
  expect(await page.ask("history.pushState(null, '', '/cart')")).toEqual({ done: 'pushed' });
  await vi.waitFor(() =>
    expect(page.posted).toEqual([
      ['private.historyChange', { url: 'https://shop.example/', title: 'Page', api: 'pushState' }],
    ]),
  );
});
