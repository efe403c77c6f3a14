import { loadFirstScreen, loadOtherScreens } from '@/app/navigation/firstScreen';
import { tellUser } from '@/app/start/crashNotice';
import { markDiff } from '@/app/start/marks';
import { init as migrateStoredData } from '@/app/start/migration';
import { setCurrentNetworkReader } from '@/base/currentNetwork';
import { resetDeviceToken } from '@/base/device';
import { ErrorReporter } from '@/base/errorReporter';
import { loadPart } from '@/base/loadPart';
import { messageOf } from '@/base/text';
import { setRelogin } from '@/services/http/relogin';
import { authFailedHandle } from '@/services/login/login';
import { loadStoredTexts } from '@/services/translations/storedTexts';
import { type AppStore, configureStore } from '@/store/configureStore';
import { updateIsOffline } from '@/store/localData/globalSetters';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { dispatch } from '@/store/storeAccessor';
import { setTokenPicture } from '@/store/tokens/picture';
import { deleteWalletTokens } from '@/store/tokens/tokenRecords';
import { selectAllAssetTokens } from '@/store/tokens/tokenSelectors';
import {
  selectAllWallets,
  selectCurrentWallet,
  selectIdentity,
  selectLostWalletIds,
} from '@/store/wallets/walletSelectors';
import { formatTokenLogo } from '@/ui/icon/logos';

const SERVICES_DELAY = 20;

let isPrepared = false;
let running: Promise<AppStore> | undefined;

async function prepare(): Promise<void> {
  if (isPrepared) return;
  await resetDeviceToken();
  markDiff('device_token');
  ErrorReporter.init(tellUser);
  isPrepared = true;
}

const restoreStore = () =>
  new Promise<AppStore>((resolve, reject) => {
    const failIn = (step: string) => (error: unknown) => {
      ErrorReporter.captureMessage(`${step} failed: ${messageOf(error)}`);
      reject(error);
    };
    markDiff('configure_store');
    configureStore((error, store) => {
      if (store) resolve(store);
      else failIn('restore persisted store')(error);
    }).catch(failIn('init store'));
  });

/** Identity, wallets and the one that is shown come and go together: where one is missing, its entry was lost. */
async function completeRecords(): Promise<void> {
  const parts = [selectIdentity().identifier, selectAllWallets().length, selectCurrentWallet().chainType];
  const isWhole = parts.every(Boolean) && selectLostWalletIds().length === 0;
  if (isWhole || !parts.some(Boolean)) return;
  try {
    const { restoreLostRecords } = await import('@/app/start/lostRecords');
    await restoreLostRecords();
  } catch (error) {
    ErrorReporter.captureException(error);
  }
}

/** Where the table of tokens was lost, what is still listed would not count as new, and stay out of sight. */
function forgetListedTokens(): void {
  const wallets = selectAllWallets();
  if (wallets.length === 0 || selectAllAssetTokens().length > 0) return;
  for (const { chainType, address } of wallets) dispatch(deleteWalletTokens(chainType, address));
}

/** The services of the tree, which follow the store, start before the others. */
async function startServices(): Promise<void> {
  await loadPart(() => import('@/app/start/AppServices'));
  const { bootstrap } = await loadPart(() => import('@/app/start/bootstrap'));
  setTimeout(() => {
    void bootstrap();
    void loadOtherScreens();
  }, SERVICES_DELAY);
}

async function start(): Promise<AppStore> {
  await prepare();
  await migrateStoredData();
  markDiff('migration');
  const store = await restoreStore();
  await completeRecords();
  forgetListedTokens();
  // The last run may have ended offline, and the first screen asks for balances before the device has told.
  updateIsOffline(false);
  await loadStoredTexts();
  setTokenPicture(formatTokenLogo);
  setRelogin(authFailedHandle);
  setCurrentNetworkReader(() => selectNetworkByWallet(selectCurrentWallet()));
  await loadFirstScreen();
  markDiff('bootstrap');
  // The first screen is drawn before the services take their time.
  setTimeout(startServices, SERVICES_DELAY);
  return store;
}

/**
 * Builds the store and starts the background services, once a process: Android may take the root component
 * away and build another while both live on. A start that has failed can be tried again.
 */
export function startApp(): Promise<AppStore> {
  running ??= start().catch((error) => {
    running = undefined;
    throw error;
  });
  return running;
}
