import { type KeyboardTypeOptions, Platform } from 'react-native';

/** For amounts; Android's number pads lack the decimal point of some languages. */
export const getDecimalKeyboard = (): KeyboardTypeOptions =>
  Platform.select({ ios: 'numeric', web: 'decimal-pad', default: 'default' });

/**
 * Some languages' number pads have a comma only. Where a pasted one may as well separate thousands, it stays, and
 * the amount is none.
 */
export const withDecimalPoint = (amount: string): string =>
  /^[1-9]\d{0,2},\d{3}$/.test(amount) ? amount : amount.replace(',', '.');
