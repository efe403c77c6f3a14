import { is } from '@/base/is';
import { getRootDomainFromUrl } from '@/base/url';
import { getFallbackData } from '@/store/localData/configHooks';
import { selectEnv } from '@/store/localData/globalSelectors';

const BARE_HOST = /^[a-z0-9.-]+(:\d+)?([/?#]|$)/i;

/**
 * The URL belongs to one of the app's own sites, which may receive privileged data. Only the build decides that: remote
 * configuration could name any site.
 */
export function isSelfSite(url: string | null | undefined): boolean {
  if (!url || !(is.httpOrHttps(url) || BARE_HOST.test(url))) return false;
  // Whoever stands between could answer for a site without encryption. Only a developer's own machine has none.
  if (is.http(url) && selectEnv() !== 'DEVELOPMENT') return false;
  const rootDomain = getRootDomainFromUrl(url);
  const ownDomains = getFallbackData().OStaticDomainsWhitelist.VELMORA_ROOT_DOMAINS ?? [];
  return is.safeString(rootDomain) && ownDomains.includes(rootDomain);
}
