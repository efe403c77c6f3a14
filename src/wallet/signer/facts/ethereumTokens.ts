import { toChecksumAddress } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { toSymbol } from '@/base/format/text';
import { messageOf } from '@/base/text';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { isRefusedByChain } from '@/chains/failures/refusedCall';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { getCoin } from '@/wallet/signRequest/coin';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import type { Asset } from './facts';
import { type FactSource, readWith } from './source';

const CHAIN = 'ETHEREUM';

/** A contract names itself as it likes: a text that says nothing gives way to its address. */
async function askContract(network: NetworkRecord, contract: string): Promise<Asset> {
  const node = createNetworkNode(network);
  const [symbol, decimal] = await Promise.all([
    node.getTokenSymbol(contract).catch(() => ''),
    node.getTokenDecimals(contract).then(
      (decimals) => decimals.toNumber(),
      (error) => {
        // A collection has none. Where the node is only busy, amounts stand in base units beside the address.
        if (isRefusedByChain(error) || messageOf(error) === 'invalid_number') return null;
        throw error;
      },
    ),
  ]);
  const toldBy = network.isSystem === false ? 'asker' : 'contract';
  return { symbol: toSymbol(symbol) || contract, decimal, contract, toldBy };
}

/** The token behind an address: the wallet's own record counts, else what the contract says. */
export function findToken(
  { chainId, owner }: { chainId: string; owner: string },
  contract: string,
  { ask, told }: FactSource,
): Asset {
  const network = findEthereumNetwork(chainId);
  // So exchanges name the coin of the network. What that is called elsewhere the wallet can't know.
  if (contract === ADDRESS_ETH && network) return getCoin({ currentNetwork: network });
  const place = { chainType: CHAIN, chainId, walletAddress: owner } as const;
  const known = selectAssetTokenById(genAssetTokenId({ ...place, tokenAddress: contract }));
  if (known) return { symbol: toSymbol(known.symbol), decimal: known.decimal, contract };
  const found = network && ask(`${chainId} ${contract}`, () => askContract(network, contract));
  if (found || !told?.token) return found ?? { symbol: contract, contract };
  const { symbol = '', decimal } = told.token;
  return { symbol: toSymbol(symbol) || contract, decimal, contract, toldBy: 'asker' };
}

/** The same for a place that has nothing to read yet. */
export const readToken = async (
  place: { chainId: string; owner: string },
  contract: string,
): Promise<Asset> =>
  readWith((source) => findToken(place, toChecksumAddress(contract, CHAIN), source), new Map());
