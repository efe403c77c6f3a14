import { getHostFromUrl } from '@/base/url';
import { t } from '@/i18n/translate';
import { selectStarDapps } from '@/store/dapps/dappSelectors';
import { addRecentDApp, addStarDApp, type NewDappRow } from '@/store/dapps/dappTables';
import { MAX_STAR_LENGTH } from '@/store/slices/dapp';
import { Toast } from '@/ui/toast/Toast';

/** What the opener of a page knows of its DApp. */
export interface DappPage {
  /** That of the catalogue, or one ending in "-blockExplorer"; nothing for a page opened by its address. */
  id?: number | string;
  dappName?: string | null;
  logo?: string | null;
  chainType?: string | null;
  /** Where the user opened it. */
  from?: string;
}

export const isCatalogueId = (id: unknown): id is number | string => /^\d+$/.test(String(id));
export const isExplorerId = (id: unknown): id is string => /blockExplorer$/.test(String(id));

const describeExplorer = (id: string, url: string, { logo, chainType, dappName }: DappPage): NewDappRow => {
  const host = getHostFromUrl(url);
  return { id, time: Date.now(), host, url, logo, chainType, name: dappName || host };
};

/** Remembers a page that the user opened as a DApp. */
export function recordDApp(url: string, title: string, page: DappPage): void {
  const { id, from, logo } = page;
  if (!from) return;
  const time = Date.now();
  if (isCatalogueId(id)) addRecentDApp({ id, time });
  else if (isExplorerId(id)) addRecentDApp(describeExplorer(id, url, page));
  else {
    const host = getHostFromUrl(url);
    addRecentDApp({ id: host, host, name: title || host, url, logo, time });
  }
}

/** Adds the DApp to the favourites; tells whether it did. */
export function starDApp(id: DappPage['id'], page: DappPage & { url: string }): boolean {
  if (selectStarDapps().length >= MAX_STAR_LENGTH) {
    Toast.warning(t('limit_star_dapps'));
    return false;
  }
  const row = isCatalogueId(id)
    ? { id, time: Date.now() }
    : isExplorerId(id) && describeExplorer(id, page.url, page);
  if (!row || !addStarDApp(row)) return false;
  Toast.info(t('starred'));
  return true;
}
