const NAME = 'velmora-instance';
/** A page that reloads meets the lock of its predecessor for a moment. */
const CLAIM_LIMIT_MS = 500;
/** In this time the store has written all that changed. */
const SETTLE_MS = 1200;
/** A page that the browser has frozen doesn't answer. */
const ANSWER_LIMIT_MS = 4000;

/** Keeps the lock from when it is granted until the page is gone. */
function holdLock(options: LockOptions): Promise<void> {
  return new Promise((resolve, reject) => {
    let isHeld = false;
    const hold = () => {
      isHeld = true;
      const channel = new BroadcastChannel(NAME);
      channel.onmessage = () => setTimeout(() => location.reload(), SETTLE_MS);
      resolve();
      return new Promise<never>(() => {});
    };
    navigator.locks.request(NAME, options, hold).catch((error) => {
      if (isHeld) location.reload();
      else reject(error);
    });
  });
}

/**
 * Makes this page the one that runs the app, unless another does: two would overwrite each other's data.
 * Browsers without locks let every page run.
 */
export async function claimInstance(): Promise<boolean> {
  if (!globalThis.navigator?.locks) return true;
  try {
    await holdLock({ signal: AbortSignal.timeout(CLAIM_LIMIT_MS) });
    return true;
  } catch {
    return false;
  }
}

/** Has the page that runs the app store its data and step back, then makes this page the one. */
export async function takeOverInstance(): Promise<void> {
  const channel = new BroadcastChannel(NAME);
  channel.postMessage('takeOver');
  channel.close();
  try {
    await holdLock({ signal: AbortSignal.timeout(ANSWER_LIMIT_MS) });
  } catch {
    await holdLock({ steal: true });
  }
}
