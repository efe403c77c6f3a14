/*
 * Serves account data for the chains that run locally. Token lists, token search and fee levels
 * are answered here, while the history and NFT methods are merged in from services built on the
 * same context. A fee request finds its chain by CAIP-2 name, reads that chain's pending block and
 * derives the fee levels from it.
 */
import type { EthereumChain } from '../ethereum/chains';
import { history } from './history';
import { getNetworks } from './networks';
import { nfts } from './nfts';
import { type MakeService, ServiceError } from './service';
import { findChain, getTokens, searchTokens } from './tokens';

interface Speed {
  speed: string;
  priorityFee: bigint;
  /** In minutes. */
  wait: number;
}

const GWEI = 10n ** 9n;

const speeds: Speed[] = [
  { speed: 'FASTEST', priorityFee: 3n * GWEI, wait: 0.25 },
  { speed: 'FAST', priorityFee: 2n * GWEI, wait: 0.5 },
  { speed: 'AVERAGE', priorityFee: GWEI, wait: 1 },
];

async function getFeeGears(chain: EthereumChain) {
  const { baseFeePerGas } = await chain.request<{ baseFeePerGas: string }>('eth_getBlockByNumber', [
    'pending',
    false,
  ]);
  const baseFee = BigInt(baseFeePerGas);
  const now = Math.floor(Date.now() / 1000);
  // With a base fee of 1 gwei, FAST gets a `gasPrice` of 3 gwei and a `maxFeePerGas` of 4 gwei.
  // Doubling the base fee in the maximum leaves room for it to rise before the transaction is
  // mined. Amounts become strings because JSON can't hold a bigint.
  return {
    gears: speeds.map(({ speed, priorityFee, wait }) => ({
      speed,
      wait,
      gasPrice: String(baseFee + priorityFee),
      maxFeePerGas: String(2n * baseFee + priorityFee),
      maxPriorityFeePerGas: String(priorityFee),
    })),
    defaultGear: 1,
    baseFeePerGas: String(baseFee),
    provider: 'local',
    updatedAt: now,
    expiredAt: now + 15,
  };
}

/** The account-based wallet service and the list of networks. */
export const wallet: MakeService = (context) => ({
  get: (path) => (path === '/config/networks' ? { data: getNetworks(context.url) } : undefined),
  methods: {
    ...history(context).methods,
    ...nfts(context).methods,
    'wallet.getAccountTokenList': ({ account, caip2 }: { account: string; caip2: string }) =>
      getTokens(context, caip2, account),
    'wallet.searchToken': ({ query, caip2 }: { query: string; caip2: string }) =>
      searchTokens(context, caip2, query),
    'wallet.getFeeGears'({ caip2 }: { caip2: string }) {
      const chain = findChain(context.chains, caip2);
      if (!chain) throw new ServiceError(`${caip2} does not run here`);
      return getFeeGears(chain);
    },
  },
});
