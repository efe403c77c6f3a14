const NAME = 'velmora-instance';
/** A page that reloads meets the lock of its predecessor for a moment. */
const CLAIM_ATTEMPTS = 10;
const CLAIM_PAUSE_MS = 100;
/** A page that the browser has frozen doesn't answer. */
const ANSWER_LIMIT_MS = 4000;

/** Stores all that the page holds, before another takes its place. */
type StepBack = () => Promise<void>;

/** A live reload starts the app again in the same page. */
let isHeldHere = false;

/** Keeps the lock from when it is granted until the page is gone; false where it is not available. */
function holdLock(options: LockOptions, stepBack: StepBack): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const hold = (lock: Lock | null) => {
      isHeldHere = lock !== null;
      resolve(isHeldHere);
      if (!isHeldHere) return;
      const channel = new BroadcastChannel(NAME);
      channel.onmessage = () => void stepBack().finally(() => location.reload());
      return new Promise<never>(() => {});
    };
    navigator.locks.request(NAME, options, hold).catch((error) => {
      if (isHeldHere) location.reload();
      else reject(error);
    });
  });
}

/**
 * Makes this page the one that runs the app, unless another does: two would overwrite each other's data.
 * Where the browser grants no locks at all, every page runs.
 */
export async function claimInstance(stepBack: StepBack): Promise<boolean> {
  if (isHeldHere || !globalThis.navigator?.locks) return true;
  try {
    for (let attempt = 1; attempt <= CLAIM_ATTEMPTS; attempt += 1) {
      if (await holdLock({ ifAvailable: true }, stepBack)) return true;
      await new Promise((resolve) => setTimeout(resolve, CLAIM_PAUSE_MS));
    }
    return false;
  } catch {
    return true;
  }
}

/** Has the page that runs the app store its data and step back, then makes this page the one. */
export async function takeOverInstance(stepBack: StepBack): Promise<void> {
  const channel = new BroadcastChannel(NAME);
  channel.postMessage('takeOver');
  channel.close();
  try {
    await holdLock({ signal: AbortSignal.timeout(ANSWER_LIMIT_MS) }, stepBack);
  } catch {
    await holdLock({ steal: true }, stepBack);
  }
}
