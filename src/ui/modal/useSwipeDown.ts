import { useRef } from 'react';
import { Animated, type GestureResponderHandlers, PanResponder } from 'react-native';
import { nativeDriver } from '@/ui/nativeDriver';
import { isScrolledDown } from './scrolled';

const START = 8;
const FAST = 0.6;

interface Options {
  isEnabled: boolean;
  /** The height of what is swiped. */
  height: number;
  onSwiped: () => void;
}

/** Lets content follow a downward swipe; a long or fast one counts, a short one springs back. */
export function useSwipeDown(options: Options): { drag: Animated.Value; handlers: GestureResponderHandlers } {
  const latest = useRef(options);
  latest.current = options;
  const drag = useRef(new Animated.Value(0)).current;
  const isScrolling = useRef(false);

  const responder = useRef(
    PanResponder.create({
      onStartShouldSetPanResponderCapture: ({ nativeEvent }) => {
        isScrolling.current = isScrolledDown(nativeEvent.target);
        return false;
      },
      onMoveShouldSetPanResponder: (_, { dx, dy }) =>
        latest.current.isEnabled && !isScrolling.current && dy > START && dy > Math.abs(dx) * 1.5,
      onPanResponderMove: (_, { dy }) => drag.setValue(Math.max(dy, 0)),
      onPanResponderRelease: (_, { dy, vy }) => {
        if (dy > latest.current.height / 3 || vy > FAST) latest.current.onSwiped();
        else Animated.spring(drag, { toValue: 0, bounciness: 0, useNativeDriver: nativeDriver }).start();
      },
      onPanResponderTerminate: () => drag.setValue(0),
    }),
  ).current;

  return { drag, handlers: responder.panHandlers };
}
