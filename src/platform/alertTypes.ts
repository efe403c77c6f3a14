export interface AlertButton {
  text?: string;
  onPress?: () => void;
  style?: 'default' | 'cancel' | 'destructive';
}

export interface AlertOptions {
  /** The dialog can be left without a button. */
  cancelable?: boolean;
  onDismiss?: () => void;
}

/** Returns how to settle the dialog as cancelled. A phone shows it on until a button is pressed. */
export type ShowDialog = (
  title: string | null | undefined,
  message?: string | null,
  buttons?: AlertButton[],
  options?: AlertOptions,
) => () => void;
