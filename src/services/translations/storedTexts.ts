import { updateMomentLocal } from '@/base/date';
import { installTranslation } from '@/i18n/translate';
import { selectLocale, selectTranslation } from '@/store/deviceSelectors';

/** Puts the stored language to use, for texts and dates. */
export function installStoredTexts(): void {
  const locale = selectLocale();
  installTranslation(locale, selectTranslation());
  updateMomentLocal(locale);
}
