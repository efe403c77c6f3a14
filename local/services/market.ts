/*
 * Answers price questions from fixed tables: an address is mapped to a symbol, the symbol to
 * dollars, and the dollars are multiplied by the rate for the currency in the request's headers. A
 * currency missing from the rates counts as 1, so its prices stay in dollars. Pairs, tickers and
 * the exchange's methods come from the quotations module and skip that conversion.
 */
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import type { ChainType } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { token } from '../ethereum/chains';
import { exchangeTokens } from '../ethereum/exchange';
import { getNativeSymbol } from './networks';
import { listPairs, listTickers, quotations } from './quotations';
import type { Context, MakeService } from './service';

/** In US dollars. */
const prices: Record<string, number> = {
  [token.symbol]: 1,
  ETH: 2500,
  BTC: 60000,
  LTC: 80,
  BCH: 350,
  BNB: 550,
  POL: 0.5,
  TRX: 0.15,
  EOS: 0.6,
  QDX: 0.4,
  ATOM: 5,
  CKB: 0.01,
  KSM: 20,
  DOT: 5,
  FIL: 4,
  XTZ: 0.8,
};

/** How much of a currency one US dollar buys. */
const rates: Record<string, number> = {
  USD: 1,
  CNY: 7.2,
  TWD: 32,
  HKD: 7.8,
  MOP: 8,
  EUR: 0.92,
  RUB: 90,
  KRW: 1350,
  PHP: 57,
  JPY: 150,
  THB: 35,
  TRY: 34,
  VND: 25000,
  GBP: 0.78,
};

/** What a dollar is worth in the currency that the caller's headers name. */
export const getRate = ({ headers }: Pick<Context, 'headers'>): number =>
  rates[String(headers['x-currency'])] ?? 1;

interface PriceQuery {
  chainType: Exclude<ChainType, 'ETHEREUM2'>;
  address: string;
  caip2?: string;
}

const isSameText = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

function getSymbol({ chainType, address, caip2 = 'eip155:1' }: PriceQuery): string | undefined {
  // Listed tokens are matched first and without regard to case, whatever chain type the query
  // names.
  const known = [token, ...exchangeTokens].find((one) => isSameText(one.address, address));
  if (known) return known.symbol;
  // The same native address stands for different coins, so the network's id picks the symbol.
  if (chainType === 'ETHEREUM') return address === ADDRESS_ETH ? getNativeSymbol(caip2) : undefined;
  const native = DEFAULT_TOKEN_LIST[chainType];
  return native?.address === address ? native.symbol : undefined;
}

const DAY = 24 * 3600;

/** One time for each day of a range, in seconds; the last one is its end. */
export const listDays = (begin: number, end: number): number[] => {
  // A range of three days gives three times: two days before the end, one day before, and the end;
  // the beginning itself is left out. Less than half a day rounds to 0, which is raised to 1 so
  // that the end remains.
  const count = Math.max(1, Math.round((end - begin) / DAY));
  return Array.from({ length: count }, (_, index) => end - (count - 1 - index) * DAY);
};

interface PriceRange {
  contractAddress: string;
  beginTime: number;
  endTime: number;
  coin?: string;
}

export const market: MakeService = (context) => ({
  methods: {
    /** Prices move by a few percent from day to day. */
    'market.getPriceByTimeRange'({ contractAddress, beginTime, endTime, coin }: PriceRange) {
      const isToken = contractAddress.toLowerCase() === token.address.toLowerCase();
      // Without a coin the price is that of LTC; a coin missing from the table costs 0.
      const price = prices[isToken ? token.symbol : (coin ?? 'LTC')] ?? 0;
      return listDays(beginTime, endTime).map((timestamp) => ({
        timestamp,
        price: price * getRate(context) * (1 + 0.05 * Math.sin(timestamp / DAY)),
      }));
    },
    'market.getPairList': () => listPairs(token, ADDRESS_ETH),
    'market.getTickerList': ({ ids }: { ids: (number | string)[] }) => listTickers(ids),
    'market.getPrices'(...queries: PriceQuery[]) {
      const rate = getRate(context);
      return queries.flatMap((query) => {
        // A query whose symbol or price is unknown is dropped, so the answer can be shorter than
        // the list of queries. Entries repeat their query's fields, by which a caller can match
        // them.
        const price = prices[getSymbol(query) ?? ''];
        return price === undefined ? [] : { ...query, price: price * rate };
      });
    },
  },
});

/** The exchange's market data. */
export const exchangeMarket: MakeService = () => ({
  methods: { 'prices.exchangeRate': () => rates, ...quotations },
});
