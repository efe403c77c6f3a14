import { View } from 'react-native';

/** In a browser gestures need no root. */
export const GestureRoot = View;
