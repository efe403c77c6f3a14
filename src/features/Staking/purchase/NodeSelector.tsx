/*
 * Lets the user set how many validators to buy and shows what that costs and may earn. The count
 * is the state everything follows from: the counter changes it, the principal is worked out from
 * it in each render, and the simulated earnings are asked for anew after it changes. The rates,
 * the plans and the first earnings come from the store. The button below passes count, principal
 * and a plan on to the confirmation.
 */
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { doNothing } from '@/base/errorReporter';
import { type TextKey, t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { RootState } from '@/store/state';
import { Image } from '@/ui/icon/Image';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { Counter, type CounterError, CounterErrorCode } from '../kit/Counter';
import { Card, TextCardItem, WithDescCardItem } from '../kit/cards';
import { Header, NextStep } from '../kit/layout';
import { screenWithHelper } from '../kit/screens';
import { WithPopover } from '../kit/WithPopover';
import { pageStyles } from '../pageStyles';
import { eth2StakingState } from '../stakingInfo';
import { stakingProviderClient } from '../stakingProviderClient';
import { getValidatorUnit, type SimulatedEarn } from '../stakingTypes';
import { PURCHASE_ARTICLE, toSpendingConfirm, VALIDATOR_PRINCIPAL } from './purchaseRoutes';

/**
 * Also the count the page starts with, so the counter's default and the page's state agree from
 * the first render.
 */
const MIN_COUNT = 1;
const MAX_COUNT = 100;
/** The count may still change. */
const PAUSE_MS = 150;

/**
 * The Record type makes the compiler ask for a text as soon as a new error code is added.
 */
const limitTexts: Record<CounterErrorCode, TextKey> = {
  [CounterErrorCode.OUT_OF_MAX_LIMIT]: 'counter_max_limit_err',
  [CounterErrorCode.OUT_OF_MIN_LIMIT]: 'counter_min_limit_err',
};
/**
 * Kept outside the component, so the counter gets the same function in each render.
 */
const tellLimit = ({ code }: CounterError) => Toast.info(t(limitTexts[code]));

/** What that many validators may earn; starts with what is known of one. */
function useSimulation(count: number, known: SimulatedEarn[]): SimulatedEarn[] {
  // Read on the first render only; if known changes later, the earnings shown do not follow it.
  const [earnings, setEarnings] = useState(known);
  // Runs on mount too, so the earnings for one validator are asked for once the pause is over.
  // Until an answer comes, and also when the request fails, the earlier earnings stay on show.
  useEffect(() => {
    // Belongs to a single run of the effect, so the cleanup marks just the request of its own
    // count as outdated.
    let isOver = false;
    const ask = () =>
      stakingProviderClient.getSimulatedEarn(count).then((answer) => {
        // Answers may come in another order than the questions. If the one for 2 arrives after the
        // user has gone on to 3, it is dropped here and can't overwrite the newer one.
        if (!isOver) setEarnings(answer);
      }, doNothing);
    // Tapping from 1 to 4 with less than 150 ms between the taps sends one request, for 4, because
    // each change clears the timer before it.
    const timer = setTimeout(ask, PAUSE_MS);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [count]);
  return earnings;
}

/**
 * One row per period: the days on the left with the ether and its price below them, and the income
 * on the right.
 */
const Earning = ({ days, price, eth, income }: SimulatedEarn) => (
  <WithDescCardItem
    leftDesc
    left={<Text style={styles.period}>{`${days} ${t('days')}`}</Text>}
    right={<Text style={styles.income}>{`+${income} ETH`}</Text>}
    desc={
      <>
        <Text style={pageStyles.text}>{`${eth} ETH`}</Text>
        <Text style={pageStyles.text}>{`≈${price}`}</Text>
      </>
    }
  />
);

function SelectorPage() {
  const { apy, simulatedEarns, purchasePlans } = useSelector((state: RootState) =>
    eth2StakingState.get(state),
  );
  const [count, setCount] = useState(MIN_COUNT);
  // Folding only hides the list. The earnings are asked for either way, so they are usually there
  // when it opens.
  const [isUnfolded, setIsUnfolded] = useState(false);
  const earnings = useSimulation(count, simulatedEarns);
  // Derived and not kept in state, so it can't drift away from the count.
  const principal = VALIDATOR_PRINCIPAL * count;

  const next = () => {
    track('infstones_staking_choice$next', { amount: count });
    // No plan is chosen on this page; the first one of the list goes along, and it is undefined
    // when the list is empty.
    NavigationService.navigate(toSpendingConfirm(count, principal, purchasePlans[0]));
  };

  // The days serve as the key of an earning, so two earnings must not share the same number of
  // days. The button stands outside the scroll view and so stays in sight while the page scrolls.
  return (
    <>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={pageStyles.page}
        contentContainerStyle={pageStyles.content}
      >
        <Header
          title={t('select_validator_node_count')}
          subTitle={t('running_validator_node_count')}
          progress={{ stage: 1, total: 3, color: color.stakingETH2 }}
        />
        <Card>
          <Counter
            min={MIN_COUNT}
            max={MAX_COUNT}
            defaultValue={MIN_COUNT}
            unit={getValidatorUnit(count)}
            accessibilityLabel={t('select_validator_node_count')}
            onChange={setCount}
            onError={tellLimit}
          />
          <TextCardItem text={t('need_ETH_count')} value={`${principal} ETH`} />
        </Card>

        <View style={styles.line}>
          <WithPopover content={t('eth2_earn_desc')}>
            <Text style={pageStyles.text}>{t('eth2_apy')}</Text>
            <Image source={icon.warningGray} style={styles.info} />
          </WithPopover>
        </View>
        <Card>
          <TextCardItem
            text={t('current_network_earning_rate')}
            value={apy.currentNetworkEarningRate}
            style={styles.rate}
          />
          <TextCardItem
            text={t('infStones_expect_earning_rate')}
            value={apy.infStonesExpectEarningRate}
            style={styles.rate}
          />
        </Card>

        <Pressable
          accessibilityRole="button"
          aria-expanded={isUnfolded}
          testID="simulation"
          hitSlop={8}
          onPress={() => setIsUnfolded(!isUnfolded)}
          style={styles.line}
        >
          <Text style={[pageStyles.text, styles.shrink]}>
            {t('simulate_earning')}
            <Text style={styles.small}>{` | ${t('simulate_earning_desc')}`}</Text>
          </Text>
          <Image source={icon.arrowDownGray} style={[styles.info, isUnfolded && styles.turned]} />
        </Pressable>
        {isUnfolded && (
          <Card hasPadding={false} style={styles.earnings}>
            {earnings.map((earning) => (
              <Earning key={earning.days} {...earning} />
            ))}
          </Card>
        )}
      </ScrollView>
      <NextStep onPress={next}>{t('next')}</NextStep>
    </>
  );
}

/** Where the user says how many validators to buy. */
export const NodeSelector = screenWithHelper({ addr: PURCHASE_ARTICLE })(SelectorPage);

/**
 * The arrow picture points down; turned by 180 degrees it points up while the list is open.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', marginBottom: 8 },
  info: { width: 14, height: 14, marginLeft: 4 },
  shrink: { flexShrink: 1 },
  turned: { transform: [{ rotate: '180deg' }] },
  rate: { color: color.t13 },
  small: { fontSize: 11 },
  earnings: { paddingVertical: 18, paddingHorizontal: 20 },
  period: { color: color.t2, fontSize: 15, lineHeight: 21 },
  income: { color: color.stakingETH2, fontSize: 15, lineHeight: 21, fontWeight: '700' },
});
