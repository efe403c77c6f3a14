import * as states from '@/store/localData/globalStates';
import { selectValue } from '@/store/localData/selectValue';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';

export const selectEnv = selectValue(() => states.globalEnvState);
export const selectAvailableCurrencies = selectValue(() => states.globalCurrenciesState);
export const selectDiffTime = selectValue(() => states.globalDiffTimeState);
export const selectIsOffline = selectValue(() => states.globalIsOfflineState);
export const selectChainFees = selectValue(() => states.chainFeesState);
export const selectNetInfoState = selectValue(() => states.netInfoStateState);
export const selectSettings = selectValue(() => states.globalSettingState);
export const selectTorviConfigs = selectValue(() => states.torviConfigsState);
export const selectIsDev = selectValue(() => states.globalIsDevState);
export const selectTerms = selectValue(() => states.globalTermsState);
export const selectAgreeTerms = newSelector(selectTerms, ({ agree }) => agree);
export const selectQuandrelTerms = selectValue(() => states.globalQuandrelTermsState);
export const selectQuandrelAgreeTerms = newSelector(selectQuandrelTerms, ({ agree }) => agree);
export const selectCodepushKey = selectValue(() => states.globalCodepushKeyState);
export const selectEosPermissions = selectValue(() => states.eosPermissionsState);
export const selectMigrationModalVisible = selectValue(() => states.migrationModalVisibleState);
export const selectTorviAdHidden = selectValue(() => states.torviAdHiddenState);
export const selectQuandrelGuideVisited = selectValue(() => states.quandrelGuideVisitedState);
export const selectQuandrelGuideVisible = selectValue(() => states.quandrelGuideVisibleState);
export const selectExploreVisited = selectValue(() => states.exploreVisitedState);
export const selectDomainsWhitelist = selectValue(() => states.domainsWhitelistState);

/** The stored fee gears of one chain, or nothing. */
export const selectFeeGearsByChain = newSelector(
  (state: RootState, chainType: string, chainId: number | string) =>
    states.feeGearsAllState.get(state)[chainType]?.[chainId],
  (feeGears) => feeGears,
);
