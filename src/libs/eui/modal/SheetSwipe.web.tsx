import { Animated } from 'react-native';
import { MODAL_CONSTANTS } from './constants';
import type { SheetSwipeProps } from './sheetSwipeProps';
import { useSwipeDown } from './useSwipeDown';

/** Closes a sheet by a downward swipe: in a browser the stack has no gestures of its own. */
export function SheetSwipe({ children, ...options }: SheetSwipeProps) {
  const { drag, handlers } = useSwipeDown(options);
  return (
    <Animated.View {...handlers} style={[styles.sheet, { transform: [{ translateY: drag }] }]}>
      {children}
    </Animated.View>
  );
}

const styles = {
  sheet: {
    flex: 1,
    overflow: 'hidden',
    borderTopLeftRadius: MODAL_CONSTANTS.CARD_RADIUS,
    borderTopRightRadius: MODAL_CONSTANTS.CARD_RADIUS,
  },
} as const;
