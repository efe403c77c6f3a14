import { useEffect, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { doNothing } from '@/base/errorReporter';
import { withTimeout } from '@/base/withTimeout';
import { LoadFailed } from '@/features/Common/LoadFailed';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { AssetsQuery } from '@/services/api/market';
import { PeriodicTask } from '@/services/tasks/tasks';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { useCurrentWallet } from '@/store/storeHooks';
import { Image, Loading, Placeholder } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { getMarketCapParams, PAGE_SIZE, type Sorting } from './marketLists';
import { PairRow } from './PairRow';
import { getMarkets } from './pairQueries';
import { QuotationList } from './QuotationList';
import { TokenRow } from './TokenRow';
import { type MarketList, useMarketLists } from './useMarketLists';

const tokenColumns = [
  { title: 'market_cap', sortKey: 'market_cap_usd' },
  { title: 'price', sortKey: 'price' },
  { title: 'applies', sortKey: 'change' },
] as const;

const pairColumns = [
  { title: 'deal_volume', sortKey: 'volume' },
  { title: 'price', sortKey: 'price' },
  { title: 'applies', sortKey: 'change' },
] as const;

const LONGEST_REFRESH = 2000;
const WATCHLIST_INTERVAL = 20_000;

interface TokenListProps {
  name: 'marketcap' | 'defi';
  list: MarketList<AssetsQuery>;
}

function TokenList({ name, list: { rows, updatedAt, hasFailed, load } }: TokenListProps) {
  const isOffline = useSelector(selectIsOffline);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const refresh = async ({ sortKey, sortType }: Sorting) => {
    setIsRefreshing(true);
    const key = sortType === 'normal' ? undefined : sortKey;
    const query = getMarketCapParams(key, sortType, 0, rows.length || PAGE_SIZE);
    await withTimeout(() => load(true, query), LONGEST_REFRESH).catch(doNothing);
    setIsRefreshing(false);
  };
  return (
    <QuotationList
      name={name}
      rows={rows}
      updatedAt={updatedAt}
      isRefreshing={isRefreshing}
      onRefresh={(sorting) => void refresh(sorting)}
      columns={tokenColumns}
      Row={TokenRow}
      emptyElement={
        hasFailed || isOffline ? (
          <LoadFailed onRetry={() => void load(true)} />
        ) : (
          <Placeholder type="NoData" />
        )
      }
    />
  );
}

function openSearch(): void {
  NavigationService.navigate({ screen: 'PairsAdd' });
  track('market_quotation_watchlist$add', { to: 'market_quotation_search' });
}

const AddArea = () => (
  <Pressable
    accessibilityRole="button"
    testID="addToWatchlist"
    onPress={openSearch}
    style={({ pressed }) => [styles.add, pressed && styles.pressed]}
  >
    <Image source={icon.addPair} style={styles.addPicture} />
    <Text style={styles.addText}>{t('add')}</Text>
  </Pressable>
);

function WatchlistList({ list: { load, ...list } }: { list: MarketList }) {
  useEffect(() => {
    const poll = new PeriodicTask(() => load(false), null, WATCHLIST_INTERVAL, true);
    return () => poll.remove();
  }, [load]);
  return (
    <QuotationList
      name="watchlist"
      {...list}
      onRefresh={() => void load(true)}
      columns={pairColumns}
      Row={PairRow}
      emptyElement={<AddArea />}
    />
  );
}

interface MarketListTabsProps {
  index: number;
  onSelect: (index: number) => void;
}

const MarketListTabs = ({ index, onSelect }: MarketListTabsProps) => (
  <ScrollView
    horizontal
    role="tablist"
    showsHorizontalScrollIndicator={false}
    contentContainerStyle={styles.tabs}
    style={styles.strip}
  >
    {getMarkets().map(({ id, name }, position) => (
      <Pressable
        key={id}
        role="tab"
        aria-selected={position === index}
        testID={`market-${id}`}
        onPress={() => onSelect(position)}
        style={styles.tab}
      >
        <Text style={[styles.tabText, position === index && styles.selected]}>{name}</Text>
        {position === index && <View style={styles.underline} />}
      </Pressable>
    ))}
  </ScrollView>
);

function Quotations() {
  const { watchlist, marketCap, deFi, isStarting, hasWatchlist } = useMarketLists();
  const [marketIndex, setMarketIndex] = useState(hasWatchlist ? 0 : 1);
  const lists = [
    { load: watchlist.load, element: <WatchlistList list={watchlist} /> },
    { load: marketCap.load, element: <TokenList key="marketcap" name="marketcap" list={marketCap} /> },
    { load: deFi.load, element: <TokenList key="defi" name="defi" list={deFi} /> },
  ];
  const select = (index: number) => {
    setMarketIndex(index);
    void lists[index]?.load(true);
  };
  return (
    <View style={styles.page}>
      <MarketListTabs index={marketIndex} onSelect={select} />
      {isStarting ? (
        <View style={styles.loading}>
          <Loading size="large" accessibilityLabel={t('loading')} />
        </View>
      ) : (
        lists[marketIndex]?.element
      )}
    </View>
  );
}

/** The lists of the market: what the user watches, the largest tokens and those of DeFi. */
export const QuotationView = () => (useCurrentWallet() ? <Quotations /> : null);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  strip: { height: 40, flexGrow: 0, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  tabs: { gap: 20, paddingHorizontal: 15 },
  tab: { height: 40, justifyContent: 'center', alignItems: 'center' },
  tabText: { color: color.t4, fontSize: 14, lineHeight: 20 },
  selected: { color: color.t2, fontWeight: '600' },
  underline: {
    position: 'absolute',
    bottom: 0,
    width: 16,
    height: 2,
    borderRadius: 1,
    backgroundColor: color.main,
  },
  add: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 60 },
  pressed: { opacity: 0.5 },
  addPicture: { width: 60, height: 60 },
  addText: { marginTop: 10, color: color.main, fontSize: 15, lineHeight: 21 },
});
