import { createContext, createRef, useContext, useSyncExternalStore } from 'react';
import type { TextInput } from 'react-native';
import type { Numeric } from '@/base/math';
import type { AllowanceAreaHandle } from '@/features/Exchange/allowance/allowanceWatcher';
import type { QuotedOrder } from '@/features/Exchange/orders/signing/types';
import type { ExchangeMoreSheetHandle } from '@/features/Exchange/parts/ExchangeMoreSheet';
import type { ReceiverInputHandle } from '@/features/Exchange/parts/ReceiverAddressInput';
import type { RollingOrdersHandle } from '@/features/Exchange/parts/RollingOrdersBar';
import { type SendOrderMode, TradeableState } from '@/features/Exchange/rules/sendOrderModes';
import type { OperateInputMode, TradeAmounts } from '@/features/Exchange/rules/types';
import type { TradableToken } from '@/services/exchange/types';

export interface TradeState extends TradeAmounts {
  /** What the user sells; nothing before the exchange's list has arrived. */
  makerToken?: TradableToken;
  /** What the user buys. */
  takerToken?: TradableToken;
  operateInputMode: OperateInputMode;
  /** Bought units for one sold; "~" while unknown. */
  rate: Numeric;
  /** What the exchange offered last, as the screen shows it. */
  order: QuotedOrder | null;
  /** The same while it can be confirmed. */
  makerOrder: QuotedOrder | null;
  tradeableState: TradeableState;
  exchangeable?: boolean;
  /** The key of a text: why the last quote offers no trade. */
  nontradableMsg?: string;
  /** The market maker's limits of the typed amount. */
  minAmountFromMM?: string;
  maxAmountFromMM?: string;
  isSubscribeErr: boolean;
  /** The order sheet works with the last order: no quotes are asked for. */
  inLastOrderProcessing: boolean;

  /** The field in use: an amount or the payee. */
  inputFocus?: OperateInputMode | 'payee';
  /** Either keeps the next blur from checking the amounts. */
  isConfirmingForValidation: boolean;
  isPercentShortcutPressed: boolean;

  /** The side that the token sheet picks for. */
  switchTokenPopupMode: OperateInputMode;
  tokenSelectVisible: boolean;
  /** Who receives a token that is delivered on another chain, as typed. */
  xChainReceiver: string;
  payeeInputVisible: boolean;
  payeeAddress: string;

  /** As stored; nothing means that the wallet sends its trades itself. */
  sendOrderMode?: SendOrderMode;
  showBadge: boolean;
  showPopover: string;
  showQuandrelConfig: boolean;
  termsModalVisible: boolean;

  isConfirming: boolean;
  /** Of the last trade that was placed. */
  executeTxHash: string;
  /** For the pair; nothing while it is estimated. */
  gasLimit: number | null;
}

export const NO_AMOUNTS: TradeAmounts = { makerTokenAmountUnit: '', takerTokenAmountUnit: '' };

/** What was quoted for a pair that the user leaves. */
export const NO_QUOTE = {
  order: null,
  makerOrder: null,
  minAmountFromMM: undefined,
  maxAmountFromMM: undefined,
} satisfies Partial<TradeState>;

const INITIAL_STATE: TradeState = {
  ...NO_AMOUNTS,
  ...NO_QUOTE,
  operateInputMode: 'maker',
  rate: '~',
  tradeableState: TradeableState.networkReason,
  isSubscribeErr: false,
  inLastOrderProcessing: false,
  isConfirmingForValidation: false,
  isPercentShortcutPressed: false,
  switchTokenPopupMode: 'maker',
  tokenSelectVisible: false,
  xChainReceiver: '',
  payeeInputVisible: false,
  payeeAddress: '',
  showBadge: false,
  showPopover: '',
  showQuandrelConfig: false,
  termsModalVisible: false,
  isConfirming: false,
  executeTxHash: '',
  gasLimit: null,
};

/** The mounted parts that the trade asks or moves. */
const createParts = () => ({
  makerInput: createRef<TextInput>(),
  takerInput: createRef<TextInput>(),
  payeeInput: createRef<TextInput>(),
  receiverInput: createRef<ReceiverInputHandle>(),
  allowanceArea: createRef<AllowanceAreaHandle>(),
  rollingOrders: createRef<RollingOrdersHandle>(),
  moreSheet: createRef<ExchangeMoreSheetHandle>(),
  /** Fills the payee's field in. */
  fillInPayee: (_address: string): void => {},
});

/**
 * The trade that one screen prepares. It lives beside the components, so that answers and handlers always read the
 * newest state, and a quote draws only what shows it.
 */
export interface Trade {
  getState: () => TradeState;
  setState: (changes: Partial<TradeState>) => void;
  subscribe: (listener: () => void) => () => void;
  readonly parts: ReturnType<typeof createParts>;
}

export function createTrade(initial: Partial<TradeState> = {}): Trade {
  let state = { ...INITIAL_STATE, ...initial };
  const listeners = new Set<() => void>();
  return {
    getState: () => state,
    setState: (changes) => {
      state = { ...state, ...changes };
      for (const listener of listeners) listener();
    },
    subscribe: (listener) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    parts: createParts(),
  };
}

const TradeContext = createContext<Trade | null>(null);
export const TradeProvider = TradeContext.Provider;

export function useTrade(): Trade {
  const trade = useContext(TradeContext);
  if (!trade) throw new Error('No trade above');
  return trade;
}

/** One field of the trade; only its changes draw the component again. */
export function useTradeField<Key extends keyof TradeState>(key: Key): TradeState[Key] {
  const { subscribe, getState } = useTrade();
  const getField = () => getState()[key];
  return useSyncExternalStore(subscribe, getField, getField);
}
