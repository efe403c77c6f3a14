import { APP_HOST_CONFIG, BUILD_ENV } from '@/base/buildConfig';
import { isEthereumMainnetOrEthereumGoerli } from '@/base/caip2';
import { depositContracts } from '@/chains/zksync/deposits';

const { ZKSYNC_URL, ZKSYNC_GOERLI_URL } = APP_HOST_CONFIG[BUILD_ENV];

const makeEntry = <Network extends string>(
  network: Network,
  chainId: number,
  host: string,
  contract: string,
) => ({
  network,
  chainId,
  /** On Ethereum, where it takes the deposits. */
  contract,
  explorer: host,
  jsonrpc: `${host}/jsrpc`,
  restapi: `${host}/api/v0.1`,
});

/** The networks of zkSync with the Ethereum network that each belongs to. */
export const zkConfig = {
  mainnet: makeEntry('mainnet', 1, ZKSYNC_URL, depositContracts[1]),
  goerli: makeEntry('goerli', 5, ZKSYNC_GOERLI_URL, depositContracts[5]),
};

export type ZkConfigEntry = (typeof zkConfig)[keyof typeof zkConfig];
type ChainId = number | string | null | undefined;

export const getZkSyncEnvMatchedEthereum = (chainId: ChainId): ZkConfigEntry | undefined =>
  Object.values(zkConfig).find((entry) => entry.chainId === Number(chainId));

export const getZkConfig = (chainId: ChainId): ZkConfigEntry =>
  getZkSyncEnvMatchedEthereum(chainId) ?? zkConfig.goerli;

export const isZkSyncSupported = isEthereumMainnetOrEthereumGoerli;

/** Names an account: its address and the network of zkSync. */
export const getCacheKey = (address: string | null | undefined, chainId: ChainId): string =>
  address ? `${address.toLowerCase()}-${getZkConfig(chainId).network}` : '';
