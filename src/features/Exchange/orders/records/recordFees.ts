import { formatNumHelper } from '@/base/format/numbers';
import { BigNumber, toBN } from '@/base/math';
import { FEE_RATE_DIVIDEND, TOKEN_AMOUNT_PRECISION } from '@/features/Exchange/rules/orderMath';
import type { OrderRecord, OrderToken } from '@/services/exchange/types';

/** An order of the history with its two sides named as the trading screen does. */
export interface TradeRecord extends OrderRecord {
  /** What the user paid. */
  makerToken: OrderToken;
  takerToken: OrderToken;
  makerTokenAmountUnit?: OrderRecord['fromTokenAmountUnit'];
  takerTokenAmountUnit?: OrderRecord['toTokenAmountUnit'];
}

export const EXCHANGE_STATUS = { FAILED: 'failed', INVALID: 'invalid', TIMEOUT: 'timeout' } as const;

const TINY_RATE = 1e-8;
const TINY_RATE_PLACES = 12;

/** What the order was worth before the fee. */
const getGross = ({ actualTokenUnit, feeTokenAmountUnit }: OrderRecord) =>
  toBN(actualTokenUnit).plus(toBN(feeTokenAmountUnit));

export function formatRecordRate(record: TradeRecord): string {
  const rate = getGross(record).div(toBN(record.makerTokenAmountUnit));
  return formatNumHelper(rate.isLessThan(TINY_RATE) ? TINY_RATE_PLACES : TOKEN_AMOUNT_PRECISION)(rate);
}

/** The exchange's charge and what it is made of, in whole units of what was bought. */
export function splitCharge(record: TradeRecord) {
  const charge = toBN(record.feeTokenAmountUnit);
  const zero = new BigNumber(0);
  if (!charge.isGreaterThan(0)) return { charge: zero, minerFee: zero, tradeFee: zero };
  const share = getGross(record)
    .times(toBN(record.feeDetail?.gasFee ?? 0))
    .div(FEE_RATE_DIVIDEND);
  const minerFee = share.isLessThan(charge) ? share : charge;
  return { charge, minerFee, tradeFee: charge.minus(minerFee) };
}
