import type { AlertButton, AlertOptions } from './alertTypes';

type Action = (() => void) | undefined;

const cancels = new Set<() => void>();

function findCancelAction(buttons: AlertButton[], { onDismiss }: AlertOptions): Action {
  if (onDismiss) return onDismiss;
  const [first, ...others] = buttons;
  const cancelButton = buttons.find(({ style }) => style === 'cancel');
  return (cancelButton ?? (others.length === 0 ? first : undefined))?.onPress;
}

/** What leaving a dialog means: the answer "no" of a question, or a notice's only button if nothing follows. */
export function findNo(buttons: AlertButton[]): AlertButton | undefined {
  const [first, ...others] = buttons;
  if (others.length === 0) return first?.onPress ? undefined : first;
  return buttons.find(({ style }) => style === 'cancel');
}

/** Takes the answer to a dialog; only the first one counts. `cancel` settles it as cancelled. */
export function trackAlert(buttons: AlertButton[], options: AlertOptions, remove?: () => void) {
  const answer = (action: Action) => {
    if (!cancels.delete(cancel)) return;
    remove?.();
    action?.();
  };
  const cancel = () => answer(findCancelAction(buttons, options));
  cancels.add(cancel);
  return { answer, cancel };
}

/**
 * Settles all open dialogs as cancelled. A phone shows them on until a button is pressed, which then does
 * nothing more.
 */
export function cancelAlerts(): void {
  for (const cancel of [...cancels]) cancel();
}
