import { makeLocalData, makeSyncRedux } from '@/store/localData/localData';
import type { SearchEntry } from '@/store/state';

/** An entry of the DApp catalogue as the backend sends it. */
export interface Dapp {
  id: number;
  name: string;
  url: string;
  desc?: string;
  logo?: string;
  categoryId?: number;
  rank?: number;
  chainType?: string;
  /** Its pages get the address with the Ethereum provider, without asking. */
  needInjectWeb3?: boolean;
}

export interface DappCategory {
  categoryId: number;
  title: string;
}

export interface DappBanner {
  id?: number | string;
  title?: string;
  logo?: string;
  url?: string;
}

/** What others search for: a word, or a page with its name. */
export type HotSearch = string | { keyword: string; logo?: string; url?: string };

export type DappRisk = 'BLOCK' | 'WARNING';

export const dappsDb = makeLocalData<Dapp[]>({ key: 'dappsSWRCache', default: [] });
export const dappsState = makeSyncRedux(dappsDb);

export const dappSearchHistoryDb = makeLocalData<SearchEntry[]>({ key: 'dappSearchHistory', default: [] });
export const dappSearchHistoryState = makeSyncRedux(dappSearchHistoryDb);

/** WalletConnect v1 sessions. */
export const walletConnectSessionsDb = makeLocalData<Record<string, unknown>[]>({
  key: 'walletConnectSessions',
  default: [],
});
export const walletConnectSessionsState = makeSyncRedux(walletConnectSessionsDb);

export const dappCategoriesDb = makeLocalData<Record<string, DappCategory[]>>({
  key: 'dappCategoriesSWRCache',
  default: { ETHEREUM: [], EOS: [], TRON: [] },
});
export const dappCategoriesState = makeSyncRedux(dappCategoriesDb);

/** Risky domains. */
export const dappBlackListsDb = makeLocalData<Record<string, DappRisk>>({
  key: 'dappBlackListSWRCache',
  default: {},
});
export const dappBlackListsState = makeSyncRedux(dappBlackListsDb);

export const dappHotSearchDb = makeLocalData<HotSearch[]>({ key: 'dappHotSearchSWRCache', default: [] });
export const dappHotSearchState = makeSyncRedux(dappHotSearchDb);

export const dappRecommendIdsDb = makeLocalData<number[]>({ key: 'dappRecommendIdsSWRCache', default: [] });
export const dappRecommendIdsState = makeSyncRedux(dappRecommendIdsDb);

export const dappBannerDb = makeLocalData<DappBanner[]>({
  key: 'dappBannerSWRCache',
  default: [],
});
export const dappBannerState = makeSyncRedux(dappBannerDb);

/** Whether every page gets the Ethereum provider with the address before any approval. */
export const dappAlwaysInjectWeb3Db = makeLocalData({
  key: 'dappAlwaysInjectWeb3',
  default: false as boolean,
});
export const dappAlwaysInjectWeb3State = makeSyncRedux(dappAlwaysInjectWeb3Db);

/** Hosts that may see the address. */
export const dappApproveCacheDb = makeLocalData<Record<string, boolean>>({
  key: 'dappApproveCache',
  default: {},
});
export const dappApproveCacheState = makeSyncRedux(dappApproveCacheDb);
