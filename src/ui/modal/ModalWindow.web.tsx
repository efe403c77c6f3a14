import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { View, type ViewStyle } from 'react-native';

interface Props {
  isOpen: boolean;
  children: ReactNode;
}

/** A layer over the whole page. */
export function ModalWindow({ children }: Props) {
  return createPortal(<View style={fixedFill}>{children}</View>, document.body);
}

const fixedFill = {
  position: 'fixed',
  top: 0,
  right: 0,
  bottom: 0,
  left: 0,
  zIndex: 1000,
} satisfies ViewStyle;
