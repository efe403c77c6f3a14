import type { ComponentProps } from 'react';
import type { ViewStyle } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { startWindow } from './startWindow';

/** On a tablet or an open foldable the app is a column in the middle. */
export const GestureRoot = ({ style, ...rest }: ComponentProps<typeof GestureHandlerRootView>) => (
  <GestureHandlerRootView style={[style, column]} {...rest} />
);

const column: ViewStyle = { width: '100%', maxWidth: startWindow.width, alignSelf: 'center' };
