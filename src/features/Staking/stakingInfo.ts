/*
 * Gathers the provider's staking data into one record and keeps that record in local storage and
 * Redux. getStakingInfo only builds the record; storing it takes a call of updateStakingInfo. The
 * orders and validators screens replace their own part after a pull.
 */
import { type Numeric, toBN } from '@/base/math';
import { t } from '@/i18n/translate';
import { makeLocalData, makeSyncRedux } from '@/store/localData/localData';
import {
  getWithdrawalCredentials,
  type ProviderPlan,
  stakingProviderClient,
  toFixed,
} from './stakingProviderClient';
import {
  type PurchasePlan,
  type StakingInfo,
  type StakingOrder,
  type StakingValidator,
  ValidatorStatus,
} from './stakingTypes';

/**
 * Until data arrives staking counts as closed: canStake is false and closeStakeServer true. The
 * "~" is the same mark that toPercent gives for a rate it can't read.
 */
export const eth2StakingDb = makeLocalData<StakingInfo>({
  key: 'eth2StakingSWRCache',
  default: {
    assets: { currentAsset: 0, income: 0, targetIncomeRate: 0 },
    orders: [],
    purchasePlans: [],
    validators: [],
    simulatedEarns: [],
    apy: { infStonesExpectEarningRate: '~', currentNetworkEarningRate: '~', eth2StakingRate: '~' },
    horn: { content: '', url: '', closeStakeServer: true },
    canStake: false,
  },
});
export const eth2StakingState = makeSyncRedux(eth2StakingDb);

export const updateStakingInfo = (info: StakingInfo): boolean => eth2StakingState.set(info);

/**
 * The state is replaced as a whole, so the current one is spread in first; without that the other
 * parts would be lost.
 */
export const updateValidators = (validators: StakingValidator[]): boolean =>
  eth2StakingState.set({ ...eth2StakingState.get(), validators });

export const updateOrders = (orders: StakingOrder[]): boolean =>
  eth2StakingState.set({ ...eth2StakingState.get(), orders });

/**
 * Keeps all digits but drops trailing zeros: '4.50' gives "4.5%" and '5.209' stays "5.209%".
 */
const toPercent = (rate: Numeric) => {
  const number = toBN(rate);
  return number.isFinite() ? `${number.toFixed()}%` : '~';
};

const toPurchasePlan = (plan: ProviderPlan): PurchasePlan => ({
  planName: plan.title,
  price: toFixed(plan.unitPrice),
  priceDesc: t('equivalent_$price', { price: plan.dollarPrice }),
  source: plan.source,
  ethPrice: toFixed(plan.ethPrice),
  expiryDate: plan.payingDays,
});

/** All that the provider tells; of the validators those that wait for their deposit. */
export async function getStakingInfo(): Promise<StakingInfo> {
  // The requests run side by side, and one failure rejects the whole, so a half-filled summary
  // can't replace a stored one.
  const [balance, rates, profile, simulatedEarns, orders, validators] = await Promise.all([
    stakingProviderClient.getBalance(),
    stakingProviderClient.getAPY(),
    stakingProviderClient.getProfile(),
    stakingProviderClient.getSimulatedEarn(1),
    stakingProviderClient.getOrders(),
    stakingProviderClient.getValidatorsByWithdrawalCredential({
      withdrawalIds: getWithdrawalCredentials(),
      status: ValidatorStatus.RESERVED,
    }),
  ]);
  // Picks these three fields, so anything else the provider adds to horn isn't stored.
  const { content, url, closeStakeServer } = profile.horn;
  return {
    assets: {
      currentAsset: toFixed(balance.balances),
      income: toFixed(balance.earn),
      targetIncomeRate: toFixed(rates.globalAPY, 2),
    },
    apy: {
      infStonesExpectEarningRate: toPercent(rates.spAPY),
      currentNetworkEarningRate: toPercent(rates.globalAPY),
      eth2StakingRate: toPercent(rates.stakeRatio),
    },
    purchasePlans: profile.purchasePlans.filter(({ available }) => available === true).map(toPurchasePlan),
    canStake: profile.canStake,
    horn: { content, url, closeStakeServer },
    validators,
    orders,
    simulatedEarns,
  };
}
