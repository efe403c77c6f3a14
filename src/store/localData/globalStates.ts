import { BUILD_ENV, type EnvName } from '@/base/buildConfig';
import { DEFAULT_SYSTEM_CURRENCIES } from '@/base/constants';
import { getDefaultCodepushKey } from '@/base/updateKeys';
import type { Connectivity } from '@/platform/connectivityTypes';
import { makeLocalData, makeSyncRedux } from '@/store/localData/localData';
import type { FeeGears } from '@/store/models/types';
import {
  getDefaultQuandrelTermMetadata,
  getDefaultQuandrelTermsHTML,
  getDefaultVelmoraTermMetadata,
  getDefaultVelmoraTermsHTML,
} from '@/store/remoteConfig/fallbacks';
import type {
  ChainFeesConfig,
  Currency,
  DomainsWhitelist,
  SettingsConfig,
  TermsMetadata,
  TorviConfig,
} from '@/store/remoteConfig/types';

export interface TermsRecord {
  link: string;
  version: string;
  /** Of the content, once it comes from the backend. */
  locale?: string;
  /** The whole page as HTML. */
  content: string;
  agree: boolean;
  nextTimestmp: number;
}

export interface EosPermissionsNotice {
  /** 0: nothing to show; 1: the wallet's permissions on the chain differ from the stored ones; 2: seen. */
  status: 0 | 1 | 2;
  walletId: string;
}

/** By chain type, then by chain id. */
export type FeeGearsStore = Record<string, Record<string, FeeGears>>;

const builtInTerms = ({ link, version }: TermsMetadata, content: string): TermsRecord => ({
  link,
  version,
  content,
  agree: false,
  nextTimestmp: 0,
});

export const globalEnvDb = makeLocalData<EnvName>({ key: 'globalEnv', default: BUILD_ENV });
export const globalEnvState = makeSyncRedux(globalEnvDb);

export const globalCurrenciesDb = makeLocalData<Currency[]>({
  key: 'globalCurrencies',
  default: DEFAULT_SYSTEM_CURRENCIES,
});
export const globalCurrenciesState = makeSyncRedux(globalCurrenciesDb);

/** Server clock minus device clock in whole seconds. */
export const globalDiffTimeDb = makeLocalData<number>({ key: 'globalDiffTime', default: 0 });
export const globalDiffTimeState = makeSyncRedux(globalDiffTimeDb);

export const globalIsOfflineDb = makeLocalData<boolean>({ key: 'globalIsOffline', default: false });
export const globalIsOfflineState = makeSyncRedux(globalIsOfflineDb);

export const chainFeesDb = makeLocalData<ChainFeesConfig>({ key: 'chainFeesSWRCache', default: {} });
export const chainFeesState = makeSyncRedux(chainFeesDb);

/** What the device last said about its connection. */
export const netInfoStateDb = makeLocalData<Partial<Connectivity>>({ key: 'netInfoSWRCache', default: {} });
export const netInfoStateState = makeSyncRedux(netInfoStateDb);

export const globalSettingDb = makeLocalData<SettingsConfig>({ key: 'globalSettingSWRCache', default: {} });
export const globalSettingState = makeSyncRedux(globalSettingDb);

export const torviConfigsDb = makeLocalData<TorviConfig>({ key: 'torviConfigsCache', default: {} });
export const torviConfigsState = makeSyncRedux(torviConfigsDb);

export const globalIsDevDb = makeLocalData<boolean>({ key: 'globalIsDev', default: false });
export const globalIsDevState = makeSyncRedux(globalIsDevDb);

// The built-in terms are whole pages: they are made when they are first needed.

export const globalTermsDb = makeLocalData<TermsRecord>({
  key: 'globalTermsState',
  get default() {
    return builtInTerms(getDefaultVelmoraTermMetadata(), getDefaultVelmoraTermsHTML());
  },
});
export const globalTermsState = makeSyncRedux(globalTermsDb);

export const globalQuandrelTermsDb = makeLocalData<TermsRecord>({
  key: 'globalQuandrelTermsState',
  get default() {
    return builtInTerms(getDefaultQuandrelTermMetadata(), getDefaultQuandrelTermsHTML());
  },
});
export const globalQuandrelTermsState = makeSyncRedux(globalQuandrelTermsDb);

export const globalCodepushKeyDb = makeLocalData<string>({
  key: 'globalCodepushKey',
  default: getDefaultCodepushKey(),
});
export const globalCodepushKeyState = makeSyncRedux(globalCodepushKeyDb);

export const defaultEosPermissions: EosPermissionsNotice = { status: 0, walletId: '' };
export const eosPermissionsDb = makeLocalData({ key: 'eosPermissions', default: defaultEosPermissions });
export const eosPermissionsState = makeSyncRedux(eosPermissionsDb);

export const migrationModalVisibleDb = makeLocalData<boolean>({
  key: 'migrationModalVisible',
  default: false,
});
export const migrationModalVisibleState = makeSyncRedux(migrationModalVisibleDb);

export const torviAdHiddenDb = makeLocalData<boolean>({ key: 'torviAdHidden', default: false });
export const torviAdHiddenState = makeSyncRedux(torviAdHiddenDb);

export const quandrelGuideVisitedDb = makeLocalData<boolean>({ key: 'quandrelGuideVisited', default: false });
export const quandrelGuideVisitedState = makeSyncRedux(quandrelGuideVisitedDb);

export const quandrelGuideVisibleDb = makeLocalData<boolean>({ key: 'quandrelGuideVisible', default: false });
export const quandrelGuideVisibleState = makeSyncRedux(quandrelGuideVisibleDb);

export const exploreVisitedDb = makeLocalData<boolean>({ key: 'exploreVisited', default: false });
export const exploreVisitedState = makeSyncRedux(exploreVisitedDb);

export const eth2GuideVisitedDb = makeLocalData<boolean>({ key: 'eth2GuideVisited', default: false });
export const eth2GuideVisitedState = makeSyncRedux(eth2GuideVisitedDb);

export const feeGearsAllDb = makeLocalData<FeeGearsStore>({ key: 'feeGearsAll', default: {} });
export const feeGearsAllState = makeSyncRedux(feeGearsAllDb);

export const domainsWhitelistDb = makeLocalData<DomainsWhitelist>({
  key: 'domainsWhitelistSWRCache',
  default: {},
});
export const domainsWhitelistState = makeSyncRedux(domainsWhitelistDb);
