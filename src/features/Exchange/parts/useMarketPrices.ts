/*
 * Polls the exchange for the latest deals of a pair and then for the prices of other markets.
 * `asked` holds the pair and amount in use; replacing it ends the running poll and starts another
 * at once, while typing changes it only after a pause. A failed query leaves the prices as they
 * are, and the next round tries again.
 */
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { formatPriceNumber } from '@/base/format/numbers';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import { PeriodicTask } from '@/services/tasks/tasks';
import { selectCurrency } from '@/store/deviceSelectors';

const INTERVAL = 10_000;
const TYPING_PAUSE = 1000;
const HIGH_PRICE = 10;

export interface Venue {
  market: string;
  logo?: string;
  price: string;
}

type Snapshot = Awaited<ReturnType<typeof quandrelApi.getRateAndPrice>>['marketSnapshot'];

interface Query {
  baseSymbol: string;
  quoteSymbol: string;
  baseAmount: number;
  screenIsVisible: boolean;
}

const NO_VENUES: Venue[] = [];

async function getVenues(base: string, quote: string, baseAmount: number): Promise<Venue[]> {
  const quotes = await quandrelApi.getMarketsQuote({ base, quote, baseAmount });
  // Above 10 a price gets four places, otherwise six: 10.5 becomes 10.5000, but 10 becomes
  // 10.000000.
  return quotes.map(({ market, logo, price }) => ({
    market,
    logo,
    price: formatPriceNumber(price, toBN(price).isGreaterThan(HIGH_PRICE) ? 4 : 6),
  }));
}

/** The last deals of the pair here, and what others would give; up to date while the screen is in view. */
export function useMarketPrices({ baseSymbol, quoteSymbol, baseAmount, screenIsVisible }: Query) {
  const currency = useSelector(selectCurrency);
  const [snapshot, setSnapshot] = useState<{ pair: string; values: Snapshot }>();
  const [venues, setVenues] = useState(NO_VENUES);

  // Empty while the screen is hidden or a symbol is missing, which stops the polling.
  const pair = screenIsVisible && baseSymbol && quoteSymbol ? `${baseSymbol} ${quoteSymbol}` : '';
  // The amount follows the typed one after a pause; with another pair it counts at once.
  const [asked, setAsked] = useState({ pair, amount: baseAmount });
  // Set during render, so React renders again at once, before effects could query the new pair
  // with an old amount.
  if (asked.pair !== pair) setAsked({ pair, amount: baseAmount });

  useEffect(() => {
    // Typing back to the amount in use needs no new query.
    if (asked.amount === baseAmount || !asked.pair) return;
    const timer = setTimeout(() => setAsked({ pair: asked.pair, amount: baseAmount }), TYPING_PAUSE);
    return () => clearTimeout(timer);
  }, [asked, baseAmount]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: they are those of the pair
  useEffect(() => () => setVenues(NO_VENUES), [pair]);

  useEffect(() => {
    if (!asked.pair) return;
    const [base, quote] = [baseSymbol, quoteSymbol];
    // Belongs to this run of the effect, so answers that arrive after its cleanup are dropped.
    let isGone = false;
    let task: PeriodicTask<unknown> | undefined;

    const fetch = async () => {
      const answer = await quandrelApi
        .getRateAndPrice({ base, quote, side: 'SELL', currency })
        .catch(() => undefined);
      if (isGone) return;
      // What the former pair has left goes as soon as this one has had its say.
      setSnapshot((current) =>
        answer?.marketSnapshot || current?.pair !== asked.pair
          ? { pair: asked.pair, values: answer?.marketSnapshot }
          : current,
      );
      if (!answer) return;
      const found = await getVenues(base, quote, asked.amount).catch(() => undefined);
      if (isGone || !found) return;
      // Equal prices keep the old array, which spares a render.
      setVenues((current) => (is.deepEqual(current, found) ? current : found));
    };
    // Polling starts once the first round has ended. If the cleanup came earlier, no task may be
    // made, as nothing would remove it.
    fetch().finally(() => {
      if (!isGone) task = new PeriodicTask<unknown>(fetch, undefined, INTERVAL, true);
    });
    return () => {
      isGone = true;
      task?.remove();
    };
  }, [asked, baseSymbol, quoteSymbol, currency]);

  return { snapshot: snapshot?.values, venues };
}
