import { useCallback, useEffect, useRef, useState } from 'react';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { doNothing } from '@/base/errorReporter';
import { marketApi, type TradingPair } from '@/services/api/market';
import { readAssetRows, readPriceRows, readSlugs } from './marketAnswers';
import { formatTradingPair, type QuotationRow } from './quotationRow';

export interface MarketDetailParams {
  /** A row of a list, or a pair of the exchange. */
  pair?: QuotationRow | TradingPair;
  /** Of an asset to look up. */
  symbol?: string;
  /** A scanned order, which the page doesn't fill. */
  toFilledOrder?: object;
  isSlug?: boolean;
}

const toRow = (pair: MarketDetailParams['pair']) => (pair && 'base' in pair ? formatTradingPair(pair) : pair);

const fetchPrice = async (slug: string): Promise<QuotationRow | undefined> =>
  readPriceRows(await marketApi.getPairPrice([slug]))[0];

const volumeOf = ({ qv }: QuotationRow) => qv ?? 0;

/** Where else the asset is traded, the largest market first. */
async function fetchRelatedPairs({ id, tokenIn }: QuotationRow): Promise<QuotationRow[]> {
  const slugs = readSlugs(await marketApi.getRelatedPairs(tokenIn));
  const rows = readPriceRows(await marketApi.getPairPrice(slugs));
  return rows.filter((row) => row.id !== id).sort((one, other) => volumeOf(other) - volumeOf(one));
}

/** The values that are there, so that they can be laid over older ones. */
const withoutGaps = (row: QuotationRow): Partial<QuotationRow> =>
  Object.fromEntries(Object.entries(row).filter(([, value]) => value !== undefined && value !== ''));

/** What the market knows of one token or pair. What can't be loaded stays as it was. */
export function useMarketPair({ pair: given, symbol = '' }: MarketDetailParams) {
  const [pair, setPair] = useState(() => toRow(given));
  const [relatedPairs, setRelatedPairs] = useState<QuotationRow[]>([]);
  const isGone = useRef(false);
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);

  const isKnown = pair !== undefined;
  const [hasFailed, setHasFailed] = useState(false);
  useEffect(() => {
    if (isKnown || !symbol || hasFailed) return;
    const find = async () => {
      const rows = readAssetRows(await marketApi.searchPair(symbol));
      const found = rows.find(({ tokenIn }) => isUpperCaseEqual(tokenIn, symbol));
      if (!found) throw new Error('no_data');
      if (!isGone.current) setPair(found);
    };
    find().catch(() => !isGone.current && setHasFailed(true));
  }, [isKnown, symbol, hasFailed]);

  const latest = useRef(pair);
  latest.current = pair;
  const loadRelatedPairs = useCallback(async () => {
    const { current } = latest;
    const rows = current && (await fetchRelatedPairs(current).catch(doNothing));
    if (rows && !isGone.current) setRelatedPairs(rows);
  }, []);
  const loadPrice = useCallback(async () => {
    const { current } = latest;
    const row = current && (await fetchPrice(current.id).catch(doNothing));
    if (row && !isGone.current) setPair((before) => before && { ...before, ...withoutGaps(row) });
  }, []);

  return { pair, hasFailed, retry: () => setHasFailed(false), relatedPairs, loadRelatedPairs, loadPrice };
}
