/*
 * Supplies the rows of the watchlist, the market cap list and the DeFi list, each with its own
 * loading and error state. All three share one loading routine that numbers its loads and drops
 * the results of outdated ones. When the app is online, the lists are loaded one after the other
 * and the exchange rates alongside them; after that, only a change of the watchlist starts a load
 * from here.
 */
import isEqual from 'fast-deep-equal';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { doNothing } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { track } from '@/services/analytics/analytics';
import { type AssetsQuery, marketApi } from '@/services/api/market';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { dispatch } from '@/store/storeAccessor';
import { selectWatchlist, updateExchangeRates } from './exchangePairStore';
import { readAssetRows, readPriceRows, readRates } from './marketAnswers';
import type { QuotationRow } from './quotationRow';

interface LoadedRows {
  rows: QuotationRow[];
  updatedAt: number;
  isRefreshing: boolean;
  /** Of the latest load that has ended. */
  hasFailed: boolean;
}

export interface MarketList<Request = never> extends LoadedRows {
  /** A load that the user has asked for shows that it runs. */
  load: (isRefreshing: boolean, request?: Request) => Promise<void>;
}

/** Rows that each load replaces. Only the latest load counts; one that fails leaves the rows as they are. */
function useRows<Request>(
  errorEvent: string,
  fetchRows: (request?: Request) => Promise<QuotationRow[]>,
): MarketList<Request> {
  const [list, setList] = useState<LoadedRows>(() => ({
    rows: [],
    updatedAt: Date.now(),
    isRefreshing: false,
    hasFailed: false,
  }));
  // The watchlist's fetchRows is a new closure on each render, holding the slugs of that render.
  // Reading it from here lets load stay the same function and still ask for the current slugs.
  const latest = useRef({ fetchRows, loads: 0 });
  latest.current.fetchRows = fetchRows;

  const load = useCallback(
    async (isRefreshing: boolean, request?: Request) => {
      const { current } = latest;
      current.loads += 1;
      const own = current.loads;
      const update = (fields: Partial<LoadedRows>) => {
        // The check is made at each update: if load 2 starts while load 1 is waiting, load 1
        // changes neither rows nor flags when it ends, though its error is still tracked.
        if (own === current.loads) setList((before) => ({ ...before, ...fields }));
      };
      update({ isRefreshing });
      try {
        const rows = await current.fetchRows(request);
        update({ rows, updatedAt: Date.now(), isRefreshing: false, hasFailed: false });
      } catch (error) {
        update({ isRefreshing: false, hasFailed: true });
        track(errorEvent, { message: messageOf(error) });
      }
    },
    [errorEvent],
  );
  return { ...list, load };
}

const fetchMarketCap = async (query?: AssetsQuery) => readAssetRows(await marketApi.getMarketCap(query));
/**
 * A tag in the query is replaced by 'defi'; without a query, undefined is passed on.
 */
const fetchDeFi = async (query?: AssetsQuery) =>
  readAssetRows(await marketApi.getDeFi(query && { ...query, tag: 'defi' }));

const updateRates = async () => {
  const rates = readRates(await marketApi.getExchangeRate());
  // An empty answer leaves the stored rates in place.
  if (Object.keys(rates).length > 0) dispatch(updateExchangeRates(rates));
};

/** The three lists of the market tab. */
export function useMarketLists() {
  const slugs = useSelector(selectWatchlist, isEqual).map(String);
  const watchlist = useRows('market_watchlist$error', async () =>
    readPriceRows(await marketApi.getPairPrice(slugs)),
  );
  const marketCap = useRows('market_cap$error', fetchMarketCap);
  const deFi = useRows('market_defi$error', fetchDeFi);
  const [isStarting, setIsStarting] = useState(true);

  const isOffline = useSelector(selectIsOffline);
  const loads = useRef([watchlist.load, marketCap.load, deFi.load]).current;
  useEffect(() => {
    const loadAll = async () => {
      // One failing list doesn't stop the next, because load catches the errors of its request.
      for (const load of loads) await load(false);
      setIsStarting(false);
    };
    // All of it follows once there is a connection.
    if (isOffline) return setIsStarting(false);
    updateRates().catch(doNothing);
    void loadAll();
  }, [loads, isOffline]);

  // The slugs array is new on each render, so its joined text is compared instead: '1,2' becoming
  // '1,2,3' reloads the list, an equal array doesn't. The first run finds no difference, which
  // leaves the initial load to the effect above.
  const content = slugs.join();
  const shown = useRef(content);
  const { load } = watchlist;
  useEffect(() => {
    if (shown.current === content) return;
    shown.current = content;
    void load(false);
  }, [content, load]);

  return { watchlist, marketCap, deFi, isStarting, hasWatchlist: slugs.length > 0 };
}
