import { CONNECTIVITY_EVENT, init as initLifecycle } from '@/app/lifecycle/lifecycle';
import { init as initMaintenance } from '@/app/start/maintenance';
import { animationRegistry } from '@/app/start/tasks/animations';
import { dappBlacklist } from '@/app/start/tasks/dappBlacklist';
import { updateNetworkConfig } from '@/app/start/tasks/networkConfig';
import { updateTerms } from '@/app/start/tasks/terms';
import { otaUpdater } from '@/app/updates/otaUpdater';
import { captureException, doNothing } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { detectCurrentNetworkHealthStateWithLogger } from '@/chains/networks/rpcHealth';
import { quiz } from '@/features/Identity/quiz';
import { updateMode } from '@/native/biometricMode';
import { syncCacheModules, tokenWidget } from '@/native/nativeModules';
import { track } from '@/services/analytics/analytics';
import { updateMarketScreenDataAsync } from '@/services/exchange/marketScreenData';
import { updateOtcConfig, updateQuandrelConfig, updateQuandrelTokens } from '@/services/exchange/refreshes';
import { getBlockchainHost, getMarketV2Host } from '@/services/http/hosts';
import { notificationCenter } from '@/services/notifications/notifications';
import { firebaseMessage } from '@/services/push/push';
import { HotConfig } from '@/services/remoteConfig/remoteConfig';
import { initTranslations } from '@/services/translations/overTheAir';
import { selectAuthToken, selectCurrencyWithUnit, selectIsNewInstalled } from '@/store/deviceSelectors';
import { IDENTITY_REMOVED_EVENT } from '@/store/identityActions';
import { selectIsInReview } from '@/store/reviewFlag';
import { providePageServices } from '@/ui/fragment/pageServices';
import { bitcoinPaths } from '@/wallet/accounts/bitcoinPaths';
import { TransactionQueueService } from '@/wallet/signRequest/TransactionQueueService';
import { initTxStateManager } from '@/wallet/trackers/blockTracker';

type Start = () => unknown;

function trackFirstOpen(): void {
  if (selectIsNewInstalled()) track('first_open_custom');
}

function refreshWidgets(): Promise<unknown> {
  const { unit, symbol } = selectCurrencyWithUnit();
  return Promise.all([
    tokenWidget.refreshGasWidget(selectAuthToken()),
    tokenWidget.refreshCurrency(unit, symbol),
    tokenWidget.switchEnvironment(getMarketV2Host(), getBlockchainHost('ETHEREUM')),
  ]);
}

/** In the order in which they start; none waits for another. */
const services: Record<string, Start> = {
  dynamicDomain: () => firebaseMessage.useDynamicDomain(),
  scriptUpdates: () => otaUpdater.init(),
  translations: () => initTranslations(true),
  biometricMode: () => updateMode(),
  push: () => firebaseMessage.initPush(),
  identityRemoval: () =>
    import('@/features/Identity/removeIdentity').then(({ finishRemoval }) => finishRemoval()),
  addressTypes: () =>
    import('@/features/Wallet/manage/addressType').then(({ finishAddressTypes }) => finishAddressTypes()),
  maintenance: () => initMaintenance(),
  animations: () => animationRegistry.init(),
  lifecycle: () => initLifecycle(),
  bitcoinPaths: () => bitcoinPaths.init(),
  transactions: () => initTxStateManager(),
  networkDependencies: () => initNetworkDependencies(),
  networkHealth: () => detectCurrentNetworkHealthStateWithLogger('app_launch'),
  fragments: () =>
    providePageServices(async () => {
      const { fragmentServices } = await import('@/features/Dapp/webView/fragmentServices');
      return fragmentServices;
    }),
  signQueue: () => TransactionQueueService.getInstance().clear(),
  firstOpen: trackFirstOpen,
  userAgent: () => syncCacheModules.SilentRefreshCacheModules(),
  widgets: refreshWidgets,
};

eventBus.on(IDENTITY_REMOVED_EVENT, () => void initNetworkDependencies());

/** Starts every background service; one that fails is reported and holds back no other. */
export async function bootstrap(): Promise<void> {
  for (const [service, start] of Object.entries(services)) {
    const report = (error: unknown) =>
      captureException(error, { tags: { category: 'bootstrap' }, extras: { service } });
    try {
      void Promise.resolve(start()).catch(report);
    } catch (error) {
      report(error);
    }
  }
}

/** Whether the last load may have got nothing: without a connection or a login there is nothing to be had. */
let isLoadDue = false;

const loadAgain = () => {
  if (isLoadDue) void initNetworkDependencies();
};

eventBus.on('auth/done', loadAgain);
// No request passes before the listeners have been told.
eventBus.on(CONNECTIVITY_EVENT, (isConnected) => isConnected !== false && queueMicrotask(loadAgain));

async function updateNetworks(): Promise<void> {
  if (!(await updateNetworkConfig())) isLoadDue = true;
}

/** Loads what needs the network, once remote configuration has loaded or failed. */
export async function initNetworkDependencies(): Promise<void> {
  isLoadDue = false;
  await HotConfig.init().catch(() => {
    isLoadDue = true;
  });
  const isInReview = selectIsInReview();
  const loaders: Start[] = [
    updateNetworks,
    () => firebaseMessage.syncDevice(),
    () => quiz.init(),
    () => notificationCenter.updateNotifications(),
    () => updateTerms(isInReview),
    updateQuandrelConfig,
    updateQuandrelTokens,
    updateOtcConfig,
    updateMarketScreenDataAsync,
    () => dappBlacklist.init(),
  ];
  // What can't be loaded now keeps its last value until the next start.
  for (const load of loaders) void Promise.resolve().then(load).catch(doNothing);
}
