import { doNothing } from '@/base/errorReporter';

let last: Promise<unknown> = Promise.resolve();
let count = 0;

/** A device does one thing at a time. */
export const deviceQueue = {
  isBusy: (): boolean => count > 0,
  /** Runs the work when all that came before it has ended. Work must not queue more and wait for it. */
  run<Result>(work: () => Promise<Result>): Promise<Result> {
    count += 1;
    const result = last.then(work).finally(() => {
      count -= 1;
    });
    last = result.catch(doNothing);
    return result;
  },
};
