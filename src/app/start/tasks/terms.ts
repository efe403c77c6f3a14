import { compareSemver } from '@/base/validators';
import { createConfigHooks, getFallbackData } from '@/store/localData/configHooks';
import * as setters from '@/store/localData/globalSetters';
import { globalQuandrelTermsState, globalTermsState, type TermsRecord } from '@/store/localData/globalStates';
import type { SyncedLocalState } from '@/store/localData/localData';
import { QUANDREL_TERMS, staticConfigByEnv, VELMORA_TERMS } from '@/store/remoteConfig/fallbacks';
import { getTermLocaleByAppLocale, isZHTermByAppLocale } from '@/store/remoteConfig/termsLocale';
import type { TermsMetadata, TermsPage } from '@/store/remoteConfig/types';

/** What a version shows while an app store reviews it. */
export const TOS_IN_REVIEW = {
  en: {
    get content() {
      return staticConfigByEnv.production.OStaticTermsVelmoraEnUs.html;
    },
  },
  zh: {
    get content() {
      return staticConfigByEnv.production.OStaticTermsVelmoraZhCn.html;
    },
  },
};

interface Terms {
  state: SyncedLocalState<TermsRecord>;
  store: (fields: Partial<TermsRecord>) => void;
  entry: TermsMetadata | undefined;
  loadPage: () => Promise<TermsPage>;
}

function loadVelmoraPage(): Promise<TermsPage> {
  const { OStaticTermsVelmoraZhCn, OStaticTermsVelmoraEnUs } = getFallbackData();
  return isZHTermByAppLocale()
    ? createConfigHooks('terms-velmora-zh-cn').syncTermsVelmoraZhCnConfig(OStaticTermsVelmoraZhCn)
    : createConfigHooks('terms-velmora-en-us').syncTermsVelmoraEnUsConfig(OStaticTermsVelmoraEnUs);
}

const loadQuandrelPage = (): Promise<TermsPage> =>
  createConfigHooks('terms-quandrel-en-us').syncTermsQuandrelEnUsConfig(
    getFallbackData().OStaticTermsQuandrelEnUs,
  );

/** A newer version has to be agreed to anew, the same one in another language hasn't. */
async function updateContent({ state, store, entry, loadPage }: Terms): Promise<void> {
  if (!entry) return;
  const stored = state.get();
  const isNewer = compareSemver(stored.version, entry.version) === -1;
  const { version, locale } = entry;
  if (!isNewer && stored.content && stored.locale === locale) return;
  const { html } = await loadPage();
  if (html)
    store({
      ...stored,
      version,
      locale,
      content: html,
      agree: !isNewer && (stored.agree || !stored.content),
    });
}

function updateLink({ state, store, entry }: Terms): void {
  if (entry?.link && entry.link !== state.get().link) store({ link: entry.link });
}

/** Brings the stored terms of service up to date. */
export async function updateTerms(isInReview = false): Promise<void> {
  if (isInReview) {
    setters.updateTerms({ content: TOS_IN_REVIEW[isZHTermByAppLocale() ? 'zh' : 'en'].content });
    return;
  }
  const rows = await createConfigHooks('terms').syncTermsConfig(getFallbackData().OStaticTerms);
  const locale = getTermLocaleByAppLocale();
  const all: Terms[] = [
    {
      state: globalTermsState,
      store: setters.updateTerms,
      entry: rows.find((row) => row.name === VELMORA_TERMS && row.locale === locale),
      loadPage: loadVelmoraPage,
    },
    {
      state: globalQuandrelTermsState,
      store: setters.updateQuandrelTerms,
      entry: rows.find((row) => row.name === QUANDREL_TERMS),
      loadPage: loadQuandrelPage,
    },
  ];
  for (const terms of all) await updateContent(terms);
  for (const terms of all) updateLink(terms);
}
