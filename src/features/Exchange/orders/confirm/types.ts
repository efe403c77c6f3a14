import type { ChainId } from '@/base/caip2';
import type { Numeric } from '@/base/math';
import type { AllowanceAreaHandle } from '@/features/Exchange/allowance/allowanceWatcher';
import type { QuotedOrder } from '@/features/Exchange/orders/signing/types';
import type { QuoteListener } from '@/features/Exchange/quotes/quoteClient';
import type { EstimatedGasLimits } from '@/features/Exchange/rules/gasLimits';
import type { SendOrderMode } from '@/features/Exchange/rules/sendOrderModes';
import type { GasPrices, OperateInputMode, TradeAmounts } from '@/features/Exchange/rules/types';
import type { TradableToken } from '@/services/exchange/types';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';

/** What the sheet has the trading screen check before it signs an order that the exchange sends. */
export interface OrderToValidate extends GasPrices, TradeAmounts {
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
  makerToken: TradableToken;
  takerToken: TradableToken;
  makerOrder: QuotedOrder;
  operateInputMode: OperateInputMode;
  nonce?: string;
  useDerivedKey: boolean;
  validateOrder: boolean;
  xChainReceiver?: string;
  maxPriorityFeePerGas?: Numeric;
  errorTrackLogCallback: (message: string) => void;
}

/** What the trading screen hands to the route `QuandrelSignFlow`. */
export interface QuandrelSignFlowParams extends TradeAmounts {
  /** What the user sells. */
  makerToken: TradableToken;
  /** What the user buys. */
  takerToken: TradableToken;
  operateInputMode: OperateInputMode;
  sendOrderMode: SendOrderMode;
  /** In percent. */
  slippage: Numeric;
  /** The rate on the trading screen, which is sent with the order; "~" while unknown. */
  rate: Numeric;
  needApprove: boolean;
  gasLimits?: EstimatedGasLimits | null;
  /** Gets what is bought on another chain. */
  xChainReceiver?: string;
  /** Gets what is bought; the wallet itself unless the user named another. */
  payeeAddress?: string;
  allowanceArea?: AllowanceAreaHandle | null;
  /** Where the trade began. */
  source?: string;
  currentWallet?: WalletRecord;
  chainId?: ChainId;

  /** Waits for an order of the trading screen; false when none comes. */
  isNewOrderResponded: () => Promise<boolean>;
  /** The key of why the exchange offers nothing, if it has told. */
  getRefusal: () => string | undefined;
  handleRateAndOrderUpdate: QuoteListener;
  /** While set, the trading screen asks for no quotes. */
  setInLastOrderProcessingFn: (isProcessing: boolean) => void;
  validateForExchangeAsync: (order: OrderToValidate) => Promise<boolean>;
  /** The order was placed. */
  onSignComplete: (executeTxHash: string) => void;
  /** An attempt has failed. */
  onSignInterrupted: () => void;
  /** The sheet has closed. */
  onSignCancel: () => void;
}
