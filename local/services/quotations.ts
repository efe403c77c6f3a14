/*
 * Builds a fixed market once at load, joining the listed assets with generated small ones and
 * ranking them by market value. Past prices aren't stored: they are computed from an asset's
 * present price, its rank and the time asked for, so charts, daily changes and tickers agree with
 * one another. The methods find assets by slug, symbol or keyword, and most answers take their
 * figures from one shared description. Times are in milliseconds.
 */
import { ServiceError } from './service';

// Figures of the size of real ones: symbol, name, price in US dollars, market value in billions of them.
const KNOWN = `
BTC Bitcoin 60000 1180
ETH Ethereum 2500 300
USDT Tether 1 118
BNB BNB 550 80
SOL Solana 140 65
USDC USD-Coin 1 34
XRP XRP 0.55 31
DOGE Dogecoin 0.11 16
TRX TRON 0.15 13
ADA Cardano 0.35 12.4
SHIB Shiba-Inu 0.000014 8.2
LINK Chainlink 11 6.7
DOT Polkadot 5 6.6
BCH Bitcoin-Cash 350 6.5
LTC Litecoin 80 5.9
DAI Dai 1 5.3
UNI Uniswap 6.5 4.9
POL Polygon 0.5 4.6
XMR Monero 170 3.1
ATOM Cosmos 5 2
FIL Filecoin 4 2.3
AAVE Aave 150 2.2
MKR Maker 1600 1.5
WBTC Wrapped-Bitcoin 60000 9.1
LDO Lido 1.1 0.98
CRV Curve 0.3 0.36
COMP Compound 46 0.39
SNX Synthetix 1.4 0.46
SUSHI SushiSwap 0.6 0.16
YFI Yearn 5000 0.17
BAL Balancer 2 0.12
EOS EOS 0.6 0.9
XTZ Tezos 0.8 0.79
KSM Kusama 20 0.31
CKB Nervos 0.01 0.45
KNC Kyber 0.45 0.08
`;
const DEFI = new Set('LINK UNI AAVE MKR DAI WBTC LDO CRV COMP SNX SUSHI YFI BAL KNC'.split(' '));

const ASSETS = 320;
const DAY = 24 * 3_600_000;
/**
 * The order matters: a venue's position sets its pair id, its rank and its share of the volume,
 * and only the first one is open for trading.
 */
const VENUES = ['quandrel', 'binance', 'kraken', 'uniswap'];

interface Asset {
  symbol: string;
  slug: string;
  fullname: string;
  price: number;
  cap: number;
  isDefi: boolean;
}

/**
 * Fields are split at spaces, so names use hyphens instead: "USD-Coin" becomes the slug "usd-coin"
 * and the full name "USD Coin".
 */
const toAsset = (line: string): Asset => {
  const [symbol = '', name = '', price, billions] = line.split(' ');
  return {
    symbol,
    slug: name.toLowerCase(),
    fullname: name.replaceAll('-', ' '),
    price: Number(price),
    cap: Number(billions) * 1e9,
    isDefi: DEFI.has(symbol),
  };
};

const SYLLABLES = ['ar', 'bo', 'cel', 'du', 'en', 'fi', 'gal', 'ho', 'in', 'ju'];

/** The long tail of the market. */
function makeSmallAsset(_: unknown, index: number): Asset {
  // Spells the index in syllables, lowest digit first: 123 gives du, cel, bo, hence "ducelbo".
  // There are syllables for three digits, so this holds for up to 1000 assets.
  const name = [index % 10, Math.floor(index / 10) % 10, Math.floor(index / 100)]
    .map((digit) => SYLLABLES[digit])
    .join('');
  const symbol = name.toUpperCase();
  // Price and value fall with the index: index 3 costs 40 / 8 = 5 dollars and is worth 17.5
  // million.
  const price = 40 / (index + 1) ** 1.5;
  return { symbol, slug: name, fullname: symbol, price, cap: 7e7 / (index + 1), isDefi: index % 3 === 0 };
}

const known = KNOWN.trim().split('\n').map(toAsset);
/**
 * Ranks are given after sorting, from 1 up. They also shift the price waves, so adding an asset
 * changes the charts of those ranked below it.
 */
const assets = [...known, ...Array.from({ length: ASSETS - known.length }, makeSmallAsset)]
  .sort((one, other) => other.cap - one.cap)
  .map((asset, index) => ({ ...asset, rank: index + 1 }));

/** Rises and falls over days and weeks, each asset in its own way, and ends now at the asset's price. */
function getPriceAt({ price, rank }: (typeof assets)[number], time: number): number {
  const age = (Date.now() - time) / DAY;
  // An asset priced at exactly 1 moves a hundredth as much as the others, as a stablecoin would.
  const swing = price === 1 ? 0.01 : 1;
  // Subtracting the sine of the rank makes each wave 0 at age 0, so the exponential is 1 and the
  // present price comes out unchanged. The exponential also keeps prices above 0.
  const wave = (days: number, height: number) =>
    swing * height * (Math.sin(rank + (2 * Math.PI * age) / days) - Math.sin(rank));
  return price * Math.exp(wave(3, 0.04) + wave(0.2, 0.004) + wave(45, 0.08) + wave(1100, 0.5));
}

/**
 * A fraction, not a percentage: 0.02 means 2 percent up since this time yesterday.
 */
const getChange = (asset: (typeof assets)[number]) => asset.price / getPriceAt(asset, Date.now() - DAY) - 1;

/**
 * Daily turnover is set at 4 percent of market value, in units and in dollars: for ETH 12 billion
 * dollars, or 4.8 million ether.
 */
const describe = (asset: (typeof assets)[number]) => ({
  symbol: asset.symbol,
  slug: asset.slug,
  fullname: asset.fullname,
  usd: asset.price,
  rate: 1,
  change: getChange(asset),
  ra: (asset.cap * 0.04) / asset.price,
  rv: asset.cap * 0.04,
  marketCapUsd: asset.cap,
  marketRank: asset.rank,
});

/** The asset of a slug: its own, or that of a pair ("kraken_eth_usdt"). */
function findAsset(slug: string) {
  const [venue = '', base, quote] = slug.split('_');
  // Without an underscore the whole text is an asset's own slug. In a pair the base must be lower
  // case, since only the symbol is lowered for the comparison.
  if (!base) return assets.find((asset) => asset.slug === slug);
  return VENUES.includes(venue) && quote === 'usdt'
    ? assets.find(({ symbol }) => symbol.toLowerCase() === base)
    : undefined;
}

interface AssetsQuery {
  size: number;
  page: number;
  tag?: string;
  orderBy: { attr: string; isAsc: boolean };
}

const SORT_VALUES: Record<string, (asset: ReturnType<typeof describe>) => number> = {
  market_cap_usd: ({ marketCapUsd }) => marketCapUsd,
  price: ({ usd }) => usd,
  change: ({ change }) => change,
};

const STEPS: Record<string, number> = { '15m': DAY / 96, '1h': DAY / 24, '1d': DAY };
/**
 * Charts reach back four years at most, which bounds the number of points: 1461 at one per day.
 */
const OLDEST = 4 * 365 * DAY;

/** Lists, prices and charts of the market. */
export const quotations = {
  'assets.getAssetsList'({ size, page, tag, orderBy }: AssetsQuery) {
    const read = SORT_VALUES[orderBy.attr];
    if (!read) throw new ServiceError(`unknown attribute: ${orderBy.attr}`);
    // Phrased as a negation so that a missing or non-numeric size is refused too.
    if (!(size > 0 && size <= 300)) throw new ServiceError('size must be between 1 and 300');
    // Filtering makes a new array, so the sort leaves the shared ranking alone. Pages count from
    // 0: page 1 of size 50 holds entries 51 to 100.
    const data = assets
      .filter(({ isDefi }) => tag !== 'defi' || isDefi)
      .map(describe)
      .sort((one, other) => (read(one) - read(other)) * (orderBy.isAsc ? 1 : -1))
      .slice(page * size, (page + 1) * size);
    return { data };
  },
  'assets.search': ({ keyword }: { keyword: string }) => ({
    data: assets
      .filter(({ symbol, fullname }) =>
        [symbol, fullname.toUpperCase()].some((name) => name.includes(keyword.trim().toUpperCase())),
      )
      .slice(0, 50)
      .map(describe),
  }),
  'prices.getPrices': ({ slugs }: { slugs: string[] }) =>
    slugs.flatMap((slug) => {
      const asset = findAsset(slug);
      if (!asset) return [];
      const { usd, ra, rv, marketCapUsd, ...rest } = describe(asset);
      // A pair gets a part of the asset's volume that shrinks with the venue's position: a tenth
      // for the first, a thirtieth for the third. An asset's own slug gets all of it.
      const share = slug.includes('_') ? 0.1 / (1 + VENUES.indexOf(slug.split('_')[0] ?? '')) : 1;
      return { ...rest, slug, price: usd, bv: ra * share, qv: rv * share, cap: marketCapUsd };
    }),
  'assets.getPairsBySymbol': (symbol: string) =>
    assets
      .filter((asset) => asset.symbol.toLowerCase() === symbol)
      .flatMap(({ slug }) => [
        slug,
        ...(symbol === 'usdt' ? [] : VENUES.map((venue) => `${venue}_${symbol}_usdt`)),
      ]),
  'klines.getLinePrices'(query: { slug: string; start: number; end: number; interval: string }) {
    const { slug, start, end, interval } = query;
    const [asset, step] = [findAsset(slug), STEPS[interval]];
    if (!step) throw new ServiceError(`unknown interval: ${interval}`);
    if (!asset) return [];
    // Both ends count: one hour in steps of 15 minutes gives 4 + 1 = 5 points. They are laid out
    // backwards from the end, so an uneven range begins a little after its start.
    const count = Math.floor((end - Math.max(start, end - OLDEST)) / step) + 1;
    return Array.from({ length: count }, (_, index) => {
      const timestamp = end - (count - 1 - index) * step;
      const price = getPriceAt(asset, timestamp);
      // The day's turnover is spread evenly over the steps, so a 15-minute step gets 1/96 of it.
      const volume = (asset.cap * 0.04 * step) / DAY;
      return slug.includes('_')
        ? { timestamp, slug, close: price, high: price * 1.002, volume }
        : { timestamp, slug, USD: price, volume };
    });
  },
};

const toToken = ({ address, symbol, decimals }: { address: string; symbol: string; decimals: number }) => ({
  symbol,
  contractAddress: address,
  decimal: decimals,
});

/** The pairs that the exchange and other venues trade. */
export const listPairs = (token: Parameters<typeof toToken>[0], etherAddress: string) =>
  VENUES.map((venue, index) => ({
    id: index + 1,
    base: toToken({ address: etherAddress, symbol: 'ETH', decimals: 18 }),
    quote: toToken(token),
    market: venue.charAt(0).toUpperCase() + venue.slice(1),
    protocol: '0x',
    tags: index === 0 ? ['HOT'] : [],
    anchored: index > 0,
    marketEnabled: true,
    tradingEnabled: index === 0,
    instantExEnabled: index === 0,
    rank: VENUES.length - index,
  }));

export const listTickers = (ids: (number | string)[]) => {
  // The ids aren't looked up: each gets ether's price and change, as ether is the base of all
  // listed pairs.
  const ether = findAsset('ethereum');
  return ether ? ids.map((id) => ({ id, rate: 1, change: getChange(ether), price: ether.price })) : [];
};
