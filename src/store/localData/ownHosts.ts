import { APP_HOST_CONFIG } from '@/base/buildConfig';
import { isServedHost } from '@/platform/gateway';
import { selectEnv } from '@/store/localData/globalSelectors';

/** The addresses that this build names for the maker's services and sites in the selected environment. */
export function getOwnUrls(): string[] {
  // Other companies run the help centre and zkSync.
  const { requestHost, SUPPORT_URL, ZKSYNC_URL, ZKSYNC_GOERLI_URL, ...sites } = APP_HOST_CONFIG[selectEnv()];
  const { quandrel, ...hosts } = requestHost;
  return [hosts, quandrel, sites].flatMap((urls) => Object.values(urls));
}

export const originOf = (url: string): string | undefined =>
  URL.canParse(url) ? new URL(url).origin : undefined;

/** Whether the login token may go there. Only the build decides that: remote configuration could name any host. */
export function isOwnHost(url: string | undefined): boolean {
  if (!url || !URL.canParse(url)) return false;
  const { protocol, hostname, origin } = new URL(url);
  return (
    (protocol === 'https:' && isServedHost(hostname)) || getOwnUrls().some((own) => originOf(own) === origin)
  );
}
