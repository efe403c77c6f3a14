import { APP_HOST_CONFIG, BUILD_ENV, ENV } from '@/base/buildConfig';
import { captureException } from '@/base/errorReporter';
import { is } from '@/base/is';
import type { DictionaryCode, DistributionInfo } from '@/i18n/locales';
import type { TranslationTable } from '@/i18n/registry';
import { setting } from '@/platform/settings';
import { sendRequest } from '@/services/http/client';

/** A branch of the translation project, with the name under which the service distributes its dictionaries. */
export interface TranslationDistribution {
  branch: { name: string };
  distribution: { hash: string; name: string };
}

export interface TranslationResult extends DistributionInfo {
  translation: TranslationTable;
}

/** Will do for the local network, which has a single distribution. */
const ANY_HASH = '0'.repeat(27);

export const TRANSLATION_DISTRIBUTIONS: TranslationDistribution[] = [
  {
    branch: { name: 'master' },
    distribution: { name: 'master', hash: setting('TRANSLATION_HASH_MASTER', ANY_HASH) },
  },
  {
    branch: { name: 'release-2.12.0' },
    distribution: {
      name: 'release-2.12.0 distribution',
      hash: setting('TRANSLATION_HASH_2_12_0', ANY_HASH),
    },
  },
  {
    branch: { name: 'release-2.11.3' },
    distribution: {
      name: 'release-2.11.3 distribution',
      hash: setting('TRANSLATION_HASH_2_11_3', ANY_HASH),
    },
  },
];

const getHost = () =>
  setting(
    'TRANSLATION_HOST',
    BUILD_ENV === ENV.DEVELOPMENT
      ? new URL('translations', APP_HOST_CONFIG.DEVELOPMENT.SITES_URL).href
      : 'https://translations.velmora.invalid',
  );

/** Sends none of the backend's headers: the service is an outside one. */
async function getObject(url: string): Promise<Record<string, unknown>> {
  const body = await sendRequest({ method: 'get', url });
  if (!is.objectLike(body)) throw new Error(`No JSON object at ${url}`);
  return body as Record<string, unknown>;
}

function getContentPath(files: unknown, branch: string, dictionary: DictionaryCode): string {
  const [file] = (files ?? []) as string[];
  return file
    ? file.replace('%locale%', dictionary)
    : `/${branch}/src/i18n/locales/translations/${dictionary}.json`;
}

/** The texts of a dictionary file; empty ones and whatever else it holds are left out. */
function readTexts(table: unknown): TranslationTable {
  const entries = is.objectLike(table) && !Array.isArray(table) ? Object.entries(table) : [];
  const texts = entries.filter((entry): entry is [string, string] => is.string(entry[1]) && entry[1] !== '');
  if (texts.length === 0) throw new Error('The dictionary holds no texts');
  return Object.fromEntries(texts);
}

/** Downloads a dictionary from one distribution; a failure is reported and gives nothing. */
export async function getTranslationsRequest(
  { branch, distribution }: TranslationDistribution,
  dictionary: DictionaryCode,
): Promise<TranslationResult | undefined> {
  try {
    const base = `${getHost()}/${distribution.hash}`;
    const { files, timestamp: time } = await getObject(`${base}/manifest.json`);
    const timestamp = String(time ?? '');
    const path = getContentPath(files, branch.name, dictionary);
    const content = await getObject(`${base}/content${path}?timestamp=${timestamp}`);
    return {
      branchName: branch.name,
      distributionHash: distribution.hash,
      locale: dictionary,
      timestamp,
      translation: readTexts(content.default),
    };
  } catch (error) {
    captureException(error);
    return undefined;
  }
}
