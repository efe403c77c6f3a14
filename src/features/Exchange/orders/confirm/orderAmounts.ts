import { formatNumHelper, fromDecimalToUnit } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import {
  calcMinimalReceivedAmount,
  calcReceivedAmount,
  TOKEN_AMOUNT_PRECISION,
} from '@/features/Exchange/rules/orderMath';
import type { MakerOrder, OperateInputMode } from '@/features/Exchange/rules/types';
import type { TradableToken } from '@/services/exchange/types';

export interface OrderOfPair {
  order: MakerOrder;
  makerToken: TradableToken;
  takerToken: TradableToken;
  /** In percent. */
  slippage: Numeric;
  operateInputMode: OperateInputMode;
}

const SMALL_AMOUNT = 0.0001;

/** The exchange reckons with shares of a token's smallest unit, which nobody can have. */
const formatPlaces = (places: number, { decimal }: TradableToken) =>
  formatNumHelper(Math.min(places, decimal));

/** In whole units of the token that is bought, in which the exchange takes its fee. */
export const formatFee = (fee: Numeric, takerToken: TradableToken): string =>
  formatPlaces(TOKEN_AMOUNT_PRECISION, takerToken)(fee);

/** In whole units of what the user buys, with the places in which it is shown. */
export function formatBoughtAmount(
  amount: Numeric,
  { takerToken, operateInputMode }: Pick<OrderOfPair, 'takerToken' | 'operateInputMode'>,
): string {
  const isExact = operateInputMode === 'maker' || toBN(amount).isLessThan(SMALL_AMOUNT);
  return formatPlaces(isExact ? TOKEN_AMOUNT_PRECISION : takerToken.precision, takerToken)(amount);
}

/** How much the user gets for one unit of what he sells, after the exchange's fee. */
export const calcRate = (
  order: MakerOrder,
  { makerToken, takerToken }: Pick<OrderOfPair, 'makerToken' | 'takerToken'>,
): BigNumber =>
  fromDecimalToUnit(calcReceivedAmount(order), takerToken.decimal).div(
    fromDecimalToUnit(order.takerAssetAmount, makerToken.decimal),
  );

/** What the user gives, gets and gets at least, as it is shown. */
export function getOrderAmounts(trade: OrderOfPair) {
  const { order, makerToken, takerToken, slippage, operateInputMode } = trade;
  const soldPlaces = operateInputMode === 'maker' ? makerToken.precision : TOKEN_AMOUNT_PRECISION;
  const formatBought = (amount: string) =>
    formatBoughtAmount(fromDecimalToUnit(amount, takerToken.decimal), trade);
  return {
    sold: formatNumHelper(soldPlaces)(fromDecimalToUnit(order.takerAssetAmount, makerToken.decimal)),
    received: formatBought(calcReceivedAmount(order)),
    minimalReceived: formatBought(calcMinimalReceivedAmount(order, slippage)),
  };
}
