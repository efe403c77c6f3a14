/*
 * Reads the DApp catalogue, its search, banners, news and feeds from the Rails host, and the list
 * of risky domains from the security host. Most calls go through one helper that turns a null
 * answer into an empty list, so callers can iterate without a check. A page title is fetched
 * through the gateway client instead.
 */
import { gatewayHttpClient } from '@/platform/gateway';
import { jsonrpc } from '@/services/http/client';
import { getRailsHost, getSecurityHost } from '@/services/http/hosts';

/** One page of the DApp catalogue. */
export interface DAppCatalogEntry {
  id: number;
  name: string;
  desc?: string;
  logo?: string;
  url: string;
  chainType: string;
  categoryId: number;
  needInjectWeb3?: boolean;
}

export interface DappSection {
  section: string;
  dapps: DAppCatalogEntry[];
}

/**
 * Either a bare word or a record, so a reader must check the type before it takes the keyword.
 */
export type DappKeyword = string | { keyword: string; logo?: string; url?: string };

export interface DappBanner {
  [field: string]: unknown;
}

export interface DappNews {
  [field: string]: unknown;
}

export interface DappConfig {
  categories?: unknown;
}

export interface DappFeedItem {
  [field: string]: unknown;
}

export interface RiskDomain {
  domain: string;
  level: number | string;
}

/**
 * Covers only null and undefined answers; a request that fails still rejects.
 */
const getList = async <T>(method: string, params: unknown[]): Promise<T[]> =>
  (await jsonrpc.get<T[] | null>(getRailsHost(), method, params)) ?? [];

const getDapps = (categoryId?: number) =>
  getList<DappSection>('dapp.getList', [{ categoryId, chains: ['ETHEREUM', 'EOS', 'TRON', 'NERVOS'] }]);

const getSearchedDapps = (query: string) => getList<DAppCatalogEntry>('dapp.search', [query]);

const getHottestDappSearch = () => getList<DappKeyword>('dapp.getHottestDappSearch', []);

const getBanners = () => getList<DappBanner>('dapp.getBannerList', []);

const getNewsByTopics = ({ topics, page = 1 }: { topics: string[]; page?: number }) =>
  getList<DappNews>('dapp.getNewsByTopics', [{ topics, page }]);

/**
 * Here the list sits inside a record. Both a null answer and a null list give an empty one. An id
 * of 0 is sent as it is.
 */
async function getBalcklist(sinceId: number): Promise<RiskDomain[]> {
  const answer = await jsonrpc.get<{ risk_domains?: RiskDomain[] | null } | null>(
    getSecurityHost(),
    'domain.getList',
    [{ since_id: sinceId }],
  );
  return answer?.risk_domains ?? [];
}

const getConfig = async (): Promise<DappConfig> =>
  (await jsonrpc.get<DappConfig | null>(getRailsHost(), 'dapp.getConfig', [
    { chains: ['ETHEREUM', 'EOS', 'TRON'] },
  ])) ?? {};

async function getTitleFromUrl(url: string): Promise<string | null> {
  const { data } = await gatewayHttpClient.get<unknown>(url);
  // Takes the text between the tags, so '<title>Swap</title>' gives 'Swap', and null when the
  // pattern finds nothing. The body is turned into a string first because its type is unknown.
  return /<title>(.*)<\/title>/.exec(String(data))?.[1] ?? null;
}

/**
 * Exported by itself and not part of dappsApi, as is reportFeed.
 */
export const getDappFeeds = (dappIds: number[], sinceFeedItemId?: number | string) =>
  getList<DappFeedItem>('dapp.getFeedItemList', [{ dappIds, sinceFeedItemId }]);

export const reportFeed = (item: DappFeedItem) => getList<unknown>('dapp.reportFeedItem', [item]);

export const dappsApi = {
  getDapps,
  getSearchedDapps,
  getHottestDappSearch,
  getBanners,
  getNewsByTopics,
  getBalcklist,
  getConfig,
  getTitleFromUrl,
};
