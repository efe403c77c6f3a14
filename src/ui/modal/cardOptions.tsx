import type { StackCardStyleInterpolator, StackNavigationOptions } from '@react-navigation/stack';
import type { ReactNode } from 'react';
import { Animated, Platform } from 'react-native';
import { size } from '@/ui/theme/size';
import { MODAL_CONSTANTS } from './constants';

const { CARD_RADIUS, GESTURE_OFFSET } = MODAL_CONSTANTS;
const SCREEN_RADIUS = size.safeAreaBottomHeight > 0 ? 38 : 0;

const clamped = (progress: Animated.AnimatedInterpolation<number>) =>
  progress.interpolate({ inputRange: [0, 1], outputRange: [0, 1], extrapolate: 'clamp' });

/** A card rises from below the screen and stays in place while another one covers it. */
const forSheet: StackCardStyleInterpolator = ({ index, current, next, layouts: { screen }, insets }) => {
  const isFirst = index === 0;
  const progress = next
    ? Animated.add(clamped(current.progress), clamped(next.progress))
    : clamped(current.progress);

  const radiusOf = () => {
    if (screen.width > screen.height) return 0;
    if (!isFirst) return CARD_RADIUS;
    return progress.interpolate({
      inputRange: [0, 1, 1.0001, 2],
      outputRange: [0, 0, SCREEN_RADIUS, CARD_RADIUS],
    });
  };
  const radius = radiusOf();

  return {
    cardStyle: {
      overflow: 'hidden',
      borderTopLeftRadius: radius,
      borderTopRightRadius: radius,
      marginTop: isFirst ? 0 : insets.top,
      marginBottom: 0,
      transform: [
        { translateY: progress.interpolate({ inputRange: [0, 1, 2], outputRange: [screen.height, 0, 0] }) },
      ],
    },
  };
};

interface ParentOptions {
  offset?: number;
  disableGesture?: boolean;
  overlay?: ReactNode;
}

/** For the card that holds the whole sheet stack, while a half sheet is on top. */
export const makeParentModalOptions = ({
  offset = 0,
  disableGesture = false,
  overlay,
}: ParentOptions): StackNavigationOptions => ({
  gestureEnabled: !disableGesture,
  gestureResponseDistance: offset + GESTURE_OFFSET,
  cardStyle: { backgroundColor: 'transparent' },
  cardOverlayEnabled: true,
  cardOverlay: () => overlay,
  cardStyleInterpolator: forSheet,
  detachPreviousScreen: false,
});

/** For the own card of a half sheet. */
export const makeModalOptions = ({ offset = 0 } = {}): StackNavigationOptions => ({
  cardStyle: {
    backgroundColor: 'transparent',
    top: offset,
    borderTopLeftRadius: CARD_RADIUS,
    borderTopRightRadius: CARD_RADIUS,
    // The area above the sheet answers to presses from inside this card.
    overflow: 'visible',
  },
  cardOverlayEnabled: false,
  cardStyleInterpolator: forSheet,
  detachPreviousScreen: false,
});

/** For the card that holds the whole sheet stack, while a sheet that fills the screen is on top. */
export function makeParentFullModalOptions(
  disableGesture = false,
  disableGestureOffsetInFullScreen = false,
): StackNavigationOptions {
  const startsAnywhere = Platform.OS === 'ios' && !disableGestureOffsetInFullScreen;
  return {
    gestureEnabled: !disableGesture,
    ...(startsAnywhere && { gestureResponseDistance: size.fullScreenHeight }),
  };
}
