import { showAlert } from '@/ui/dialog/showAlert';

const MOST_ALERTS = 5;
const PERIOD = 10_000;

let shownAt: number[] = [];

/**
 * Shows a dialog that a page has brought about. Dialogs cover the way out of the browser, so a page that opens one
 * behind the other gets the answer "no" for a while.
 */
export function showPageAlert(...alert: Parameters<typeof showAlert>): void {
  const now = Date.now();
  shownAt = shownAt.filter((time) => Math.abs(now - time) < PERIOD);
  if (shownAt.length >= MOST_ALERTS) {
    const [, , buttons] = alert;
    buttons?.find(({ style }) => style === 'cancel')?.onPress?.();
    return;
  }
  shownAt.push(now);
  showAlert(...alert);
}
