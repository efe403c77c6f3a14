import { Dimensions } from 'react-native';
import { StyleSheet } from '@/ui/styleSheet';

type Height = number | null | undefined;

const isHeight = (height: unknown): height is number => typeof height === 'number' && height > 0;

export function toDeviceHeight<T extends Height>(height: T): T | number {
  return isHeight(height) ? height * StyleSheet.ratio : height;
}

export function toDesignHeight<T extends Height>(height: T): T | number {
  return isHeight(height) ? height / StyleSheet.ratio : height;
}

export interface SheetNavigation {
  getState?: () => { index: number; routes?: { key: string }[] } | undefined;
}

interface Place {
  /** Visible height and safe-area top inset, in device points. */
  height?: Height;
  top: number;
  /** What the system's buttons take of the window. */
  bottom?: number;
  navigation?: SheetNavigation;
  /** The sheet's own route; without it the stack's current one counts. */
  routeKey?: string;
}

/** How far a sheet moves down from the top of its card so that just its height shows. */
export function getOffset({ height, top, bottom = 0, navigation, routeKey }: Place): number {
  if (!height) return 0;
  const state = navigation?.getState?.();
  const ownIndex = state?.routes?.findIndex(({ key }) => key === routeKey) ?? -1;
  const depth = Math.max(ownIndex >= 0 ? ownIndex : (state?.index ?? 0), 0);
  const room = Dimensions.get('window').height - top - bottom;
  // A window lower than the sheet, as that of a phone held sideways, shows its upper part.
  return Math.max(room - height, 0) - depth * top;
}
