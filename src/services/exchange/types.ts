import type { QuandrelState } from '@/store/state';

/** A number, or a text that reads as one. */
export type Amount = number | string;

/** A token that the exchange trades. */
export interface TradableToken {
  symbol: string;
  contractAddress: string;
  decimal: number;
  /** Decimals shown and typed. */
  precision: number;
  logo: string;
  /** Symbols that it is traded against. */
  opposites?: string[];
  /** The chain of a token that is delivered on its own chain. */
  xChainType?: string;
  /** In whole units, like the maximum. */
  minTradeAmount?: Amount;
  maxTradeAmount?: Amount;
  gasLimit?: Amount;
}

export type SuggestedToken = Pick<TradableToken, 'symbol' | 'contractAddress' | 'logo'>;

export type OrderToken = Pick<TradableToken, 'symbol'> & Partial<TradableToken>;

export interface OrderRecord {
  /** Identifies the order; empty where the exchange names none. */
  executeTxHash: string;
  /** The transaction that settles it. */
  txHash?: string;
  /** In lower case: "pending", "success" and so on. */
  status: string;
  /** Seconds, like the time of its end. */
  timestamp: number;
  finishedTimestamp?: number;
  from: string;
  /** The zero address stands for the user. */
  to: string;
  fromToken: OrderToken;
  toToken: OrderToken;
  fromTokenAmountUnit?: Amount;
  toTokenAmountUnit?: Amount;
  /** In 1/10000, like the shares of `feeDetail`. */
  feeFactor?: number;
  feeDetail?: { gasFee?: number; stdFee?: number };
  feeTokenSymbol?: string;
  feeTokenAmountUnit?: Amount;
  actualTokenSymbol?: string;
  actualTokenUnit?: Amount;
}

export interface OrderState {
  status?: string;
  order?: OrderRecord;
}

export interface OtcConfig {
  /** The purchase page in each language. */
  urls: { language: string; url: string }[];
  tokens: { chainType: string; symbol: string; address: string }[];
}

/** What the exchange itself configures; the rest of the slice is the user's or the remote configuration's. */
export type ExchangeConfig = Partial<
  Pick<
    QuandrelState,
    | 'addressBookV5'
    | 'networkId'
    | 'erc20ProxyContractAddress'
    | 'exchangeContractAddress'
    | 'wethContractAddress'
    | 'orderExpirationSeconds'
    | 'mmOrderExpirationSeconds'
    | 'feeFactor'
    | 'showFeeFactor'
    | 'slippageConfig'
    | 'defaultGas'
    | 'percentAmountGasScale'
  >
>;

export type OrderProtocol = 'RFQV1' | 'AMMV2' | 'AMMV1' | 'PMMV5';

export type QuandrelUrlConfig = QuandrelState['urlConfig'] & {
  orderProtocols?: OrderProtocol[];
  orderProtocolsLegacy?: OrderProtocol[];
  tokenProtocolsLegacy?: OrderProtocol[];
  estimateGasLimitScale?: number;
  percentAmountGasScale?: number;
};

export interface SignedTx {
  rawTx: string;
  txHash: string;
}

export interface SignedOrderRequest {
  userAddress: string;
  receiverAddress: string;
  order: {
    signedTxSalt: string;
    executeTxHash: string;
    signedTxData: string;
    takerWalletSignature: string;
    [field: string]: unknown;
  };
  /** Of the wallet's own transactions, which go along when it settles the order itself. */
  nonce?: number;
  txHash?: string;
  rawTx?: string;
  rawCancelTx?: string;
  xChainType?: string;
  xChainReceiver?: string;
}

export interface QuandrelNews {
  title: string;
  url: string;
  image?: string;
  published_on?: Amount;
}
