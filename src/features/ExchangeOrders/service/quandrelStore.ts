import type { SelectorArray, SelectorResultArray } from 'reselect';
import { is } from '@/base/is';
import { newSelector, type StoreSelector } from '@/store/selectors';
import type { QuandrelState, RootState } from '@/store/state';
import type { ExchangeConfig, QuandrelUrlConfig, TradableToken } from './types';

type Projection<Value> = (slice: QuandrelState) => Value;
type Steps<Value, Inputs extends SelectorArray<RootState>, Result> = [
  ...inputs: Inputs,
  select: (value: Value, ...others: SelectorResultArray<Inputs>) => Result,
];

/** Makes a selector of one field of the exchange's slice, or of what a function makes of the slice. */
export function quandrelSelector<Key extends keyof QuandrelState>(
  key: Key,
): StoreSelector<[], QuandrelState[Key]>;
export function quandrelSelector<Value>(project: Projection<Value>): StoreSelector<[], Value>;
export function quandrelSelector<
  Key extends keyof QuandrelState,
  Inputs extends SelectorArray<RootState>,
  Result,
>(key: Key, ...steps: Steps<QuandrelState[Key], Inputs, Result>): StoreSelector<[], Result>;
export function quandrelSelector<Value, Inputs extends SelectorArray<RootState>, Result>(
  project: Projection<Value>,
  ...steps: Steps<Value, Inputs, Result>
): StoreSelector<[], Result>;
export function quandrelSelector(
  field: keyof QuandrelState | Projection<unknown>,
  ...steps: ((...values: never[]) => unknown)[]
) {
  const pick = ({ quandrel }: RootState) => (typeof field === 'function' ? field(quandrel) : quandrel[field]);
  const chain = [pick, ...(steps.length > 0 ? steps : [(value: unknown) => value])];
  return newSelector(...(chain as [typeof pick, (value: unknown) => unknown]));
}

const NO_COUNTS: Record<string, number> = {};

export const selectQuandrelStore = quandrelSelector((slice) => slice);
/** How many of the user's recent orders sold each symbol. */
export const selectQuandrelRecentRecords = quandrelSelector((slice): Record<string, number> => {
  const counts: unknown = slice.counts;
  return is.objectLike(counts) ? (counts as Record<string, number>) : NO_COUNTS;
});
export const selectQuandrelSlippageValue = quandrelSelector('slippageValue');
export const selectQuandrelNewFeatures = quandrelSelector('newFeatures');
export const selectQuandrelUrlConfig = quandrelSelector((slice): QuandrelUrlConfig => slice.urlConfig);
export const selectQuandrelApiConfig = quandrelSelector('apiConfig');
export const selectQuandrelDefaultGas = quandrelSelector('defaultGas');

/** The exchange's range, with the user's own default if it lies within. */
export const selectQuandrelLatestOrUserUpdatedSlippageConfig = quandrelSelector(
  'slippageConfig',
  quandrelSelector('userSetSlippageConfig'),
  (config, userConfig) => {
    const own = userConfig?.default;
    return own && own >= config.min && own <= config.max ? { ...config, default: own } : config;
  },
);

/** Before the first list arrives, one token without a symbol. */
export const selectQuandrelTokens = newSelector(
  ({ quandrelTokens }: RootState) => quandrelTokens.tokens,
  (tokens) => tokens as unknown as TradableToken[],
);

export const updateQuandrelConfig = (payload: ExchangeConfig) => ({
  type: 'UPDATE_QUANDREL_CONFIG',
  payload,
});
export const updateQuandrelRecentRecords = (payload: Record<string, number>) => ({
  type: 'UPDATE_QUANDREL_RECENT_RECORDS',
  payload,
});
export const updateTokenSlippageConfig = (payload: QuandrelState['userSetSlippageConfig']) => ({
  type: 'UPDATE_QUANDREL_SLIPPAGE_CONFIG',
  payload,
});
export const updateQuandrelSlippageValue = (payload: number) => ({
  type: 'UPDATE_QUANDREL_SLIPPAGE_VALUE',
  payload,
});
export const updateQuandrelNewFeature = (key: string) => ({ type: 'UPDATE_QUANDREL_NEW_FEATURES', key });
export const updateQuandrelTokens = (payload: TradableToken[]) => ({
  type: 'UPDATE_QUANDREL_TOKENS',
  payload,
});
