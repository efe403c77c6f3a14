import type { NavTarget } from '@/ui/navigation/navTarget';
import type { PurchasePlan } from '../stakingTypes';

/** Explains how validators are bought. */
export const PURCHASE_ARTICLE = '900006196343';

/** In ether. */
export const VALIDATOR_PRINCIPAL = 32;

export interface SpendingParams {
  validatorCount: number;
  /** For all validators, in ether. */
  principal: number;
  /** For each validator, in ether; this and what follows is missing while the provider offers no plan. */
  serviceCharge?: number;
  payingDays?: number;
  plan?: PurchasePlan;
}

export const toSpendingConfirm = (
  validatorCount: number,
  principal: number,
  plan: PurchasePlan | undefined,
): NavTarget => ({
  screen: 'SpendingConfirm',
  passProps: {
    validatorCount,
    principal,
    serviceCharge: plan?.price,
    payingDays: plan?.expiryDate,
    plan,
  },
});
