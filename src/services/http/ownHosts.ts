import { DOMAINS, getEndpoint } from '@/platform/gateway';
import { getEnvConfig } from './hosts';

const originOf = (url: string) => {
  try {
    return new URL(url).origin;
  } catch {
    return undefined;
  }
};

function getBackendUrls(): string[] {
  const { requestHost, SITES_URL } = getEnvConfig();
  const { quandrel, ...hosts } = requestHost;
  return [...Object.values(hosts), ...Object.values(quandrel), SITES_URL].filter(Boolean);
}

/**
 * Whether a URL leads to the app's own backend: to a host of the selected environment, or to one that the
 * gateway put in its place. Only these may see the login token and the user's ids.
 */
export async function isOwnBackend(url: string): Promise<boolean> {
  const origin = originOf(url);
  if (!origin) return false;
  const backendUrls = getBackendUrls();
  if (backendUrls.some((own) => originOf(own) === origin)) return true;
  const endpoints = await Promise.all(Object.values(DOMAINS).map(getEndpoint));
  return endpoints.some((endpoint) =>
    backendUrls.some((own) => endpoint && originOf(endpoint.purge(own)) === origin),
  );
}
