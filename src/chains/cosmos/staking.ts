import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_ATOM, ADDRESS_ATOM_TESTNET } from '@/base/constants';
import { BigNumber, type Numeric, toBN } from '@/base/math';
import { isAtom } from '@/chains/cosmos/format';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { updateAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { cosmosClient } from './client';

/** Brings what an account has staked up to date; a figure that the node doesn't tell stays as it was. */
export async function updateAssetInfo(
  address: string,
  { network, chainId }: Pick<NetworkRecord, 'network' | 'chainId'>,
): Promise<void> {
  const id = genAssetTokenId({
    chainId,
    chainType: chainTypes.COSMOS,
    walletAddress: address,
    tokenAddress: network === 'testnet' ? ADDRESS_ATOM_TESTNET : ADDRESS_ATOM,
  });
  const token = selectAssetTokenById(id);
  if (!token) return;
  const delegations = await cosmosClient.getDelegations(address).catch(() => token.delegations);
  const undelegations = await cosmosClient.getUnbondingDelegations(address).catch(() => token.undelegations);
  const rewards = await cosmosClient.getRewards(address).catch(() => token.rewards);
  dispatch(updateAssetToken({ id, delegations, undelegations, rewards }));
}

// Stored tokens hold the figures as the node gave them, or none at all.
const toList = <Item>(value: unknown) => (Array.isArray(value) ? (value as Item[]) : []);

const sum = (amounts: Numeric[]): number =>
  BigNumber.sum(0, ...amounts.map((amount) => toBN(amount ?? 0))).toNumber();

export const calcDelegations = (delegations: unknown = []): number =>
  sum(toList<{ balance?: { amount?: string } }>(delegations).map(({ balance }) => balance?.amount));

export const calcUndelegations = (undelegations: unknown): number =>
  sum(
    toList<{ entries?: unknown }>(undelegations).flatMap(({ entries }) =>
      toList<{ balance?: string }>(entries).map(({ balance }) => balance),
    ),
  );

const isOwnCoin = (denom?: string) => !denom || isAtom(denom);

/** Validators also pay out other coins, which have no place in an amount of ATOM. */
export const calcRewards = (rewards: unknown): number =>
  sum(
    toList<{ denom?: string; amount?: string }>(rewards)
      .filter(({ denom }) => isOwnCoin(denom))
      .map(({ amount }) => amount),
  );
