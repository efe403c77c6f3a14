import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  type DimensionValue,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
} from 'react-native';
import { EntryBarWithMask } from './EntryBar';
import { moveMasks, type OpacityFactors, startMasks } from './masks';

interface Props {
  children: ReactNode;
  /** Of the left mask, its edge first. */
  opacityFactors: OpacityFactors;
  isEnableScroll: boolean;
  /** The width of all entries. */
  width: DimensionValue;
  onScrollEnd?: (offset: number) => void;
}

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

const NONE: OpacityFactors = [];

/** A row of shortcuts that scrolls sideways and fades out where it goes on. */
export function MaskEntryBarWithScrollView({
  children,
  opacityFactors,
  isEnableScroll,
  width,
  onScrollEnd,
}: Props) {
  const [masks, setMasks] = useState(() => startMasks(opacityFactors));
  const scroller = useRef<ScrollView>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: other entries begin at their start
  useEffect(() => scroller.current?.scrollTo({ x: 0, animated: false }), [width]);

  const handleScroll = ({ nativeEvent }: ScrollEvent) => {
    const { contentOffset, layoutMeasurement, contentSize } = nativeEvent;
    setMasks((current) =>
      moveMasks(current, opacityFactors, {
        offset: contentOffset.x,
        visibleWidth: layoutMeasurement.width,
        contentWidth: contentSize.width,
      }),
    );
  };

  return (
    <EntryBarWithMask
      leftOpacityFactors={isEnableScroll ? masks.left : NONE}
      rightOpacityFactors={isEnableScroll ? masks.right : NONE}
    >
      <ScrollView
        ref={scroller}
        horizontal
        scrollEnabled={isEnableScroll}
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={handleScroll}
        onScrollEndDrag={({ nativeEvent }) => onScrollEnd?.(nativeEvent.contentOffset.x)}
        contentContainerStyle={[styles.content, { width }]}
      >
        {children}
      </ScrollView>
    </EntryBarWithMask>
  );
}

const styles = StyleSheet.create({ content: { height: '100%' } });
