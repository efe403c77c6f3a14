import { getEnabledLockScreen } from '@/app/lifecycle/lifecycle';
import { loadKeyStore } from '@/native';
import { loadWhileIdle, platformParts } from '@/platform/laterScripts';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { loadScreen } from './lazyScreen';
import { ROUTES } from './routes';
import { SHEETS } from './sheets';

/** Loads what the app opens on, so that the start picture gives way to a screen. */
export async function loadFirstScreen(): Promise<void> {
  const name = selectIdentity()?.identifier ? (getEnabledLockScreen() ?? 'Assets') : 'IdentityLanding';
  // The screen itself tells of a failure.
  await loadScreen(ROUTES[name]).catch(() => undefined);
}

export const loadOtherScreens = (): Promise<void> =>
  loadWhileIdle([
    loadKeyStore,
    ...[...Object.values(ROUTES), ...Object.values(SHEETS)].map((screen) => () => loadScreen(screen)),
    () => import('@/ui/form/passwordStrength'),
    ...platformParts,
  ]);
