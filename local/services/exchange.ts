import { ADDRESS_ETH } from '@/base/constants';
import { RoundingMode, toBN } from '@/base/math';
import { token } from '../ethereum/chains';
import { findTraded, getPairPrice, getPrice, type TradedToken, tradedTokens } from './exchangePrices';
import { FEES } from './exchangeQuotes';
import {
  exchangeContracts,
  type PlacedOrder,
  readSettlement,
  settleOrder,
  type TakenOrder,
} from './exchangeRelayer';
import { getRate } from './market';
import { type Context, type MakeService, ServiceError } from './service';
import { website } from './sites';

const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

const toLogo = (url: string, symbol: string) => `${url}/images/${symbol}.svg`;

function listTradable({ url, state: { exchange } }: Context) {
  const bound = ({ symbol, precision }: TradedToken, worth: number, rounding: 'ROUND_UP' | 'ROUND_DOWN') =>
    toBN(worth).div(getPrice(exchange, symbol)).toFixed(precision, RoundingMode[rounding]);
  return tradedTokens.map((one) => ({
    symbol: one.symbol,
    contractAddress: one.address,
    decimal: one.decimals,
    precision: one.precision,
    logo: toLogo(url, one.symbol),
    opposites: tradedTokens.map(({ symbol }) => symbol).filter((symbol) => symbol !== one.symbol),
    xChainType: one.xChainType,
    minTradeAmount: bound(one, exchange.limits.min, 'ROUND_UP'),
    maxTradeAmount: bound(one, exchange.limits.max, 'ROUND_DOWN'),
    gasLimit: 400_000,
  }));
}

const NEWS = ['Quandrel trades Bitcoin', 'Lower fees for everyone', 'How a firm quote protects you'];

const listNews = (url: string) =>
  NEWS.map((title, index) => ({
    title,
    url: `${url}/hosts/sites/news/${index}`,
    image: index === 0 ? `${url}/banners/${encodeURIComponent(title)}.svg` : undefined,
    published_on: Math.floor(Date.now() / 1000) - index * 86_400,
  }));

async function readAllowance({ chains }: Context, tokenAddress: string, userAddress: string) {
  const { AllowanceTarget = '' } = exchangeContracts().addressBookV5;
  const words = [userAddress, AllowanceTarget].map((address) => address.slice(2).padStart(64, '0'));
  const call = { to: tokenAddress, data: `0xdd62ed3e${words.join('')}` };
  return { allowance: String(BigInt(await chains.ethereum.request<string>('eth_call', [call, 'latest']))) };
}

async function place(context: Context, order: PlacedOrder) {
  try {
    await settleOrder(context, order, context.headers['x-send-by-relayer'] === 'true');
    return { success: true };
  } catch (error) {
    if (!(error instanceof ServiceError)) throw error;
    return { success: false, message: error.message };
  }
}

/** Tokens, allowances, news, and the desk that takes orders. */
export const exchangeDesk: MakeService = (context) => ({
  get(path, query) {
    const [tokenAddress = '', userAddress = ''] = ['tokenAddress', 'userAddress'].map(
      (name) => query.get(name) ?? '',
    );
    if (path === '/tokens/tradable') return listTradable(context);
    if (path === '/estimate/gas')
      return { pmm: 400_000, uniswap: 300_000, sushiswap: 300_000, bufferFactor: 1.3 };
    if (path === '/allowance') return readAllowance(context, tokenAddress, userAddress);
    if (path === '/events') return { items: listNews(context.url) };
    return undefined;
  },
  post: (path, order) =>
    ['/order/place', '/order/approve_and_swap'].includes(path) ? place(context, order) : undefined,
});

const findByAddress = (address: string) => {
  const { wethContractAddress } = exchangeContracts();
  const wanted = isSame(address, wethContractAddress) ? ADDRESS_ETH : address;
  return tradedTokens.find((one) => isSame(one.address, wanted));
};

const toUnits = (amount: string | bigint, { decimals = 0 }: Partial<TradedToken> = {}) =>
  toBN(String(amount)).shiftedBy(-decimals).toFixed();

/** An order that a pool fills comes back with what its user gets at least. */
function getAmountBeforeFee({ protocol, makerAssetAmount, feeFactor }: PlacedOrder['order']): bigint {
  const amount = BigInt(makerAssetAmount);
  return protocol.startsWith('AMM') ? (amount * 10_000n) / (10_000n - BigInt(feeFactor)) : amount;
}

/** An order as its user finds it again. */
function toRecord({ placed, status, txHash, timestamp, finishedTimestamp, received }: TakenOrder) {
  const { order, userAddress, receiverAddress, approvalTx } = placed;
  const [sold, bought] = [findByAddress(order.takerAssetAddress), findByAddress(order.makerAssetAddress)];
  return {
    executeTxHash: order.executeTxHash,
    txHash,
    status: status === 'unbroadcast' && approvalTx ? 'approving' : status,
    timestamp,
    finishedTimestamp,
    from: userAddress,
    to: receiverAddress,
    fromToken: { symbol: sold?.symbol, contractAddress: sold?.address, decimal: sold?.decimals },
    toToken: { symbol: bought?.symbol, contractAddress: bought?.address, decimal: bought?.decimals },
    fromTokenAmountUnit: toUnits(order.takerAssetAmount, sold),
    toTokenAmountUnit: toUnits(getAmountBeforeFee(order), bought),
    feeFactor: order.feeFactor,
    feeDetail: { stdFee: FEES.standard, gasFee: Number(order.feeFactor) - FEES.standard },
    ...(received !== undefined && {
      actualTokenSymbol: bought?.symbol,
      actualTokenUnit: toUnits(received, bought),
    }),
  };
}

async function readRecord(context: Context, executeTxHash: string) {
  const taken = await readSettlement(context, executeTxHash);
  return taken && toRecord(taken);
}

interface HistoryQuery {
  userAddr: string;
  token?: string;
  page: number;
  perpage: number;
}

async function listOrders(context: Context, { userAddr, token: symbol, page, perpage }: HistoryQuery) {
  const own = [...context.state.orders.values()].filter(({ placed }) => isSame(placed.userAddress, userAddr));
  const records = await Promise.all(own.map(({ placed }) => readRecord(context, placed.order.executeTxHash)));
  return records
    .filter((record) => record !== undefined)
    .filter(({ fromToken, toToken }) => !symbol || [fromToken.symbol, toToken.symbol].includes(symbol))
    .reverse()
    .slice((page - 1) * perpage, page * perpage);
}

/** The exchange's configuration, and what became of its orders. */
export const exchangeOffice: MakeService = (context) => ({
  methods: {
    'quandrel.getMobileAppConfig': () => ({
      ...exchangeContracts(),
      networkId: context.chains.ethereum.chainId,
      orderExpirationSeconds: 1800,
      mmOrderExpirationSeconds: context.state.exchange.orderSeconds,
      feeFactor: FEES.standard / 100,
      showFeeFactor: true,
      slippageConfig: { min: 0.1, max: 3, step: 0.1, default: 0.5 },
      percentAmountGasScale: 1.5,
      defaultGas: 500_000,
    }),
    'quandrel.getRecommendTokenList': () =>
      listTradable(context).map(({ symbol, contractAddress, logo }) => ({ symbol, contractAddress, logo })),
    async 'quandrel.getOrderState'({ executeTxHash }: { executeTxHash: string }) {
      const order = await readRecord(context, executeTxHash);
      if (!order) throw new ServiceError('order_not_found');
      return { status: order.status, order };
    },
    'quandrel.getOrdersHistory': (query: HistoryQuery) => listOrders(context, query),
    'quandrel.getOrdersHistoryByTradeToken': (query: HistoryQuery) => listOrders(context, query),
  },
});

interface SnapshotQuery {
  base: string;
  quote: string;
  currency: string;
}

/** The publisher's last word on a pair, beside its quotes. */
export const exchangePublisher: MakeService = ({ state }) => ({
  methods: {
    getRateAndPrice({ base, quote, currency }: SnapshotQuery) {
      const price = getPairPrice(state.exchange, base, quote);
      const isYuan = currency === 'CNY';
      const rate = isYuan ? getRate({ headers: { 'x-currency': currency } }) : 1;
      const volume = toBN(1_250_000 + state.orders.size).times(rate);
      return {
        marketSnapshot: {
          symbol: isYuan ? '¥' : '$',
          volumeOf24h: volume.toFormat(0),
          lastTrade: `1 ${base} \u2911 ${price.precision(8).toFixed()} ${quote}`,
        },
      };
    },
  },
});

/** Sells coins for money. */
export const otc: MakeService = (context) => ({
  ...website('Buy coins')(context),
  methods: {
    'otc.getConfigs': () => ({
      urls: ['en', 'zh'].map((language) => ({
        language,
        url: `${context.url}/hosts/quandrel/otc/${language}`,
      })),
      tokens: [
        { chainType: 'BITCOIN', symbol: 'BTC', address: '' },
        { chainType: 'ETHEREUM', symbol: 'ETH', address: ADDRESS_ETH },
        { chainType: 'ETHEREUM', symbol: token.symbol, address: token.address },
      ],
    }),
  },
});

/** What a settled order has earned its user. */
export const txPower: MakeService = (context) => ({
  isPublic: true,
  async get(_, query) {
    const taken = [...context.state.orders.values()].find(({ txHash }) => txHash === query.get('txHash'));
    const record = taken && (await readRecord(context, taken.placed.order.executeTxHash));
    if (!record?.fromToken.symbol) return {};
    const worth = getPrice(context.state.exchange, record.fromToken.symbol).times(record.fromTokenAmountUnit);
    const netFee = worth.times(FEES.standard).div(10_000);
    return { netFee: netFee.toFixed(2), power: netFee.times(10).toFixed(2) };
  },
});

/** The user's part in the exchange, and the fee that comes with it. */
export const referralPool: MakeService = ({ chains }) => ({
  isPublic: true,
  async get(_, query) {
    const { address, decimals } = findTraded('QDX');
    const balance = await chains.ethereum.getTokenBalance(query.get('address') ?? ADDRESS_ETH, address);
    const qdxBalance = toBN(String(balance)).shiftedBy(-decimals).toFixed();
    return { feeFactor: FEES.standard, qdxBalance, totalEqualQdx: qdxBalance };
  },
});
