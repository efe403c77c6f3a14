import { addBreadcrumb } from '@/base/errorReporter';

interface Call {
  config: { url?: string };
  method: string;
  startAt?: number;
  time?: number;
}

interface NodeCall {
  host: string;
  method: string;
  data: unknown;
  result: unknown;
  startAt: number;
  time: number;
}

/** Without the name and password that an address may hold. */
export const hostOf = (url = '') => url.split(/[/?#]/)[2]?.split('@').at(-1) ?? '';

/**
 * Leaves one line a call for crash reports: method, host, time and outcome. Headers, parameters, paths and
 * answers stay out, since they hold login tokens, signatures, keys of RPC addresses and the user's addresses.
 */
function leaveTrail(method: string, url: string | undefined, time: number | undefined, failure?: string) {
  try {
    const outcome = failure === undefined ? 'ok' : `failed: ${failure.slice(0, 200)}`;
    const elapsed = time === undefined ? '' : ` ${time}ms`;
    addBreadcrumb({
      category: 'request',
      level: failure === undefined ? 'info' : 'warning',
      message: `${method} ${hostOf(url)}${elapsed} ${outcome}`,
    });
  } catch {
    // A log line must never fail the request it tells of.
  }
}

export const requestLog = ({ config, method, time }: Call & { res: unknown }) =>
  leaveTrail(method, config.url, time);

export const requestErrorLog = ({ config, method, time, error }: Call & { error: Error }) =>
  leaveTrail(method, config.url, time, error.message);

export const requestWeb3Log = ({ host, method, time }: NodeCall) => leaveTrail(method, host, time);

export const requestWeb3LogError = ({ host, method, time, result }: NodeCall) =>
  leaveTrail(method, host, time, result instanceof Error ? result.message : 'no valid answer');
