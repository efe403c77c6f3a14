import { useContext, useRef } from 'react';
import { Animated, Dimensions, type GestureResponderHandlers, PanResponder } from 'react-native';
import { nativeDriver } from '@/ui/nativeDriver';
import { SystemButtonsContext } from '@/ui/SystemButtonsContext';
import { StyleSheet } from '@/ui/styleSheet';
import { MODAL_CONSTANTS } from './constants';
import { isScrolledDown } from './scrolled';

const START = 8;
const FAST = 0.6;

interface Options {
  isEnabled: boolean;
  /** The height of what is swiped. */
  height: number;
  /** It stands in the middle of the window, not at its end. */
  isCentered?: boolean;
  onSwiped: () => void;
}

/** A swipe that begins further down belongs to the content. */
function isNearTop(pageY: number, { height, isCentered, buttons }: Options & { buttons: number }): boolean {
  const above = Dimensions.get('window').height - buttons - height;
  return pageY - (isCentered ? above / 2 : above) <= MODAL_CONSTANTS.GESTURE_OFFSET * StyleSheet.ratio;
}

/** Lets content follow a downward swipe; a long or fast one counts, a short one springs back. */
export function useSwipeDown(options: Options): { drag: Animated.Value; handlers: GestureResponderHandlers } {
  const place = { ...options, buttons: useContext(SystemButtonsContext) };
  const latest = useRef(place);
  latest.current = place;
  const drag = useRef(new Animated.Value(0)).current;
  const isOfContent = useRef(false);

  const responder = useRef(
    PanResponder.create({
      onStartShouldSetPanResponderCapture: ({ nativeEvent }) => {
        isOfContent.current =
          !isNearTop(nativeEvent.pageY, latest.current) || isScrolledDown(nativeEvent.target);
        return false;
      },
      onMoveShouldSetPanResponder: (_, { dx, dy }) =>
        latest.current.isEnabled && !isOfContent.current && dy > START && dy > Math.abs(dx) * 1.5,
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
