import { BUILD_ENV, ENV } from '@/base/buildConfig';
import { getVersion } from '@/base/device';
import { doNothing } from '@/base/errorReporter';
import { is } from '@/base/is';
import { isFixedText } from '@/i18n/fixedTexts';
import {
  convertToCrowdinLocale,
  getAvailableLocaleObj,
  getDefaultDistributionInfo,
  type LocaleObj,
  loadDefaultTranslation,
} from '@/i18n/locales';
import type { TranslationTable } from '@/i18n/registry';
import {
  getTranslationsRequest,
  TRANSLATION_DISTRIBUTIONS,
  type TranslationResult,
} from '@/services/translations/distributions';
import { installStoredTexts, loadStoredTexts } from '@/services/translations/storedTexts';
import { setDistributionInfo, setLocale, setTranslation } from '@/store/deviceActions';
import { selectDistributionInfo, selectLocale, selectTranslation } from '@/store/deviceSelectors';
import { dispatch } from '@/store/storeAccessor';

/** Builds for users take the main branch alone, all others try that of their version first. */
function listDistributions() {
  const branches = BUILD_ENV === ENV.PRODUCTION ? ['master'] : [`release-${getVersion()}`, 'master'];
  return branches.flatMap(
    (name) => TRANSLATION_DISTRIBUTIONS.find(({ branch }) => branch.name === name) ?? [],
  );
}

const keepFixedTexts = (translation: TranslationTable, builtIn: TranslationTable): TranslationTable => ({
  ...Object.fromEntries(Object.entries(translation).filter(([key]) => !isFixedText(key))),
  ...Object.fromEntries(Object.entries(builtIn).filter(([key]) => isFixedText(key))),
});

/** The newest dictionary of a language; the built-in one when none can be downloaded. */
export async function getTranslationsFromCrowdin(locale: string): Promise<TranslationResult> {
  const dictionary = convertToCrowdinLocale(locale);
  const builtIn = await loadDefaultTranslation(dictionary);
  for (const distribution of listDistributions()) {
    const result = await getTranslationsRequest(distribution, dictionary);
    if (result) return { ...result, translation: keepFixedTexts(result.translation, builtIn) };
  }
  return { ...getDefaultDistributionInfo(dictionary), translation: builtIn };
}

/** Leaves alone what has not changed: each change writes the whole table to the device's storage. */
function store(locale: string, { translation, ...distributionInfo }: TranslationResult): void {
  if (!is.shallowEqual(distributionInfo, selectDistributionInfo())) {
    dispatch(setDistributionInfo(distributionInfo));
  }
  if (locale !== selectLocale()) dispatch(setLocale(locale));
  if (!is.shallowEqual(translation, selectTranslation())) dispatch(setTranslation(translation));
}

let refreshes = 0;

/** A refresh that a later one has overtaken must not bring its language back. */
async function refresh(locale: string) {
  refreshes += 1;
  const own = refreshes;
  const result = await getTranslationsFromCrowdin(locale);
  const isLatest = own === refreshes;
  if (isLatest) store(locale, result);
  return { translation: result.translation, isLatest };
}

/** Downloads and stores the texts of a language; `initTranslations` then puts them to use. */
export async function getLocalePackageFromServer({
  code,
}: Pick<LocaleObj, 'code'>): Promise<TranslationTable> {
  return (await refresh(code)).translation;
}

async function refreshInstalled(locale: string): Promise<void> {
  const { isLatest } = await refresh(getAvailableLocaleObj(locale).code);
  if (isLatest) await loadStoredTexts();
}

/** Puts the stored texts to use before it returns, and downloads newer ones when asked to. */
export async function initTranslations(isDownloading = false): Promise<void> {
  installStoredTexts();
  // They stay in use when the refresh fails.
  if (isDownloading) await refreshInstalled(selectLocale()).catch(doNothing);
  else await loadStoredTexts();
}
