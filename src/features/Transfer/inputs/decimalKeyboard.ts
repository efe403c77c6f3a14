import { type KeyboardTypeOptions, Platform } from 'react-native';
import { deviceInfo } from '@/platform/deviceInfo';

/** For amounts; Android's number pads lack the decimal point of some languages. */
export const getDecimalKeyboard = (): KeyboardTypeOptions =>
  Platform.select({ ios: 'numeric', web: 'decimal-pad', default: 'default' });

/**
 * iPhones' number pads have one separator alone. Where that is the comma, one that has just been typed begins the
 * decimals; elsewhere it comes from another keyboard, and may separate thousands.
 */
export const readTyped = (text: string): string =>
  Platform.OS === 'ios' && deviceInfo.getDecimalSeparator() === ',' ? text.replace(/,$/, '.') : text;

/** Whether the comma may as well separate thousands as decimals. */
export const isAmbiguous = (amount: string): boolean => /^[1-9]\d{0,2},\d{3}$/.test(amount.trim());

const WITH_SPACES = /^\s*\d{1,3}(\s\d{3})+([.,]\d*)?\s*$/;

/**
 * The amount with a point before its decimals and no spaces between its thousands. Some languages' number pads
 * have a comma only; an ambiguous one stays, and the amount is none. Give it the whole text: a part of it may
 * read otherwise.
 */
export function withDecimalPoint(typed: string): string {
  const amount = WITH_SPACES.test(typed) ? typed.replace(/\s/g, '') : typed;
  return isAmbiguous(amount) ? amount : amount.replace(',', '.');
}
