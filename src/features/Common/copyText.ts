import { t } from '@/i18n/translate';
import { setString } from '@/platform/clipboard';
import { Toast } from '@/ui/toast/Toast';

/** Copies the text, then tells the user so. */
export async function copyText(text: string, message = t('copied')): Promise<void> {
  await setString(text);
  Toast.info(message);
}
