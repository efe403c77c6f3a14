import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { deepLinkRouter, handleUrl } from './deepLinkRouter';

const app = vi.hoisted(() => ({
  identifier: 'me',
  screen: 'Assets' as string | null,
  isLocked: false,
  queue: [] as (() => void)[],
  launchUrl: Promise.resolve<string | null>(null),
  listener: undefined as ((url: string) => void) | undefined,
  navigate: vi.fn(),
  track: vi.fn(),
  alert: vi.fn(),
  runUserCase: vi.fn(),
  setMigrationModal: vi.fn(),
  hideSheet: vi.fn(),
  enterFlow: vi.fn(),
  diagnosisPage: 'https://own.site/networks',
}));

vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    navigate: app.navigate,
    getCurrentScreenName: () => app.screen,
    isLockScreen: () => app.isLocked,
    addDelayTask: (task: () => void) => app.queue.push(task),
  },
}));
vi.mock('@/services/analytics/analytics', () => ({ track: app.track }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: {} }));
vi.mock('@/features/Dapp/flows/DAppFlowRegistry', () => ({
  DAppFlowRegistry: {
    isDAppProtocol: (text: string) => text.includes('simplewallet'),
    enterFlow: app.enterFlow,
  },
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/app/links/userCases', () => ({ runUserCase: app.runUserCase, userCaseTask: {} }));
vi.mock('@/store/localData/globalSetters', () => ({ updateMigrationModalVisible: app.setMigrationModal }));
vi.mock('@/store/localData/globalSelectors', async (load) => ({
  ...(await load<object>()),
  selectSettings: () => ({ networkDetection: { network299Url: app.diagnosisPage } }),
}));
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectIdentity: () => ({ identifier: app.identifier }),
  selectCurrentWallet: () => ({}),
  selectWalletsByChain: () => [],
}));
vi.mock('@/wallet/signRequest/signFlowService', () => ({ signFlowService: { hide: app.hideSheet } }));
vi.mock('@/store/networks/selectNetwork', () => ({ selectNetworkByWallet: () => ({}) }));
vi.mock('@/native/bridges/legacy', () => ({ legacyKeyStore: {} }));
vi.mock('@/wallet/accounts/identityWallets', () => ({ randomName: () => 'ETH-1' }));
vi.mock('@/platform/launchRequests', () => import('@/platform/launchRequests.native'));
vi.mock('@/platform/linking', () => ({
  getInitialUrl: () => app.launchUrl,
  onUrl: (listener: (url: string) => void) => {
    app.listener = listener;
  },
}));

const ADDRESS = '0x00000000219ab540356cBB839Cbe05303d7705Fa';
const wallet = { id: 'wallet' } as WalletRecord;
const network = { id: 'network' } as NetworkRecord;
const open = (url: string) => handleUrl(url, wallet, network);
const openedCases = () => app.runUserCase.mock.calls.map(([scheme]) => scheme);

beforeEach(() => {
  vi.clearAllMocks();
  Object.assign(app, { identifier: 'me', screen: 'Assets', isLocked: false, queue: [] });
});

describe('a link to a screen', () => {
  test.each<[string, string, object]>([
    ['velmorav2://navigate/About', 'About', {}],
    ['velmorav2://NAVIGATE?screen=Market', 'MarketTab', { screen: 'Market' }],
    ['velmorav2://navigate/screen=Language', 'Language', {}],
    ['velmorav2://navigate/Landing?chainType=EOS', 'Landing', {}],
    [
      'velmorav2://navigate/DappView?url=https%3A%2F%2Fa.b&needInjectWeb3=true',
      'DappView',
      { url: 'https://a.b' },
    ],
    ['velmorav2://navigate/WalletImport?chainType=EOS&content=a%20b', 'WalletImport', { chainType: 'EOS' }],
    ['velmorav2://navigate/ContactList?handleContactSelect=x', 'ContactList', {}],
    [
      'velmorav2://navigate/Quandrel?xChainReceiver=thief&makerSymbol=ETH',
      'Quandrel',
      { makerSymbol: 'ETH' },
    ],
    ['velmorav2://navigate/NetworkDetection?uri=https://a.b', 'NetworkDetection', { uri: app.diagnosisPage }],
  ])('%s opens %s', (url, screen, passProps) => {
    expect(open(url)).toBe(true);
    expect(app.navigate).toHaveBeenCalledExactlyOnceWith({ screen, passProps });
  });

  test.each([
    'velmorav2://navigate',
    'velmorav2://navigate?url=https://a.b',
    'velmorav2://navigate/Nowhere',
    'velmorav2://navigate/constructor',
    'velmorav2://navigate/NavModalStack?screen=TermsModal',
    'velmorav2://navigate/DappView?url=javascript:alert(1)',
    'velmorav2://navigate/DappView',
    'velmorav2://navigate/WalletImport?mode=MNEMONIC',
    'velmorav2://navigate/NodeDetail?chainType=Call%20us',
    'velmorav2://navigate/IdentityWalletDerive?password=x&mnemonic=a%20b',
    'velmorav2://navigate/IdentityBackupGuide',
    'velmorav2://navigate/ExportMnemonic?mnemonic=a',
    'velmorav2://navigate/WCConnectScreen?uri=https://a.b',
    'velmorav2://navigate/RiskConfirm?amount=32',
    'velmorav2://navigate/TransferOffline?payParams=x',
    'velmorav2://other?next=velmorav2://navigate/About',
    'Velmorav2://navigate/About',
  ])('%s opens nothing', (url) => {
    expect(open(url)).toBe(false);
    expect(app.navigate).not.toHaveBeenCalled();
  });
});

describe('other links', () => {
  it('open web pages in the app', () => {
    expect(open('https://a.b/c?session=1')).toBe(true);
    expect(app.navigate).toHaveBeenCalledWith({
      screen: 'DappView',
      passProps: { url: 'https://a.b/c?session=1' },
    });
  });

  it('pay, but neither sign nor fill in keys', () => {
    expect(open(`ethereum:${ADDRESS}?value=1`)).toBe(true);
    expect(open('ethereum:import-mnemonic-?value=secret')).toBe(true);
    expect(open(`ethereum:import-watch-?value=${ADDRESS}`)).toBe(true);
    expect(open(`ethereum:sign-personal-${ADDRESS}?message=a`)).toBe(false);
    expect(open('velmorav2://offlineSignTransaction?chainType=ETHEREUM&minVersion=2.9.8')).toBe(false);
    expect(openedCases()).toEqual([
      expect.objectContaining({ userCaseId: 'pay', params: { value: '1' } }),
      expect.objectContaining({ subUserCaseId: 'mnemonic', params: {} }),
      expect.objectContaining({ subUserCaseId: 'watch', params: { value: ADDRESS } }),
    ]);
  });

  it('connect with DApps elsewhere', () => {
    const [old, current] = ['wc:ab-1@1?bridge=https%3A%2F%2Fb.c&key=00', 'wc:ab-1@2?symKey=00'];
    for (const uri of [old, current]) {
      expect(open(`velmorav2://wc?uri=${encodeURIComponent(uri)}`)).toBe(true);
    }
    expect(app.navigate.mock.calls).toEqual([
      [
        {
          screen: 'WalletConnectNewSession',
          passProps: { uri: old, currentWallet: wallet, requestOriginatedFrom: 0 },
        },
      ],
      [{ screen: 'WCConnectScreen', passProps: { uri: current } }],
    ]);
    expect(open('velmorav2://wc?uri=%')).toBe(false);
  });

  it('log in and pay at sites that speak EOS', () => {
    const link = 'simplewallet://eos.io?param=%7B%7D';
    expect(open(link)).toBe(true);
    const current = { currentWallet: wallet, currentNetwork: network };
    expect(app.enterFlow).toHaveBeenCalledExactlyOnceWith(link, current);
  });

  it('serve only the hand-over of wallets before there is an identity', () => {
    app.identifier = '';
    expect(open('velmorav2://navigate/About')).toBe(false);
    expect(open('velmorav2://migration?ks=[]')).toBe(true);
    expect(app.setMigrationModal).toHaveBeenCalledWith(true);
    expect(app.navigate).not.toHaveBeenCalled();
  });
});

it('keeps secrets out of analytics', () => {
  const secret = 'SECRET';
  for (const url of [
    secret,
    `velmorav2://migration?ks=${secret}`,
    `velmorav2://wc?uri=${encodeURIComponent(`wc:1@2?symKey=${secret}`)}`,
    `velmorav2://wc?uri=%${secret}`,
    `velmorav2://navigate/About/${secret}?a=${secret}`,
    `velmorav2://navigate/ExportPrivateKey?privateKey=${secret}`,
    `velmorav2://${secret}`,
    `ethereum:import-privatekey-${secret}`,
    `ethereum:import-privatekey-?value=${secret}`,
    `ethereum:dapp_browser-?url=https://a.b/?token=${secret}`,
    `ethereum:import-privatekey-?value=${secret}#?`,
    `ethereum:${secret}?value=1`,
    `ethereum:sign-personal-${ADDRESS}?message=${secret}`,
    `https://a.b/?token=${secret}`,
    `{"protocol":"simplewallet","uuID":"${secret}"}`,
  ]) {
    open(url);
  }
  expect(app.track).toHaveBeenCalledTimes(15);
  expect(JSON.stringify(app.track.mock.calls)).not.toContain(secret);
});

it('makes links wait for the start and for the unlock', async () => {
  vi.useFakeTimers();
  app.screen = null;
  app.launchUrl = Promise.resolve('velmorav2://navigate/About');
  await deepLinkRouter.init();
  await vi.advanceTimersByTimeAsync(500);
  Object.assign(app, { screen: 'DoorGesture', isLocked: true });
  app.listener?.('velmorav2://navigate/Language');
  expect(app.navigate).not.toHaveBeenCalled();

  Object.assign(app, { screen: 'Assets', isLocked: false });
  for (const task of app.queue) task();
  app.listener?.('velmorav2://navigate/Currency');
  expect(app.navigate.mock.calls.map(([{ screen }]) => screen)).toEqual(['About', 'Language', 'Currency']);
  vi.useRealTimers();
});

it.each([
  [`ethereum:${ADDRESS}?value=1`, 1],
  ['simplewallet://eos.io?param=%7B%7D', 1],
  ['velmorav2://wc?uri=wc%3Aab-1%402%3FsymKey%3D00', 1],
  ['https://a.b', 2],
  ['velmorav2://navigate/About', 2],
])('%s launches the app, which the system repeats, and opens %i times', async (url, times) => {
  vi.useFakeTimers();
  const opened = () =>
    [app.navigate, app.runUserCase, app.enterFlow].flatMap(({ mock }) => mock.calls).length;
  app.launchUrl = Promise.resolve(url);
  // The user has opened the app, but not unlocked it.
  app.isLocked = true;
  await deepLinkRouter.init();
  await vi.advanceTimersByTimeAsync(500);
  app.queue = [];
  app.isLocked = false;
  for (const _ of [1, 2]) {
    await deepLinkRouter.init();
    await vi.advanceTimersByTimeAsync(500);
  }
  expect(opened()).toBe(times);
  app.listener?.(url);
  expect(opened()).toBe(times + 1);
  vi.useRealTimers();
});

it('closes an open signing sheet before a link opens its screen', async () => {
  let close = () => {};
  app.hideSheet.mockReturnValue(
    new Promise<void>((resolve) => {
      close = resolve;
    }),
  );
  eventBus.once('SignFlow/hide', () => {});
  // Pages open the bare scheme to bring the user back to the request that they have made.
  deepLinkRouter.preHandleUrl('velmorav2://');
  expect(app.hideSheet).not.toHaveBeenCalled();
  deepLinkRouter.preHandleUrl('velmorav2://navigate/About');
  expect(app.navigate).not.toHaveBeenCalled();
  close();
  await vi.waitFor(() => expect(app.navigate).toHaveBeenCalledOnce());
  eventBus.removeAllListeners('SignFlow/hide');
});
