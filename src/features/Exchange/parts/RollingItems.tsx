import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Slide, useSlides } from '@/features/Common/slides';

const INTERVAL = 3000;

interface Props<Item> {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  renderItem: (item: Item) => ReactNode;
  isPlaying: boolean;
  isLooping?: boolean;
  direction: 'left' | 'down';
  /** The extent of an item in that direction, in the device's points. */
  length: number;
  style?: StyleProp<ViewStyle>;
}

/** Shows one item after the other, each in the same place. */
export function RollingItems<Item>(props: Props<Item>) {
  const { items, keyOf, renderItem, isPlaying, isLooping, direction, length, style } = props;
  const count = items.length;
  const { position, shown } = useSlides({ count, interval: INTERVAL, isPlaying, isLooping });
  return (
    <View style={[styles.window, style]}>
      {items.map((item, index) => (
        <Slide
          key={keyOf(item)}
          index={index}
          count={count}
          length={length}
          direction={direction}
          position={position}
          isShown={shown === index}
        >
          {renderItem(item)}
        </Slide>
      ))}
    </View>
  );
}

const styles = { window: { overflow: 'hidden' } } satisfies Record<string, ViewStyle>;
