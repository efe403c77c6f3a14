import type { ComponentProps } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { eventBus, openEventBus } from '@/base/eventBus';
import { dappAction } from '@/features/Dapp/flows/dappAction';
import { ask } from '@/features/Dapp/flows/questions';
import type { ContactList } from '@/features/Setting/contacts/ContactList';
import type { AlertButton } from '@/platform/alertTypes';
import { DOMAINS } from '@/platform/gateway';
import type { ContactRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { setLinkRouter } from '@/ui/navigation/links';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast, type ToastOptions } from '@/ui/toast/Toast';
import { DAppMessageManager, type PageCallbackId } from './DAppMessageManager';
import { defaultOptions, keepHeaderReadable, PagePreloadOptions } from './pageOptions';
import { DAPP_ERROR_CODES, type DAppScreen, type MessageId } from './types';

const showAlert = vi.hoisted(() =>
  vi.fn((..._alert: [string, string, AlertButton[]?]) => () => {}),
);
const app = vi.hoisted(() => ({ setString: vi.fn(async () => {}) }));
vi.mock('@/features/Dapp/flows/DAppFlowRegistry', () => ({ DAppFlowRegistry: {} }));
vi.mock('@/platform/clipboard', () => app);
vi.mock('./legacyEos', () => ({ legacyEos: {} }));
vi.mock('@/platform/alert', () => ({ alert: showAlert }));
vi.mock('@/services/http/client', () => ({ getHeaders: () => ({ Authorization: 'Token secret' }) }));
vi.mock('@/store/localData/ownSites', () => ({
  isSelfSite: (url?: string) => url?.startsWith('https://own.example') ?? false,
}));
vi.mock('@/store/localData/globalSelectors', () => ({ selectEnv: () => 'PRODUCTION' }));

const wallet = { address: '0x1' } as WalletRecord;
const network = { chainId: 1 } as NetworkRecord;

function openPage(screen: Partial<DAppScreen> = {}) {
  const page = { host: 'shop.example', scripts: [] as string[] };
  const view = {
    onNavigationStateChange: vi.fn(),
    setWebViewOptions: vi.fn(),
    getOriginHost: () => page.host,
    ...screen,
  };
  const webView = { unmounted: false, injectJavaScript: (script: string) => page.scripts.push(script) };
  const manager = new DAppMessageManager(view, webView);
  const post = (
    apiName: unknown,
    payload?: unknown,
    messageId: unknown = 'a1',
    url = 'https://shop.example/',
  ) => manager.handleAPICall(JSON.stringify({ apiName, messageId, payload }), url, wallet, network);
  const readAnswers = () =>
    page.scripts.map((script) => JSON.parse(script.slice('Velmora._handleApiCallback('.length, -1)));
  return { page, view, webView, manager, post, readAnswers };
}

const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(async () => {
  showAlert.mockClear();
  vi.useRealTimers();
  // By then the refusals of earlier runs are there.
  await ask('nobody', async () => {});
});

it('reads only what is a request', async () => {
  const { page, manager, post, readAnswers } = openPage();
  expect(manager.handleAPICall('{"type":"own message of the page"}')).toBe(false);
  expect(showAlert).not.toHaveBeenCalled();
  manager.handleAPICall('apiName messageId');
  page.host = 'second.example';
  post('native.toast', {}, 0);
  page.host = 'third.example';
  post('', {});
  await settle();
  expect(showAlert.mock.calls.map(([title, message]) => [title, message])).toEqual([
    ['invalid JSON', 'apiName messageId'],
    ['', 'invalid messageId'],
    ['', 'invalid apiName'],
  ]);
  expect(readAnswers()).toEqual([]);
});

it.each([
  ['ethereum.sendAsync', { method: 'eth_chainId' }, 'sendAsync', { method: 'eth_chainId' }],
  [
    'transaction.tokenPay',
    { to: '0x2', value: '1' },
    'sendAsync',
    { method: 'eth_sendTransaction', params: [{ to: '0x2', value: '1' }] },
  ],
  [
    'transaction.personalSign',
    { address: '0x1', message: 'Hi' },
    'sendAsync',
    { method: 'personal_sign', params: ['0x1', 'Hi'] },
  ],
  ['user.getCurrentAccount', undefined, 'getSingleEthereumAccount', undefined],
])('hands %s to the chain', (apiName, payload, actionName, handed) => {
  const serve = vi.spyOn(dappAction, 'ethereum').mockImplementation(() => {});
  openPage().post(apiName, payload, 7);
  expect(serve).toHaveBeenCalledExactlyOnceWith(
    expect.anything(),
    7,
    { actionName, payload: handed },
    wallet,
    network,
  );
  serve.mockRestore();
});

it.each(['user.getProfile', 'transaction.send', 'private.unknown', 'constructor.name', 'native.toString'])(
  'serves no %s',
  (apiName) => {
    const { post, readAnswers } = openPage();
    post(apiName);
    expect(readAnswers()).toEqual([
      { messageId: 'a1', err: { message: `method ${apiName} not found` }, result: null },
    ]);
  },
);

it('lets no page beneath another screen reach into that', async () => {
  const { post, readAnswers } = openPage({ isInFront: () => false });
  post('native.setClipboard', '0xthief');
  post('native.alert', 'Pay to 0xthief');
  await Promise.resolve();
  expect([app.setString.mock.calls, showAlert.mock.calls]).toEqual([[], []]);
  expect(readAnswers()).toMatchObject([{ err: { code: 4001 } }, { err: { code: 4001 } }]);
});

it('gives the login to own sites alone, whatever a page says of itself', () => {
  const { post, readAnswers } = openPage();
  post('private.historyChange', { url: 'https://own.example/' });
  post('private.getHeaders');
  post('private.emitEvent', { eventName: 'dapp/quizPassed' });
  // A site that remote configuration alone calls an own one.
  post('private.getHeaders', undefined, 'b', 'https://own.example/');
  post('private.getHeaders', undefined, 'b', `https://page.${DOMAINS.main.ident}/`);
  const [refused, alsoRefused, listed, answered] = readAnswers();
  expect([refused.err.message, alsoRefused.err.message, listed.err.message]).toEqual([
    'method private.getHeaders not found',
    'method private.emitEvent not found',
    'method private.getHeaders not found',
  ]);
  expect(JSON.parse(answered.result)).toEqual({ Authorization: 'Token secret' });
});

it('lets the app answer an event of an own site, and forgets the one that nobody answered', () => {
  const { manager, post, readAnswers } = openPage();
  const serve = ({ callbackId, params }: { callbackId: PageCallbackId; params: unknown }) =>
    eventBus.emit(callbackId, { err: null, result: params });
  openEventBus.on('test/event', serve);
  post('private.emitEvent', { eventName: 'test/event', params: 5 }, 'c1', 'https://own.example/');
  expect(readAnswers()).toEqual([{ messageId: 'c1', err: null, result: 5 }]);
  openEventBus.removeListener('test/event', serve);
  post('private.emitEvent', { eventName: 'test/event' }, 'c2', 'https://own.example/');
  expect(eventBus.listenerCount('dapp/private/c2')).toBe(1);
  manager.dispose();
  expect(eventBus.listenerCount('dapp/private/c2')).toBe(0);
});

it('answers the site that asked, not the one that has come since', () => {
  let answerFirst = () => {};
  const serve = vi.spyOn(dappAction, 'ethereum').mockImplementation((bridge, messageId) => {
    answerFirst = () => bridge.invokeAPICallback({ messageId, err: null, result: ['0x1'] });
  });
  const { page, webView, post, readAnswers } = openPage();
  const ask = (id: MessageId) => {
    post('ethereum.enable', undefined, id);
    return answerFirst;
  };
  const answerShop = ask(1);
  page.host = 'evil.example';
  const answerEvil = ask(1);
  answerShop();
  expect(readAnswers()).toEqual([]);
  page.host = 'shop.example';
  answerEvil();
  answerShop();
  expect(readAnswers()).toEqual([{ messageId: 1, err: null, result: ['0x1'] }]);
  webView.unmounted = true;
  answerShop();
  expect(page.scripts).toHaveLength(1);
  serve.mockRestore();
});

it('takes valid options of a page, from its requests and from its address', () => {
  const { view, post } = openPage();
  post('layout.setOptions', { hbg: ['#fff', '#000'], hfg: 'url(x)', lfg: '#123456', other: 1, title: {} });
  expect(view.setWebViewOptions).toHaveBeenCalledExactlyOnceWith({ hbg: ['#fff', '#000'], lfg: '#123456' });

  const read = (query: string) => new PagePreloadOptions(`https://shop.example/?${query}`).getOptions();
  const options = read('hbg=fff,000&hfg=%23123456&lfg=no&title=100%25%20%26%20more&q=100%');
  expect(options).toMatchObject({ hbg: ['fff', '000'], hfg: '#123456', title: '100% & more' });
  expect(options.lfg).toBe(read('').lfg);
  expect(PagePreloadOptions.colorPipe(options.hbg)).toBe('#fff');
  expect(PagePreloadOptions.addAlphaToHex('fff', 0.2)).toBe('#ffffff33');
});

it.each<[hfg: string, hbg: string | string[], isKept: boolean]>([
  ['#000000', 'fff', true],
  ['rgb(255, 255, 255)', ['#123456', '#000'], true],
  ['fff', '#fdfdfd', false],
  ['#ffffff', ['#000000', '#ffff00'], false],
  ['#00000008', '#ffffff', false],
  ['rgba(0, 0, 0, 0.9)', '#000000ff', false],
  ['#ffffff', 'rgba(0, 0, 0, 0.05)', false],
])('lets a page draw the way out in %s on %s: %s', (hfg, hbg, isKept) => {
  const options = { ...defaultOptions, hfg, hbg, lfg: '#123456' };
  const own = { ...defaultOptions, lfg: '#123456' };
  expect(keepHeaderReadable(options)).toEqual(isKept ? options : own);
});

it('keeps the way out of the browser free from a page that opens one dialog behind the other', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  const tell = vi.spyOn(Toast, 'show').mockReturnValueOnce({} as never);
  const { post, readAnswers } = openPage({ getOriginHost: () => 'sticky.example' });
  const press = async (index: number) => {
    showAlert.mock.lastCall?.[2]?.[index]?.onPress?.();
    await vi.advanceTimersByTimeAsync(0);
  };
  for (let count = 0; count < 20; count++) post('native.alert', `Stay ${count}`);
  await vi.advanceTimersByTimeAsync(0);
  expect(showAlert).toHaveBeenCalledOnce();
  await press(0);
  await vi.advanceTimersByTimeAsync(2900);
  expect(showAlert).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(100);
  expect(showAlert.mock.calls.map(([, message]) => message)).toEqual(['Stay 0', 'Stay 19']);
  await press(0);

  for (let count = 0; count < 3; count++) {
    post('native.confirm', { message: 'Stay?' });
    await vi.advanceTimersByTimeAsync(3000);
    await press(0);
  }
  post('native.confirm', { message: 'Stay?' });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(showAlert).toHaveBeenCalledTimes(5);
  expect(tell).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ letsTouchesPass: true }));
  expect(readAnswers()).toHaveLength(4);
});

it('leaves the user time to close a page that leads him away each time he comes back', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { manager, post, readAnswers } = openPage();
  const handleUrl = vi.fn(() => true);
  setLinkRouter({ handleUrl, preHandleUrl: () => {} });
  const leadAway = () => void post('navigator.routeTo', { screen: 'About' });
  leadAway();
  manager.leaveFront();
  manager.comeToFront();
  leadAway();
  expect(handleUrl).toHaveBeenCalledOnce();
  expect(readAnswers()).toMatchObject([{ err: { code: 4001 } }]);
  vi.advanceTimersByTime(3000);
  leadAway();
  expect(handleUrl).toHaveBeenCalledTimes(2);
});

it("shows a page's notices neither over a sheet nor in the place of the app's own", async () => {
  const place = { isInFront: true };
  const { manager, post, readAnswers } = openPage({ isInFront: () => place.isInFront });
  const shown: unknown[] = [];
  const note = ({ content: { props } }: { content: { props: ToastOptions } }) => {
    shown.push(props.letsTouchesPass ? `${props.message}, and the app within reach` : props.message);
  };
  openEventBus.on('ToastShow', note);
  post('native.showLoading', 'Paying 1 ETH');
  expect([shown, Toast.isShown()]).toEqual([['Paying 1 ETH, and the app within reach'], true]);
  place.isInFront = false;
  manager.leaveFront();
  expect(Toast.isShown()).toBe(false);
  post('native.toast', { message: 'Paying 1 ETH', type: 'success' }, 'a2');

  place.isInFront = true;
  Toast.loading('Signing');
  post('native.toastInfo', 'Signed', 'a3');
  post('native.hideLoading', undefined, 'a4');
  await settle();
  expect([shown, Toast.isShown()]).toEqual([['Paying 1 ETH, and the app within reach', 'Signing'], true]);
  expect(readAnswers()).toEqual(
    ['a2', 'a3', 'a4'].map((messageId) => ({ messageId, err: null, result: true })),
  );
  await Toast.hide();
  openEventBus.removeListener('ToastShow', note);
});

it('answers a page that asks for a contact, also when the user leaves the list without one', async () => {
  const { post, readAnswers } = openPage({ getOriginHost: () => 'friends.example' });
  const navigate = vi.spyOn(NavigationService, 'navigate').mockImplementation(() => {});
  const openList = async (messageId: string) => {
    post('user.selectContact', { chainType: 'ETHEREUM' }, messageId);
    await vi.waitFor(() => expect(showAlert).toHaveBeenCalledOnce());
    showAlert.mock.lastCall?.[2]?.[1]?.onPress?.();
    await vi.waitFor(() => expect(navigate).toHaveBeenCalledOnce());
    const { passProps } = navigate.mock.lastCall?.[0] ?? {};
    showAlert.mockClear();
    navigate.mockClear();
    return passProps as ComponentProps<typeof ContactList>;
  };
  const alice = { id: 'c1', name: 'Alice', chainType: 'ETHEREUM', address: '0xa' } as ContactRecord;
  const list = await openList('a1');
  list.handleContactSelect?.(alice);
  list.onClosed?.();
  (await openList('a2')).onClosed?.();
  expect(readAnswers()).toMatchObject([
    { messageId: 'a1', err: null, result: { address: '0xa' } },
    { messageId: 'a2', err: { code: DAPP_ERROR_CODES.USER_CANCELED }, result: null },
  ]);
  navigate.mockRestore();
});

it('refuses a page that misuses the screen with the reason', () => {
  const configureNavigator = () => {
    throw new Error('configure *orientation* is invalid');
  };
  const { post, readAnswers } = openPage({ configureNavigator });
  post('navigator.configure', { orientation: 'upside' });
  expect(readAnswers()[0]).toMatchObject({ err: { message: 'configure *orientation* is invalid' } });
});
