import { Dimensions } from 'react-native';

const WIDEST_PHONE = 440;

const { width, height, ...rest } = Dimensions.get('window');

/** The window as the app found it at its start. On a tablet or an open foldable the app is drawn as on a large phone. */
export const startWindow = { ...rest, width: Math.min(width, WIDEST_PHONE), height };
