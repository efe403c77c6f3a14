/*
 * Keeps track of whether the identity has passed the quiz and opens or closes it. The flag in the
 * store can be set by the server's profile, by the quiz page's event or by a token balance. `init`
 * connects all three and must run before the events can have an effect.
 */
import { eventBus } from '@/base/eventBus';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { api } from '@/services/api/api';
import { getOnboardHost } from '@/services/http/hosts';
import { toPostView } from '@/services/support/pages';
import { updateIdentity } from '@/store/identityActions';
import { dispatch } from '@/store/storeAccessor';
import { hasULMET } from '@/store/tokens/tokenSelectors';
import { selectIdentity } from '@/store/wallets/walletSelectors';

/** As the bridge to pages names it. */
type CallbackId = `dapp/private/${string}`;

declare module '@/base/eventBus' {
  interface AppEvents {
    'dapp/quizPassed': [call: { callbackId: CallbackId }];
  }
}

/** Raised by the quiz page, which waits for an event named by the callback id. */
const PASSED_EVENT = 'dapp/quizPassed';
const BALANCE_EVENT = 'assetToken/updateBalance';

/**
 * Once the flag is set there is nothing left to learn from balances, so the listener goes.
 */
function setPassed(): void {
  dispatch(updateIdentity({ quizPassed: true }));
  eventBus.removeListener(BALANCE_EVENT, checkToken);
}

/** Whoever holds the community token needs no quiz. */
function applyTokenRule(isPassed: boolean | undefined): void {
  if (!isPassed && hasULMET()) setPassed();
}

/**
 * Reads the flag when the event arrives, so a quiz passed since `init` is respected.
 */
function checkToken(): void {
  applyTokenRule(selectIdentity().quizPassed);
}

function answerQuizPage({ callbackId }: { callbackId: CallbackId }): void {
  dispatch(updateIdentity({ quizPassed: true }));
  eventBus.emit(callbackId, { err: null, result: true });
}

function getIdentifier(): string {
  const { identifier } = selectIdentity();
  if (!identifier) throw new Error('no identity');
  return identifier;
}

async function init(): Promise<void> {
  // Removing first keeps a repeated `init` from registering a handler twice. It works because the
  // handlers are the same module-level functions each time.
  eventBus.removeListener(PASSED_EVENT, answerQuizPage).on(PASSED_EVENT, answerQuizPage);
  eventBus.removeListener(BALANCE_EVENT, checkToken).on(BALANCE_EVENT, checkToken);

  const identifier = getIdentifier();
  const profile = await api.identity.updateIdentityProfile({});
  const identity = selectIdentity();
  // The identity may have been removed meanwhile.
  if (!profile || identity.identifier !== identifier) return;
  const { email = '', quizPassed } = profile;
  // `Boolean` makes a missing flag equal to false, which avoids a pointless update.
  if (identity.email !== email || Boolean(identity.quizPassed) !== Boolean(quizPassed)) {
    // The flag is sent along only when true; a server that doesn't know of a pass doesn't write
    // false over a local one.
    dispatch(updateIdentity({ email, ...(quizPassed && { quizPassed }) }));
  }
  applyTokenRule(quizPassed);
}

/** The quiz that new users are asked to pass. */
export const quiz = { init };

export function goQuizPage(): void {
  const url = `${getOnboardHost()}?identifier=${encodeURIComponent(getIdentifier())}`;
  track('home_onboarding_quiz_open', { url, actionType: 'click' });
  toPostView(url, t('assets_quiz_title'), { disableActionSheet: true, addLocaleParams: true });
}

export function closeQuiz(): void {
  track('home_onboarding_quiz_close', { actionType: 'click' });
  setPassed();
}
