import { replaceAddrPrefix } from '@/base/addresses/cashAddress';
import {
  type ChainId,
  GOERLI_CHAIN_ID,
  genEthereumCaip2FromChainId,
  isEqualChainId,
  isEthereumMainnetOrEthereumGoerli,
  isEthereumTransactionNeedUpgrade,
  MAINNET_CHAIN_ID,
} from '@/base/caip2';
import {
  type ChainType,
  isBitcoin,
  isEthereum,
  isNervos,
  isSubstrate,
  isTezos,
  isTron,
} from '@/base/chainTypes';
import { getAccountTokenList } from '@/services/api/walletApi';
import { get, jsonrpc } from '@/services/http/client';
import { getBlockchainHost, getPortfolioHost, getWalletJsonrpcV3Host } from '@/services/http/hosts';
import type { NetworkRecord } from '@/store/models/types';

export interface ServerToken {
  address: string;
  symbol: string;
  decimal: number;
  name?: string;
  logo?: string;
  logoUrl?: string;
  balance?: string;
  chainId?: ChainId | null;
  riskInfo?: { riskLevel?: number; message?: string; messageType?: string };
}

export interface TokenProfile {
  address: string;
}

/** The balance at the end of one day, in whole units. */
export interface DailyStats {
  balance: number | string;
}

export interface UnspentOutput {
  [field: string]: unknown;
}

interface RestAnswer<T> {
  data?: T;
  error?: unknown;
}

/** Tokens of every risk. */
const ALL_RISK_LEVELS = -1;

const getList = async <T>(host: string, method: string, params: unknown[]): Promise<T[]> =>
  (await jsonrpc.get<T[] | null>(host, method, params)) ?? [];

async function getFromPortfolio<T>(path: string, query: object): Promise<T | undefined> {
  const { data, error } = await get<RestAnswer<T>>(`${getPortfolioHost()}${path}`, query);
  return error ? undefined : data;
}

function toTokenListParams(chainType: ChainType, address: string, chainId: ChainId): unknown[] {
  if (isEthereum(chainType)) return [{ address, chainId: String(chainId), rawLogo: true }];
  if (isNervos(chainType) || isSubstrate(chainType) || isTezos(chainType)) return [{ addresses: [address] }];
  return isTron(chainType) ? [{ address, chainId }] : [address];
}

async function getTokenListByAddress(
  chainType: ChainType,
  address: string,
  network: NetworkRecord,
  riskLevel: number = ALL_RISK_LEVELS,
): Promise<ServerToken[]> {
  const { chainId, caip2 } = network;
  if (isEthereum(chainType) && isEthereumTransactionNeedUpgrade(caip2)) {
    return getAccountTokenList([{ account: address, caip2, getByRiskLevel: riskLevel }]);
  }
  const isOnWalletServer =
    !isEthereum(chainType) ||
    isEqualChainId(chainId, MAINNET_CHAIN_ID) ||
    isEqualChainId(chainId, GOERLI_CHAIN_ID);
  const tokens = isOnWalletServer
    ? await getList<ServerToken>(
        getBlockchainHost(chainType),
        'wallet.getTokenListByAddress',
        toTokenListParams(chainType, address, chainId),
      )
    : ((await getFromPortfolio<ServerToken[]>('/defi/tokens', { address, chainId })) ?? []);
  return tokens.map((token) => ({ ...token, chainId }));
}

async function searchToken(
  chainType: ChainType,
  query: string,
  chainId?: ChainId | null,
  riskLevel: number = ALL_RISK_LEVELS,
): Promise<ServerToken[]> {
  if (!isEthereum(chainType)) return getList(getBlockchainHost(chainType), 'wallet.searchToken', [query]);
  const caip2 = genEthereumCaip2FromChainId(chainId ?? MAINNET_CHAIN_ID);
  const getByRiskLevel = isEthereumMainnetOrEthereumGoerli(caip2) ? riskLevel : ALL_RISK_LEVELS;
  return getList(getWalletJsonrpcV3Host(), 'wallet.searchToken', [{ query, caip2, getByRiskLevel }]);
}

async function searchContract(address: string, chainId: ChainId): Promise<ServerToken[]> {
  const token = await getFromPortfolio<ServerToken>('/contract/search_contract', { address, chainId });
  return token ? [token] : [];
}

const getTokenProfile = (chainType: ChainType, addresses: string[]) =>
  getList<TokenProfile>(getBlockchainHost(chainType), 'wallet.getTokenProfile', [{ addresses }]);

const getBitcoinLikeTokenListByAddress = (chainType: ChainType, address: string) =>
  getList<ServerToken>(
    getBlockchainHost(isBitcoin(chainType) ? 'OMNI' : chainType),
    'wallet.getTokenListByAddress',
    [{ addresses: [replaceAddrPrefix(address)] }],
  );

/** Times are in seconds; the oldest day comes first. */
function getDailyStatsByToken(
  chainType: ChainType,
  addresses: string[],
  encXPub: string | undefined,
  tokenAddress: string,
  beginTime: number,
  endTime: number,
  segWit?: string,
): Promise<DailyStats[]> {
  const query = isEthereum(chainType)
    ? { address: addresses[0], tokenAddress, beginTime, endTime }
    : { addresses, encXPub, beginTime, endTime, segWit };
  return getList(getBlockchainHost(chainType), 'wallet.getDailyStatsByToken', [query]);
}

export const getTokens = (chainType: ChainType, addresses: string[]) =>
  getList<ServerToken>(getBlockchainHost(chainType), 'wallet.getTokens', [{ addresses, rawLogo: true }]);

export const getUTXOList = (address: string) =>
  jsonrpc.get<UnspentOutput[]>(getBlockchainHost('BITCOIN'), 'blockchain.address.listunspent', [
    replaceAddrPrefix(address),
  ]);

export const tokensApi = {
  getTokenListByAddress,
  searchToken,
  searchContract,
  getTokenProfile,
  getBitcoinLikeTokenListByAddress,
  getDailyStatsByToken,
};
