import { Children, type ReactNode, useEffect, useRef } from 'react';
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';
import { useInert } from '@/platform/inert';
import { useArrowKeys } from './arrowKeys';

interface Props {
  index: number;
  onIndexChange: (index: number) => void;
  /** In points of the device. */
  pageWidth: number;
  /** Wider than a page: the neighbours look in at both sides, or the next one alone. */
  width: number;
  align?: 'center' | 'start';
  /** False leaves the change of pages to `index`. */
  swipeEnabled?: boolean;
  onLayout?: (event: LayoutChangeEvent) => void;
  style?: StyleProp<ViewStyle>;
  /** One page each. */
  children: ReactNode;
}

/** While the pages move on their own, those that they pass aren't chosen. */
const MOVE_MS = 500;

// Browsers snap by these; phones by the interval.
const snapping = { scrollSnapType: 'x mandatory' } as ViewStyle;
const snapPoints = {
  center: { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as ViewStyle,
  start: { scrollSnapAlign: 'start', scrollSnapStop: 'always' } as ViewStyle,
};

interface PageProps {
  isHidden: boolean;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

const Page = ({ isHidden, style, children }: PageProps) => (
  <View ref={useInert(isHidden)} style={style}>
    {children}
  </View>
);

/** Pages side by side, changed by a swipe or by `index`. */
export function Pager({
  index,
  onIndexChange,
  pageWidth,
  width,
  align = 'center',
  swipeEnabled = true,
  onLayout,
  style,
  children,
}: Props) {
  const room = width - pageWidth;
  const scroller = useRef<ScrollView>(null);
  const place = useRef({ page: 0, movesUntil: 0, pageWidth });

  useEffect(() => {
    const { current } = place;
    const isResized = current.pageWidth !== pageWidth;
    if (current.page === index && !isResized) return;
    Object.assign(current, { page: index, pageWidth, movesUntil: Date.now() + MOVE_MS });
    scroller.current?.scrollTo({ x: index * pageWidth, animated: !isResized });
  }, [index, pageWidth]);

  const handleScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const page = Math.round(nativeEvent.contentOffset.x / pageWidth);
    const { current } = place;
    if (page === current.page || Date.now() < current.movesUntil) return;
    current.page = page;
    onIndexChange(page);
  };

  // What moves while the pages are hidden stays where it was.
  const handleLayout = (event: LayoutChangeEvent) => {
    onLayout?.(event);
    const { current } = place;
    current.movesUntil = Date.now() + MOVE_MS;
    scroller.current?.scrollTo({ x: current.page * pageWidth, animated: false });
  };

  // Where the next page looks in, its content is in use too.
  const hasChosenPage = align === 'center';
  useArrowKeys(scroller, (step) => {
    const next = index + step;
    const canStep = hasChosenPage && swipeEnabled && next >= 0 && next < Children.count(children);
    if (canStep) onIndexChange(next);
    return canStep;
  });

  return (
    <ScrollView
      ref={scroller}
      horizontal
      keyboardShouldPersistTaps="handled"
      scrollEnabled={swipeEnabled}
      showsHorizontalScrollIndicator={false}
      snapToInterval={pageWidth}
      disableIntervalMomentum
      decelerationRate="fast"
      scrollEventThrottle={16}
      onScroll={handleScroll}
      onLayout={handleLayout}
      contentContainerStyle={align === 'center' ? { paddingHorizontal: room / 2 } : { paddingRight: room }}
      style={[snapping, style]}
    >
      {Children.map(children, (page, place) => (
        <Page isHidden={hasChosenPage && place !== index} style={[{ width: pageWidth }, snapPoints[align]]}>
          {page}
        </Page>
      ))}
    </ScrollView>
  );
}
