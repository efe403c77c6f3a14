import { memo, useEffect, useMemo, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { dateLib } from '@/base/date';
import type { Numeric } from '@/base/math';
import { LineChartView } from '@/features/Common/chart/LineChartView';
import { type TextKey, t } from '@/i18n/translate';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import { getTimestamp } from '@/store/serverTime';
import { Image, LottieLoading } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { CenteredCard, isStillHidden } from './CenteredCard';
import { formatRate } from './formatRate';

const DAY = 86_400;
const CHART_WIDTH = 290;
const CHART_HEIGHT = 208;

interface Props {
  makerTokenSymbol: string;
  takerTokenSymbol: string;
  rate: Numeric;
  modalVisible: boolean;
  /** Hides the card. */
  handleModalVisible: () => void;
}

interface Pair {
  base: string;
  quote: string;
}

interface RatePoint {
  /** In milliseconds. */
  timestamp: number;
  rate: Numeric;
}

const parseKData = (points: RatePoint[]) =>
  points.map(({ timestamp, rate }, index) => ({ time: timestamp, value: Number(rate), index }));

/** The rates of the pair, oldest first; nothing while they load, and none when that fails. */
function useRateHistory({ base, quote }: Pair): RatePoint[] | undefined {
  const [history, setHistory] = useState<{ pair: string; points: RatePoint[] }>();
  const pair = `${base} ${quote}`;
  useEffect(() => {
    let isGone = false;
    const take = (points: RatePoint[]) => {
      if (!isGone) setHistory({ pair, points });
    };
    quandrelApi.getMarketPriceHistory({ base, quote }).then(
      (prices) =>
        take(
          prices
            .map(({ timestamp, price }) => ({ timestamp, rate: price }))
            .sort((one, other) => one.timestamp - other.timestamp),
        ),
      () => take([]),
    );
    return () => {
      isGone = true;
    };
  }, [base, quote, pair]);
  return history?.pair === pair ? history.points : undefined;
}

function Line({ label, children }: { label: TextKey; children: React.ReactNode }) {
  return (
    <View style={styles.line}>
      <Text style={styles.label}>{t(label)}</Text>
      <View style={styles.value}>{children}</View>
    </View>
  );
}

function RateChart({ points, onSelect }: { points: RatePoint[]; onSelect: (index: number) => void }) {
  const kData = useMemo(() => parseKData(points), [points]);
  return (
    <LineChartView
      kData={kData}
      interval="7d"
      width={CHART_WIDTH * StyleSheet.ratio}
      height={CHART_HEIGHT * StyleSheet.ratio}
      backgroundColor="transparent"
      onSelect={onSelect}
    />
  );
}

function RateHistory({ opened, rate }: { opened: Pair; rate: Numeric }) {
  const [isReversed, setIsReversed] = useState(false);
  const { base, quote } = isReversed ? { base: opened.quote, quote: opened.base } : opened;
  const points = useRateHistory({ base, quote });
  const [selectedDataIndex, setSelectedDataIndex] = useState<number>();

  if (!points) {
    return (
      <View style={styles.loading}>
        <LottieLoading />
      </View>
    );
  }
  const point = points[selectedDataIndex ?? points.length - 1];
  const now = getTimestamp();
  const formatDate = (seconds: number) => dateLib(seconds * 1000).format('YYYY/M/D');
  const onSwitchToken = () => {
    setSelectedDataIndex(undefined);
    setIsReversed(!isReversed);
  };
  // The screen's rate is that of its own direction.
  const shownRate = point ? point.rate : isReversed ? undefined : rate;
  return (
    <>
      <Text accessibilityRole="header" style={styles.title}>
        {t('$name_$noun', { name: `${base}/${quote}`, noun: t('historical_rates') })}
      </Text>
      <Line label="time">
        <Text style={styles.text}>{dateLib(point?.timestamp ?? now * 1000).format('YYYY/M/D HH:mm')}</Text>
      </Line>
      <Line label="current_exchange_rate">
        <Text style={styles.text}>{`1 ${base}`}</Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${quote}/${base}`}
          testID="reversePair"
          hitSlop={20}
          onPress={onSwitchToken}
        >
          <Image source={icon.tokenExchange} style={styles.reverse} />
        </Pressable>
        <Text style={styles.text}>{`${formatRate(shownRate)} ${quote}`}</Text>
      </Line>
      <View style={styles.chart}>
        {points.length > 0 ? (
          <RateChart points={points} onSelect={setSelectedDataIndex} />
        ) : (
          <Text style={styles.noData}>{t('no_data')}</Text>
        )}
      </View>
      <View style={styles.period}>
        <Text style={styles.date}>{formatDate(now - DAY)}</Text>
        <Text style={styles.date}>{formatDate(now)}</Text>
      </View>
    </>
  );
}

/** The rates of the last day as a line, whose points a finger reads. */
export const RateChartModal = memo(function RateChartModal(props: Props) {
  const { makerTokenSymbol, takerTokenSymbol, rate, modalVisible, handleModalVisible } = props;
  return (
    <CenteredCard
      isVisible={modalVisible && Boolean(makerTokenSymbol && takerTokenSymbol)}
      label={t('historical_rates')}
      onClose={handleModalVisible}
    >
      <RateHistory opened={{ base: makerTokenSymbol, quote: takerTokenSymbol }} rate={rate} />
    </CenteredCard>
  );
}, isStillHidden);

const styles = StyleSheet.create({
  loading: { height: 328, alignItems: 'center', justifyContent: 'center' },
  title: {
    marginRight: 32,
    marginBottom: 8,
    color: color.t2,
    fontSize: 17,
    lineHeight: 24,
    fontWeight: '600',
  },
  line: { flexDirection: 'row', justifyContent: 'space-between', paddingVertical: 4 },
  label: { marginRight: 12, color: color.t4, fontSize: 12, lineHeight: 18 },
  value: { flexShrink: 1, flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end' },
  text: { color: color.t2, fontSize: 12, lineHeight: 18 },
  reverse: { width: 14, height: 14, marginHorizontal: 6, marginTop: 2 },
  chart: { width: CHART_WIDTH, height: CHART_HEIGHT, justifyContent: 'center' },
  noData: { color: color.t4, fontSize: 12, lineHeight: 18, textAlign: 'center' },
  period: { flexDirection: 'row', justifyContent: 'space-between' },
  date: { color: color.t4, fontSize: 11, lineHeight: 16 },
});
