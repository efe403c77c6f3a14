import type { ViewStyle } from 'react-native';
import { innerHeightOf } from './measures';
import { size } from './size';

const verticallyCenter: ViewStyle = { flexDirection: 'row', alignItems: 'center' };
const alignCenter: ViewStyle = { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' };

export const layout = {
  verticallyCenter,
  alignCenter,
  innerHeight: innerHeightOf(size.windowHeight / size.windowWidth),
};
