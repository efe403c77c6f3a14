import type { EnvName } from '@/base/buildConfig';
import type { Connectivity } from '@/platform/connectivityTypes';
import type { EosPermissionsNotice, TermsRecord } from '@/store/localData/globalStates';
import * as states from '@/store/localData/globalStates';
import type { SyncedLocalState } from '@/store/localData/localData';
import type { FeeGears } from '@/store/models/types';
import type {
  ChainFeesConfig,
  Currency,
  DomainsWhitelist,
  SettingsConfig,
  TorviConfig,
} from '@/store/remoteConfig/types';

const TERMS_PAUSE_MS = 300000;

export const updateEnv = (env: EnvName): void => {
  states.globalEnvState.set(env);
};
export const updateCurrencies = (currencies: Currency[]): void => {
  states.globalCurrenciesState.set(currencies);
};
export const updateDiffTime = (seconds: number): void => {
  states.globalDiffTimeState.set(seconds);
};
export const updateIsOffline = (isOffline: boolean): void => {
  states.globalIsOfflineState.set(isOffline);
};
export const updateChainFeesConfig = (config: ChainFeesConfig): void => {
  states.chainFeesState.set(config);
};
export const updateNetInfoState = (connectivity: Connectivity): void => {
  states.netInfoStateState.set(connectivity);
};
export const updateSettings = (settings: SettingsConfig): void => {
  states.globalSettingState.set(settings);
};
export const updateTorviConfigs = (config: TorviConfig): void => {
  states.torviConfigsState.set(config);
};
export const updateIsDev = (isDev: boolean): void => {
  states.globalIsDevState.set(isDev);
};

const mergeTerms = (state: SyncedLocalState<TermsRecord>, fields: Partial<TermsRecord>) => {
  state.set((current) => ({
    ...current,
    ...fields,
    nextTimestmp: fields.nextTimestmp || Date.now() + TERMS_PAUSE_MS,
  }));
};

export const updateTerms = (fields: Partial<TermsRecord>): void =>
  mergeTerms(states.globalTermsState, fields);
export const updateQuandrelTerms = (fields: Partial<TermsRecord>): void =>
  mergeTerms(states.globalQuandrelTermsState, fields);

export const updateCodepushKey = (key: string): void => {
  states.globalCodepushKeyState.set(key);
};
export const updateEosPermissions = (notice: EosPermissionsNotice): void => {
  states.eosPermissionsState.set(notice);
};
export const updateMigrationModalVisible = (isVisible: boolean): void => {
  states.migrationModalVisibleState.set(isVisible);
};
export const updateTorviAdStatus = (isHidden: boolean): void => {
  states.torviAdHiddenState.set(isHidden);
};
export const updateQuandrelGuideVisible = (isVisible: boolean): void => {
  states.quandrelGuideVisibleState.set(isVisible);
};
export const updateQuandrelGuideVisited = (isVisited: boolean): void => {
  states.quandrelGuideVisitedState.set(isVisited);
};
export const updateExploreVisited = (isVisited: boolean): void => {
  states.exploreVisitedState.set(isVisited);
};
export const updateETH2GuideVisited = (isVisited: boolean): void => {
  states.eth2GuideVisitedState.set(isVisited);
};

export const updateFeeGears = (feeGears: FeeGears, chainType: string, chainId: number | string): void => {
  states.feeGearsAllState.set((all) => ({
    ...all,
    [chainType]: { ...all[chainType], [chainId]: feeGears },
  }));
};

export const updateDomainsWhitelistConfig = (whitelist: DomainsWhitelist): void => {
  states.domainsWhitelistState.set(whitelist);
};
