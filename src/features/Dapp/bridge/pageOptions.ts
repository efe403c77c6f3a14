import { processColor } from 'react-native';
import { is } from '@/base/is';
import { decodeAddress, getParamsObject } from '@/base/url';
import { color } from '@/ui/style';

type OptionValue = string | string[];

/** The colours and layout that a page chooses for the browser around it, by short keys. */
export interface PageOptions {
  title: string;
  /** The title stands beside the back button. */
  title_left: string;
  title_size: string;
  /** Header: foreground, background. */
  hfg: string;
  hbg: OptionValue;
  /** The header lies over the page, and becomes opaque over this distance of scrolling. */
  trans: string;
  trans_y: string;
  /** Status bar. */
  sfg: string;
  /** Page: background, foreground. */
  bbg: string;
  bfg: string;
  /** Progress bar: track, bar. */
  lbg: string;
  lfg: string;
}

export type PageOptionKey = keyof PageOptions;

export const defaultOptions: Readonly<PageOptions> = {
  title: '',
  title_left: '',
  title_size: '17',
  hfg: color.t1,
  hbg: '#ffffff',
  trans: '',
  trans_y: '',
  sfg: 'dark',
  bbg: '#ffffff',
  bfg: color.t1,
  lbg: '#ffffff',
  lfg: color.main,
};

export const PreloadStatusBarStyleValues = {
  default: 'default',
  light: 'light-content',
  dark: 'dark-content',
} as const;
export type StatusBarStyle = (typeof PreloadStatusBarStyleValues)[keyof typeof PreloadStatusBarStyleValues];

const isColor = (value: unknown) => is.rgbColor(value) || is.hexColorOrHexAlpha(value);
const isColorOrColors = (value: unknown) =>
  Array.isArray(value) ? value.length > 0 && value.length <= 8 && value.every(isColor) : isColor(value);
const isShortText = (value: unknown) => is.string(value) && value.length <= 200;
const isFlag = (value: unknown) => is.string(value) && value.length <= 5;
const isBetween = (least: number, most: number) => (value: unknown) =>
  is.string(value) && is.numberLike(value) && Number(value) >= least && Number(value) <= most;

export const optionsValidates: Record<PageOptionKey, (value: unknown) => boolean> = {
  title: isShortText,
  title_left: isFlag,
  title_size: isBetween(8, 30),
  hfg: isColor,
  hbg: isColorOrColors,
  trans: isFlag,
  trans_y: isBetween(0, 10_000),
  sfg: (value) => is.string(value) && Object.hasOwn(PreloadStatusBarStyleValues, value),
  bbg: isColor,
  bfg: isColor,
  lbg: isColor,
  lfg: isColor,
};

/** Whether the key may hold a list of colours, drawn as a gradient. */
export const isLinearColorKey = (key: string): boolean => key === 'hbg';

const optionKeys = Object.keys(defaultOptions) as PageOptionKey[];

/** The options among the values that exist and hold what they should. */
export const pickValidOptions = (read: (key: PageOptionKey) => unknown): Partial<PageOptions> =>
  Object.fromEntries(
    optionKeys
      .map((key) => [key, read(key)] as const)
      .filter(([key, value]) => !is.nil(value) && optionsValidates[key](value)),
  );

const toHexPair = (value: number) => Math.round(value).toString(16).padStart(2, '0');

/** The colour with this opacity, from 0 to 1. */
export function addColorAlpha(value: string, alpha: number): string {
  const [red, green, blue] = value.match(/\d+(\.\d+)?/g) ?? [];
  if (is.rgbColor(value)) return `rgba(${red}, ${green}, ${blue}, ${alpha})`;
  const digits = value.replace('#', '');
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits.slice(0, 6);
  return `#${full}${toHexPair(alpha * 255)}`;
}

/** Red, green and blue, and the opacity from 0 to 1. */
function toChannels(value: string): [number[], number] {
  const argb = Number(processColor(PagePreloadOptions.colorPipe(value)) ?? 0);
  return [[16, 8, 0].map((bits) => (argb >>> bits) & 255), (argb >>> 24) / 255];
}

/** What the eye sees of a colour that lies over another. */
function lay(value: string, below: number[]): number[] {
  const [channels, alpha] = toChannels(value);
  return channels.map((channel, index) => channel * alpha + (below[index] ?? 0) * (1 - alpha));
}

const getBrightness = ([red = 0, green = 0, blue = 0]: number[]) =>
  0.299 * red + 0.587 * green + 0.114 * blue;

/** Of 255. What differs by less can hardly be told apart. */
const LEAST_CONTRAST = 40;
const WHITE = [255, 255, 255];

function isReadable(value: string, background: string): boolean {
  const below = lay(background, WHITE);
  return Math.abs(getBrightness(lay(value, below)) - getBrightness(below)) >= LEAST_CONTRAST;
}

/** A page must not hide the way out: where the header's colours are alike, the app's own hold. */
export function keepHeaderReadable(options: PageOptions): PageOptions {
  const { hfg, hbg } = options;
  if ([hbg].flat().every((background) => isReadable(hfg, background))) return options;
  return { ...options, hfg: defaultOptions.hfg, hbg: defaultOptions.hbg };
}

/** Reads the options out of a page's address, so that a page can choose its colours before it loads. */
export class PagePreloadOptions {
  private readonly options: PageOptions;

  constructor(readonly url: string) {
    const params = getParamsObject(decodeAddress(url));
    const read = (key: PageOptionKey) => {
      const value = params.get(key);
      return value && isLinearColorKey(key) ? this.linearToColors(value) : value;
    };
    this.options = { ...defaultOptions, ...pickValidOptions(read) };
  }

  getOptions(): PageOptions {
    return this.options;
  }

  linearToColors(value: string): OptionValue {
    return value.includes(',') && !is.rgbColor(value) ? value.split(',').filter(Boolean) : value;
  }

  static colorPipe(value: OptionValue): string {
    const first = Array.isArray(value) ? (value[0] ?? '') : value;
    return is.hexColorOrHexAlpha(first) && !first.startsWith('#') ? `#${first}` : first;
  }

  static addAlphaToHex(value: OptionValue, alpha: number): string {
    return addColorAlpha(PagePreloadOptions.colorPipe(value), alpha);
  }

  static statusStylePipe(value: string): StatusBarStyle {
    return Object.hasOwn(PreloadStatusBarStyleValues, value)
      ? PreloadStatusBarStyleValues[value as keyof typeof PreloadStatusBarStyleValues]
      : 'default';
  }

  static numberPipe(value: unknown): number {
    return Number(value) || 0;
  }
}
