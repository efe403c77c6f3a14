import { createContext, useContext } from 'react';

export interface ModalConfig {
  /** The visible height of the sheet in device points; null for one that fills the screen. */
  height: number | null;
  /** How far the sheet is moved down from the top of its card, in device points; absent outside sheets. */
  offset?: number;
  /** The same in design points. */
  offsetPX?: number;
  isFullModal: boolean;
}

export const modalConfig: ModalConfig = { height: null, isFullModal: true };

export const ModalContext = createContext(modalConfig);

export const useModalContext = () => useContext(ModalContext);
