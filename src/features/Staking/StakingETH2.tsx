/*
 * Brings together the user's staked assets, orders and validators, with ways to stake, to read
 * more and to open the guide. Figures and orders come from the store, while the validators are
 * also held locally, because the store's summary has only part of them. Opening the page requests
 * the validators alone; pulling down fetches the summary first and then the validators. The lists
 * for orders and validators are passed on to their pages as navigation props.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, RefreshControl, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { INFSTONES_URL } from '@/base/buildConfig';
import { doNothing } from '@/base/errorReporter';
import { SettingItem } from '@/features/Common/SettingItem';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toHelpCategories, toPostView } from '@/services/support/pages';
import { updateETH2GuideVisited } from '@/store/localData/globalSetters';
import { eth2GuideVisitedState } from '@/store/localData/globalStates';
import type { RootState } from '@/store/state';
import { Image } from '@/ui/icon/Image';
import { SettingItemBorder } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { Guide } from './Guide';
import { AssetCard } from './kit/AssetCard';
import { Notification } from './kit/Notification';
import { screen } from './kit/screens';
import { pageStyles, rowStyle } from './pageStyles';
import { eth2StakingState, getStakingInfo, updateStakingInfo, updateValidators } from './stakingInfo';
import { getWithdrawalCredentials, stakingProviderClient } from './stakingProviderClient';
import {
  INFSTONES_WEBSITE_TITLE,
  OrderStatus,
  type StakingOrder,
  type StakingValidator,
  ValidatorStatus,
} from './stakingTypes';

const FAQ_CATEGORY = '4404334624793';

const openPurchase = () => {
  track('infstones$staking');
  NavigationService.navigate({ screen: 'NodeSelector' });
};

const openQuestions = () => {
  track('infstones$qa');
  toHelpCategories(FAQ_CATEGORY);
};

/**
 * The same address goes to analytics and to the page that is opened.
 */
const openProvider = () => {
  track('infstones$bottom', { url: INFSTONES_URL });
  toPostView(INFSTONES_URL, '');
};

/**
 * The next page receives the orders as they stand at the press, taken from the summary in the
 * store.
 */
const openOrders = (orders: StakingOrder[]) =>
  NavigationService.navigate({ screen: 'ETH2StakingOrders', passProps: { orders } });

/**
 * Called with the local list, which may hold more validators than the summary does.
 */
const openValidators = (validators: StakingValidator[]) =>
  NavigationService.navigate({ screen: 'ETH2StakingValidators', passProps: { validators } });

/** A summary holds only some of the validators, so all of them are kept here as well. */
function useValidators(known: StakingValidator[]) {
  // The summary's validators are just the starting value. Later changes of known do not reach this
  // state; it changes when refresh succeeds.
  const [validators, setValidators] = useState(known);
  // Keeping the function in a ref gives it the same identity on each render, so the effect below
  // runs on mount and not after every update. The first closure cannot go stale, as it uses
  // nothing from the render but the state setter, which React keeps stable.
  const refresh = useRef(async () => {
    // Read inside the function, so each refresh asks with the credentials of that moment.
    const filter = { withdrawalIds: getWithdrawalCredentials() };
    const answer = await stakingProviderClient.getValidatorsByWithdrawalCredential(filter);
    setValidators(answer);
    // The answer goes to the store as well as to the local state. If the request throws, neither
    // is touched.
    updateValidators(answer);
  }).current;
  useEffect(() => {
    // A failure on mount is silent, and the validators from the summary stay on show. The pull to
    // refresh calls the same function but handles the error itself.
    refresh().catch(doNothing);
  }, [refresh]);
  return { validators, refresh };
}

const Badge = ({ text, count }: { text: string; count: number }) => (
  <View style={styles.line}>
    <Text style={styles.badgeText}>{text}</Text>
    <View style={styles.badge}>
      <Text style={styles.badgeCount}>{count}</Text>
    </View>
  </View>
);

/**
 * Decides what the badge on the order row counts. With one order RESERVED, one DEPOSITED and one
 * in some other state, the badge shows 2.
 */
const isOpenOrder = ({ status }: StakingOrder) =>
  status === OrderStatus.RESERVED || status === OrderStatus.DEPOSITED;

function LandingPage() {
  const {
    assets,
    canStake,
    horn,
    orders,
    validators: known,
  } = useSelector((state: RootState) => eth2StakingState.get(state));
  const { validators, refresh } = useValidators(known);
  const [isRefreshing, setIsRefreshing] = useState(false);
  // Set to true from two places: the effect below on a first visit, and the link at the bottom of
  // the page at any time.
  const [isGuideOpen, setIsGuideOpen] = useState(false);
  const openOrderCount = orders.filter(isOpenOrder).length;
  // Counted from the local list, so the number can grow once the full answer replaces the
  // summary's validators.
  const waitingCount = validators.filter(({ status }) => status === ValidatorStatus.PENDING).length;

  // Opens the guide by itself on the first visit. The flag is stored on opening, not on closing,
  // so a user who leaves with the guide still open does not get it again next time.
  useEffect(() => {
    if (eth2GuideVisitedState.get()) return;
    setIsGuideOpen(true);
    updateETH2GuideVisited(true);
  }, []);

  // Serves the pull gesture. While it runs, the same flag turns the spinner and puts the asset
  // card into its loading state.
  const refreshAll = async () => {
    setIsRefreshing(true);
    try {
      // The order matters: the full list of validators is written after the summary, which has
      // only some of them. If the summary fails, the validators are not requested; if just the
      // validators fail, the new summary is kept.
      updateStakingInfo(await getStakingInfo());
      await refresh();
    } catch {
      // What is known stays.
    } finally {
      // Needed after a failure too, or the spinner and the card's placeholders would stay.
      setIsRefreshing(false);
    }
  };

  // The badges are guarded by a comparison with 0, not by the bare count: false renders nothing,
  // while a number 0 would be a child outside a Text, which React Native does not accept. The
  // notice is left out when it has no content.
  return (
    <ScrollView
      style={pageStyles.page}
      contentContainerStyle={pageStyles.content}
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={() => void refreshAll()} />}
    >
      <AssetCard
        {...assets}
        isLoading={isRefreshing}
        isDisableStaking={!canStake}
        onActionButtonPress={openPurchase}
      />
      {horn?.content ? (
        <Notification theme={color.stakingETH2} text={horn.content} icon={icon.horn} addr={horn.url} />
      ) : null}
      <View style={pageStyles.block}>
        <SettingItem
          testID="stakingOrders"
          thumb={icon.order}
          title={t('order')}
          extraAfter={openOrderCount > 0 && <Badge text={t('pending')} count={openOrderCount} />}
          onPress={() => openOrders(orders)}
          style={rowStyle}
        />
        <SettingItemBorder />
        <SettingItem
          testID="stakingValidators"
          thumb={icon.validator}
          title={t('validator')}
          extraAfter={waitingCount > 0 && <Badge text={t('wait_for_active')} count={waitingCount} />}
          onPress={() => openValidators(validators)}
          style={rowStyle}
        />
        <SettingItemBorder />
        <SettingItem
          thumb={icon.creditCard}
          title={t('renew')}
          hasArrow={false}
          extraAfter={<Text style={styles.badgeText}>{t('havent_public')}</Text>}
          style={rowStyle}
        />
      </View>
      <View style={pageStyles.block}>
        <SettingItem thumb={icon.questions} title={t('faq')} onPress={openQuestions} style={rowStyle} />
      </View>
      <View style={styles.bottom}>
        <Pressable accessibilityRole="link" hitSlop={10} onPress={openProvider} style={styles.line}>
          <Text style={pageStyles.text}>Powered by </Text>
          <Text style={styles.provider}>{INFSTONES_WEBSITE_TITLE}</Text>
        </Pressable>
        <View style={styles.separator} />
        <Pressable
          accessibilityRole="button"
          hitSlop={10}
          onPress={() => setIsGuideOpen(true)}
          style={styles.line}
        >
          <Text style={pageStyles.text}>{t('learn_more')}</Text>
          <Image source={icon.learnMore} style={styles.icon} />
        </Pressable>
      </View>
      <Guide isOpen={isGuideOpen} onClose={() => setIsGuideOpen(false)} />
    </ScrollView>
  );
}

/** The home of the user's staking. */
export const StakingETH2 = screen(LandingPage);

/**
 * The badge is 17 high and at least 17 wide, so a single digit sits in a circle; longer counts
 * stretch it sideways through the padding.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', flexShrink: 1 },
  badgeText: { flexShrink: 1, color: color.t13, fontSize: 13, lineHeight: 19, textAlign: 'right' },
  badge: {
    minWidth: 17,
    height: 17,
    marginLeft: 6,
    paddingHorizontal: 4,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#F67676',
  },
  badgeCount: { color: color.white, fontSize: 11, lineHeight: 15 },
  bottom: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', marginTop: 30 },
  provider: { color: color.t2, fontSize: 13, lineHeight: 19, fontWeight: '700' },
  separator: { width: size.pixel, height: 12, marginHorizontal: 12, backgroundColor: color.t6 },
  icon: { width: 16, height: 16, marginLeft: 4 },
});
