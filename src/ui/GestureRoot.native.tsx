import type { ComponentProps } from 'react';
import { useWindowDimensions, type ViewStyle } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { startWindow } from './startWindow';

/** What the camera, or Android's buttons for back and home, take at either side of a phone held sideways. */
const SIDE = 62;

/**
 * On a tablet or an open foldable the app is a column in the middle. On a phone that a page has turned it leaves just
 * the sides free.
 */
export function GestureRoot({ style, ...rest }: ComponentProps<typeof GestureHandlerRootView>) {
  const { width, height } = useWindowDimensions();
  const isTurned = height <= startWindow.width;
  // Half of a split screen looks the same, and has no room to give away.
  const maxWidth = isTurned ? Math.max(startWindow.width, width - 2 * SIDE) : startWindow.width;
  return <GestureHandlerRootView style={[style, column, { maxWidth }]} {...rest} />;
}

const column: ViewStyle = { width: '100%', alignSelf: 'center' };
