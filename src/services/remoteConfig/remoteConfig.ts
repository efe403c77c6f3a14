/*
 * Fetches the remote configuration, checks it and writes it to the local store, together with the
 * offset of the server's clock and the rules that switch features off. `init` starts these three
 * jobs side by side, but only the global record and the entries can make it fail. An entry travels
 * from its hook, which gets the built-in value as fallback, through a check to its setter. What
 * was stored by an earlier run is therefore also what a later run falls back on.
 */
import isEqual from 'fast-deep-equal';
import { captureException } from '@/base/errorReporter';
import { api } from '@/services/api/api';
import type { GlobalConfiguration } from '@/services/api/global';
import { createConfigHooks, getFallbackData } from '@/store/localData/configHooks';
import {
  chainBadgeState,
  chainThemeState,
  functionBarState,
  networkBadgeState,
  networkThemeState,
  updateChainBadge,
  updateChainTheme,
  updateFeatureToggleConfig,
  updateFunctionBarConfig,
  updateGrayScalesRules,
  updateNetworkBadge,
  updateNetworkTheme,
} from '@/store/localData/configStates';
import { selectAvailableCurrencies, selectDiffTime } from '@/store/localData/globalSelectors';
import {
  updateChainFeesConfig,
  updateCurrencies,
  updateDiffTime,
  updateDomainsWhitelistConfig,
  updateSettings,
  updateTorviConfigs,
} from '@/store/localData/globalSetters';
import {
  chainFeesState,
  domainsWhitelistState,
  globalSettingState,
  torviConfigsState,
} from '@/store/localData/globalStates';
import { updateQuandrelApiConfig, updateQuandrelUrlConfig } from '@/store/quandrelActions';
import { configChecks } from '@/store/remoteConfig/checks';
import type { Currency, FeatureToggle, GrayScalesRule } from '@/store/remoteConfig/types';
import { dispatch } from '@/store/storeAccessor';

/** Keeps the offset of the server's clock, given in seconds, from the device's. */
export function configTimestamp(timestamp: number): void {
  // With the server at 1,700,000,010 s and the device at 1,700,000,000,400 ms the offset is 10.
  // `getTimestamp` adds the offset to a clock rounded in the same way, so the two roundings have
  // to stay alike.
  const diffTime = timestamp - Math.round(Date.now() / 1000);
  // A missing timestamp gives NaN, which is not stored, and an unchanged offset causes no write.
  if (Number.isFinite(diffTime) && diffTime !== selectDiffTime()) updateDiffTime(diffTime);
}

/**
 * The comparison is deep and minds the order, so the same currencies in another order count as a
 * change and are written.
 */
export function configCurrency(currencies: Currency[]): void {
  if (!isEqual(currencies, selectAvailableCurrencies())) updateCurrencies(currencies);
}

/** A wrong value leaves the last good one in force, or the built-in one where there is none. */
function pickGood<Value extends object>(
  isGood: (value: unknown) => boolean,
  value: Value,
  state: { get: () => Value },
  builtIn: Value,
): Value {
  if (isGood(value)) return value;
  const last = state.get();
  // The stored value must pass the check too, and an empty object counts as nothing stored,
  // because a state may still be empty before the first run.
  return isGood(last) && Object.keys(last).length > 0 ? last : builtIn;
}

/** Loads the entries that the app keeps and applies them together, or none of them when one fails. */
export async function updateHotConfig(): Promise<void> {
  const fallback = getFallbackData();
  // Toggles have no built-in values. The empty object marks that the service has none, and the
  // test at the end then leaves the stored toggles alone.
  const noToggle: FeatureToggle = {};
  // The names are bound by position, so a new entry must take the same place in this list and in
  // the list of hooks below. No setter runs until the last hook has answered.
  const [
    chainTheme,
    networkTheme,
    chainBadge,
    networkBadge,
    chainFees,
    functionBars,
    quandrelConfigs,
    quandrelApi,
    settings,
    featureToggle,
    currencies,
    torvi,
    domainsWhitelist,
  ] = await Promise.all([
    createConfigHooks('chain-theme').syncChainThemeConfig(fallback.OStaticChainTheme),
    createConfigHooks('network-theme').syncNetworkThemeConfig(fallback.OStaticNetworkTheme),
    createConfigHooks('chain-badge').syncChainBadgeConfig(fallback.OStaticChainBadge),
    createConfigHooks('network-badge').syncNetworkBadgeConfig(fallback.OStaticNetworkBadge),
    createConfigHooks('chain-fees').syncChainFeesConfig(fallback.OStaticChainFees),
    createConfigHooks('caip-function-bars2').syncCaipFunctionBars2Config(fallback.OStaticCaipFunctionBars2),
    createConfigHooks('quandrel-configs').syncQuandrelConfigsConfig(fallback.OStaticQuandrelConfigs),
    createConfigHooks('quandrel-api').syncQuandrelApiConfig(fallback.OStaticQuandrelApi),
    createConfigHooks('settings').syncSettingsConfig(fallback.OStaticSettings),
    createConfigHooks('feature-toggle').syncFeatureToggleConfig(noToggle),
    createConfigHooks('currencies').syncCurrenciesConfig(fallback.OStaticCurrencies),
    createConfigHooks('torvi').syncTorviConfig(fallback.OStaticTorvi),
    createConfigHooks('domains-whitelist').syncDomainsWhitelistConfig(fallback.OStaticDomainsWhitelist),
  ]);

  // The checks are handed on as bare functions, so they must work without `this`.
  const {
    isLooks,
    isFunctionBars,
    isChainFees,
    isSettings,
    isFeatureToggle,
    isCurrencies,
    isTorvi,
    isDomainsWhitelist,
    isLike,
  } = configChecks;
  const whitelist = fallback.OStaticDomainsWhitelist;
  updateDomainsWhitelistConfig(
    pickGood(isDomainsWhitelist, domainsWhitelist, domainsWhitelistState, whitelist),
  );
  updateChainFeesConfig(pickGood(isChainFees, chainFees, chainFeesState, fallback.OStaticChainFees));
  updateChainTheme(pickGood(isLooks, chainTheme, chainThemeState, fallback.OStaticChainTheme));
  updateNetworkTheme(pickGood(isLooks, networkTheme, networkThemeState, fallback.OStaticNetworkTheme));
  updateChainBadge(pickGood(isLooks, chainBadge, chainBadgeState, fallback.OStaticChainBadge));
  updateNetworkBadge(pickGood(isLooks, networkBadge, networkBadgeState, fallback.OStaticNetworkBadge));
  updateFunctionBarConfig(
    pickGood(isFunctionBars, functionBars, functionBarState, fallback.OStaticCaipFunctionBars2),
  );
  updateSettings(pickGood(isSettings, settings, globalSettingState, fallback.OStaticSettings));
  updateTorviConfigs(pickGood(isTorvi, torvi, torviConfigsState, fallback.OStaticTorvi));
  // These two go to the store by action and have no last value to read back here. One that fails
  // its check is just not dispatched, which leaves the store as it is.
  if (isLike(quandrelConfigs, fallback.OStaticQuandrelConfigs)) {
    dispatch(updateQuandrelUrlConfig(quandrelConfigs));
  }
  if (isLike(quandrelApi, fallback.OStaticQuandrelApi)) {
    dispatch(updateQuandrelApiConfig(quandrelApi));
  }
  // Wrong currencies are skipped without a fallback, and `configCurrency` also skips those already
  // known.
  if (isCurrencies(currencies)) configCurrency(currencies);
  if (isFeatureToggle(featureToggle) && Object.keys(featureToggle).length > 0) {
    updateFeatureToggleConfig(featureToggle);
  }
}

async function loadGrayScales(): Promise<void> {
  const rules: unknown = await api.sites.getGrayScales();
  // `typeof` gives "object" for null and for arrays as well, so both are ruled out by name.
  const isRecord = typeof rules === 'object' && rules !== null && !Array.isArray(rules);
  if (isRecord) updateGrayScalesRules(rules as GrayScalesRule);
}

/** Asks for the rules that switch features off; nobody waits for the answer. */
export async function updateGrayScales(): Promise<void> {
  // The promise is not awaited, so a slow or failed answer neither holds up `init` nor makes it
  // reject. Without the catch a failure would become an unhandled rejection.
  loadGrayScales().catch(() => {
    // The last known rules stay in force.
  });
}

async function loadGlobalConfiguration(): Promise<GlobalConfiguration> {
  const configuration = await api.global.getGlobal();
  // The clocks are compared as soon as the answer is in, since any wait before this step would add
  // to the offset.
  configTimestamp(configuration.timestamp);
  return configuration;
}

/** Brings everything that the servers configure up to date. */
export async function init(): Promise<GlobalConfiguration> {
  try {
    // The first failure rejects at once but does not stop the other jobs, so entries can still be
    // stored after `init` has rejected.
    const [configuration] = await Promise.all([
      loadGlobalConfiguration(),
      updateHotConfig(),
      updateGrayScales(),
    ]);
    return configuration;
  } catch (error) {
    // The error is reported here and thrown again, so the caller still has to handle it.
    captureException(error, { tags: { cause: 'lunch' } });
    throw error;
  }
}

export const HotConfig = { init, updateHotConfig, updateGrayScales, configTimestamp, configCurrency };
