import type { AlertButton, AlertOptions } from './alertTypes';

type Action = (() => void) | undefined;

const cancels = new Set<() => void>();

function findCancelAction(buttons: AlertButton[], { onDismiss }: AlertOptions): Action {
  if (onDismiss) return onDismiss;
  const [first, ...others] = buttons;
  const cancelButton = buttons.find(({ style }) => style === 'cancel');
  return (cancelButton ?? (others.length === 0 ? first : undefined))?.onPress;
}

/** The answer "no" of a question, which leaving it means too; a notice has none. */
export const findNo = (buttons: AlertButton[]): AlertButton | undefined =>
  buttons.length > 1 ? buttons.find(({ style }) => style === 'cancel') : undefined;

/** Takes the answer to a dialog; only the first one counts. */
export function trackAlert(buttons: AlertButton[], options: AlertOptions, remove?: () => void) {
  const answer = (action: Action) => {
    if (!cancels.delete(cancel)) return;
    remove?.();
    action?.();
  };
  const cancel = () => answer(findCancelAction(buttons, options));
  cancels.add(cancel);
  return answer;
}

/**
 * Settles all open dialogs as cancelled. A phone shows them on until a button is pressed, which then does
 * nothing more.
 */
export function cancelAlerts(): void {
  for (const cancel of [...cancels]) cancel();
}
