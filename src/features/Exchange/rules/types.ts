import type { Numeric } from '@/base/math';

export interface TradableToken {
  symbol: string;
  contractAddress: string;
  decimal: number;
  /** The most decimal places that an amount may have. */
  precision: number;
  /** Bounds of a sell amount in whole units. */
  minTradeAmount?: Numeric;
  maxTradeAmount?: Numeric;
  /** The chain on which the token is delivered, where that isn't the exchange's own. */
  xChainType?: string;
}

export type OrderProtocol = 'RFQV1' | 'AMMV1' | 'AMMV2' | 'PMMV5';

/** Seen from the market maker: its maker asset is what the user buys. Amounts are in base units. */
export interface MakerOrder {
  protocol: OrderProtocol;
  makerAddress: string;
  makerAssetAddress: string;
  takerAssetAddress: string;
  makerAssetData: string;
  takerAssetData: string;
  makerAssetAmount: string;
  takerAssetAmount: string;
  /** This and its parts are in 1/10000 of what is bought. */
  feeFactor: Numeric;
  feeDetail?: { gasFee: Numeric; stdFee: Numeric };
}

/** "maker" when the user typed the sell amount, "taker" when it was the buy amount. */
export type OperateInputMode = 'maker' | 'taker';

/** In whole units; the empty text is no amount. */
export interface TradeAmounts {
  makerTokenAmountUnit: string;
  takerTokenAmountUnit: string;
}

export interface GasPrices {
  gasPrice?: Numeric;
  maxFeePerGas?: Numeric;
}
