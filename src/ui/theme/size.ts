import { Dimensions, Platform, StatusBar } from 'react-native';
import { deviceInfo } from '@/platform/deviceInfo';
import { startWindow } from '@/ui/startWindow';
import { StyleSheet } from '@/ui/styleSheet';
import { measureScreen } from './measures';

const { ratio, originStyleSheet } = StyleSheet;

const isIphone = Platform.OS === 'ios';
const hasNotch = isIphone && deviceInfo.hasNotch();

const measures = measureScreen({
  os: Platform.OS,
  window: startWindow,
  screenHeight: Dimensions.get('screen').height,
  statusBarHeight: StatusBar.currentHeight ?? 0,
  hasNotch,
  hasDynamicIsland: isIphone && deviceInfo.hasDynamicIsland(),
  ratio,
});

/** The height of a header in design points, the top inset of a notched iPhone included. */
function getSafeHeaderHeight(height: number): number {
  const { width: windowWidth, height: windowHeight } = Dimensions.get('window');
  const isLandscape = windowWidth > windowHeight;
  const isPhoneInLandscape = Platform.OS === 'ios' && isLandscape && !Platform.isPad;
  const inset = hasNotch && !isLandscape ? 24 : 0;
  return ((isPhoneInLandscape ? 32 : height) + inset) / ratio;
}

const touchStyles = StyleSheet.create({
  icon: { width: 24, height: 24 },
  iconMini: { width: 16, height: 16 },
  touch: { width: 44, height: 44, justifyContent: 'center', alignItems: 'center' },
});

export const size = {
  ...measures,
  absoluteFillObject: { position: 'absolute', left: 0, right: 0, top: 0, bottom: 0 } as const,
  pixel: originStyleSheet.hairlineWidth,
  getSafeHeaderHeight,
  ...touchStyles,
};
