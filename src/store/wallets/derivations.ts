import { getNetworkTypeForWallet } from '@/base/caip2';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import { selectEnv } from '@/store/localData/globalSelectors';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { getChainPath, PATH, type SegWit } from '@/store/wallets/paths';
import { getCurve, getDefaultSegWit, SEGWIT_NONE, SEGWIT_P2WPKH } from '@/store/wallets/sources';

/** The network word of the key store. */
export function getNetwork(chainType?: ChainType): string {
  switch (chainType) {
    case chainTypes.TRON:
    case chainTypes.KUSAMA:
    case chainTypes.POLKADOT:
      return '';
    case chainTypes.TEZOS:
      return 'MAINNET';
    default:
      return getNetworkTypeForWallet(selectEnv());
  }
}

const getDefaultChainId = (chainType: ChainType) => selectDefaultNetworkByEnv(chainType)?.chainId ?? '';

export interface Derivation {
  chainType: ChainType;
  path: string | undefined;
  network: string;
  segWit: SegWit | '';
  chainId: number | string;
  curve: string | undefined;
}

/** What the key store needs to derive one account of each chain type. */
export const getDerivationsByChains = (chains: ChainType[]): Derivation[] =>
  chains.map((chainType) => {
    const networkChain = chainType === chainTypes.ETHEREUM2 ? chainTypes.ETHEREUM : chainType;
    const chainId = getDefaultChainId(networkChain);
    return {
      chainType,
      // Bitcoin accounts keep this path although their addresses are SegWit ones.
      path: getChainPath(chainId, chainType, SEGWIT_NONE),
      network: getNetwork(networkChain),
      segWit: getDefaultSegWit(chainType),
      chainId,
      curve: getCurve(chainType),
    };
  });

/** The path of a chain's account on the hardware wallet. */
export function getHWPath({
  chainType,
  segWit = SEGWIT_P2WPKH,
}: {
  chainType: ChainType;
  segWit?: SegWit;
}): string | undefined {
  if (chainType === chainTypes.KUSAMA || chainType === chainTypes.POLKADOT) return PATH[chainType].ED25519;
  return getChainPath(getDefaultChainId(chainType), chainType, segWit);
}
