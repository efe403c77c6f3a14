import type { Numeric } from '@/base/math';
import type { OrderProtocol } from '@/services/exchange/types';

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
