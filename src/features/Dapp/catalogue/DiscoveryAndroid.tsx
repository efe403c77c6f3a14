/*
 * Lays out the home of the DApp browser for Android as one scrolling page: banners, search bar,
 * the starred or recent DApps, then the recommended ones and the categories. The banners and the
 * user's own lists come from useDiscovery, the catalogue from store selectors. Two rows of tabs
 * keep their choice in local state: one picks the list to show, the other the chain that is passed
 * down to the catalogue sections. The scroll offset decides whether the search bar lies in the
 * page or floats above it.
 */
import { useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Pressable,
  ScrollView,
  Text,
  View,
} from 'react-native';
import { useSelector } from 'react-redux';
import { chainTypes } from '@/base/chainTypes';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { WCEntry } from '@/features/Common/walletConnect/WCEntry';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectAllDapps, selectCategorys, selectRecommendDapps } from '@/store/dapps/dappSelectors';
import { color, StyleSheet, size } from '@/ui/style';
import { AllLink, DappCategorySections, RecommendDappsSection } from './DappCategories';
import { RecentDappsPanel, StarDappsPanel } from './DappPanels';
import { DiscoveryBanner } from './DiscoveryBanner';
import { Footer } from './DiscoveryFooter';
import { DiscoverySearchBar } from './DiscoverySearchBar';
import { openRecentDapps, openStarDapps, useDiscovery } from './useDiscovery';

/** Scrolled further, in points, the search bar stays at the top. */
const BANNER_END = 135;

interface Tab {
  key: string;
  title: string;
}

/**
 * A function and not a constant, so that the titles are translated at each render instead of once,
 * when the module loads. The chain titles below are fixed text and need no such care.
 */
const getListTabs = (): Tab[] => [
  { key: 'STAR', title: t('star_dapp') },
  { key: 'RECENT', title: t('recent') },
];

const CHAIN_TABS: Tab[] = [
  { key: chainTypes.ETHEREUM, title: 'ETH' },
  { key: chainTypes.EOS, title: 'EOS' },
  { key: chainTypes.TRON, title: 'TRON' },
];

interface TabsProps {
  tabs: Tab[];
  selected: string;
  onSelect: (key: string) => void;
}

/**
 * Keeps no choice of its own: a touch only reports the key, and the mark moves when the parent
 * passes that key back as `selected`. A `selected` that matches no key leaves all tabs unmarked.
 */
const Tabs = ({ tabs, selected, onSelect }: TabsProps) => (
  <View accessibilityRole="tablist" style={styles.tabs}>
    {tabs.map(({ key, title }) => (
      <Pressable
        key={key}
        role="tab"
        aria-selected={key === selected}
        testID={`tab-${key}`}
        hitSlop={20}
        onPress={() => onSelect(key)}
        style={[styles.tab, key === selected && styles.selectedTab]}
      >
        <Text numberOfLines={1} style={[styles.tabText, key === selected && styles.selectedText]}>
          {title}
        </Text>
      </Pressable>
    ))}
  </View>
);

const Band = () => <View style={styles.band} />;

export function DiscoveryAndroid() {
  const { banners, recentDapps, starDapps, pull } = useDiscovery();
  const allDapps = useSelector(selectAllDapps);
  const recommendDapps = useSelector(selectRecommendDapps);
  const categorys = useSelector(selectCategorys);
  const [isBannerScrolled, setIsBannerScrolled] = useState(false);
  const [currentTab, setCurrentTab] = useState('STAR');
  const [currentChainType, setCurrentChainType] = useState<string>(chainTypes.ETHEREUM);

  // With banners, the bar is still in the page at an offset of 135 and floats at 136. Without them
  // it floats from the start, whatever the offset.
  const isFloating = isBannerScrolled || banners.length === 0;
  const isStarTab = currentTab === 'STAR';
  // Follows the tab, and with it the link to the full list, which is left out while there is
  // nothing to list.
  const listed = isStarTab ? starDapps : recentDapps;

  // A touch on the tab that is already selected is reported too, as nothing compares it with the
  // last one.
  const selectList = (tab: string) => {
    setCurrentTab(tab);
    track('browser_dapp_switch$tab', { tab });
  };
  const selectChain = (chainType: string) => {
    setCurrentChainType(chainType);
    track('browser_dapp_switch$chain', { chainType });
  };
  // Scrolling calls this often, but the state is a plain boolean: as long as the offset stays on
  // one side of the edge, React gets an equal value and has nothing new to draw.
  const handleScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
    setIsBannerScrolled(nativeEvent.contentOffset.y > BANNER_END);

  // At most one search bar exists at a time: while it floats, a spacer holds its place under the
  // banners. The floating one stands outside the ScrollView and after it, so it keeps still and is
  // drawn over the content. The two panels are different components, so changing the tab unmounts
  // the starred one, and its closed tip is open again on return.
  return (
    <View style={styles.page}>
      <ScrollView
        testID="discovery"
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={32}
        onScroll={handleScroll}
        refreshControl={<RefreshControl {...pull} />}
      >
        <DiscoveryBanner banners={banners} />
        {banners.length > 0 && (isFloating ? <View style={styles.barPlace} /> : <DiscoverySearchBar />)}
        <View style={styles.listHeader}>
          <Tabs tabs={getListTabs()} selected={currentTab} onSelect={selectList} />
          {listed.length > 0 && <AllLink onPress={isStarTab ? openStarDapps : openRecentDapps} />}
        </View>
        {isStarTab ? <StarDappsPanel dapps={starDapps} /> : <RecentDappsPanel dapps={recentDapps} />}
        <Band />
        <View style={styles.listHeader}>
          <Tabs tabs={CHAIN_TABS} selected={currentChainType} onSelect={selectChain} />
        </View>
        <RecommendDappsSection dapps={recommendDapps} chainType={currentChainType} />
        <DappCategorySections categorys={categorys} dapps={allDapps} chainType={currentChainType} />
        <Band />
        <Footer />
        <Band />
      </ScrollView>
      {isFloating && <DiscoverySearchBar isFloat />}
      <WCEntry />
    </View>
  );
}

/**
 * The 22 points of `barPlace` match what the inline search bar adds to the page: 40 of height,
 * less the 23 by which it climbs over the banner, plus 5 below. Change them together. The
 * transparent border of a tab keeps its text from shifting when the coloured one appears.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  // Of the bar that has moved to the top, or the page would jump.
  barPlace: { height: 22 },
  listHeader: { height: 50, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  tabs: { flex: 1, flexDirection: 'row' },
  tab: {
    height: 32,
    justifyContent: 'center',
    marginRight: 24,
    borderBottomWidth: 2,
    borderBottomColor: 'transparent',
  },
  selectedTab: { borderBottomColor: color.main },
  tabText: { color: color.t4, fontSize: 15, lineHeight: 21 },
  selectedText: { color: color.t2, fontWeight: '500' },
  band: {
    height: 10,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    backgroundColor: color.t9,
  },
});
