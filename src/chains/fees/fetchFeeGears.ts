import type { ChainId } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { feeGearsHub } from '@/chains/fees/feeGears';
import { updateFeeGears } from '@/store/localData/globalSetters';
import type { FeeGears } from '@/store/models/types';

let questions = 0;
/** By chain: what the latest question has brought, of those that were answered. */
const latest = new Map<string, { question: number; feeGears: FeeGears }>();

/**
 * Asks for the chain's fee levels and stores them, from where every form reads them. An answer that a later question's
 * has overtaken gives way to it.
 */
export async function fetchFeeGears(chainType: ChainType, chainId: ChainId): Promise<FeeGears> {
  questions += 1;
  const question = questions;
  const feeGears = await feeGearsHub.getFeeGears(chainType, chainId);
  const chain = `${chainType} ${chainId}`;
  const known = latest.get(chain);
  if (known && known.question > question) return known.feeGears;
  latest.set(chain, { question, feeGears });
  updateFeeGears(feeGears, chainType, chainId);
  return feeGears;
}
