import { type KeyboardTypeOptions, Platform } from 'react-native';

/** For amounts; Android's number pads lack the decimal point of some languages. */
export const getDecimalKeyboard = (): KeyboardTypeOptions =>
  Platform.select({ ios: 'numeric', web: 'decimal-pad', default: 'default' });
