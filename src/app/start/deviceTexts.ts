import { captureException } from '@/base/errorReporter';
import { getDefaultLocale, getDefaultTranslation, loadDefaultTranslation } from '@/i18n/locales';
import { installTranslation } from '@/i18n/translate';
import { storeAccessor } from '@/store/storeAccessor';

/** Until the store tells the user's language, texts are in the device's. */
export async function installDeviceTexts(): Promise<void> {
  if (storeAccessor.getState()) return;
  const locale = getDefaultLocale();
  await loadDefaultTranslation(locale).catch(captureException);
  installTranslation(locale, getDefaultTranslation(locale));
}
