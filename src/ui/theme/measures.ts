const IPHONE_STATUS_BAR = 20;
const IPHONE_BOTTOM_INSET = 34;

export interface Device {
  os: string;
  window: { width: number; height: number };
  screenHeight: number;
  /** Android only. */
  statusBarHeight: number;
  hasNotch: boolean;
  hasDynamicIsland: boolean;
  ratio: number;
}

function topNotchInset({ hasNotch, hasDynamicIsland }: Device): number {
  if (hasDynamicIsland) return 36;
  return hasNotch ? 24 : 0;
}

function statusBarOf({ os, statusBarHeight }: Device): number {
  if (os === 'android') return statusBarHeight;
  return os === 'ios' ? IPHONE_STATUS_BAR : 0;
}

/** `window*`, `raw*`, `android*` and the fill style are device points, all else is design points. */
export function measureScreen(device: Device) {
  const { os, window, ratio } = device;
  const isAndroid = os === 'android';
  const statusBar = statusBarOf(device);
  const androidTopBarHeight = statusBar + (isAndroid ? 50 : 44);
  return {
    windowWidth: window.width,
    windowHeight: window.height,
    rawHeaderHeight: androidTopBarHeight + topNotchInset(device),
    androidTopBarHeight,
    statusBarFillObject: isAndroid ? { height: androidTopBarHeight, paddingTop: statusBar } : {},
    safeAreaTopHeight: topNotchInset(device) / ratio,
    safeAreaBottomHeight: (device.hasNotch ? IPHONE_BOTTOM_INSET : 0) / ratio,
    fullScreenWidth: 375,
    fullScreenHeight: window.height / ratio,
    statusBarHeight: statusBar / ratio,
    statusBarOffset: statusBar / ratio,
    softMenuHeight: isAndroid ? (device.screenHeight - window.height) / ratio : 0,
  };
}

/** The aspect is the window's height by its width. */
export function innerHeightOf(aspect: number): number {
  if (aspect < 1.5) return 190;
  if (aspect < 1.6) return 210;
  if (aspect < 1.7) return 240;
  return aspect < 1.8 ? 270 : 300;
}
