import { type ChainId, isEqualChainId, MAINNET_CHAIN_ID } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { type ChainType, findByChain, isEthereum } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { getNameServiceConfig } from './domains';
import { ENSResolveError } from './nameErrors';
import { nameResolvers } from './nameResolvers';

/** Chains whose receivers may be names; a service knows the chain by its coin's name. */
export const COIN_TYPES = DEFAULT_TOKEN_LIST;

export interface ResolvedName {
  address: string;
  serviceName: string;
  backgroundColor: string;
  labelName: string;
}

/** The domain's address on the chain; every failure is an `ENSResolveError`. */
export async function getAddressFromDomain(
  domain: string,
  chainType: ChainType,
  chainId?: ChainId | null,
): Promise<ResolvedName> {
  const ticker = findByChain(COIN_TYPES, chainType)?.name;
  const isOtherNetwork = isEthereum(chainType) && !isEqualChainId(chainId, MAINNET_CHAIN_ID);
  const service =
    ticker && !isOtherNetwork ? await getNameServiceConfig(domain).catch(() => undefined) : undefined;
  if (!ticker || !service) throw new ENSResolveError();

  const { name, labelName = name, backgroundColor, sourceConfig } = service;
  const resolve = nameResolvers[name.toLowerCase()];
  const address = await resolve?.(domain, ticker, sourceConfig.url).catch(() => null);
  if (!address || address === ADDRESS_ETH) throw new ENSResolveError();
  return { address, serviceName: name, backgroundColor, labelName };
}
