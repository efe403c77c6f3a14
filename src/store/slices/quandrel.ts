/*
 * Two reducers hold the exchange configuration and its token list. The configuration starts from
 * built-in defaults that actions later override, either through a shallow merge at the top level
 * or by replacing one nested group. The token list has its own slice and ignores empty updates, so
 * tokens once loaded stay until a non-empty list arrives.
 */
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { QuandrelState, QuandrelToken, QuandrelTokensState } from '@/store/state';

const initialState: QuandrelState = {
  addressBookV5: {
    AMMQuoter: '',
    AMMWrapper: '',
    AllowanceTarget: '',
    PMM: '',
    RFQ: '',
    PermanentStorage: '',
    Quandrel: '',
    UserProxy: '',
  },
  networkId: 1,
  erc20ProxyContractAddress: '',
  exchangeContractAddress: '',
  wethContractAddress: '',
  orderExpirationSeconds: 1800,
  mmOrderExpirationSeconds: 60,
  feeFactor: 0,
  slippageValue: 1,
  slippageConfig: { min: 0.1, max: 1, step: 0.1, default: 0.5 },
  userSetSlippageConfig: { default: 0.5 },
  counts: 0,
  newFeatures: {},
  defaultGas: 500000,
  percentAmountGasScale: 1.5,
  urlConfig: {
    buyback: '',
    dashboard: '',
    leaderboard: '',
    stakeMining: '',
    tradeMining: '',
    myInvitations: '',
    entryUrl: null,
    entryI18n: null,
  },
  apiConfig: {
    otc: '',
    market: '',
    restful: '',
    txPower: '',
    exchange: '',
    marketV2: '',
    publisher: '',
    referralPool: '',
  },
};

export const quandrelReducer = makeReducer(initialState, {
  // The merge is one level deep: a payload with a urlConfig replaces that whole group, so it must
  // carry the links that should survive.
  UPDATE_QUANDREL_CONFIG: (state, { payload }: Payload<Partial<QuandrelState>>) => ({ ...state, ...payload }),
  UPDATE_QUANDREL_RECENT_RECORDS: (state, { payload }: Payload<number>) => ({ ...state, counts: payload }),
  UPDATE_QUANDREL_URL_CONFIG: (state, { payload }: Payload<QuandrelState['urlConfig']>) => ({
    ...state,
    urlConfig: payload,
  }),
  UPDATE_QUANDREL_API_CONFIG: (state, { payload }: Payload<QuandrelState['apiConfig']>) => ({
    ...state,
    apiConfig: payload,
  }),
  // Writes the user's own setting and leaves slippageConfig, with its min, max and step, as it
  // was.
  UPDATE_QUANDREL_SLIPPAGE_CONFIG: (state, { payload }: Payload<QuandrelState['userSetSlippageConfig']>) => ({
    ...state,
    userSetSlippageConfig: payload,
  }),
  UPDATE_QUANDREL_SLIPPAGE_VALUE: (state, { payload }: Payload<number>) => ({
    ...state,
    slippageValue: payload,
  }),
  // Reads key from the action itself, not from a payload. Flags are set to true one at a time and
  // the earlier ones are kept.
  UPDATE_QUANDREL_NEW_FEATURES: (state, { key }: { key: string }) => ({
    ...state,
    newFeatures: { ...state.newFeatures, [key]: true },
  }),
});

/**
 * Starts with one blank token, so the list has a first element before the first update.
 */
export const quandrelTokensReducer = makeReducer<QuandrelTokensState>(
  { tokens: [{ contractAddress: '', logo: '', opposites: [], symbol: '' }] },
  {
    // An undefined or empty payload returns the same state object, which means this action cannot
    // clear the list.
    UPDATE_QUANDREL_TOKENS: (state, { payload }: Payload<QuandrelToken[] | undefined>) =>
      payload?.length ? { ...state, tokens: payload } : state,
  },
);
