import { t } from '@/i18n/translate';
import type { ImageSource } from '@/ui/icon/Image';
import { findIcon } from '@/ui/icon/icon';
import { color, icon, size } from '@/ui/style';

/** The colours of an entry's label. */
export const FunctionBarColor = { NORMAL: color.t2, OFFLINE: color.yellow } as const;

/** The height of one row in a sheet of shortcuts. */
export const FUNCTION_BAR_BASE_HEIGHT = 81;
/** The home page shows this many entries side by side; with more the bar scrolls. */
export const VIEW_FULL_BARS_MAX_COUNT = 4;

export const MAX_MESSAGE_COUNT = 99;
export const MAX_MESSAGE_COUNT_VIEW = '99+';

export const withOfflineElement = <Element>(
  isOffline: boolean,
  normal: Element,
  offline: Element,
): Element => (isOffline ? offline : normal);

export const withOfflineText = (isOffline: boolean, text: string): string =>
  withOfflineElement(isOffline, text, t('offline_sign'));

export const withOfflineIcon = (isOffline: boolean, picture: ImageSource): ImageSource =>
  withOfflineElement(isOffline, picture, icon.offlineSign);

export const withOfflineColor = (isOffline: boolean): string =>
  withOfflineElement<string>(isOffline, FunctionBarColor.NORMAL, FunctionBarColor.OFFLINE);

/** The app's own icon behind a key such as "icon.scan". */
export const getLogoFromLocal = (key: string): ImageSource => findIcon(key.split('.')[1] ?? '');

export function getIconResource(picture: ImageSource): ImageSource {
  if (typeof picture !== 'string') return picture;
  return picture.startsWith('http') ? { uri: picture } : getLogoFromLocal(picture);
}

export const isEnableScroll = (count: number): boolean => count > VIEW_FULL_BARS_MAX_COUNT;

/** The width of one entry in percent of the visible bar; the last one shown is cut to tell of more. */
export const calcFunctionBarWidth = (count: number): number =>
  100 / (isEnableScroll(count) ? VIEW_FULL_BARS_MAX_COUNT + 0.5 : count);

/** The width of all entries by that of the visible bar. */
export const calcFunctionBarContainerWidth = (count: number): `${number}%` =>
  `${calcFunctionBarWidth(count) * count}%`;

/** The width of one entry by that of all entries. */
export const calcUnitFunctionBarWidth = (count: number): `${number}%` => `${100 / count}%`;

export const calcFunctionBarModalHeight = (rows: number, extra = 0): number =>
  FUNCTION_BAR_BASE_HEIGHT * rows + size.safeAreaBottomHeight + extra;

export const limitMessageCount = <Shown>(count: number, max: number, shown: Shown): number | Shown =>
  count > max ? shown : count;

export const limit99MessageCount = <Shown>(count: number, shown: Shown): number | Shown =>
  limitMessageCount(count, MAX_MESSAGE_COUNT, shown);

export const limit99MessageCountWithFormat = (count: number): number | string =>
  limit99MessageCount(count, MAX_MESSAGE_COUNT_VIEW);
