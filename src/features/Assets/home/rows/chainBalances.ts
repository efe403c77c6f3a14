import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { calcDelegations, calcRewards, calcUndelegations } from '@/chains/cosmos/staking';
import type { AssetTokenRecord } from '@/store/models/types';

/** An amount in base units; one that is missing or unreadable adds nothing. */
export function toAmount(value: unknown): BigNumber {
  const amount = toBN(value as Numeric);
  return amount.isFinite() ? amount : toBN(0);
}

export const hasAmount = (value: unknown): boolean => !toAmount(value).isZero();

/** What a Cosmos account has staked, in base units. */
export const getStaking = ({ delegations, undelegations, rewards }: AssetTokenRecord) => ({
  delegated: toAmount(calcDelegations(delegations)),
  undelegating: toAmount(calcUndelegations(undelegations)),
  rewards: toAmount(calcRewards(rewards)),
});

/** The sum as text; nothing while the first amount, on which the others rest, is unknown. */
export function sumFrom(base: unknown, ...others: unknown[]): string | undefined {
  if (base === undefined || base === null || base === '') return undefined;
  return others.reduce((sum: BigNumber, other) => sum.plus(toAmount(other)), toAmount(base)).toFixed();
}
