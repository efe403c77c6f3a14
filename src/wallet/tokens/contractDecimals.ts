import { isToken } from '@/base/addresses/addresses';
import { isEthereum } from '@/base/chainTypes';
import { createEthereumClient } from '@/chains/ethereum/client';
import { genAssetTokenId } from '@/store/models/ids';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { SourceToken } from '@/store/tokens/types';

type DecimalUpdate = Pick<AssetTokenRecord, 'id' | 'decimal' | 'isDecimalConfirmed'>;

/**
 * Asks the contracts of listed tokens for their decimals, each until it has answered once: a list alone could
 * make amounts look larger or smaller than they are.
 */
export async function askContractDecimals(
  tokens: SourceToken[],
  network: NetworkRecord,
): Promise<DecimalUpdate[]> {
  const url = getSelectedRpcUrl(network);
  if (!url || !isEthereum(network.chainType)) return [];
  const node = createEthereumClient(url);
  const answers = tokens.map(async ({ address, ...token }): Promise<DecimalUpdate[]> => {
    const id = genAssetTokenId({ ...token, tokenAddress: address });
    if (!isToken(address) || selectAssetTokenById(id)?.isDecimalConfirmed) return [];
    try {
      const decimal = (await node.getTokenDecimals(address)).toNumber();
      return [{ id, decimal, isDecimalConfirmed: true }];
    } catch {
      // The next refresh asks again.
      return [];
    }
  });
  return (await Promise.all(answers)).flat();
}
