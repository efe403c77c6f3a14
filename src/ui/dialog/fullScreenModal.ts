import { Platform, type ViewStyle } from 'react-native';
import { StyleSheet, size } from '@/ui/style';

const hasNotch = size.safeAreaBottomHeight > 0;

export const androidTopOffset = 44;

/** The status bar and the header above a full-screen page, in device points. */
export const iOSTopOffset =
  44 + (size.statusBarHeight + (hasNotch ? size.safeAreaTopHeight : 0)) * StyleSheet.ratio;

/** The first style on iPhones with a notch, the second on every other phone. */
export const ifiPhoneX = <T extends object, F extends object = Record<never, never>>(
  style: T,
  other?: F,
): T | F => (hasNotch ? style : (other ?? ({} as F)));

const wrapper: ViewStyle = { width: size.windowWidth, height: size.windowHeight };
const container: ViewStyle = {
  ...size.absoluteFillObject,
  top: Platform.OS === 'ios' ? iOSTopOffset : androidTopOffset,
};

export const fullScreenModalStyle = { wrapper, container };
