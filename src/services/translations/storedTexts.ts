import { updateMomentLocal } from '@/base/date';
import { captureException } from '@/base/errorReporter';
import { BUILT_IN_TRANSLATIONS, convertToCrowdinLocale, loadDefaultTranslation } from '@/i18n/locales';
import { installTranslation } from '@/i18n/translate';
import { selectLocale, selectTranslation } from '@/store/deviceSelectors';

/**
 * Puts the stored language to use, for texts and dates. A downloaded table may be older than this version of the
 * app: what it lacks comes from the built-in one of the same language.
 */
export function installStoredTexts(): void {
  const locale = selectLocale();
  const builtIn = BUILT_IN_TRANSLATIONS[convertToCrowdinLocale(locale)];
  installTranslation(locale, { ...builtIn, ...selectTranslation() });
  updateMomentLocal(locale);
}

/** The same, once the built-in texts of the language are there. */
export async function loadStoredTexts(): Promise<void> {
  await loadDefaultTranslation(selectLocale()).catch(captureException);
  installStoredTexts();
}
