import type { SelectorArray, SelectorResultArray } from 'reselect';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { setting } from '@/platform/settings';
import { selectEnv } from '@/store/localData/globalSelectors';
import { getEthereumKind } from '@/store/networks/networkSelectors';
import { Network } from '@/store/networks/types';
import { newSelector, type StoreSelector } from '@/store/selectors';
import type { QuandrelState, RootState } from '@/store/state';
import { MAX_USUAL_SLIPPAGE } from './answers';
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

/** They get the user's money on Ethereum's main network. The exchange can only confirm them. */
const MAINNET_CONTRACTS = {
  Quandrel: setting('QUANDREL_CONTRACT', ''),
  AllowanceTarget: setting('QUANDREL_ALLOWANCE_CONTRACT', ''),
  weth: setting('WETH_CONTRACT', '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2'),
};
/** On test networks the exchange names its contracts itself. */
const NO_CONTRACTS: Partial<typeof MAINNET_CONTRACTS> = {};

const selectOwnContracts = newSelector(selectEnv, (env) =>
  getEthereumKind(env) === Network.mainnet ? MAINNET_CONTRACTS : NO_CONTRACTS,
);

/** What the exchange has told, also of its contracts. */
export const selectExchangeAnswer = quandrelSelector((slice) => slice);

/** The configuration, with the build's own contracts in place of those that the exchange names. */
export const selectQuandrelStore = quandrelSelector(
  (slice) => slice,
  selectOwnContracts,
  (slice, own): QuandrelState => {
    const { Quandrel = '', AllowanceTarget = '' } = slice.addressBookV5 ?? {};
    return {
      ...slice,
      addressBookV5: {
        ...slice.addressBookV5,
        Quandrel: own.Quandrel || Quandrel,
        AllowanceTarget: own.AllowanceTarget || AllowanceTarget,
      },
      wethContractAddress: own.weth || slice.wethContractAddress,
    };
  },
);

/** Whether the exchange has moved to contracts that this build doesn't know. */
export function hasExchangeMoved(): boolean {
  const { addressBookV5, wethContractAddress } = selectExchangeAnswer();
  const own = selectOwnContracts();
  return [
    [addressBookV5?.Quandrel, own.Quandrel],
    [addressBookV5?.AllowanceTarget, own.AllowanceTarget],
    [wethContractAddress, own.weth],
  ].some(([told, known]) => Boolean(told && known) && !isUpperCaseEqual(told, known));
}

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
    if (own && own >= config.min && own <= config.max) return { ...config, default: own };
    // An older version may have stored more.
    return { ...config, default: Math.min(config.default, MAX_USUAL_SLIPPAGE) };
  },
);

/** Before the first list arrives, one token without a symbol. */
export const selectQuandrelTokens = newSelector(
  ({ quandrelTokens }: RootState) => quandrelTokens.tokens,
  (tokens) => tokens as TradableToken[],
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
