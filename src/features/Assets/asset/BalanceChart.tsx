import { memo, useEffect, useMemo, useState } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { getMinPlace } from '@/base/chainTypes';
import { calcTotal, formatAmount, formatMoney, fromDecimalToUnit } from '@/base/format/numbers';
import { marketApi } from '@/services/api/market';
import { tokensApi } from '@/services/api/tokens';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { Loading } from '@/ui';
import { color, StyleSheet } from '@/ui/style';
import { type DayBalance, joinDays, parseKData, type TimedPrice } from './balanceHistory';
import { LineChartView } from './LineChartView';

interface Props {
  assetToken: AssetTokenRecord;
  wallet: WalletRecord;
  isOffline: boolean;
}

/** In seconds: nine days. */
const PERIOD = 777_600;
/** The page has slid in by then. */
const LOAD_DELAY = 350;
const LONG_BALANCE = 18;

/** Each series counts as soon as it is there. */
function useSeries({ assetToken, wallet }: Props) {
  const [series, setSeries] = useState<{ prices?: TimedPrice[]; balances?: DayBalance[] }>({});
  const { address, chainType, encXPub, segWit } = wallet;
  const { address: token } = assetToken;

  useEffect(() => {
    let isGone = false;
    const take = (fields: typeof series) => {
      if (!isGone) setSeries((current) => ({ ...current, ...fields }));
    };
    const keep = () => {};
    const timer = setTimeout(() => {
      const end = Math.round(Date.now() / 1000);
      const begin = end - PERIOD;
      tokensApi
        .getDailyStatsByToken(chainType, [address], encXPub, token, begin, end, segWit)
        .then((balances) => take({ balances }), keep);
      marketApi
        .getPriceByTimeRange(chainType, token, begin, end)
        .then((prices) => take({ prices: prices as TimedPrice[] }), keep);
    }, LOAD_DELAY);
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [address, chainType, encXPub, segWit, token]);
  return series;
}

const Legend = ({ text, dot }: { text: string; dot: string }) => (
  <View style={styles.legend}>
    <View style={[styles.dot, { backgroundColor: dot }]} />
    <Text style={styles.legendText}>{text}</Text>
  </View>
);

/** What the holding of a token was worth over the last days; a finger on the line tells of its day. */
function Chart(props: Props) {
  const { assetToken } = props;
  const { balance, decimal, price, symbol, chainType } = assetToken;
  const currency = useSelector(selectCurrencyWithUnit);
  const series = useSeries(props);
  const [touched, setTouched] = useState<number>();

  const { prices, balances } = useMemo(
    () => joinDays(series, { price, balance: balance && fromDecimalToUnit(balance, decimal) }),
    [series, balance, decimal, price],
  );
  const kData = useMemo(() => parseKData(prices, balances), [prices, balances]);
  const index = touched ?? balances.length - 1;
  const day = balances[index];

  // One day makes no line.
  if (balances.length < 2) {
    return (
      <View style={styles.loading}>
        <Loading />
      </View>
    );
  }
  const amount = day ? formatAmount(day.balance, getMinPlace(chainType)) : '-';
  const value = day && prices[index] ? formatMoney(calcTotal(prices[index].price, day.balance)) : '-';
  return (
    <View style={styles.chart}>
      <View style={styles.info}>
        <View style={styles.texts}>
          <Text
            testID="chartBalance"
            numberOfLines={1}
            adjustsFontSizeToFit
            style={[styles.balance, amount.length > LONG_BALANCE && styles.longBalance]}
          >
            {amount}
          </Text>
          <Text testID="chartValue" style={styles.value}>
            {prices.length > 0 ? `≈ ${currency.symbol} ${value}` : ' '}
          </Text>
        </View>
        <Legend text={symbol} dot={color.main} />
        <Legend text={currency.unit} dot={color.t6} />
      </View>
      <LineChartView
        kData={kData}
        interval="7d"
        height={160}
        backgroundColor={color.white}
        onSelect={setTouched}
        onMouseEvent={({ type }) => type === 'mouseup' && setTouched(undefined)}
      />
    </View>
  );
}

export const BalanceChart = memo(function BalanceChart(props: Props) {
  return props.isOffline ? null : <Chart {...props} />;
});

const styles = StyleSheet.create({
  chart: { backgroundColor: color.white },
  loading: { height: 221, alignItems: 'center', justifyContent: 'center', backgroundColor: color.white },
  info: { height: 61, flexDirection: 'row', paddingTop: 12, paddingHorizontal: 15 },
  texts: { flex: 1 },
  balance: { color: color.t2, fontSize: 26, lineHeight: 32 },
  longBalance: { fontSize: 18 },
  value: { color: color.t5, fontSize: 10, lineHeight: 15 },
  legend: { height: 16, flexDirection: 'row', alignItems: 'center', marginLeft: 10 },
  dot: { width: 6, height: 6, marginRight: 4, borderRadius: 3 },
  legendText: { color: color.t5, fontSize: 10 },
});
