/*
 * Builds the wallet servers of several chain families as sets of named methods over a shared
 * context. Each set begins with the method that records reported transactions, then adds its own.
 * Ethereum takes tokens and history from other modules, while the rest answer with empty lists and
 * fixed fees. In a spread the later entry of the same name wins, so its place matters.
 */
import { listTokenTxs } from './history';
import { listDays } from './market';
import type { Context, MakeService, Service } from './service';
import type { State } from './state';
import { getTokens, searchTokens } from './tokens';

/** Every wallet server is told of the transactions that the app has sent. */
const takeReports = ({ state }: Context): Service['methods'] => ({
  'wallet.createTx': (tx: State['reportedTxs'][number]) => void state.reportedTxs.push(tx),
});

interface StatsQuery {
  address: string;
  tokenAddress: string;
  beginTime: number;
  endTime: number;
}

/**
 * Ignores case, since Ethereum addresses may carry checksum capitals; a missing token matches
 * nothing.
 */
const isSameToken = (address: string, token?: { address: string }) =>
  address.toLowerCase() === token?.address.toLowerCase();

/** The wallet server of Ethereum. */
export const ethereum: MakeService = (context) => ({
  methods: {
    ...takeReports(context),
    'wallet.getTokenListByAddress': ({ address, chainId }: { address: string; chainId: string }) =>
      getTokens(context, chainId, address),
    'wallet.getTokens': ({ addresses }: { addresses: string[] }) =>
      addresses.flatMap((address) => searchTokens(context, context.chains.ethereum.chainId, address)),
    'wallet.getTxListByAddress': (query: Parameters<typeof listTokenTxs>[1]) => listTokenTxs(context, query),
    /** The query names no network: the accounts hold the same on each. */
    async 'wallet.getDailyStatsByToken'({ address, tokenAddress, beginTime, endTime }: StatsQuery) {
      // Relies on the order of getTokens: the coin first, then the token.
      const [coin, token] = await getTokens(context, context.chains.ethereum.chainId, address);
      // An address that isn't the token's counts as the coin.
      const held = isSameToken(tokenAddress, token) ? token : coin;
      // From smallest units to whole ones: '1500000' with 6 decimals gives 1.5. Each day gets this
      // same present balance.
      const balance = Number(held?.balance ?? 0) / 10 ** (held?.decimal ?? 0);
      return listDays(beginTime, endTime).map((timestamp) => ({ timestamp, balance }));
    },
  },
});

/**
 * The default prices apply only when no list is passed; a shorter list leaves the missing prices
 * empty.
 */
export function getFeeGears([fastest = '', average = '', low = ''] = ['30', '15', '5']) {
  // Seconds, not milliseconds; the prices expire a minute later.
  const now = Math.floor(Date.now() / 1000);
  return {
    gears: [
      { speed: 'FASTEST', feePrice: fastest, wait: 10 },
      { speed: 'AVERAGE', feePrice: average, wait: 30 },
      { speed: 'SAFE_LOW', feePrice: low, wait: 120 },
    ],
    defaultGear: 1,
    provider: 'local',
    updatedAt: now,
    expiredAt: now + 60,
  };
}

/** The wallet server of a chain family without a node here: all its accounts are empty. */
export const emptyChain: MakeService = (context) => ({
  methods: {
    ...takeReports(context),
    'wallet.getTokenListByAddress': () => [],
    'wallet.getTxListByAddress': () => [],
    'wallet.getFeeGears': () => getFeeGears(),
  },
});

export const filecoin: MakeService = (context) => ({
  methods: {
    ...takeReports(context),
    'wallet.getTokenListByAddress': () => [],
    'wallet.getFeeGears': () => ({ ...getFeeGears(), baseFee: '100' }),
  },
});
