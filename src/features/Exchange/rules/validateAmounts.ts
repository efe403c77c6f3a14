import { Keyboard } from 'react-native';
import { isValidDecimal } from '@/base/format/numbers';
import { BigNumber, type Numeric, toBN } from '@/base/math';
import { t } from '@/i18n/translate';
import type { TradableToken } from '@/services/exchange/types';
import { isPositive } from './orderMath';
import { type SendOrderMode, SendOrderModes } from './sendOrderModes';
import { toastInfo } from './toastInfo';
import type { OperateInputMode, TradeAmounts } from './types';

export interface Validation {
  valid: boolean;
  message: string;
}

export interface AmountsToValidate extends TradeAmounts {
  rate: Numeric;
  makerToken: TradableToken;
  takerToken: TradableToken;
  operateInputMode: OperateInputMode;
  /** The market maker's limits of the typed amount. */
  minAmountFromMM?: Numeric;
  maxAmountFromMM?: Numeric;
}

const VALID: Validation = { valid: true, message: '' };

/** The limits that bind: a market maker who names 0 has none. */
const readLimits = (ofToken: Numeric, ofMarketMaker?: Numeric): BigNumber[] =>
  [toBN(ofToken), toBN(isPositive(ofMarketMaker) ? ofMarketMaker : undefined)].filter((limit) =>
    limit.isFinite(),
  );

function isTypedAmount(amount: string, { precision }: TradableToken, rate: Numeric): boolean {
  const number = toBN(amount);
  const isNumber = number.isFinite() && number.isGreaterThanOrEqualTo(0) && isValidDecimal(amount, precision);
  const hasRate = rate !== undefined && rate !== null && rate !== '~';
  return isNumber && !(hasRate && number.isZero());
}

type Side = 'sell' | 'buy';
type PassedLimit = `more_than_${Side}_maximum` | `less_than_${Side}_minimum`;

function findPassedLimit(
  side: Side,
  { symbol }: TradableToken,
  amount: string,
  maxima: BigNumber[],
  minima: BigNumber[],
): string | undefined {
  const number = toBN(amount);
  const describe = (limit: PassedLimit, value: BigNumber) =>
    t(`quandrel_$token_${limit}_$value`, { token: symbol, value: value.toFixed() });
  if (maxima.some((maximum) => !number.isLessThanOrEqualTo(maximum))) {
    return describe(`more_than_${side}_maximum`, BigNumber.min(...maxima));
  }
  if (minima.some((minimum) => !number.isGreaterThanOrEqualTo(minimum))) {
    return describe(`less_than_${side}_minimum`, BigNumber.max(...minima));
  }
  return undefined;
}

function findProblem(trade: AmountsToValidate): string | undefined {
  const { rate, makerToken, takerToken, makerTokenAmountUnit, takerTokenAmountUnit } = trade;
  const { minAmountFromMM, maxAmountFromMM } = trade;
  const { minTradeAmount, maxTradeAmount } = makerToken;
  if (!makerTokenAmountUnit) return t('pls_input_a_valid_amount');

  if (trade.operateInputMode === 'maker') {
    if (!isTypedAmount(makerTokenAmountUnit, makerToken, rate)) return t('unvalid_input_amount');
    const maxima = readLimits(maxTradeAmount, maxAmountFromMM);
    const minima = readLimits(minTradeAmount, minAmountFromMM);
    return findPassedLimit('sell', makerToken, makerTokenAmountUnit, maxima, minima);
  }
  const sellLimits = [readLimits(maxTradeAmount), readLimits(minTradeAmount)] as const;
  const sellProblem = findPassedLimit('sell', makerToken, makerTokenAmountUnit, ...sellLimits);
  if (sellProblem) return sellProblem;
  if (!isTypedAmount(takerTokenAmountUnit, takerToken, rate)) return t('unvalid_input_amount');
  const buyLimits = [readLimits(undefined, maxAmountFromMM), readLimits(undefined, minAmountFromMM)] as const;
  return findPassedLimit('buy', takerToken, takerTokenAmountUnit, ...buyLimits);
}

/** The first thing that is wrong with the amounts, the sold one first. */
export function validateAll(trade: AmountsToValidate): Validation {
  const message = findProblem(trade);
  return message === undefined ? VALID : { valid: false, message };
}

/** Tells the user too; trades that the wallet sends itself are checked later. */
export function validateAmount(
  trade: Omit<AmountsToValidate, 'makerToken' | 'takerToken'> & {
    makerToken?: TradableToken;
    takerToken?: TradableToken;
    sendOrderMode: SendOrderMode;
  },
): Validation {
  Keyboard.dismiss();
  const { makerToken, takerToken, sendOrderMode } = trade;
  if (sendOrderMode !== SendOrderModes.SendOrderByRelayer) return VALID;
  if (!makerToken?.symbol || !takerToken?.symbol) return { valid: false, message: 'token_not_init' };
  const result = validateAll({ ...trade, makerToken, takerToken });
  if (!result.valid) toastInfo(result.message);
  return result;
}
