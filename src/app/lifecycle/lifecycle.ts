import { ErrorReporter } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { t } from '@/i18n/translate';
import { getAppState, onAppStateChange as watchAppState } from '@/platform/appState';
import type { AppStateName } from '@/platform/appStateTypes';
import { addBackListener } from '@/platform/backButton';
import { fetchConnectivity, onConnectivityChange } from '@/platform/connectivity';
import type { Connectivity } from '@/platform/connectivityTypes';
import { cancelAlerts } from '@/platform/openAlerts';
import { showShortToast } from '@/platform/shortToast';
import { firebaseMessage } from '@/services/push/push';
import { selectEnabledTouchID, selectGesturePassword } from '@/store/deviceSelectors';
import { updateIsOffline, updateNetInfoState } from '@/store/localData/globalSetters';
import { STORAGE_REFUSED_EVENT } from '@/store/persistence/sliceWriter';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import { refresh } from './refresh';

declare module '@/base/eventBus' {
  interface AppEvents {
    'AppState/FromBackgroundToActive': [];
    'AppState/ConnectivityChange': [isConnected: boolean | null];
  }
}

const LOCK_AFTER_MS = 60000;
const EXIT_WINDOW_MS = 2000;

/** Emitted on a return from the background. */
const BACK_TO_ACTIVE_EVENT = 'AppState/FromBackgroundToActive';
/**
 * Emitted with the connected flag while the stored offline flag still holds the previous state: a listener
 * can tell a reconnection by it.
 */
export const CONNECTIVITY_EVENT = 'AppState/ConnectivityChange';

let lastState: AppStateName = 'active';
let backgroundTime = 0;
let isExitWindowOpen = false;

export function getEnabledLockScreen(): 'DoorTouchID' | 'DoorGesture' | null {
  if (selectEnabledTouchID()) return 'DoorTouchID';
  return selectGesturePassword() ? 'DoorGesture' : null;
}

/** Lays the lock over whatever is showing. */
export function showLockScreen(): void {
  const childScreen = getEnabledLockScreen();
  if (!childScreen) return;
  // The system draws its dialogs above the whole app.
  cancelAlerts();
  NavigationService.navigateWithoutThrottle({
    screen: 'ScreenLockStack',
    childScreen,
    passProps: { isCover: true },
  });
}

export function onNetinfoChange(connectivity: Connectivity): void {
  eventBus.emit(CONNECTIVITY_EVENT, connectivity.isConnected);
  // As long as the system can't tell, the app counts as online.
  updateIsOffline(connectivity.isConnected === false);
  updateNetInfoState(connectivity);
}

/** With the clock set back nobody knows for how long. */
function wasLongAway(): boolean {
  const elapsed = Date.now() - backgroundTime;
  return backgroundTime !== 0 && (elapsed > LOCK_AFTER_MS || elapsed < 0);
}

function handleReturn(): void {
  if (wasLongAway() && !NavigationService.isLockScreen()) showLockScreen();
  if (lastState === 'background') eventBus.emit(BACK_TO_ACTIVE_EVENT);
  firebaseMessage.resetBadge();
}

export function onAppStateChange(nextState: AppStateName): void {
  fetchConnectivity().then(onNetinfoChange, ErrorReporter.doNothing);
  if (nextState === 'background') backgroundTime = Date.now();
  if (nextState === 'inactive') backgroundTime = 0;
  if (lastState !== 'active' && nextState === 'active') handleReturn();
  lastState = nextState;
}

/** On a root of the app the first press only tells that a second one leaves. */
export function onHardwareBackPress(): boolean {
  const isRoot = Object.hasOwn(TAB_NAMES, NavigationService.getCurrentScreenName() ?? '');
  if (!isRoot || isExitWindowOpen) return false;
  isExitWindowOpen = true;
  setTimeout(() => {
    isExitWindowOpen = false;
  }, EXIT_WINDOW_MS);
  showShortToast(t('exit_app'));
  return true;
}

/** Starts watching the app's life; called once. */
export function init(): void {
  lastState = getAppState();
  watchAppState(onAppStateChange);
  addBackListener(onHardwareBackPress);
  onConnectivityChange(onNetinfoChange);
  eventBus.on(BACK_TO_ACTIVE_EVENT, () => void refresh());
  eventBus.on(STORAGE_REFUSED_EVENT, () => showAlert('', t('changes_not_stored')));
}
