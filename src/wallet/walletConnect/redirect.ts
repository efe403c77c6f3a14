import { callerApp } from '@/platform/callerApp';
import { delay } from '@/services/tasks/tasks';
import { DEEPLINKS } from '@/store/dapps/constants';

const REDIRECT_DELAY = 300;

let origin = DEEPLINKS.ORIGIN_QR_CODE;

/** Notes where the last link came from. */
export function cacheOrigin(newOrigin: DEEPLINKS): void {
  origin = newOrigin;
}

/** Brings the user back to the app whose link began the connection. */
export async function redirect(): Promise<void> {
  if (origin !== DEEPLINKS.ORIGIN_DEEPLINK) return;
  await delay(REDIRECT_DELAY);
  callerApp.goBack();
}
