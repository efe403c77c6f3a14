import { keyValueStorage } from './keyValueStorage';
import { setting } from './settings';

export const VANTOR_CONSTANTS = {
  VANTOR_ENVS: { DEV: 'development', STAGING: 'staging', PROD: 'production' },
} as const;

export type VantorEnv = (typeof VANTOR_CONSTANTS.VANTOR_ENVS)[keyof typeof VANTOR_CONSTANTS.VANTOR_ENVS];

type SyncConfig = <Value>(fallback: Value) => Promise<Value>;

type Capitalised<Name extends string> = Name extends `${infer Word}-${infer Rest}`
  ? `${Capitalize<Word>}${Capitalised<Rest>}`
  : Capitalize<Name>;

/** The one member is named after the entry: "chain-theme" gives `syncChainThemeConfig`. */
export type VantorHooks<Entry extends string> = Record<`sync${Capitalised<Entry>}Config`, SyncConfig>;

const FETCH_LIMIT_MS = 4000;
const CACHE_LIMIT_MS = 1000;

// The developer's own network answers for the development environment.
const localHost = () => `${setting('LOCAL_NETWORK', globalThis.location?.origin ?? '')}/hosts/remoteConfig`;

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : value === null ? 'null' : typeof value);

async function within<Value>(limit: number, work: Promise<Value>): Promise<Value | undefined> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeIsUp = new Promise<undefined>((resolve) => {
    timer = setTimeout(resolve, limit, undefined);
  });
  return Promise.race([work.catch(() => undefined), timeIsUp]).finally(() => clearTimeout(timer));
}

async function fetchText(address: string): Promise<string> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), FETCH_LIMIT_MS);
  try {
    const answer = await fetch(address, { signal: abort.signal, credentials: 'omit' });
    if (!answer.ok) throw new Error(`The configuration service answered ${answer.status}`);
    return await answer.text();
  } finally {
    clearTimeout(timer);
  }
}

function parseLike<Value>(text: string | null | undefined, fallback: Value): Value | undefined {
  try {
    const value = JSON.parse(text ?? '');
    return kindOf(value) === kindOf(fallback) ? value : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Reads one entry of the remote configuration. The promise always resolves within a few seconds: to the
 * service's value, else to the last one it gave, else to the fallback.
 */
export function createVantorHooks<Entry extends string>(
  namespace: string,
  entry: Entry,
  { env }: { env: VantorEnv },
): VantorHooks<Entry> {
  const path = `${namespace}/${env}/${entry}`;
  const cacheKey = `remoteConfig:${path}`;

  const sync: SyncConfig = async (fallback) => {
    const isLocal = env === VANTOR_CONSTANTS.VANTOR_ENVS.DEV;
    const host = setting('REMOTE_CONFIG_HOST', isLocal ? localHost() : '');
    if (!host) return fallback;
    const text = await within(FETCH_LIMIT_MS, fetchText(`${host}/${path}`));
    const value = parseLike(text, fallback);
    if (value !== undefined && text !== undefined) {
      // The value holds without its copy for offline starts.
      keyValueStorage.setItem(cacheKey, text).catch(() => undefined);
      return value;
    }
    return parseLike(await within(CACHE_LIMIT_MS, keyValueStorage.getItem(cacheKey)), fallback) ?? fallback;
  };

  const name = entry
    .split('-')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join('');
  return { [`sync${name}Config`]: sync } as VantorHooks<Entry>;
}
