import { memo, useState } from 'react';
import { FlatList, Pressable, Text, View } from 'react-native';
import { dateLib } from '@/base/date';
import { formatNumHelper } from '@/base/format/numbers';
import { FrozenWhileHidden } from '@/features/Common/pagedList/FrozenWhileHidden';
import { LoadMoreFooter } from '@/features/Common/pagedList/LoadMoreFooter';
import { onScrollReachEnd } from '@/features/Common/pagedList/scrollEnd';
import { TOKEN_AMOUNT_PRECISION } from '@/features/Exchange/rules/orderMath';
import { StatusIconInRecords } from '@/features/Exchange/rules/orderStatus';
import { t } from '@/i18n/translate';
import { selectQuandrelTokens } from '@/services/exchange/quandrelStore';
import type { Amount, OrderRecord } from '@/services/exchange/types';
import { useCurrentWallet } from '@/store/storeHooks';
import { Loading, Placeholder } from '@/ui';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { RecordFilter } from './RecordFilter';
import { keyOfRecord, useOrderHistory } from './useOrderHistory';

const formatUnits = formatNumHelper(TOKEN_AMOUNT_PRECISION);

const monthOf = ({ timestamp }: OrderRecord) => dateLib(timestamp * 1000).format('YYYY-MM');

function openRecord(record: OrderRecord): void {
  const { fromToken, toToken, fromTokenAmountUnit, toTokenAmountUnit } = record;
  const trade = {
    makerToken: fromToken,
    takerToken: toToken,
    makerTokenAmountUnit: fromTokenAmountUnit,
    takerTokenAmountUnit: toTokenAmountUnit,
  };
  NavigationService.navigate({
    screen: 'QuandrelExRecord',
    passProps: { record: { ...record, ...trade } },
  });
}

interface SideProps {
  symbol?: string;
  amount?: Amount;
  isBought?: boolean;
}

const Side = ({ symbol, amount, isBought }: SideProps) => (
  <View style={[styles.side, isBought && styles.bought]}>
    <Text numberOfLines={1} style={styles.symbol}>
      {symbol}
    </Text>
    <Text numberOfLines={1} adjustsFontSizeToFit style={styles.amount}>
      {formatUnits(amount)}
    </Text>
  </View>
);

interface RowProps {
  record: OrderRecord;
  /** Stands above the first order of a month. */
  month?: string;
  isFirst: boolean;
}

const Row = memo(({ record, month, isFirst }: RowProps) => (
  <>
    {month && (
      <Text accessibilityRole="header" style={styles.month}>
        {month}
      </Text>
    )}
    <Pressable
      accessibilityRole="button"
      testID={`record-${keyOfRecord(record)}`}
      onPress={() => openRecord(record)}
      style={({ pressed }) => [styles.row, !isFirst && styles.separated, pressed && styles.pressed]}
    >
      <Text style={styles.time}>{dateLib(record.timestamp * 1000).format('MM-DD HH:mm')}</Text>
      <View style={styles.trade}>
        <Side symbol={record.fromToken.symbol} amount={record.fromTokenAmountUnit} />
        <StatusIconInRecords status={record.status} />
        <Side symbol={record.actualTokenSymbol} amount={record.actualTokenUnit} isBought />
      </View>
    </Pressable>
  </>
));

function Records() {
  const { records, symbol, isEnd, isLoading, choose, loadMore } = useOrderHistory(
    useCurrentWallet()?.address ?? '',
  );
  // A token that is delivered on several chains stands in the list more than once.
  const [symbols] = useState(() => [
    ...new Set(
      selectQuandrelTokens()
        .map((token) => token.symbol)
        .filter(Boolean),
    ),
  ]);
  const [isFiltering, setIsFiltering] = useState(false);
  const isEmpty = records.length === 0;
  useScreenHandlers({ handleFilter: () => setIsFiltering(!(isEmpty && isLoading)) });

  const renderEmpty = () =>
    isLoading ? (
      <View style={styles.loading}>
        <Loading />
      </View>
    ) : (
      <Placeholder />
    );
  return (
    <View style={styles.page}>
      {isEmpty ? (
        renderEmpty()
      ) : (
        <FrozenWhileHidden>
          <FlatList
            key={symbol}
            data={records}
            keyExtractor={keyOfRecord}
            bounces={false}
            onMomentumScrollEnd={(event) => onScrollReachEnd(event, loadMore)}
            onEndReached={() => !isEnd && loadMore()}
            onEndReachedThreshold={0.1}
            ListFooterComponent={<LoadMoreFooter visible={!isEnd} isLoading={isLoading} />}
            renderItem={({ item, index }) => {
              const month = monthOf(item);
              const previous = records[index - 1];
              const isNewMonth = !previous || monthOf(previous) !== month;
              return <Row record={item} month={isNewMonth ? month : undefined} isFirst={index === 0} />;
            }}
          />
        </FrozenWhileHidden>
      )}
      <RecordFilter
        visible={isFiltering}
        symbols={symbols}
        selected={symbol}
        onSelect={choose}
        onClosed={() => setIsFiltering(false)}
      />
    </View>
  );
}

/** The orders that the wallet has given to the exchange. */
export const QuandrelRecords = withScreenComponent(
  Object.assign(Records, {
    displayName: 'QuandrelRecords',
    navigationOptions: ({ route }: Required<ScreenProps>) => ({
      title: t('exchange_record'),
      headerRight: () =>
        renderHeaderButtons(route, { id: 'handleFilter', icon: icon.recordFilter, label: t('filter') }),
    }),
  }),
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  month: {
    paddingHorizontal: 16,
    paddingVertical: 8,
    backgroundColor: color.t9,
    color: color.t4,
    fontSize: 13,
    lineHeight: 19,
  },
  row: { paddingHorizontal: 16, paddingVertical: 12 },
  separated: { borderTopWidth: size.pixel, borderTopColor: color.t8 },
  pressed: { backgroundColor: color.t9 },
  time: { color: color.t4, fontSize: 12, lineHeight: 17 },
  trade: { flexDirection: 'row', alignItems: 'center', marginTop: 8 },
  side: { flex: 1 },
  bought: { alignItems: 'flex-end' },
  symbol: { color: color.t4, fontSize: 13, lineHeight: 19 },
  amount: { color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
});
