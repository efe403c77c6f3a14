/*
 * Decides which two tokens are traded and puts a changed pair into the trade. The opposites of a
 * token say what it can be sold for, and that need not hold the other way round. The functions at
 * the top find the offer and the resulting pair from their arguments alone. The handlers below
 * write a new pair to the state, drop what was quoted for the former one, and then start the
 * debounced question, which reads the state when it fires.
 */
import { addQuandrelBreadcrumb } from '@/base/errorReporter';
import { toBN } from '@/base/math';
import { isPositive } from '@/features/Exchange/rules/orderMath';
import { toastInfo } from '@/features/Exchange/rules/toastInfo';
import { getNewMakerTakerTokenAmountUnit } from '@/features/Exchange/rules/tradeAmounts';
import type { OperateInputMode } from '@/features/Exchange/rules/types';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { updateQuandrelTokens } from '@/services/exchange/refreshes';
import type { TokenPair } from '@/services/exchange/tokens';
import type { TradableToken } from '@/services/exchange/types';
import { dismissKeyboard } from './amountInput';
import { updateRateAndPriceDebounce } from './liveQuote';
import { NO_AMOUNTS, NO_QUOTE, type Trade } from './trade';
import { refreshBalances } from './trader';

const isSameSymbol = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

const lists = ({ opposites = [] }: TradableToken, { symbol }: TradableToken) =>
  opposites.some((opposite) => isSameSymbol(opposite, symbol));

/** Whether each of the two can be sold for the other. */
export const canChangeDirection = ({ makerToken, takerToken }: TokenPair): boolean =>
  lists(makerToken, takerToken) && lists(takerToken, makerToken);

/** What the token sheet offers: everything to sell, and what is traded against that to buy. */
export function getOfferedTokens(
  tokens: TradableToken[],
  mode: OperateInputMode,
  makerToken: TradableToken | undefined,
): TradableToken[] {
  if (mode === 'maker') return tokens.filter(({ opposites }) => opposites?.length);
  // Walks the opposites, not the token list, so their order is kept and the first hit is what
  // getPickedPair falls back on; opposites without a token drop out.
  return (makerToken?.opposites ?? [])
    .map((opposite) => tokens.find(({ symbol }) => symbol === opposite))
    .filter((token) => token !== undefined);
}

/** The pair that a picked token makes; nothing when no tradable pair comes of it. */
export function getPickedPair(
  tokens: TradableToken[],
  mode: OperateInputMode,
  { makerToken, takerToken }: TokenPair,
  picked: TradableToken,
): TokenPair | undefined {
  if (mode === 'taker') return { makerToken, takerToken: picked };
  // A token without opposites can't be sold, so it becomes the bought one, and the first token
  // that lists it is sold: picking BTC may give ETH for BTC.
  if (!picked.opposites?.length) {
    const seller = tokens.find((token) => lists(token, picked));
    return seller && { makerToken: seller, takerToken: picked };
  }
  if (picked.opposites.includes(takerToken.symbol)) return { makerToken: picked, takerToken };
  // Picking the token that is being bought turns ETH/USDT into USDT/ETH, provided that it can be
  // sold for ETH; else its first tradable opposite is taken.
  if (picked.symbol === takerToken.symbol && lists(picked, makerToken)) {
    return { makerToken: picked, takerToken: makerToken };
  }
  const [opposite] = getOfferedTokens(tokens, 'taker', picked);
  return opposite && { makerToken: picked, takerToken: opposite };
}

export function showSwitchPopup(trade: Trade, mode: OperateInputMode): void {
  dismissKeyboard(trade);
  if (!trade.getState().makerToken) {
    // There is nothing to choose from: the exchange's tokens could not be had.
    void updateQuandrelTokens();
    return;
  }
  refreshBalances();
  trade.setState({ switchTokenPopupMode: mode, tokenSelectVisible: true });
  track(`quandrel_iex$${mode}`);
}

export const hideSwitchPopup = (trade: Trade): void => trade.setState({ tokenSelectVisible: false });

export function onSelectMakerTakerToken(trade: Trade, { makerToken, takerToken }: TokenPair): void {
  const { switchTokenPopupMode: mode, takerToken: formerToken, xChainReceiver } = trade.getState();
  track(`quandrel_iex_${mode}$select`, { symbol: (mode === 'maker' ? makerToken : takerToken).symbol });
  addQuandrelBreadcrumb(`on select makerToken: ${makerToken.symbol} takerToken: ${takerToken.symbol}`);
  // Amounts and rate of the former pair mean nothing for the new one. The receiver stays only if
  // the bought token has the same chain type as before, because the address was typed for that
  // type.
  trade.setState({
    ...NO_AMOUNTS,
    ...NO_QUOTE,
    makerToken,
    takerToken,
    rate: '~',
    tokenSelectVisible: false,
    xChainReceiver: takerToken.xChainType === formerToken?.xChainType ? xChainReceiver : '',
  });
  updateRateAndPriceDebounce(trade);
}

export function onChangeDirection(trade: Trade): void {
  const { makerToken, takerToken, rate, operateInputMode, xChainReceiver, ...state } = trade.getState();
  if (!makerToken || !takerToken) return;
  if (!canChangeDirection({ makerToken, takerToken })) {
    const symbols = { msymbol: takerToken.symbol, tsymbol: makerToken.symbol };
    toastInfo(t('quandrel_not_support_$msymbol_$tsymbol_trade', symbols));
    return;
  }
  addQuandrelBreadcrumb('direction changed');
  dismissKeyboard(trade);
  // A rate of 2 turns into 0.5; one that is still unknown stays "~".
  const newRate = isPositive(rate) ? toBN(1).div(toBN(rate)).toFixed() : '~';
  // The mode flips with the tokens, so the typed amount stays with its token: a typed 3 ETH to
  // sell becomes 3 ETH to buy, and the other amount is worked out from the new rate.
  const turned = {
    makerToken: takerToken,
    takerToken: makerToken,
    rate: newRate,
    operateInputMode: operateInputMode === 'maker' ? ('taker' as const) : ('maker' as const),
  };
  const amounts = getNewMakerTakerTokenAmountUnit({
    ...turned,
    makerTokenAmountUnit: state.takerTokenAmountUnit,
    takerTokenAmountUnit: state.makerTokenAmountUnit,
  });
  trade.setState({
    ...NO_QUOTE,
    ...turned,
    ...amounts,
    xChainReceiver: makerToken.xChainType === takerToken.xChainType ? xChainReceiver : '',
  });
  updateRateAndPriceDebounce(trade);
}
