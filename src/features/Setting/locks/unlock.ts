import { lockNavigation } from '@/ui/navigation/NavigationService';

/** A lock screen's parameters. */
export interface LockProps {
  /** The lock lies over the running app; without it the app is starting. */
  isCover?: boolean;
}

/** After this time away the app locks itself, so what was proven before counts no longer. */
const LATEST = 60000;

/**
 * Call it when the owner has begun to prove who they are; it answers what leaves the lock. A phone that slept in
 * between stays locked.
 */
export function prepareUnlock({ isCover }: LockProps): () => void {
  const start = Date.now();
  return () => {
    const age = Date.now() - start;
    if (age < 0 || age > LATEST) return;
    if (isCover) lockNavigation.popStack();
    else lockNavigation.replace({ screen: 'MainStack' });
  };
}
