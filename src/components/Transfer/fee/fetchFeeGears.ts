import type { ChainType } from '@/app/base/chainTypes';
import { updateFeeGears } from '@/app/localData/globalSetters';
import type { FeeGears } from '@/app/models/types';
import { feeGearsHub } from '@/chains/fees/feeGears';
import type { ChainId } from '@/chains/networks/caip2';

/** Asks for the chain's fee levels and stores them, from where every form reads them. */
export async function fetchFeeGears(chainType: ChainType, chainId: ChainId): Promise<FeeGears> {
  const feeGears = await feeGearsHub.getFeeGears(chainType, chainId);
  updateFeeGears(feeGears, chainType, chainId);
  return feeGears;
}
