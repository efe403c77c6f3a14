import { delay } from '@/services/tasks/tasks';
import type { WithRpcUrls } from '@/store/networks/rpcUrls';
import { getNodeUrls } from '@/store/networks/rpcUrls';

const AT_A_TIME = 5;
/** Busy nodes refuse now and then: of hundreds of questions, some fail at the first try. */
const PATIENCE = 2000;
const PAUSE = 400;

/**
 * Finds what transactions have made. `read` asks one node and throws unless the answer has the transaction's hash, so
 * that nobody needs to be trusted: any node may answer, and the answer holds while the app runs.
 */
export function makeFinder<Made>(read: (hash: string, url: string) => Promise<Made>) {
  const known = new Map<string, Made>();

  /** A node that fails is asked last from then on. */
  const ask = async (hash: string, urls: string[]): Promise<Made> => {
    const failures: unknown[] = [];
    const end = Date.now() + PATIENCE;
    do {
      for (const url of [...urls]) {
        try {
          return await read(hash, url);
        } catch (error) {
          failures.push(error);
          urls.push(...urls.splice(urls.indexOf(url), 1));
        }
      }
      await delay(PAUSE);
    } while (Date.now() < end);
    throw failures[0] ?? new Error('network_request_failed');
  };

  return async (hashes: string[], network: WithRpcUrls): Promise<(Made | undefined)[]> => {
    const open = new Set(hashes.filter((hash) => !known.has(hash)));
    const urls = getNodeUrls(network);
    const work = async () => {
      for (const hash of open) {
        open.delete(hash);
        known.set(hash, await ask(hash, urls));
      }
    };
    try {
      await Promise.all(Array.from({ length: AT_A_TIME }, work));
    } finally {
      open.clear();
    }
    return hashes.map((hash) => known.get(hash));
  };
}
