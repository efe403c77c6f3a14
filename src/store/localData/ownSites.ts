import { is } from '@/base/is';
import { getRootDomainFromUrl } from '@/base/url';
import { selectDomainsWhitelist } from '@/store/localData/globalSelectors';

const BARE_HOST = /^[a-z0-9.-]+(:\d+)?([/?#]|$)/i;

/** The URL belongs to one of the app's own sites, which may receive privileged data. */
export function isSelfSite(url: string | null | undefined): boolean {
  if (!url || !(is.httpOrHttps(url) || BARE_HOST.test(url))) return false;
  const rootDomain = getRootDomainFromUrl(url);
  const ownDomains = selectDomainsWhitelist()?.VELMORA_ROOT_DOMAINS ?? [];
  return is.safeString(rootDomain) && ownDomains.includes(rootDomain);
}
