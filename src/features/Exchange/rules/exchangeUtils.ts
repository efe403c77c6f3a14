/*
 * Gathers small helpers for the exchange: case-blind text comparison, lookups of network and
 * balance, error texts and gas prices. getNetwork works from the current wallet in the store,
 * while getTokenBalance uses the wallet it is given. Only getGasParams has to wait, since it
 * fetches the fee levels first.
 */
import type { ChainId } from '@/base/caip2';
import { findFastestGear } from '@/chains/fees/fastestGear';
import { getFeeGears } from '@/chains/fees/feeGears';
import type { PairToken } from '@/services/api/market';
import type { FeeGear, NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { getAssetBalanceBN } from '@/store/tokens/tokenSelectors';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';

type Owner = Pick<WalletRecord, 'chainType' | 'address' | 'networkConfig'>;

export type GasParams = Pick<FeeGear, 'maxFeePerGas' | 'maxPriorityFeePerGas'> | Pick<FeeGear, 'gasPrice'>;

export const upperCase = (text: string) => text.toUpperCase();
export const lowerCase = (text: string) => text.toLowerCase();
/**
 * Lets a checksummed address equal its lower-case form.
 */
export const helpCompareStr = (one: string, other: string) => upperCase(one) === upperCase(other);

/** The network of the current wallet. */
export const getNetwork = (): NetworkRecord => selectNetworkByWallet(selectCurrentWallet());

/** In whole units. */
export const getTokenBalance = (
  { contractAddress }: Pick<PairToken, 'contractAddress'>,
  wallet: Owner,
  chainId?: ChainId,
): string => getAssetBalanceBN(contractAddress, wallet, chainId).toFixed();

/**
 * The message can be of any type: 404 becomes '404', while an empty or missing one gives
 * undefined, so callers can supply their own text.
 */
export function handleDexServerErrMsg(error?: { message?: unknown } | null): string | undefined {
  return error?.message ? String(error.message) : undefined;
}

/** What the fastest fee level costs. */
export async function getGasParams(
  { chainType }: Pick<WalletRecord, 'chainType'>,
  chainId?: ChainId,
): Promise<GasParams> {
  const { gears } = await getFeeGears(chainType, chainId);
  const fastest = findFastestGear(gears);
  if (!fastest) throw new Error('no_fee_gears');
  const { maxFeePerGas, maxPriorityFeePerGas, gasPrice } = fastest;
  // The result holds one pricing scheme, never both: a missing or zero maxFeePerGas selects the
  // plain gas price.
  return maxFeePerGas ? { maxFeePerGas, maxPriorityFeePerGas } : { gasPrice };
}
