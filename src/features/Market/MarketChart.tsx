/*
 * Draws a token's price line under a bar of selectable periods. All chart state comes from the
 * caller's hook result: choosing a period calls its load function, and the area below shows
 * loading, failure or the line according to its flags. The touched point goes back to the caller
 * as an index.
 */
import { useMemo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { LineChartView } from '@/features/Common/chart/LineChartView';
import { t } from '@/i18n/translate';
import { Loading, LottieLoading } from '@/ui';
import { color, StyleSheet } from '@/ui/style';
import { type ChartInterval, chartIntervals, parseKData, ranges } from './kLine';
import type { useKLine } from './useKLine';

/**
 * The area and the line share this height, so the page doesn't jump when loading gives way to the
 * chart.
 */
const HEIGHT = StyleSheet.getScaledValue('height', 270);

interface Props {
  chart: ReturnType<typeof useKLine>;
  /** Gets the index of the touched point, and nothing once the finger has left. */
  onSelect: (index?: number) => void;
}

/** A price over time; in place of the line, why there is none. */
function ChartArea({ chart, onSelect }: Props) {
  const { points, interval, isLoading, hasFailed, isRetrying, retry } = chart;
  // Parsed again only when the points array is a new one. The hook stands above the early returns
  // because hooks have to run in the same order on each render.
  const kData = useMemo(() => parseKData(points), [points]);
  // The order of these checks matters: loading hides an earlier failure, and a running retry
  // replaces the reload button, so it can't be pressed twice.
  if (isLoading) return <LottieLoading />;
  if (hasFailed && isRetrying) return <Loading accessibilityLabel={t('loading')} />;
  if (hasFailed) {
    return (
      <Pressable accessibilityRole="button" testID="reloadChart" onPress={retry} style={styles.error}>
        <Text style={styles.errorText}>{t('load_error_and_reload')}</Text>
      </Pressable>
    );
  }
  // Only a mouse release clears the selection, by calling back without an index; other mouse
  // events leave it alone.
  return (
    <LineChartView
      kData={kData}
      interval={interval}
      height={HEIGHT}
      backgroundColor={color.white}
      onSelect={onSelect}
      onMouseEvent={({ type }) => type === 'mouseup' && onSelect()}
    />
  );
}

interface IntervalBarProps {
  selected: ChartInterval;
  onSelect: (interval: ChartInterval) => void;
}

/**
 * Holds no selection of its own: the highlight follows the interval passed in, so a press shows
 * only once the chart's state has changed.
 */
const IntervalBar = ({ selected, onSelect }: IntervalBarProps) => (
  <View accessibilityRole="tablist" style={styles.bar}>
    {chartIntervals.map((interval) => (
      <Pressable
        key={interval}
        role="tab"
        aria-selected={interval === selected}
        testID={`interval-${interval}`}
        onPress={() => onSelect(interval)}
        style={[styles.interval, interval === selected && styles.selected]}
      >
        <Text numberOfLines={1} style={[styles.label, interval === selected && styles.selectedLabel]}>
          {ranges[interval].getLabel()}
        </Text>
      </Pressable>
    ))}
  </View>
);

/** The chart with the periods that it can show. */
export const MarketChart = (props: Props) => (
  <>
    <IntervalBar selected={props.chart.interval} onSelect={(interval) => void props.chart.load(interval)} />
    <View style={[styles.area, { height: HEIGHT }]}>
      <ChartArea {...props} />
    </View>
  </>
);

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', paddingHorizontal: 10, paddingVertical: 8 },
  interval: {
    flex: 1,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    marginHorizontal: 4,
    borderRadius: 16,
  },
  selected: { backgroundColor: color.shallowBlue },
  label: { color: color.t4, fontSize: 13, lineHeight: 18 },
  selectedLabel: { color: color.main, fontWeight: '600' },
  area: { alignItems: 'center', justifyContent: 'center' },
  error: { padding: 20 },
  errorText: { color: color.t4, fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
