import { t } from '@/i18n/translate';
import { alert } from '@/platform/alert';
import type { AlertButton, AlertOptions } from '@/platform/alertTypes';

/** Opens the platform's dialog and returns at once. */
export function showAlert(
  title: string | null | undefined,
  message?: string | null,
  buttons: AlertButton[] = [{ text: t('ok') }],
  options?: AlertOptions,
): void {
  alert(title, message, buttons, options);
}
