import { memo, useEffect, useMemo, useState } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isEqualChainId, MAINNET_CHAIN_ID } from '@/base/caip2';
import { getMinPlace, isEthereum } from '@/base/chainTypes';
import { calcTotal, formatAmount, formatMoney, fromDecimalToUnit } from '@/base/format/numbers';
import { is } from '@/base/is';
import type { Numeric } from '@/base/math';
import {
  type DayBalance,
  joinDays,
  parseKData,
  type TimedPrice,
} from '@/features/Common/chart/balanceHistory';
import { LineChartView } from '@/features/Common/chart/LineChartView';
import { marketApi } from '@/services/api/market';
import { tokensApi } from '@/services/api/tokens';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { Loading } from '@/ui';
import { color, StyleSheet } from '@/ui/style';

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
      marketApi.getPriceByTimeRange(chainType, token, begin, end).then((prices) => take({ prices }), keep);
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

interface DayProps {
  assetToken: AssetTokenRecord;
  /** Without a balance, it isn't known. */
  balance?: Numeric;
  price?: Numeric;
}

/** What was held on a day, and its worth. */
function Day({ assetToken: { symbol, chainType }, balance, price }: DayProps) {
  const currency = useSelector(selectCurrencyWithUnit);
  const isKnown = !is.nil(balance);
  const amount = isKnown ? formatAmount(balance, getMinPlace(chainType)) : '-';
  const value = isKnown ? formatMoney(calcTotal(price, balance)) : '-';
  return (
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
          {is.nil(price) ? ' ' : `≈ ${currency.symbol} ${value}`}
        </Text>
      </View>
      <Legend text={symbol} dot={color.main} />
      <Legend text={currency.unit} dot={color.t6} />
    </View>
  );
}

const getBalance = ({ balance, decimal }: AssetTokenRecord) =>
  is.nil(balance) ? undefined : fromDecimalToUnit(balance, decimal);

/** What the holding of a token was worth over the last days; a finger on the line tells of its day. */
function Chart(props: Props) {
  const { assetToken } = props;
  const { price } = assetToken;
  const series = useSeries(props);
  const [touched, setTouched] = useState<number>();

  const { prices, balances } = useMemo(
    () => joinDays(series, { price, balance: getBalance(assetToken) }),
    [series, assetToken, price],
  );
  const kData = useMemo(() => parseKData(prices, balances), [prices, balances]);
  const index = touched ?? balances.length - 1;

  // One day makes no line.
  if (balances.length < 2) {
    return (
      <View style={styles.loading}>
        <Loading />
      </View>
    );
  }
  return (
    <View style={styles.chart}>
      <Day assetToken={assetToken} balance={balances[index]?.balance} price={prices[index]?.price} />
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

/** The services know the past of one network of Ethereum: its side networks would get that network's balances. */
const hasPast = ({ chainType, chainId }: AssetTokenRecord) =>
  !isEthereum(chainType) || isEqualChainId(chainId, MAINNET_CHAIN_ID);

export const BalanceChart = memo(function BalanceChart(props: Props) {
  const { assetToken, isOffline } = props;
  if (isOffline) return null;
  if (hasPast(assetToken)) return <Chart {...props} />;
  return (
    <View style={styles.chart}>
      <Day assetToken={assetToken} balance={getBalance(assetToken)} price={assetToken.price} />
    </View>
  );
});

const styles = StyleSheet.create({
  chart: { backgroundColor: color.white },
  loading: { height: 221, alignItems: 'center', justifyContent: 'center', backgroundColor: color.white },
  info: { height: 61, flexDirection: 'row', paddingTop: 12, paddingHorizontal: 15 },
  texts: { flex: 1 },
  balance: { color: color.t2, fontSize: 26, lineHeight: 32 },
  longBalance: { fontSize: 18 },
  value: { color: color.t4, fontSize: 10, lineHeight: 15 },
  legend: { height: 16, flexDirection: 'row', alignItems: 'center', marginLeft: 10 },
  dot: { width: 6, height: 6, marginRight: 4, borderRadius: 3 },
  legendText: { color: color.t4, fontSize: 10 },
});
