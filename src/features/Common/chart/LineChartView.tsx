/*
 * Draws a series as an SVG line with labels of time below, and turns a finger's place into the
 * nearest point. The data is thinned and placed first, and the path, the labels and the touch all
 * work on those placed points. The state holds a position among them, while messages carry the
 * point's own index. Grant, move, release and terminate all end in one function, which reports
 * changes only.
 */
import { useMemo, useState } from 'react';
import { type GestureResponderEvent, Platform, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { dateLib } from '@/base/date';
import { color, StyleSheet, size } from '@/ui/style';
import type { ChartPoint } from './balanceHistory';
import { drawLine, placePoints, takeEvenly } from './chartLine';

/** "showtip" while a finger highlights a point, "mouseup" when it has left. */
export interface ChartMessage {
  type: 'showtip' | 'mouseup';
  /**
   * The point's own index, or -1 with "mouseup".
   */
  dataIndex: number;
}

interface Props {
  kData: ChartPoint[];
  /** The time axis shows hours for "1d", else days. */
  interval: string;
  height?: number;
  width?: number;
  backgroundColor?: string;
  /**
   * Hears of highlighted points only; that the finger has left goes to onMouseEvent alone.
   */
  onSelect?: (index: number, message: ChartMessage) => void;
  onMouseEvent?: (message: ChartMessage) => void;
}

const LABELS = 5;
const LABEL_WIDTH = 40;
/** Below the line. */
const LABELS_HEIGHT = 28;
const MARGIN = 24;
const DOT = 8;
/**
 * No array has an item at -1, so looking up the touched point then gives undefined and no marker
 * is drawn.
 */
const NOTHING = -1;

const claimTouch = () => true;
/**
 * Refuses to hand the touch over when a view around asks for it, so a drag stays with the chart.
 */
const keepTouch = () => false;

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
  const [touched, setTouched] = useState(NOTHING);
  const lineHeight = height - LABELS_HEIGHT;
  // At the default height of 200 the line has 172 and this is 179.6, just above the labels, whose
  // top is at 184.
  const bottom = lineHeight * 1.05 - 1;
  const { points, path } = useMemo(() => {
    const area = { left: MARGIN, right: width - MARGIN, bottom, height: lineHeight };
    const points = placePoints(kData, area);
    return { points, path: drawLine(points) };
  }, [kData, width, bottom, lineHeight]);
  // A single point would divide by zero for its spacing, so a blank box of the same height stands
  // here. This return must come after the hooks, which have to run at each render.
  if (points.length < 2) return <View style={{ height, backgroundColor }} />;

  const format = interval === '1d' ? 'HH:mm' : 'MM-DD';
  // Counted back from the newest point, which so keeps its label: 30 points give a step of 6 and
  // the positions 5, 11, 17, 23 and 29. A label that reads like the one before it is not drawn.
  const labels = takeEvenly(points, LABELS).map(({ time, x }) => ({ x, text: dateLib(time).format(format) }));

  const select = (position: number) => {
    // Moves come far more often than the point changes; without this each would be reported again.
    if (position === touched) return;
    setTouched(position);
    const point = points[position];
    const message: ChartMessage = point
      ? { type: 'showtip', dataIndex: point.index }
      : { type: 'mouseup', dataIndex: -1 };
    if (point) onSelect?.(point.index, message);
    onMouseEvent?.(message);
  };
  const follow = ({ nativeEvent }: GestureResponderEvent) => {
    const last = points.length - 1;
    // With a width of 300 and 7 points, a finger at 108 gives (108 - 24) / 252 * 6 = 2.
    const position = Math.round(((nativeEvent.locationX - MARGIN) / (width - 2 * MARGIN)) * last);
    // A finger in the margins or beyond the edges counts for the first or the last point.
    select(Math.min(Math.max(position, 0), last));
  };
  const leave = () => select(NOTHING);

  const point = points[touched];
  return (
    <View
      testID="lineChart"
      onStartShouldSetResponder={claimTouch}
      onResponderTerminationRequest={keepTouch}
      onResponderGrant={(event) => {
        follow(event);
        // Or else the page around would scroll.
        return true;
      }}
      onResponderMove={follow}
      onResponderRelease={leave}
      onResponderTerminate={leave}
      style={[styles.chart, { height, width, backgroundColor }]}
    >
      <Svg width={width} height={height}>
        <Path d={path} fill="none" stroke={color.main} strokeWidth={1.5} />
      </Svg>
      {point && (
        <View style={[styles.strip, { left: point.x, height: bottom }]}>
          <View style={[dot, { top: point.y - DOT / 2 }]} />
        </View>
      )}
      {labels.map(({ x, text }, index) =>
        text === labels[index - 1]?.text ? null : (
          <Text key={x} style={[styles.label, { left: x - LABEL_WIDTH / 2, width: LABEL_WIDTH }]}>
            {text}
          </Text>
        ),
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  chart: {
    overflow: 'hidden',
    // Places of a finger are those within what it touches.
    pointerEvents: 'box-only',
    ...Platform.select({ web: { touchAction: 'none', userSelect: 'none' } }),
  },
  strip: { position: 'absolute', top: 0, width: 1, backgroundColor: color.t6 },
  label: {
    position: 'absolute',
    bottom: 2,
    color: color.t4,
    fontSize: 10,
    lineHeight: 14,
    textAlign: 'center',
  },
});

// In points of the device, as the line.
const dot = {
  position: 'absolute',
  width: DOT,
  height: DOT,
  left: (1 - DOT) / 2,
  borderRadius: DOT / 2,
  backgroundColor: color.main,
} as const;
