/*
 * Lets the user pick one of the provider's plans and go on to the confirmation with it. The radio
 * group numbers its buttons from 0 in the order of the plans, and the page keeps that number as an
 * index into the same list. The buttons are not touchable as a whole; the mark inside each card
 * does the choosing through the state it is handed.
 */
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color } from '@/ui/style';
import { Header, NextStep } from '../kit/layout';
import { RadioButton, RadioGroup } from '../kit/RadioGroup';
import { screenWithHelper } from '../kit/screens';
import { pageStyles } from '../pageStyles';
import type { PurchasePlan as Plan } from '../stakingTypes';
import { PurchasePlan } from './PurchasePlan';
import { PURCHASE_ARTICLE, toSpendingConfirm } from './purchaseRoutes';

interface Props {
  /** What is staked, in ether. */
  totalPrice: number;
  validatorCount: number;
  purchasePlans: Plan[];
}

/**
 * The empty default lets the page be drawn without plans; the button below is then disabled.
 */
function ProgramPage({ totalPrice, validatorCount, purchasePlans = [] }: Props) {
  // Starts at 0 like the group, which reports nothing until a press, so both must begin with the
  // same plan.
  const [chosen, setChosen] = useState(0);
  const next = () => {
    // A press on the second plan reports 1, so this takes purchasePlans[1]. With an empty list it
    // is undefined, hence the ?. in the next line.
    const plan = purchasePlans[chosen];
    track('infstones_staking_plan$next', { type: plan?.planName });
    NavigationService.navigate(toSpendingConfirm(validatorCount, totalPrice, plan));
  };
  return (
    <>
      <ScrollView style={pageStyles.page} contentContainerStyle={pageStyles.content}>
        <Header
          title={t('purchase_program')}
          progress={{ stage: 2, total: 4, color: color.stakingETH2 }}
          subTitle={t('infStones_service_provider_desc')}
        />
        <RadioGroup onChange={(value) => setChosen(Number(value))}>
          {purchasePlans.map((plan) => (
            <RadioButton
              key={plan.planName}
              renderComponent={(state) => <PurchasePlan {...state} {...plan} />}
            />
          ))}
        </RadioGroup>
      </ScrollView>
      <NextStep disabled={purchasePlans.length === 0} onPress={next}>
        {t('next')}
      </NextStep>
    </>
  );
}

/** Lets the user choose for how long the provider is paid. */
export const PurchaseProgram = screenWithHelper({ addr: PURCHASE_ARTICLE })(ProgramPage);
