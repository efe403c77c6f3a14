import { useMemo, useState } from 'react';
import { Text, View } from 'react-native';
import { LineChart } from 'react-native-gifted-charts/dist/LineChart';
import { dateLib } from '@/base/date';
import { color, StyleSheet, size } from '@/ui/style';
import type { ChartPoint } from './balanceHistory';

/** "showtip" while a finger highlights a point, "mouseup" when it has left. */
export interface ChartMessage {
  type: 'showtip' | 'mouseup';
  dataIndex: number;
}

interface Props {
  kData: ChartPoint[];
  /** The time axis shows hours for "1d", else days. */
  interval: string;
  height?: number;
  width?: number;
  backgroundColor?: string;
  onSelect?: (index: number, message: ChartMessage) => void;
  onMouseEvent?: (message: ChartMessage) => void;
}

/** More points than these would only cost time: a phone isn't wide enough to tell them apart. */
const MOST_POINTS = 150;
const LABELS = 5;
const LABEL_WIDTH = 40;
const AXIS_HEIGHT = 20;
const MARGIN = 16;
/** The library takes touches at the edge of the screen for ones that have left the chart. */
const EDGE = 8;
const DOT = 8;

/** Every so many-th, up to the last one. */
function takeEvenly<Item>(items: Item[], most: number): Item[] {
  const step = Math.ceil(items.length / most);
  return items.filter((_, index) => (items.length - 1 - index) % step === 0);
}

/** Values over time as one smooth line, whose points a finger selects. */
export function LineChartView({
  kData,
  interval,
  height = 200,
  width = size.windowWidth,
  backgroundColor = color.t9,
  onSelect,
  onMouseEvent,
}: Props) {
  const [touched, setTouched] = useState(-1);
  const { drawn, points, lowest, range } = useMemo(() => {
    const drawn = takeEvenly(kData, MOST_POINTS);
    const values = drawn.map(({ value }) => value);
    const [least, most] = [Math.min(...values), Math.max(...values)];
    const room = (most - least || Math.abs(most) || 1) * 0.1;
    return {
      drawn,
      lowest: least - room,
      range: most - least + 2 * room,
      points: values.map((value) => ({ value: value - (least - room) })),
    };
  }, [kData]);
  if (drawn.length < 2) return <View style={{ height, backgroundColor }} />;

  const spacing = (width - 2 * (MARGIN + EDGE)) / (drawn.length - 1);
  const getX = (position: number) => EDGE + MARGIN + spacing * position;
  const lineHeight = height - AXIS_HEIGHT - MARGIN / 2;
  // Where the library puts the highest value.
  const lineTop = lineHeight / 20 - 1;
  const format = interval === '1d' ? 'HH:mm' : 'MM-DD';
  const labels = takeEvenly(drawn, LABELS).map((point) => ({
    point,
    text: dateLib(point.time).format(format),
  }));
  const handlePointer = ({ pointerIndex }: { pointerIndex: number }) => {
    if (pointerIndex === touched) return;
    setTouched(pointerIndex);
    const point = drawn[pointerIndex];
    const message: ChartMessage = point
      ? { type: 'showtip', dataIndex: point.index }
      : { type: 'mouseup', dataIndex: -1 };
    if (point) onSelect?.(point.index, message);
    onMouseEvent?.(message);
  };
  return (
    <View testID="lineChart" style={[styles.chart, { height, width, backgroundColor }]}>
      <LineChart
        key={`${lowest} ${points.length}`}
        data={points}
        maxValue={range}
        width={width - 2 * EDGE}
        height={lineHeight}
        spacing={spacing}
        initialSpacing={MARGIN}
        endSpacing={MARGIN}
        curved
        thickness={1.5}
        color={color.main}
        hideDataPoints
        hideRules
        hideYAxisText
        yAxisLabelWidth={0}
        yAxisThickness={0}
        xAxisThickness={0}
        disableScroll
        // The library draws its pointer beside the line.
        pointerConfig={{
          pointerColor: 'transparent',
          showPointerStrip: false,
          activatePointersInstantlyOnTouch: true,
          resetPointerIndexOnRelease: true,
        }}
        getPointerProps={handlePointer}
      />
      {points[touched] && (
        <View style={[styles.strip, { left: getX(touched), height: lineHeight + lineTop }]}>
          <View
            style={[
              dot,
              {
                position: 'absolute',
                top: lineTop - DOT / 2 + lineHeight * (1 - points[touched].value / range),
              },
            ]}
          />
        </View>
      )}
      {labels.map(({ point, text }, index) =>
        text === labels[index - 1]?.text ? null : (
          <Text
            key={point.index}
            style={[styles.label, { left: getX(drawn.indexOf(point)) - LABEL_WIDTH / 2, width: LABEL_WIDTH }]}
          >
            {text}
          </Text>
        ),
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  chart: { paddingLeft: EDGE, overflow: 'hidden' },
  strip: { position: 'absolute', top: 0, width: 1, backgroundColor: color.t6, pointerEvents: 'none' },
  label: {
    position: 'absolute',
    bottom: 2,
    color: color.t4,
    fontSize: 10,
    lineHeight: 14,
    textAlign: 'center',
  },
});

// In points of the device, as the library draws.
const dot = {
  width: DOT,
  height: DOT,
  left: (1 - DOT) / 2,
  borderRadius: DOT / 2,
  backgroundColor: color.main,
};
