import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { zksyncTokensState } from '@/store/localData/featureRecords';
import { genAssetTokenId } from '@/store/models/ids';
import { getCoinDecimal } from '@/store/tokens/decimals';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { getCacheKey } from './zkConfig';

/** The decimals of a token that the wallet knows, from Ethereum or from an earlier list of the service. */
export function getOwnDecimals(walletAddress: string, chainId: number, address: string): number | undefined {
  const token = { chainType: 'ETHEREUM', address } as const;
  const record = selectAssetTokenById(
    genAssetTokenId({ ...token, chainId, walletAddress, tokenAddress: address }),
  );
  const listed = zksyncTokensState.get()[getCacheKey(walletAddress, chainId)] ?? [];
  return (
    getCoinDecimal(token) ??
    record?.decimal ??
    listed.find((known) => isUpperCaseEqual(known.address, address))?.decimal
  );
}
