import { is } from '@/base/is';
import { getHostFromUrl, shortenAddress } from '@/base/url';
import { t } from '@/i18n/translate';
import { isOnThisDevice } from '@/platform/thisDevice';
import { selectBlacklist } from '@/store/dapps/dappSelectors';
import type { DappRisk } from '@/store/localData/dappStates';

export type RiskLevel = DappRisk | 'NO_HTTPS';

/** The host without a final dot, which names the same site. */
const readHost = (url: string): string => getHostFromUrl(url).toLowerCase().replace(/\.$/, '');

/** What the table of risky domains says of a site. An entry for a root domain decides before one for a part of it. */
function findEntry(url: string): { domain: string; risk: DappRisk } | undefined {
  const risks = new Map(
    Object.entries(selectBlacklist()).map(([domain, risk]) => [domain.toLowerCase(), risk]),
  );
  const labels = readHost(url).split('.');
  for (let start = labels.length - 2; start >= 0; start--) {
    const domain = labels.slice(start).join('.');
    const risk = risks.get(domain);
    if (risk === 'BLOCK' || risk === 'WARNING') return { domain, risk };
    if (risk) break;
  }
  return undefined;
}

/** What speaks against a site. */
export const getRiskLevelFromURL = (url: string): RiskLevel | undefined =>
  findEntry(url)?.risk ?? (is.http(url) && !isOnThisDevice(url) ? 'NO_HTTPS' : undefined);

/** What the user has to be warned of before he sees the site: its domain, or its host without encryption. */
export function getDomainToWarnOf(url: string): string | undefined {
  const entry = findEntry(url);
  if (entry) return entry.risk === 'WARNING' ? entry.domain : undefined;
  return getRiskLevelFromURL(url) === 'NO_HTTPS' ? `http://${readHost(url)}` : undefined;
}

/** Whether a page may go to the address; `tell` has the user hear why not. */
export function shouldLoadWithRequest({ url }: { url: string }, tell: (message: string) => unknown): boolean {
  if (/^(file|data|blob):/i.test(url)) return false;
  if (getRiskLevelFromURL(url) !== 'BLOCK') return true;
  tell(`${shortenAddress(url)} ${t('website_is_risk_and_prevent_to_access')}`);
  return false;
}
