import Svg, { Circle } from 'react-native-svg';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  /** Of the time that is left, from 0 to 1. */
  share: number;
  /** In design points. */
  size: number;
  tint: string;
}

const BOX = 24;
const STROKE = 4;
const RADIUS = (BOX - STROKE) / 2;
const LENGTH = 2 * Math.PI * RADIUS;

/** Empties as time runs out. */
export function TimeRing({ share, size, tint }: Props) {
  const side = size * StyleSheet.ratio;
  const circle = { cx: BOX / 2, cy: BOX / 2, r: RADIUS, fill: 'none', strokeWidth: STROKE };
  return (
    <Svg width={side} height={side} viewBox={`0 0 ${BOX} ${BOX}`}>
      <Circle {...circle} stroke={color.t8} />
      <Circle
        {...circle}
        stroke={tint}
        strokeDasharray={[LENGTH * share, LENGTH]}
        transform={`rotate(-90 ${BOX / 2} ${BOX / 2})`}
      />
    </Svg>
  );
}
