import { captureException } from '@/base/errorReporter';

const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 60_000;

/** Loads a part of the app that runs unseen: a failure is reported, and the load tried again until it succeeds. */
export async function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
  for (let pause = FIRST_PAUSE; ; pause = Math.min(2 * pause, LONGEST_PAUSE)) {
    try {
      return await load();
    } catch (error) {
      if (pause === FIRST_PAUSE) captureException(error);
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
}
