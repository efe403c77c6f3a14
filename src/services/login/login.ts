import { getDeviceToken } from '@/app/base/device';
import { eventBus } from '@/app/base/eventBus';
import { tokenWidget } from '@/app/base/nativeModules';
import { showAlert } from '@/app/base/showAlert';
import { messageOf } from '@/app/base/text';
import { NavigationService } from '@/app/navigation/NavigationService';
import { updateAuthToken, updateAuthTokenTimestamp } from '@/app/store/deviceActions';
import { selectAuthToken, selectAuthTokenTimestamp } from '@/app/store/deviceSelectors';
import { dispatch } from '@/app/store/storeAccessor';
import { t, tt } from '@/i18n/translate';
import { showPrompt } from '@/libs/eui/dialog/showPrompt';
import { nativeModule } from '@/native';
import { authApi } from '@/services/api/auth';
import { getTimestamp } from '@/services/serverTime/serverTime';
import { PeriodicTask, RetryTask, retryQueue } from '@/services/tasks/tasks';
import { selectIdentity } from '@/wallet/records/walletSelectors';

const FRESH_TOKEN_MS = 5000;
const MAX_IMMEDIATE_RETRIES = 10;
const CANCELED = 'user_canceled';

let isPromptVisible = false;
let immediateRetries = 0;

function isTokenFresh(): boolean {
  const age = Date.now() - (selectAuthTokenTimestamp() ?? 0);
  return age >= 0 && age <= FRESH_TOKEN_MS;
}

function askPassword(): Promise<string> {
  return new Promise((resolve, reject) => {
    const ask = () =>
      showPrompt({
        title: t('need_login'),
        message: t('please_enter_your_identity_password'),
        confirmText: t('continue'),
        isSecure: true,
        onConfirm: resolve,
        onCancel: () => reject(new Error(CANCELED)),
      });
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
 * rejects; never both, since the user repeats what has failed.
 */
export async function authFailedHandle(replay: () => unknown, startedAt: number): Promise<void> {
  if (!selectIdentity()?.identifier) throw new Error('no identifier');
  // Nobody is asked for a password again that was typed a moment ago.
  if (await quietLogin) {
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
