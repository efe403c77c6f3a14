import type { ReactNode } from 'react';

export interface SheetSwipeProps {
  isEnabled: boolean;
  /** The visible height of the sheet, in device points. */
  height: number;
  onSwiped: () => void;
  children: ReactNode;
}
