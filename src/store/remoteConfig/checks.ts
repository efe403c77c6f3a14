import type {
  ByNetwork,
  ChainFeesConfig,
  Currency,
  DomainsWhitelist,
  FeatureToggle,
  FunctionBarItem,
  NetworkConfig,
  SettingsConfig,
  TorviConfig,
} from '@/store/remoteConfig/types';

type Check<Value> = (value: unknown) => value is Value;

const isText: Check<string> = (value) => typeof value === 'string';
const isFlag: Check<boolean> = (value) => typeof value === 'boolean';
const isNumber = (value: unknown) => Number.isFinite(value);
const isRecord: Check<Record<string, unknown>> = (value): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const orNothing = (check: (value: unknown) => boolean) => (value: unknown) =>
  value === undefined || value === null || check(value);
const isListOf = (check: (value: unknown) => boolean) => (value: unknown) =>
  Array.isArray(value) && value.every(check);

/** A record with these fields; others may stand beside them. */
const hasFields = (fields: Record<string, (value: unknown) => boolean>) => (value: unknown) =>
  isRecord(value) && Object.entries(fields).every(([name, check]) => check(value[name]));

const isMapOf = (check: (value: unknown) => boolean) => (value: unknown) =>
  isRecord(value) && Object.values(value).every(check);

const optionalText = orNothing(isText);

const isBarItem: (value: unknown) => boolean = (value) =>
  hasFields({
    text: (text) => isText(text) && text !== '',
    title: optionalText,
    desc: optionalText,
    icon: optionalText,
    url: optionalText,
    modal: optionalText,
    isOffline: optionalText,
    badge: optionalText,
    isVisible: orNothing(isFlag),
    extra: orNothing(hasFields({ title: isText, items: isListOf(isBarItem) })),
  })(value);

const isFilledList = (value: unknown) => Array.isArray(value) && value.length > 0;
const isFilledRecord = (value: unknown) => isRecord(value) && Object.keys(value).length > 0;

/** Whether an entry of the remote configuration is what the screens that use it expect. */
export const configChecks = {
  isLooks: isMapOf(isText) as Check<ByNetwork>,
  isFunctionBars: ((value) =>
    isFilledRecord(value) && isMapOf((bar) => isFilledList(bar) && isListOf(isBarItem)(bar))(value)) as Check<
    NetworkConfig<FunctionBarItem[]>
  >,
  isChainFees: hasFields({
    optimism: orNothing(hasFields({ l1FeeScalar: isNumber })),
  }) as Check<ChainFeesConfig>,
  isSettings: hasFields({
    networkDetection: orNothing(
      hasFields({ url: isText, isVisible: isFlag, network299Url: isText, network299Visible: isFlag }),
    ),
  }) as Check<SettingsConfig>,
  isFeatureToggle: hasFields({
    hidden: orNothing(isListOf(isText)),
    zksync: orNothing(isFlag),
  }) as Check<FeatureToggle>,
  isCurrencies: ((value) =>
    isFilledList(value) && isListOf(hasFields({ unit: isText, symbol: isText }))(value)) as Check<Currency[]>,
  isTorvi: isMapOf(hasFields({ en: isText, zh: isText })) as Check<TorviConfig>,
  isDomainsWhitelist: hasFields({
    VELMORA_ROOT_DOMAINS: orNothing(isListOf(isText)),
  }) as Check<DomainsWhitelist>,
  /** Addresses and other values by name, each of the kind that the built-in one has. */
  isLike: (value: unknown, builtIn: object): boolean =>
    isRecord(value) &&
    Object.entries(builtIn).every(([name, known]) =>
      orNothing(Array.isArray(known) ? isListOf(isText) : (found) => typeof found === typeof known)(
        value[name],
      ),
    ),
};
