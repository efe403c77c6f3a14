import { beforeEach, expect, test, vi } from 'vitest';
import { captureException } from '@/base/errorReporter';
import { openEventBus } from '@/base/eventBus';
import { bootstrap, initNetworkDependencies } from './bootstrap';

const { calls, failing } = vi.hoisted(() => ({ calls: [] as string[], failing: new Map<string, unknown>() }));

/** Notes its call; fails at once with an error, later with a rejected promise. */
const service = vi.hoisted(() => (name: string) => () => {
  calls.push(name);
  const failure = failing.get(name);
  if (failure instanceof Error) throw failure;
  return failure;
});

vi.mock('@/base/errorReporter', () => ({ captureException: vi.fn(), doNothing: () => {} }));
vi.mock('@/native/nativeModules', () => ({
  syncCacheModules: { SilentRefreshCacheModules: service('userAgent') },
  tokenWidget: {
    refreshGasWidget: () => {},
    refreshCurrency: () => {},
    switchEnvironment: service('widgets'),
  },
}));
vi.mock('@/app/lifecycle/lifecycle', () => ({
  CONNECTIVITY_EVENT: 'connectivity',
  init: service('lifecycle'),
}));
vi.mock('@/services/exchange/refreshes', () => ({
  updateOtcConfig: service('otc'),
  updateQuandrelConfig: service('exchange'),
  updateQuandrelTokens: service('exchangeTokens'),
}));
vi.mock('@/services/exchange/marketScreenData', () => ({ updateMarketScreenDataAsync: service('market') }));
vi.mock('@/app/start/maintenance', () => ({ init: service('maintenance') }));
vi.mock('@/app/start/tasks/animations', () => ({ animationRegistry: { init: service('animations') } }));
vi.mock('@/app/start/tasks/dappBlacklist', () => ({ dappBlacklist: { init: service('blacklist') } }));
vi.mock('@/app/start/tasks/networkConfig', () => ({
  async updateNetworkConfig() {
    calls.push('networks');
    return !failing.has('networks');
  },
}));
vi.mock('@/app/start/tasks/terms', () => ({ updateTerms: service('terms') }));
vi.mock('@/features/Identity/quiz', () => ({ quiz: { init: service('quiz') } }));
vi.mock('@/native/biometricMode', () => ({ updateMode: service('biometricMode') }));
vi.mock('@/wallet/accounts/bitcoinPaths', () => ({ bitcoinPaths: { init: service('bitcoinPaths') } }));
vi.mock('@/store/deviceSelectors', () => ({
  selectAuthToken: () => null,
  selectCurrencyWithUnit: () => ({ unit: 'USD', symbol: '$' }),
  selectIsNewInstalled: () => true,
}));
vi.mock('@/store/reviewFlag', () => ({ selectIsInReview: () => false }));
vi.mock('@/app/updates/otaUpdater', () => ({ otaUpdater: { init: service('updates') } }));
vi.mock('@/wallet/signRequest/TransactionQueueService', () => ({
  TransactionQueueService: { getInstance: () => ({ clear: service('signQueue') }) },
}));
vi.mock('@/chains/networks/rpcHealth', () => ({
  detectCurrentNetworkHealthStateWithLogger: service('health'),
}));
vi.mock('@/wallet/trackers/blockTracker', () => ({ initTxStateManager: service('transactions') }));
vi.mock('@/services/translations/overTheAir', () => ({ initTranslations: service('translations') }));
vi.mock('@/services/analytics/analytics', () => ({ track: (name: string) => calls.push(name) }));
vi.mock('@/services/http/hosts', () => ({ getBlockchainHost: () => '', getMarketV2Host: () => '' }));
vi.mock('@/services/notifications/notifications', () => ({
  notificationCenter: { updateNotifications: service('notifications') },
}));
vi.mock('@/services/push/push', () => ({
  firebaseMessage: {
    useDynamicDomain: service('domain'),
    initPush: service('push'),
    syncDevice: service('syncDevice'),
  },
}));
vi.mock('@/services/remoteConfig/remoteConfig', () => ({
  HotConfig: { init: async () => service('config')() },
}));

const NETWORK_LOADERS =
  'networks syncDevice quiz notifications terms exchange exchangeTokens otc market blacklist'.split(' ');

const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  calls.length = 0;
  failing.clear();
  vi.clearAllMocks();
});

test('a service that fails is reported and holds back none behind it', async () => {
  failing.set('biometricMode', new Error('at once'));
  failing.set('push', Promise.reject(new Error('later')));
  failing.set('config', new Error('offline'));
  await bootstrap();
  await settle();
  expect(calls).toEqual([
    ...'domain updates translations biometricMode push maintenance animations lifecycle bitcoinPaths'.split(
      ' ',
    ),
    ...'transactions config health signQueue first_open_custom userAgent widgets'.split(' '),
    ...NETWORK_LOADERS,
  ]);
  expect(vi.mocked(captureException).mock.calls.map(([error]) => (error as Error).message)).toEqual([
    'at once',
    'later',
  ]);
});

test('what needs the network waits for remote configuration; a loader that fails holds back no other', async () => {
  let settleConfig = () => {};
  failing.set('config', new Promise<void>((resolve) => (settleConfig = resolve)));
  failing.set('syncDevice', new Error('at once'));
  void initNetworkDependencies();
  await settle();
  expect(calls).toEqual(['config']);
  settleConfig();
  await settle();
  expect(calls).toEqual(['config', ...NETWORK_LOADERS]);
});

test.each([
  ['login', 'auth/done', 'config'],
  ['login', 'auth/done', 'networks'],
  ['connection', 'connectivity', 'config'],
])(
  'what could not be had for want of a %s is loaded as soon as there is one, once',
  async (_, event, missing) => {
    failing.set(missing, new Error('refused'));
    await initNetworkDependencies();
    await settle();
    failing.clear();
    calls.length = 0;
    openEventBus.emit(event, true);
    await settle();
    expect(calls).toEqual(['config', ...NETWORK_LOADERS]);
    openEventBus.emit(event, true);
    await settle();
    expect(calls).toHaveLength(1 + NETWORK_LOADERS.length);
  },
);
