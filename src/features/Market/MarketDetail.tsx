/*
 * Shows one token or pair with its price, key figures, chart and the other pairs it is traded in,
 * either as a full screen or as a modal sheet. The page resolves its parameters to a pair through
 * a hook and mounts the details only once there is one. The details then load the chart, the
 * related pairs and the price together, on a timer as well as on a pull. A finger on the chart
 * selects a point, whose values replace the daily figures. Opening a related pair differs between
 * screen and sheet, so each passes in its own way of doing it.
 */
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { dateLib } from '@/base/date';
import { toBN } from '@/base/math';
import { LoadFailed } from '@/features/Common/LoadFailed';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { perOpening } from '@/features/sheets/shared/sheetExit';
import { type TextKey, t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { KLinePoint } from '@/services/api/market';
import { PeriodicTask } from '@/services/tasks/tasks';
import { Image, LottieLoading, Toast } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal, withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { formatChange, formatLocaleMoney, formatPrice, getChangeColor } from './formatMarket';
import { MarketChart } from './MarketChart';
import { PairName, PairRow } from './PairRow';
import { useMoneyFormat } from './QuotationRowFrame';
import type { QuotationRow } from './quotationRow';
import { useKLine } from './useKLine';
import { type MarketDetailParams, useMarketPair } from './useMarketPair';
import { WatchlistStar } from './WatchlistStar';

/**
 * In milliseconds, so one minute between polls.
 */
const POLL_INTERVAL = 60_000;

/**
 * The id is missing until the pair is known, while the title and the close button already work.
 */
const Header = ({ title, id }: { title: string; id?: string }) => (
  <View style={styles.header}>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('close')}
      testID="closeMarketDetail"
      onPress={() => NavigationService.pop()}
      style={size.touch}
    >
      <Image source={icon.close} />
    </Pressable>
    <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
      {title}
    </Text>
    <WatchlistStar
      id={id}
      event="market_quotation_detail$collect"
      onUnstar={() => Toast.info(t('unstar_dapp'))}
    />
  </View>
);

/**
 * A pair without a market gets the general label, and a price that is no finite number shows as
 * '-' instead of being formatted. The full name takes no space when there is none.
 */
const Price = ({ pair }: { pair: QuotationRow }) => (
  <View style={styles.price}>
    <View style={styles.names}>
      <View style={styles.nameLine}>
        <PairName pair={pair} />
        <Text numberOfLines={1} style={styles.market}>
          {pair.market || t('globe')}
        </Text>
      </View>
      {pair.fullname ? (
        <Text numberOfLines={1} style={styles.fullname}>
          {pair.fullname}
        </Text>
      ) : null}
    </View>
    <View style={styles.amounts}>
      <Text testID="detailPrice" numberOfLines={1} style={styles.amount}>
        {toBN(pair.price).isFinite() ? formatPrice(pair.price) : '-'}
      </Text>
      <Text style={[styles.change, { color: getChangeColor(pair.change) }]}>{formatChange(pair.change)}</Text>
    </View>
  </View>
);

/**
 * The label serves both as the translation key and as part of the test id, as in
 * 'figure-market_cap', so renaming a key changes the id too.
 */
const Figure = ({ label, value }: { label: TextKey; value: string }) => (
  <View style={styles.figure}>
    <Text numberOfLines={1} style={styles.label}>
      {t(label)}
    </Text>
    <Text numberOfLines={1} adjustsFontSizeToFit testID={`figure-${label}`} style={styles.value}>
      {value}
    </Text>
  </View>
);

/** Of the last 24 hours, or of the point that a finger touches. */
function Figures({ pair, point }: { pair: QuotationRow; point?: KLinePoint }) {
  // A touched point takes over the whole block. With a tokenOut the pair is priced by the point's
  // close, without one by its USD value.
  if (point) {
    return (
      <View style={styles.figures}>
        <Figure label="time" value={dateLib(point.timestamp).format('YYYY-MM-DD HH:mm')} />
        <Figure label="price" value={formatPrice(pair.tokenOut ? point.close : point.USD)} />
        <Figure label="last_24h_exchange" value={formatLocaleMoney(point.volume)} />
      </View>
    );
  }
  // A rank of 3 puts '#3' and three spaces before the market cap; without a rank the cap stands
  // alone.
  const rank = pair.rank ? `#${pair.rank}   ` : '';
  return (
    <View style={styles.figures}>
      <Figure label="last_24h_change" value={formatChange(pair.change)} />
      <Figure label="last_24h_exchange" value={`${formatLocaleMoney(pair.bv)} ${pair.tokenIn}`} />
      <Figure label="market_cap" value={`${rank}${formatLocaleMoney(pair.cap, true, true)}`} />
      <Figure label="last_24h_exchange_currency" value={formatLocaleMoney(pair.qv, true, true)} />
    </View>
  );
}

/**
 * Narrows the hook's result: here the pair is required, and failure and retry are left to the
 * page. The hooks below can therefore rely on an id.
 */
interface DetailProps extends Omit<ReturnType<typeof useMarketPair>, 'pair' | 'hasFailed' | 'retry'> {
  pair: QuotationRow;
  onOpen: (pair: QuotationRow) => void;
}

function Detail({ pair, relatedPairs, loadRelatedPairs, loadPrice, onOpen }: DetailProps) {
  useMoneyFormat();
  const { id } = pair;
  const chart = useKLine(id);
  const { load, interval } = chart;
  const [isRefreshing, setIsRefreshing] = useState(false);
  // An index into the chart's points, not the point itself. After a reload it picks from the new
  // points, and if it is out of range the daily figures show again.
  const [selected, setSelected] = useState<number>();
  const paddingBottom = useBottomInset();

  // The void matters, since React would take a returned promise for a cleanup function.
  useEffect(() => void loadRelatedPairs(), [loadRelatedPairs]);
  // The task is replaced whenever the pair, the interval or a loader changes, so a poll reloads
  // the interval now chosen and not an old one. The loaders need a stable identity, or each render
  // would start a new task. The cleanup removes the old task, so two never run side by side.
  useEffect(() => {
    const refresh = () => {
      track('market_detail$refresh', { symbol: id });
      return Promise.all([load(interval, true), loadRelatedPairs(), loadPrice()]);
    };
    const poll = new PeriodicTask(refresh, null, POLL_INTERVAL, true);
    return () => poll.remove();
  }, [id, interval, load, loadRelatedPairs, loadPrice]);

  // Does the work of a poll but shows the spinner, which stays until the slowest of the three
  // loads is done. Unlike the poll, it doesn't pass true to the chart's load.
  const pull = async () => {
    setIsRefreshing(true);
    track('market_detail$refresh', { symbol: id });
    await Promise.all([load(interval), loadRelatedPairs(), loadPrice()]);
    setIsRefreshing(false);
  };
  return (
    <ScrollView
      testID="marketDetail"
      refreshControl={
        <RefreshControl
          refreshing={isRefreshing}
          onRefresh={() => void pull()}
          title={`${t('today')} ${dateLib(chart.updatedAt).format('HH:mm')}`}
        />
      }
      contentContainerStyle={{ paddingBottom }}
      style={styles.page}
    >
      <Price pair={pair} />
      <Figures pair={pair} point={selected === undefined ? undefined : chart.points[selected]} />
      <MarketChart chart={chart} onSelect={setSelected} />
      {relatedPairs.length > 0 && <Text style={styles.section}>{t('other_market_pairs')}</Text>}
      {relatedPairs.map((row) => (
        <PairRow key={row.id} pair={row} marketStyle={styles.related} onPress={onOpen} />
      ))}
    </ScrollView>
  );
}

interface Props extends MarketDetailParams {
  onOpen: (pair: QuotationRow) => void;
}

function Page({ onOpen, ...params }: Props) {
  // What remains in loads is just what the details need.
  const { pair, hasFailed, retry, ...loads } = useMarketPair(params);
  const { top } = useSafeAreaInsets();
  // Exactly one of three bodies shows. A known pair wins over a failure, so a later failed load
  // doesn't take the details away; without a pair it is either the retry view or the loading
  // animation. The title falls back from the pair's token to the symbol in the parameters and then
  // to an empty text.
  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <Header title={pair?.tokenIn ?? params.symbol ?? ''} id={pair?.id} />
      {pair && <Detail pair={pair} {...loads} onOpen={onOpen} />}
      {!pair && hasFailed && <LoadFailed onRetry={retry} />}
      {!pair && !hasFailed && (
        <View style={styles.loading}>
          <LottieLoading />
        </View>
      )}
    </View>
  );
}

/**
 * Passes the whole row as a parameter, so the sheet has a pair to start from.
 */
const openSheet = (pair: QuotationRow) =>
  NavigationService.navigate(withModalName('MarketDetailModal', { pair }));

const MarketDetailScreen = (params: MarketDetailParams) => (
  <Page
    {...params}
    onOpen={(pair) => {
      // The screen leaves before the sheet opens. In the other order the pop would meet the sheet
      // that was just opened.
      NavigationService.pop();
      openSheet(pair);
    }}
  />
);
MarketDetailScreen.navigationOptions = { headerShown: false };

/** A token or pair of the market: its prices over time, and where else it is traded. */
export const MarketDetail = withScreenComponent(MarketDetailScreen);

// Another pair takes the place of the one in the open sheet.
const Sheet = perOpening(({ route }: { route?: { params?: MarketDetailParams } }) => (
  <Page {...route?.params} onOpen={openSheet} />
));

/**
 * Object.assign adds the options to the sheet component itself and returns that same component for
 * wrapping.
 */
export const MarketDetailModal = withModal(
  Object.assign(Sheet, { navigationOptions: { title: 'market detail', headerShown: false } }),
  { disableGestureOffsetInFullScreen: true },
);

/**
 * Each figure is half the width, so the four daily figures and the three of a touched point both
 * fill two rows, and the chart below doesn't move when a finger touches it.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  header: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 5,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  title: { flexShrink: 1, color: color.t2, fontSize: 17, lineHeight: 25, fontWeight: '500' },
  price: { flexDirection: 'row', paddingHorizontal: 15, paddingTop: 14 },
  names: { flex: 1, marginRight: 10 },
  nameLine: { flexDirection: 'row', alignItems: 'baseline' },
  market: { flexShrink: 1, marginLeft: 6, color: color.t4, fontSize: 12, lineHeight: 17 },
  fullname: { marginTop: 2, color: color.t4, fontSize: 13, lineHeight: 18 },
  amounts: { alignItems: 'flex-end' },
  amount: { color: color.t2, fontSize: 22, lineHeight: 28, fontWeight: '600' },
  change: { fontSize: 14, lineHeight: 20, fontWeight: '500' },
  figures: { flexDirection: 'row', flexWrap: 'wrap', minHeight: 100, paddingHorizontal: 15, paddingTop: 8 },
  figure: { width: '50%', paddingRight: 10, paddingVertical: 5 },
  label: { color: color.t4, fontSize: 12, lineHeight: 17 },
  value: { color: color.t2, fontSize: 14, lineHeight: 20 },
  section: {
    paddingHorizontal: 15,
    paddingTop: 18,
    paddingBottom: 6,
    color: color.t2,
    fontSize: 15,
    lineHeight: 21,
    fontWeight: '500',
  },
  related: { color: color.main },
});
