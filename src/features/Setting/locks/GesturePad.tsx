/*
 * Draws a pad of three by three points, follows a finger over it and hands the finished pattern to
 * its owner. Touches go through moveTo, where extendPattern adds the points passed since the last
 * position. When the touch ends, finish reports the pattern and starts a timer; the drawing stays
 * until that timer, or an earlier new touch, runs reset. The working values live in refs, since
 * the PanResponder is made once and keeps the functions of the first render.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Dimensions, PanResponder, Platform, View, type ViewStyle } from 'react-native';
import Svg, { Circle, Polyline } from 'react-native-svg';
import { COLOR_ERROR, COLOR_NORMAL, COLOR_SUCCESS, extendPattern, getCentre, POINTS } from './pattern';

interface Props {
  /** Above and below the pad. */
  header?: ReactNode;
  footer?: ReactNode;
  /** Whether a finished pattern shows as wrong. */
  isWarning?: boolean;
  /** Called with the indexes of the touched points, row by row from 0 to 8, in their order. */
  onFinish: (pattern: string) => void;
  onReset?: () => void;
}

const WARNING_MS = 1500;
const LINE_WIDTH = 2;
const MARGIN = 120;
const MAX_SIDE = 360;

/**
 * A window 400 wide gives 400 - 120 = 280; from 480 on the side stays at 360.
 */
const getSide = () => Math.min(Dimensions.get('window').width - MARGIN, MAX_SIDE);

interface DrawingProps {
  side: number;
  pattern: string;
  finger?: { x: number; y: number };
  tint: string;
}

function Drawing({ side, pattern, finger, tint }: DrawingProps) {
  const line = [...pattern].map((point) => getCentre(Number(point), side));
  // The loose end follows the finger, but only once a first point is touched.
  if (finger && line.length > 0) line.push(finger);
  return (
    <Svg width={side} height={side} pointerEvents="none">
      <Polyline
        points={line.map(({ x, y }) => `${x},${y}`).join(' ')}
        fill="none"
        stroke={tint}
        strokeWidth={LINE_WIDTH}
      />
      {POINTS.map((point) => {
        const { x, y } = getCentre(point, side);
        const isTouched = pattern.includes(String(point));
        return [
          <Circle
            key={`ring-${point}`}
            cx={x}
            cy={y}
            r={side / 9}
            fill={isTouched ? tint : 'none'}
            fillOpacity={0.12}
            stroke={isTouched ? tint : COLOR_NORMAL}
          />,
          isTouched && <Circle key={`dot-${point}`} cx={x} cy={y} r={side / 27} fill={tint} />,
        ];
      })}
    </Svg>
  );
}

/** Nine points on which a pattern is drawn. */
export function GesturePad({ header, footer, isWarning = true, onFinish, onReset }: Props) {
  const [side] = useState(getSide);
  const [pattern, setPattern] = useState('');
  const [finger, setFinger] = useState<{ x: number; y: number }>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  // Changed in place: the handlers belong to the first render, where the state pattern is still
  // empty.
  const hand = useRef({ pattern: '', start: { x: 0, y: 0 }, last: { x: 0, y: 0 } }).current;
  // Renewed at each render, so that the handlers and the timer reach the owner's present callbacks
  // and not the first ones.
  const latest = useRef({ onFinish, onReset });
  latest.current = { onFinish, onReset };

  const reset = () => {
    clearTimeout(timer.current);
    timer.current = undefined;
    hand.pattern = '';
    setPattern('');
    latest.current.onReset?.();
  };

  const moveTo = (position: { x: number; y: number }) => {
    hand.pattern = extendPattern(hand.pattern, hand.last, position, side);
    hand.last = position;
    setPattern(hand.pattern);
    setFinger(position);
  };

  const finish = () => {
    setFinger(undefined);
    // A touch that met no point is neither reported nor given a timer.
    if (!hand.pattern) return;
    timer.current = setTimeout(reset, WARNING_MS);
    latest.current.onFinish(hand.pattern);
  };

  const responder = useRef(
    PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: ({ nativeEvent: { locationX: x, locationY: y } }) => {
        // A touch within 1.5 seconds of the last pattern wipes it first, or the new points would
        // be added to the old ones.
        if (timer.current) reset();
        hand.start = { x, y };
        hand.last = hand.start;
        moveTo(hand.start);
      },
      // The distances count from the first touch: a start at x 50 and a dx of 90 give x 140 on the
      // pad.
      onPanResponderMove: (_, { dx, dy }) => moveTo({ x: hand.start.x + dx, y: hand.start.y + dy }),
      onPanResponderRelease: finish,
      onPanResponderTerminate: finish,
    }),
  ).current;

  // While the finger is down the pattern keeps the success colour, whatever the owner thinks of
  // the last one.
  const isFinished = pattern !== '' && !finger;
  return (
    <View style={styles.page}>
      {header}
      <View
        testID="gesturePad"
        {...responder.panHandlers}
        style={[{ width: side, height: side }, styles.pad]}
      >
        <Drawing
          side={side}
          pattern={pattern}
          finger={finger}
          tint={isFinished && isWarning ? COLOR_ERROR : COLOR_SUCCESS}
        />
      </View>
      {footer}
    </View>
  );
}

const styles = {
  page: { flex: 1, alignItems: 'center', justifyContent: 'space-evenly' } as ViewStyle,
  // A browser would scroll the page instead.
  pad: Platform.select({ web: { touchAction: 'none', userSelect: 'none' } }),
};
