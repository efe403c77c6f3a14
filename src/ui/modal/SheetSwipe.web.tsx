import { Animated } from 'react-native';
import type { SheetSwipeProps } from './sheetSwipeProps';
import { useSwipeDown } from './useSwipeDown';

/** Closes a sheet by a downward swipe: in a browser the stack has no gestures of its own. */
export function SheetSwipe({ children, ...options }: SheetSwipeProps) {
  const { drag, handlers } = useSwipeDown(options);
  return (
    <Animated.View {...handlers} style={{ flex: 1, transform: [{ translateY: drag }] }}>
      {children}
    </Animated.View>
  );
}
