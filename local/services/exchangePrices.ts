import { ADDRESS_ETH } from '@/base/constants';
import { type BigNumber, toBN } from '@/base/math';
import type { OrderProtocol } from '@/services/exchange/types';
import { token } from '../ethereum/chains';
import { exchangeTokens } from '../ethereum/exchange';
import type { Quote } from './exchangeQuotes';
import { type MakeService, ServiceError } from './service';

/** How the exchange behaves. Tests and developers change it while the network runs. */
export interface ExchangeState {
  /** In US dollars, by symbol; trades happen close to them. */
  prices: Record<string, number>;
  /** What a trade may be worth, in US dollars. */
  limits: { min: number; max: number };
  /** How orders are settled; as a rule by the first protocol that the app takes. */
  protocol?: OrderProtocol;
  /** How long the user has to confirm an order. */
  orderSeconds: number;
  /** Keeps the connection up, but tells nothing any more. */
  isSilent: boolean;
  /** Makes of a quote what the app is told: the way to lie. The order that a user is about to confirm is firm. */
  distort: (quote: Quote, isFirm: boolean) => Quote;
}

export const makeExchangeState = (): ExchangeState => ({
  prices: { ETH: 2500, [token.symbol]: 1, USDT: 1, QDX: 0.4, BTC: 60_000 },
  limits: { min: 1, max: 100_000 },
  orderSeconds: 60,
  isSilent: false,
  distort: (quote) => quote,
});

export interface TradedToken {
  address: string;
  symbol: string;
  decimals: number;
  /** The most decimals that an amount may have. */
  precision: number;
  /** The chain on which the token is delivered, where that isn't Ethereum. */
  xChainType?: string;
}

export const tradedTokens: TradedToken[] = [
  { address: ADDRESS_ETH, symbol: 'ETH', decimals: 18, precision: 6 },
  { ...token, precision: 4 },
  ...exchangeTokens.map((one) => ({ ...one, precision: 6 })),
];

export function findTraded(symbol: string): TradedToken {
  const traded = tradedTokens.find((one) => one.symbol.toUpperCase() === symbol.toUpperCase());
  if (!traded) throw new ServiceError(`Quandrel does not trade ${symbol}`);
  return traded;
}

const HOUR = 3_600_000;
const STABLE = [token.symbol, 'USDT'];

/** In US dollars. It moves all the time, a little from second to second and more from hour to hour. */
export function getPrice({ prices }: ExchangeState, symbol: string, time = Date.now()): BigNumber {
  const price = prices[symbol];
  if (price === undefined) throw new ServiceError(`Quandrel has no price of ${symbol}`);
  if (STABLE.includes(symbol)) return toBN(price);
  const movement = 0.0003 * Math.sin(time / 3000) + 0.02 * Math.sin(time / (5 * HOUR));
  return toBN(price).times((1 + movement).toFixed(8));
}

/** Units of the second token for one of the first. */
export const getPairPrice = (state: ExchangeState, base: string, quote: string, time?: number): BigNumber =>
  getPrice(state, base, time).div(getPrice(state, quote, time));

interface Pair {
  base: string;
  quote: string;
}

const venues = { Uniswap: 0.998, SushiSwap: 0.9965, Balancer: 0.994 };

/** The exchange's view of the market. */
export const exchangePrices: MakeService = ({ url, state: { exchange } }) => ({
  methods: {
    'api.getMarketPrice': ({ base, quote }: Pair) => ({
      price: getPairPrice(exchange, base, quote).toNumber(),
    }),
    'api.getMarketsQuote': ({ base, quote }: Pair) =>
      Object.entries(venues).map(([market, share]) => ({
        market,
        logo: `${url}/images/${market}.svg`,
        price: getPairPrice(exchange, base, quote).times(share).toNumber(),
      })),
    'api.getMarketPriceHistory': ({ base, quote }: Pair) =>
      Array.from({ length: 49 }, (_, index) => Date.now() - (index * HOUR) / 2).map((timestamp) => ({
        timestamp,
        price: getPairPrice(exchange, base, quote, timestamp).toNumber(),
      })),
  },
});
