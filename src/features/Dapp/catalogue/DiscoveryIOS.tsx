/*
 * Lays out the home of the DApp browser for iOS: banners, search bar, and a board each for recent
 * and starred DApps. The lists and the pull to refresh come from useDiscovery, while a flag and
 * the locale from the store settle which banners are shown.
 */
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { WCEntry } from '@/features/Common/walletConnect/WCEntry';
import { t } from '@/i18n/translate';
import { selectLocale } from '@/store/deviceSelectors';
import { selectIsInReview } from '@/store/reviewFlag';
import { color, StyleSheet } from '@/ui/style';
import { DappBoard } from './DappBoard';
import { DiscoveryBanner } from './DiscoveryBanner';
import { DiscoverySearchBar } from './DiscoverySearchBar';
import { getFixedBanner } from './fixedBanner';
import { openRecentDapps, openStarDapps, useDiscovery } from './useDiscovery';

export function DiscoveryIOS() {
  const { banners, recentDapps, starDapps, pull } = useDiscovery();
  const isInReview = useSelector(selectIsInReview);
  const locale = useSelector(selectLocale);
  // While the flag is set, the one fixed banner replaces the served ones instead of joining them,
  // so the list then has exactly one entry.
  const shownBanners = isInReview ? [getFixedBanner(locale)] : banners;

  // The recent board disappears with an empty list, while the starred one is drawn in any case.
  // WCEntry stands outside the ScrollView and does not move with the content.
  return (
    <View style={styles.page}>
      <ScrollView
        testID="discovery"
        showsVerticalScrollIndicator={false}
        refreshControl={<RefreshControl {...pull} />}
      >
        <DiscoveryBanner banners={shownBanners} />
        {shownBanners.length > 0 && <DiscoverySearchBar />}
        {recentDapps.length > 0 && (
          <DappBoard
            title={t('recent')}
            dapps={recentDapps}
            maxDisplayLength={4}
            loggerType="dapp_recent_used"
            onRightPress={openRecentDapps}
          />
        )}
        <DappBoard
          title={t('star_dapp')}
          dapps={starDapps}
          maxDisplayLength={8}
          displayTips
          loggerType="dapp_recent_used"
          onRightPress={openStarDapps}
        />
      </ScrollView>
      <WCEntry />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: color.t9 } });
