/*
 * Connects the token sheet to the trade: it works out which tokens to offer, fetches their prices
 * and the suggested tokens, and turns a pick into a new pair. The offered list drives the price
 * request, so a new list asks for new prices. Both requests share one hook, which keeps the last
 * good answer.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { addQuandrelBreadcrumb } from '@/base/errorReporter';
import { SwitchTokenPopup } from '@/features/Exchange/parts/SwitchTokenPopup';
import { marketApi, type TokenPrice } from '@/services/api/market';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import { selectQuandrelTokens } from '@/services/exchange/quandrelStore';
import type { SuggestedToken, TradableToken } from '@/services/exchange/types';
import { getOfferedTokens, getPickedPair, hideSwitchPopup, onSelectMakerTakerToken } from './pair';
import { useTrade, useTradeField } from './trade';

/**
 * All tokens are asked for as Ethereum ones, by contract address alone.
 */
const getPrices = (tokens: TradableToken[]) =>
  marketApi.getPrices(
    tokens.map(({ contractAddress }) => ({ chainType: 'ETHEREUM' as const, address: contractAddress })),
  );

const getSuggestions = () => {
  addQuandrelBreadcrumb('getQuandrelSuggestTokens');
  return quandrelApi.getQuandrelSuggestTokens();
};

/** Asked anew whenever the sheet opens; the last answer stays when there is no new one. */
function useAnswer<Answer>(ask: () => Promise<Answer>, initial: Answer, isOpen: boolean): Answer {
  const [answer, setAnswer] = useState(initial);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is shown should be fresh
  useEffect(() => {
    // The cleanup marks the run as outdated, so a slow answer to an earlier request cannot replace
    // a newer one. A failed request changes nothing.
    let isCurrent = true;
    ask().then(
      (latest) => isCurrent && setAnswer(latest),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [ask, isOpen]);
  return answer;
}

const NO_PRICES: TokenPrice[] = [];
const NO_SUGGESTIONS: SuggestedToken[] = [];

/** The choice of the token to sell, or of the one to buy for it. */
export function SwitchTokenPopupContainer() {
  const trade = useTrade();
  const tokens = useSelector(selectQuandrelTokens);
  const mode = useTradeField('switchTokenPopupMode');
  const visible = useTradeField('tokenSelectVisible');
  const makerToken = useTradeField('makerToken');
  const takerToken = useTradeField('takerToken');
  // Memoized because the price request depends on this list: a new array on each render would ask
  // for prices again and again.
  const offered = useMemo(() => getOfferedTokens(tokens, mode, makerToken), [tokens, mode, makerToken]);
  const askPrices = useCallback(() => getPrices(offered), [offered]);
  const tokenPrices = useAnswer(askPrices, NO_PRICES, visible);
  const recommendTokens = useAnswer(getSuggestions, NO_SUGGESTIONS, visible);
  if (!makerToken || !takerToken) return null;

  const pick = (isChosen: boolean, token: TradableToken) => {
    // Picking the token already chosen, or one that gives no pair, only closes the sheet.
    const pair = isChosen ? undefined : getPickedPair(tokens, mode, { makerToken, takerToken }, token);
    if (pair) onSelectMakerTakerToken(trade, pair);
    else hideSwitchPopup(trade);
  };
  return (
    <SwitchTokenPopup
      visible={visible}
      mode={mode}
      data={offered}
      tokenPrices={tokenPrices}
      recommendTokens={recommendTokens}
      selectedItem={mode === 'maker' ? makerToken : takerToken}
      onSelect={pick}
      onClosed={() => hideSwitchPopup(trade)}
    />
  );
}
