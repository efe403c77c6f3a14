/*
 * Locks the screen's orientation and reads it through Expo, translating the library's values into
 * the app's own names.
 */
import {
  Orientation as DeviceOrientation,
  getOrientationAsync,
  lockAsync,
  OrientationLock,
} from 'expo-screen-orientation';
import type { Orientation } from './orientationTypes';

/**
 * The Record type makes the compiler demand a name for each value of the library's enum.
 */
const names: Record<DeviceOrientation, Orientation> = {
  [DeviceOrientation.UNKNOWN]: 'UNKNOWN',
  [DeviceOrientation.PORTRAIT_UP]: 'PORTRAIT',
  [DeviceOrientation.PORTRAIT_DOWN]: 'PORTRAIT-UPSIDEDOWN',
  [DeviceOrientation.LANDSCAPE_LEFT]: 'LANDSCAPE-LEFT',
  [DeviceOrientation.LANDSCAPE_RIGHT]: 'LANDSCAPE-RIGHT',
};

export const lockPortrait = (): Promise<void> => lockAsync(OrientationLock.PORTRAIT_UP);
/**
 * Either landscape side is allowed, whereas lockPortrait holds one.
 */
export const lockLandscape = (): Promise<void> => lockAsync(OrientationLock.LANDSCAPE);

export const getOrientation = async (): Promise<Orientation> => names[await getOrientationAsync()];
