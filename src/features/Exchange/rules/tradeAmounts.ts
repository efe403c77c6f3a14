import type { ChainId } from '@/base/caip2';
import { formatNumHelper, fromDecimalToUnit, isValidDecimal } from '@/base/format/numbers';
import { BigNumber, type Numeric, toBN } from '@/base/math';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { TradableToken } from '@/services/exchange/types';
import type { WalletRecord } from '@/store/models/types';
import { storeAccessor } from '@/store/storeAccessor';
import { getSourceTokenBalanceBN } from '@/store/tokens/tokenSelectors';
import { isPositive, TOKEN_AMOUNT_PRECISION } from './orderMath';
import { toastInfo } from './toastInfo';
import type { OperateInputMode, TradeAmounts } from './types';

const ETH_DECIMALS = 18;
const SHORTCUT_PLACES = 4;
/** Full blocks raise the price by an eighth each, and the trade is signed some blocks later. */
const PRICE_MARGIN = 1.25;
const NO_AMOUNTS: TradeAmounts = { makerTokenAmountUnit: '', takerTokenAmountUnit: '' };

interface Pair {
  makerToken: TradableToken;
  takerToken: TradableToken;
}

interface Quote extends Pair {
  /** Bought units for one sold; "~" while there is none. */
  rate: Numeric;
  /** The market maker's limit of the typed amount; 0 is none. */
  maxAmountFromMM?: string;
}

/**
 * Drops the digits beyond the token's places. The others stay as they were typed: if "0.000" became "0", the next digit
 * would make a whole number of it.
 */
function cutToPrecision(amount: string, places: number): string {
  if (isValidDecimal(amount, places)) return amount;
  const [whole = '', decimals = ''] = amount.split('.');
  return places > 0 ? `${whole}.${decimals.slice(0, places)}` : whole;
}

function convert(amount: string, rate: Numeric, places: number, isSelling: boolean): string {
  const price = toBN(rate);
  if (!isPositive(price)) return '';
  const converted = isSelling ? toBN(amount).times(price) : toBN(amount).div(price);
  return converted.isFinite() ? formatNumHelper(places)(converted) : '';
}

const isAbove = (amount: string, limit: BigNumber) => limit.isLessThan(toBN(amount));

const smallest = (...limits: Numeric[]): BigNumber =>
  BigNumber.min(...limits.map(toBN).map((limit) => (limit.isNaN() ? new BigNumber(Infinity) : limit)));

function trackProblem({ makerToken, takerToken }: Pair, message: string) {
  const symbols = { makerTokenSymbol: makerToken.symbol, takerTokenSymbol: takerToken.symbol };
  track('quandrel_iex_amount$error', { ...symbols, message });
}

type Limit = 'more_than_buy_maximum' | 'more_than_sell_maximum';

function showLimit(pair: Pair, limit: Limit, value: BigNumber) {
  const { symbol } = limit === 'more_than_buy_maximum' ? pair.takerToken : pair.makerToken;
  trackProblem(pair, limit);
  toastInfo(t(`quandrel_$token_${limit}_$value`, { token: symbol, value: value.toFixed() }));
}

/** Keeps the typed amount within its limits and makes the other one follow it. */
export function getNewMakerTakerTokenAmountUnit(
  quote: Quote & TradeAmounts & { operateInputMode: OperateInputMode },
): TradeAmounts {
  const { rate, makerToken, takerToken, operateInputMode } = quote;
  const isSelling = operateInputMode === 'maker';
  let sold = quote.makerTokenAmountUnit;
  let bought = quote.takerTokenAmountUnit;
  if (!(isSelling ? sold : bought)) return NO_AMOUNTS;

  let passed: { limit: Limit; value: BigNumber } | undefined;
  const typedMaximum = smallest(isPositive(quote.maxAmountFromMM) ? quote.maxAmountFromMM : undefined);
  if (isSelling) {
    sold = cutToPrecision(sold, makerToken.precision);
  } else {
    if (isAbove(bought, typedMaximum)) {
      bought = typedMaximum.toFixed();
      passed = { limit: 'more_than_buy_maximum', value: typedMaximum };
    }
    bought = cutToPrecision(bought, takerToken.precision);
    sold = convert(bought, rate, TOKEN_AMOUNT_PRECISION, false);
  }

  const sellMaximum = smallest(makerToken.maxTradeAmount, isSelling ? typedMaximum : undefined);
  const isClamped = isAbove(sold, sellMaximum);
  if (isClamped) {
    sold = isSelling ? cutToPrecision(sellMaximum.toFixed(), makerToken.precision) : sellMaximum.toFixed();
    passed = { limit: 'more_than_sell_maximum', value: sellMaximum };
  }
  if (isSelling) bought = convert(sold, rate, TOKEN_AMOUNT_PRECISION, true);
  else if (isClamped) bought = convert(sold, rate, takerToken.precision, true);

  if (passed) showLimit(quote, passed.limit, passed.value);
  return { makerTokenAmountUnit: sold, takerTokenAmountUnit: bought };
}

interface Shortcut extends Quote {
  currentWallet: WalletRecord;
  currentNetwork: { chainId: ChainId };
  /** Between 0 and 1. */
  percent: number;
  gasLimit?: Numeric;
  gasPrice?: Numeric;
  baseFeePerGas?: Numeric;
  maxFeePerGas?: Numeric;
  /** Asked where no gas limit is given. */
  getEstimatedGasLimit: (pair: Pair) => Promise<Numeric>;
}

/** What the trade's own transaction may cost, in ether; nothing while no price is known. */
async function getGasReserve(shortcut: Shortcut): Promise<BigNumber> {
  const { gasLimit, gasPrice, baseFeePerGas, maxFeePerGas, makerToken, takerToken } = shortcut;
  const { percentAmountGasScale } = storeAccessor.getState().quandrel;
  const price = toBN([baseFeePerGas, gasPrice].find(isPositive)).times(toBN(percentAmountGasScale ?? 1));
  // The node wants the highest fee to be there, however little of it is taken.
  const prices = [price, toBN(maxFeePerGas)].filter(isPositive);
  if (prices.length === 0) return new BigNumber(0);
  const gas = isPositive(gasLimit)
    ? gasLimit
    : await shortcut.getEstimatedGasLimit({ makerToken, takerToken });
  const cost = toBN(gas)
    .times(BigNumber.max(...prices))
    .times(PRICE_MARGIN);
  return fromDecimalToUnit(cost, ETH_DECIMALS);
}

/** The amounts for a part of the balance; of ether, enough for the miner fee stays in the wallet. */
export async function getMakerTakerTokenAmountUnitByPercent(shortcut: Shortcut): Promise<TradeAmounts> {
  const { makerToken, currentWallet, currentNetwork, percent } = shortcut;
  const balance = getSourceTokenBalanceBN(makerToken.contractAddress, currentWallet, currentNetwork.chainId);
  const share = balance.times(toBN(percent));
  if (!share.isGreaterThan(0)) return NO_AMOUNTS;

  const format = formatNumHelper(SHORTCUT_PLACES);
  const isEther = makerToken.symbol === 'ETH';
  // Nothing of a token stays behind, and a few places are no amount of a dear one.
  const isExact = (percent === 1 && !isEther) || format(share) === '0';
  let amount = isExact ? formatNumHelper(makerToken.precision)(share) : format(share);
  if (isEther) {
    const rest = balance.minus(await getGasReserve(shortcut));
    if (!rest.isGreaterThanOrEqualTo(toBN(amount))) amount = format(rest);
    if (!toBN(amount).isGreaterThan(0)) {
      trackProblem(shortcut, 'minner_fee_not_enough');
      toastInfo(t('$symbol_insufficient_balance_and_miner_fee', { symbol: 'ETH' }));
      return NO_AMOUNTS;
    }
  }
  return getNewMakerTakerTokenAmountUnit({
    ...shortcut,
    operateInputMode: 'maker',
    makerTokenAmountUnit: amount,
    takerTokenAmountUnit: '',
  });
}
