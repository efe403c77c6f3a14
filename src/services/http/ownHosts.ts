import { DOMAINS, getEndpoint } from '@/platform/gateway';
import { getOwnUrls, isOwnHost, originOf } from '@/store/localData/ownHosts';

/**
 * Whether a URL leads to the app's own backend: to a host of the selected environment, or to one that the
 * gateway put in its place. Only these may see the login token and the user's ids.
 */
export async function isOwnBackend(url: string): Promise<boolean> {
  if (isOwnHost(url)) return true;
  const origin = originOf(url);
  if (!origin) return false;
  const endpoints = await Promise.all(Object.values(DOMAINS).map(getEndpoint));
  return endpoints.some((endpoint) =>
    getOwnUrls().some((own) => endpoint && originOf(endpoint.purge(own)) === origin),
  );
}
