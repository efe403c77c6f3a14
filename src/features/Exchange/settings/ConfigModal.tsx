import type { SendOrderMode } from '@/features/Exchange/rules/sendOrderModes';

export interface ConfigModalProps {
  modalVisible: boolean;
  /** Marks the choice of who sends a trade as new. */
  showBadge: boolean;
  /** As stored; nothing stored means that the wallet sends its trades itself. */
  sendOrderMode?: SendOrderMode | null;
  payeeEnable: boolean;
  /** Called whenever the sheet closes. */
  handleCancelPress: () => void;
  handleOpen: () => void;
  setSendOrderMode: (mode: SendOrderMode) => void;
  setPayeeVisible: (isVisible: boolean) => void;
}

/** How trades are sent, to whom, and how far their price may move. */
export function ConfigModal(_props: ConfigModalProps) {
  return null;
}
