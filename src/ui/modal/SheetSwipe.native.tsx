import type { SheetSwipeProps } from './sheetSwipeProps';

/** On a phone the stack itself follows the swipe. */
export const SheetSwipe = ({ children }: SheetSwipeProps) => children;
