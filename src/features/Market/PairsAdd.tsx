import { memo } from 'react';
import { FlatList, Keyboard, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { Loading, Placeholder, SearchInput } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { HighlightTouchable } from './HighlightTouchable';
import { PairName } from './PairRow';
import { getRowLayout, PriceText, rowStyles, useMoneyFormat } from './QuotationRowFrame';
import type { QuotationRow } from './quotationRow';
import { useMarketSearch } from './useMarketSearch';
import { WatchlistStar } from './WatchlistStar';

function openDetail(pair: QuotationRow): void {
  NavigationService.navigate(withModalName('MarketDetailModal', { pair }));
  track('market_quotation_detail', { from: 'search', symbol: pair.id });
}

const Result = memo(function Result({ pair }: { pair: QuotationRow }) {
  useMoneyFormat();
  return (
    <View style={[rowStyles.item, styles.row]}>
      <HighlightTouchable testID="marketResult" onPress={() => openDetail(pair)} style={styles.body}>
        <View style={styles.name}>
          <PairName pair={pair} />
          <Text numberOfLines={1} style={styles.market}>
            {pair.market || t('globe')}
          </Text>
        </View>
        <PriceText price={pair.price} />
      </HighlightTouchable>
      <WatchlistStar id={pair.id} event="market_quotation_search$collect" />
    </View>
  );
});

const leave = () => {
  Keyboard.dismiss();
  NavigationService.back();
};

function PairsAddScreen() {
  const { keyword, isSearching, results, type } = useMarketSearch();
  const { top } = useSafeAreaInsets();
  const paddingBottom = useBottomInset();
  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <SearchInput
        autoFocus
        testID="marketKeyword"
        value={keyword}
        placeholder={t('input_token_name')}
        cancelText={t('cancel')}
        onChangeText={(text) => void type(text)}
        onCancel={leave}
        containerStyle={styles.bar}
      />
      {isSearching ? (
        <View style={styles.loading}>
          <Loading accessibilityLabel={t('loading')} />
        </View>
      ) : results.length > 0 ? (
        <FlatList
          data={results}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <Result pair={item} />}
          getItemLayout={getRowLayout}
          initialNumToRender={10}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={{ paddingBottom }}
        />
      ) : (
        <Placeholder type="NoResult" />
      )}
    </View>
  );
}

PairsAddScreen.navigationOptions = { headerShown: false };

/** Where the user looks for a token of the market, and stars it. */
export const PairsAdd = withScreenComponent(PairsAddScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  bar: { height: 50, paddingBottom: 0, paddingLeft: 15 },
  loading: { paddingTop: 60, alignItems: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', paddingRight: 5 },
  body: { flex: 1, height: '100%', flexDirection: 'row', alignItems: 'center', paddingLeft: 15 },
  name: { flex: 1, marginRight: 8 },
  market: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17 },
});
