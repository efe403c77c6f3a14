import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { useAnimatedRef } from 'react-native-reanimated';
import Sortable from 'react-native-sortables';
import { useBottomInset } from '@/ui/modal/useBottomInset';

export type DragHandle = typeof Sortable.Handle;

interface Props<Item> {
  data: Item[];
  getKey: (item: Item) => string;
  /** Each row holds a handle, by which it is dragged. */
  renderItem: (item: Item, Handle: DragHandle) => ReactNode;
  onDragStart?: () => void;
  /** Only when the row lies in another place than before. */
  onMove: (move: { from: number; to: number; data: Item[] }) => void;
  /** Above the rows, scrolling with them. */
  header?: ReactNode;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** Rows that the user puts in order. */
export function DragList<Item>({
  data,
  getKey,
  renderItem,
  onDragStart,
  onMove,
  header,
  style,
  testID,
}: Props<Item>) {
  const scroller = useAnimatedRef<Animated.ScrollView>();
  const paddingBottom = useBottomInset();
  return (
    <Animated.ScrollView
      ref={scroller}
      testID={testID}
      style={style}
      contentContainerStyle={{ paddingBottom }}
    >
      {header}
      <Sortable.Grid
        columns={1}
        data={data}
        keyExtractor={getKey}
        renderItem={({ item }) => renderItem(item, Sortable.Handle)}
        customHandle
        dragActivationDelay={0}
        activeItemScale={1.02}
        inactiveItemOpacity={1}
        overDrag="none"
        scrollableRef={scroller}
        onDragStart={onDragStart}
        onDragEnd={({ fromIndex: from, toIndex: to, data: moved }) => {
          if (from !== to) onMove({ from, to, data: moved });
        }}
      />
    </Animated.ScrollView>
  );
}
