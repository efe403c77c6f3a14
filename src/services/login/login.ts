import { getDeviceToken } from '@/base/device';
import { eventBus } from '@/base/eventBus';
import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { nativeModule } from '@/native';
import { tokenWidget } from '@/native/nativeModules';
import { authApi } from '@/services/api/auth';
import { PeriodicTask, RetryTask, retryQueue } from '@/services/tasks/tasks';
import { updateAuthToken, updateAuthTokenTimestamp } from '@/store/deviceActions';
import { selectAuthToken, selectAuthTokenTimestamp } from '@/store/deviceSelectors';
import { getTimestamp } from '@/store/serverTime';
import { dispatch } from '@/store/storeAccessor';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { getOpenPrompt } from '@/ui/dialog/openPrompt';
import { showAlert } from '@/ui/dialog/showAlert';
import { showPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';
import { isOwnRequest } from './ownRequests';

declare module '@/base/eventBus' {
  interface AppEvents {
    'auth/done': [];
    /** Of whom the lists have come or failed; of nobody while only the login is missing. */
    assetListStopLoading: [walletId?: string, networkId?: string];
  }
}

const FRESH_TOKEN_MS = 5000;
const MAX_IMMEDIATE_RETRIES = 10;
const CANCELED = 'user_canceled';
const QUIET_MS = 600_000;

let isPromptVisible = false;
let immediateRetries = 0;
/** When the user last refused to sign in; 0 after a login. */
let canceledAt = 0;

function isTokenFresh(): boolean {
  const age = Date.now() - (selectAuthTokenTimestamp() ?? 0);
  return age >= 0 && age <= FRESH_TOKEN_MS;
}

/** The user doesn't want to be asked for the password right now. */
export function isLoginRefused(): boolean {
  const age = Date.now() - canceledAt;
  return age >= 0 && age < QUIET_MS;
}

/** A call that left before the last login was refused for the token of before. */
function isOlderThanToken(startedAt: number): boolean {
  const storedAt = selectAuthTokenTimestamp() ?? 0;
  return startedAt < storedAt && storedAt <= Date.now();
}

function askPassword(): Promise<string> {
  return new Promise((resolve, reject) => {
    const ask = () => {
      const open = getOpenPrompt();
      if (open) return void open.then(ask);
      void Toast.hide();
      showPrompt({
        title: t('need_login'),
        message: t('please_enter_your_identity_password'),
        confirmText: t('continue'),
        isSecure: true,
        onConfirm: resolve,
        onCancel: () => reject(new Error(CANCELED)),
      });
    };
    // The first calls go out before the app has drawn anything that could show a prompt.
    if (NavigationService.getCurrentScreenName()) ask();
    else NavigationService.addDelayTask(ask);
  });
}

async function signIn(password: string): Promise<void> {
  const message = {
    // The backend refuses messages that are old by its own clock.
    accessTime: getTimestamp(),
    identifier: selectIdentity().identifier,
    deviceToken: getDeviceToken(),
  };
  const signature = await nativeModule('WalletAPI').signAuthenticationMessage({ ...message, password });
  const token = await authApi.getAuthTokenBySignature({ ...message, signature });
  if (!token) throw new Error('response token is invalid');
  dispatch(updateAuthToken(token));
  dispatch(updateAuthTokenTimestamp(Date.now()));
  canceledAt = 0;
  eventBus.emit('auth/done');
  void tokenWidget.refreshGasWidget(token);
}

/** The sign-in that runs without a prompt, until it has ended; tells whether it succeeded. */
let quietLogin: Promise<boolean> | undefined;

/** Signs in with the given identity password, without any prompt. */
export async function autoAuthByPassword(password: string): Promise<void> {
  const login = signIn(password);
  quietLogin = login.then(
    () => true,
    () => false,
  );
  await login.finally(() => {
    quietLogin = undefined;
  });
}

/** Until no sign-in runs that the user doesn't see. */
export async function waitForQuietLogin(): Promise<void> {
  await quietLogin;
}

const isPasswordRefused = (failure: unknown) => /password_incorrect|password_blank/.test(messageOf(failure));

function showFailure(failure: unknown) {
  const message = messageOf(failure);
  if (message === CANCELED) return;
  // The flow that the button starts tells its own failures.
  const retry = [{ text: 'OK', onPress: () => void runAuthFlow().catch(() => {}) }];
  showAlert('', tt(message), isPasswordRefused(failure) ? retry : undefined);
}

async function logIn(): Promise<void> {
  PeriodicTask.pauseAll();
  if (isPromptVisible) throw new Error('login modal is visible');
  isPromptVisible = true;
  try {
    await askPassword()
      .then(signIn)
      .finally(() => {
        isPromptVisible = false;
        immediateRetries = 0;
      });
  } catch (failure) {
    retryQueue.clean();
    if (messageOf(failure) === CANCELED) {
      canceledAt = Date.now();
      PeriodicTask.resumeAll();
    }
    showFailure(failure);
    throw failure;
  }
  retryQueue.retryAll();
  PeriodicTask.resumeAll();
}

/** Asks for the identity password and signs in; a refused password ends the flow with an offer to retry. */
export async function runAuthFlow(): Promise<void> {
  try {
    await logIn();
  } catch (failure) {
    if (!isPasswordRefused(failure)) throw failure;
  }
}

/**
 * Takes a call that the backend refused for want of a valid token. Either the replay runs, or the promise
 * rejects; never both, since the user repeats what has failed. For some time after the user has refused to sign in,
 * what the app asks for by itself fails without another prompt.
 */
export async function authFailedHandle(
  replay: () => unknown,
  startedAt: number,
  request: string,
): Promise<void> {
  if (!selectIdentity()?.identifier) throw new Error('no identifier');
  // Nobody is asked for a password again that was typed a moment ago.
  if ((await quietLogin) || isOlderThanToken(startedAt)) {
    await replay();
    return;
  }
  if (isTokenFresh()) {
    immediateRetries += 1;
    if (immediateRetries >= MAX_IMMEDIATE_RETRIES) {
      immediateRetries = 0;
      throw new Error('retry too many times!');
    }
    await replay();
    return;
  }
  // The user has answered for the calls that were on their way, too.
  if (isLoginRefused() && (startedAt < canceledAt || isOwnRequest(request))) throw new Error(CANCELED);
  if (!isPromptVisible) retryQueue.addTask(new RetryTask(replay, startedAt));
  await logIn();
}

/** Runs the function once a login token is stored. */
export function waitForAuthDone(run: () => void): void {
  if (selectAuthToken()) {
    run();
    return;
  }
  eventBus.emit('assetListStopLoading');
  eventBus.once('auth/done', run);
}
