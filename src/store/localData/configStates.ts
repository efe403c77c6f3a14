/*
 * Declares the locally kept copies of the app's configuration. Each is a local data entry with a
 * key and a default, from which `makeSyncRedux` makes the state that the update functions write
 * to. Those functions hand a whole value to `set` and merge nothing themselves, so a caller has to
 * pass the complete configuration.
 */
import { makeLocalData, makeSyncRedux } from '@/store/localData/localData';
import type {
  ByChain,
  ByNetwork,
  FeatureToggle,
  FunctionBarItem,
  GrayScalesRule,
  NetworkConfig,
} from '@/store/remoteConfig/types';

/**
 * The key identifies the stored value, so it must be unique, and changing it would leave the old
 * value unread.
 */
export const functionBarDb = makeLocalData<NetworkConfig<FunctionBarItem[]>>({
  key: 'functionBarSWRCache',
  default: {},
});
export const functionBarState = makeSyncRedux(functionBarDb);

/** Colours. */
export const chainThemeDb = makeLocalData<ByChain>({ key: 'chainThemeSWRCache', default: {} });
export const chainThemeState = makeSyncRedux(chainThemeDb);

export const networkThemeDb = makeLocalData<ByNetwork>({ key: 'networkThemeSWRCache', default: {} });
export const networkThemeState = makeSyncRedux(networkThemeDb);

/** Addresses of badge icons. */
export const chainBadgeDb = makeLocalData<ByChain>({ key: 'chainBadgeSWRCache', default: {} });
export const chainBadgeState = makeSyncRedux(chainBadgeDb);

export const networkBadgeDb = makeLocalData<ByNetwork>({ key: 'networkBadgeSWRCache', default: {} });
export const networkBadgeState = makeSyncRedux(networkBadgeDb);

/**
 * Unlike its neighbours, this default isn't empty: 'ios' is listed as hidden as long as the
 * default applies.
 */
export const featureToggleDb = makeLocalData<FeatureToggle>({
  key: 'featureToggleDbSWRCache',
  default: { hidden: ['ios'] },
});
export const featureToggleState = makeSyncRedux(featureToggleDb);

export const grayScalesDb = makeLocalData<GrayScalesRule>({ key: 'grayScalesSWRCache', default: {} });
export const grayScalesState = makeSyncRedux(grayScalesDb);

export const updateFunctionBarConfig = (config: NetworkConfig<FunctionBarItem[]>): void => {
  functionBarState.set(config);
};
export const updateChainTheme = (theme: ByChain): void => {
  chainThemeState.set(theme);
};
export const updateNetworkTheme = (theme: ByNetwork): void => {
  networkThemeState.set(theme);
};
export const updateChainBadge = (badges: ByChain): void => {
  chainBadgeState.set(badges);
};
export const updateNetworkBadge = (badges: ByNetwork): void => {
  networkBadgeState.set(badges);
};
export const updateFeatureToggleConfig = (toggle: FeatureToggle): void => {
  featureToggleState.set(toggle);
};
/** Without rules the stored ones stay. */
export const updateGrayScalesRules = (rules?: GrayScalesRule | null): void => {
  // Only null and undefined are skipped. An empty object is truthy, so `{}` does replace the
  // stored rules.
  if (rules) grayScalesState.set(rules);
};
