import { type RunScrypt, type ScryptCost, type ScryptJob, scryptHere } from './scrypt';

const runInWorker = (job: ScryptJob): Promise<Uint8Array> =>
  new Promise((resolve, reject) => {
    const worker = new Worker(new URL('./scryptWorker', window.location.href));
    const settle = (finish: () => void) => {
      worker.terminate();
      finish();
    };
    const fail = () => settle(() => reject(new Error('unexpected_error_occurred')));
    worker.onmessage = ({ data }: MessageEvent<Uint8Array | undefined>) =>
      data ? settle(() => resolve(data)) : fail();
    worker.onerror = (event) => {
      event.preventDefault();
      fail();
    };
    worker.postMessage(job);
  });

/** A worker keeps the screen alive meanwhile. Where a page's policy allows none, the work is done here. */
export const runScrypt: RunScrypt = async (job) => {
  if (typeof Worker === 'undefined') return scryptHere(job);
  try {
    return await runInWorker(job);
  } catch {
    return scryptHere(job);
  }
};

export const defaultCost: ScryptCost = { N: 2 ** 15, r: 8, p: 1 };
