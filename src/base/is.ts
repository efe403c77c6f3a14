import deepEqual from 'fast-deep-equal';
import { Platform } from 'react-native';
import { shallowEqual } from 'react-redux';
import { deviceInfo } from '@/platform/deviceInfo';

const matches = (pattern: RegExp) => (value: unknown) => typeof value === 'string' && pattern.test(value);

const android = () => Platform.OS === 'android';
const iOS = () => Platform.OS === 'ios';

const string = (value: unknown): value is string => typeof value === 'string';
const number = (value: unknown): value is number => typeof value === 'number' && !Number.isNaN(value);
const nil = (value: unknown): value is null | undefined => value === null || value === undefined;
const objectLike = (value: unknown): value is object => typeof value === 'object' && value !== null;

const decimalText = matches(/^\s*[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?\s*$/i);
const wholeText = matches(/^0*[1-9]\d*$/);

function empty(value: unknown): boolean {
  if (nil(value) || value === '') return true;
  if (value instanceof Map || value instanceof Set) return value.size === 0;
  return objectLike(value) && Object.keys(value).length === 0;
}

export const is = {
  android,
  iOS,
  /** The device has a screen notch. */
  iphoneX: () => iOS() && deviceInfo.hasNotch(),
  hasDynamicIsland: () => iOS() && deviceInfo.hasDynamicIsland(),
  string,
  number,
  undefined: (value: unknown): value is undefined => value === undefined,
  nil,
  objectLike,
  /** A finite number, or a text that reads as a decimal number. */
  numberLike: (value: unknown) => Number.isFinite(value) || decimalText(value),
  positiveIntegerLike: (value: unknown) =>
    wholeText(value) || (Number.isInteger(value) && (value as number) > 0),
  validValue: (value: unknown) => !nil(value) && value !== '' && !Number.isNaN(value),
  empty,
  shallowEqual,
  deepEqual,
  http: matches(/^http:\/\//i),
  httpOrHttps: matches(/^https?:\/\//i),
  /** Only characters that a domain name may hold. */
  safeString: matches(/^[a-z0-9.-]+$/i),
  hexMessage: matches(/^0x[0-9a-f]+$/i),
  rgbColor: matches(/^rgba?\(\s*\d{1,3}\s*(,\s*\d{1,3}\s*){2}(,\s*(\d+|\d*\.\d+)\s*)?\)$/i),
  hexColorOrHexAlpha: matches(/^#?([0-9a-f]{3}|[0-9a-f]{6}|[0-9a-f]{8})$/i),
  /** Image hosts that not every network lets through. */
  externalGoogleCDNUrl: matches(/^https?:\/\/([a-z0-9-]+\.)*(googleusercontent|ggpht|gstatic)\.com\//i),
  /** One of the app's own links. */
  DeepLink: matches(/^velmorav2:\/\//i),
};
