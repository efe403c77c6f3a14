import type { ChainId } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { feeGearsHub } from '@/chains/fees/feeGears';
import { updateFeeGears } from '@/store/localData/globalSetters';
import type { FeeGears } from '@/store/models/types';

/** Asks for the chain's fee levels and stores them, from where every form reads them. */
export async function fetchFeeGears(chainType: ChainType, chainId: ChainId): Promise<FeeGears> {
  const feeGears = await feeGearsHub.getFeeGears(chainType, chainId);
  updateFeeGears(feeGears, chainType, chainId);
  return feeGears;
}
