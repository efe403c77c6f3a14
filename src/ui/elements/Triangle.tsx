/*
 * Draws a triangle as a View without width or height, so that its borders alone take up room. The
 * direction picks the four border widths and the one side that gets the colour, while the other
 * three stay transparent and cut the slanted edges.
 */
import { memo } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { color as colors } from '@/ui/style';

type Side = 'Top' | 'Right' | 'Bottom' | 'Left';

/** The widths of the top, right, bottom and left border by width and height; one of them is coloured. */
const shapes: Record<string, [(width: number, height: number) => [number, number, number, number], Side]> = {
  up: [(w, h) => [0, w / 2, h, w / 2], 'Bottom'],
  right: [(w, h) => [h / 2, 0, h / 2, w], 'Left'],
  down: [(w, h) => [h, w / 2, 0, w / 2], 'Top'],
  left: [(w, h) => [h / 2, w, h / 2, 0], 'Right'],
  'up-left': [(w, h) => [h, w, 0, 0], 'Top'],
  'up-right': [(w, h) => [0, w, h, 0], 'Right'],
  'down-left': [(w, h) => [h, 0, 0, w], 'Left'],
  'down-right': [(w, h) => [0, 0, h, w], 'Bottom'],
};

/**
 * With "up", 20 and 14 the widths are 0, 10, 14 and 10 and the bottom is coloured: a triangle 20
 * wide and 14 high.
 */
function bordersOf(direction: string, width: number, height: number, color: string): ViewStyle {
  // An unknown direction adds no borders, so nothing shows; the own-key check also keeps out
  // inherited names such as "toString".
  if (!Object.hasOwn(shapes, direction)) return {};
  const [widths, side] = shapes[direction] as (typeof shapes)[string];
  const [top, right, bottom, left] = widths(width, height);
  return {
    borderTopWidth: top,
    borderRightWidth: right,
    borderBottomWidth: bottom,
    borderLeftWidth: left,
    [`border${side}Color`]: color,
  };
}

interface Props {
  /** "up", "right", "down", "left", or the corner that is filled: "up-left" and so on. */
  direction?: string;
  width?: number;
  height?: number;
  color?: string;
  style?: StyleProp<ViewStyle>;
}

export const Triangle = memo(function Triangle({
  direction = 'up',
  width = 0,
  height = 0,
  color = colors.white,
  style,
}: Props) {
  // The order counts: flat makes all four sides transparent, then bordersOf colours one of them.
  return <View style={[flat, bordersOf(direction, width, height, color), style]} />;
});

const flat = {
  width: 0,
  height: 0,
  backgroundColor: 'transparent',
  borderStyle: 'solid',
  borderTopColor: 'transparent',
  borderRightColor: 'transparent',
  borderBottomColor: 'transparent',
  borderLeftColor: 'transparent',
} as const;
