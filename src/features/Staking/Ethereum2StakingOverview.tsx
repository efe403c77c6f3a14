/*
 * Fetches the staking summary when the page opens and writes it to the store, from which the card
 * takes its figures. The card leads on to the staking page, and the two rows below it lead to a
 * help article and a category of DApps. The response is not kept in the component: only the
 * loading flag is local.
 */
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { chainTypes } from '@/base/chainTypes';
import { toFailureText } from '@/chains/failures/failureText';
import { SettingItem } from '@/features/Common/SettingItem';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toHelpCenter } from '@/services/support/pages';
import type { RootState } from '@/store/state';
import { SettingItemBorder } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { icon } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { AssetCard } from './kit/AssetCard';
import { Header } from './kit/layout';
import { screen } from './kit/screens';
import { pageStyles, rowStyle } from './pageStyles';
import { eth2StakingState, getStakingInfo, updateStakingInfo } from './stakingInfo';

const LEARN_ARTICLE = '900006159466';
const DAPP_CATEGORY = { chainType: chainTypes.ETHEREUM, title: 'ETH2', categoryId: 7 };

const openStaking = () => {
  track('eth2staking$card', { type: 'infStones' });
  NavigationService.navigate({ screen: 'StakingETH2' });
};

function OverviewPage() {
  const { assets } = useSelector((state: RootState) => eth2StakingState.get(state));
  // Starts as true because the effect runs after the first render; otherwise the old figures would
  // flash up before the placeholders.
  const [isLoading, setIsLoading] = useState(true);
  useEffect(() => {
    // The catch stands after the store update, so it covers a failure of either step with one
    // toast. The flag is cleared in both cases, and after a failed request the card shows what the
    // store already held.
    getStakingInfo()
      .then(updateStakingInfo)
      .catch((error) => Toast.warning(toFailureText(error)))
      .finally(() => setIsLoading(false));
  }, []);
  // isLoading follows the spread, so it wins over a field of that name in assets. The card gets
  // onPress but no onActionButtonPress, which makes the whole card the button and its arrow a mere
  // picture.
  return (
    <ScrollView style={pageStyles.page} contentContainerStyle={pageStyles.content}>
      <Header title={t('staking_overview_title')} />
      <AssetCard isThumb {...assets} isLoading={isLoading} onPress={openStaking} />
      <View style={pageStyles.block}>
        <SettingItem
          thumb={icon.learnMore}
          title={t('staking_overview_sub_title')}
          onPress={() => toHelpCenter('Etheruem 2.0', LEARN_ARTICLE)}
          style={rowStyle}
        />
        <SettingItemBorder />
        <SettingItem
          thumb={icon.globe}
          title="Eth2 DApps"
          onPress={() => NavigationService.navigate({ screen: 'DAppCategory', passProps: DAPP_CATEGORY })}
          style={rowStyle}
        />
      </View>
    </ScrollView>
  );
}

/** The way into staking: what the user has staked, and what there is to read about it. */
export const Ethereum2StakingOverview = screen(OverviewPage);
