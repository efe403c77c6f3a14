const NAME = 'velmora-instance';
/** A page that reloads meets the lock of its predecessor for a moment. */
const CLAIM_LIMIT_MS = 500;
/** A page that the browser has frozen doesn't answer. */
const ANSWER_LIMIT_MS = 4000;

/** Stores all that the page holds, before another takes its place. */
type StepBack = () => Promise<void>;

/** Keeps the lock from when it is granted until the page is gone. */
function holdLock(options: LockOptions, stepBack: StepBack): Promise<void> {
  return new Promise((resolve, reject) => {
    let isGranted = false;
    const hold = () => {
      isGranted = true;
      const channel = new BroadcastChannel(NAME);
      channel.onmessage = () => void stepBack().finally(() => location.reload());
      resolve();
      return new Promise<never>(() => {});
    };
    navigator.locks.request(NAME, options, hold).catch((error) => {
      if (isGranted) location.reload();
      else reject(error);
    });
  });
}

const isHeld = async () => (await navigator.locks.query()).held?.some(({ name }) => name === NAME);

/**
 * Makes this page the one that runs the app, unless another does: two would overwrite each other's data.
 * Where the browser grants no locks at all, every page runs.
 */
export async function claimInstance(stepBack: StepBack): Promise<boolean> {
  if (!globalThis.navigator?.locks) return true;
  try {
    await holdLock({ signal: AbortSignal.timeout(CLAIM_LIMIT_MS) }, stepBack);
    return true;
  } catch (error) {
    if ((error as Error).name !== 'TimeoutError') return true;
    // A busy device takes its time to grant a lock that nobody holds.
    return (await isHeld()) ? false : claimInstance(stepBack);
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
