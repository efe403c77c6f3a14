import { is } from '@/base/is';
import { getHostFromUrl, toWebUrl } from '@/base/url';
import type { PageNotice } from '../bridge/types';

/** Where the browser stands. */
export interface NavigationState {
  title: string;
  url: string;
  canGoBack: boolean;
  /** The steps that a site of one document has taken. */
  pushCount: number;
  /** The host that the title was last taken from. */
  previousHost: string;
}

export interface TitleRules {
  /** The host that the opener named the title for. */
  originHost: string;
  presetTitle: string;
  /** The title for a page that gives none. */
  getFallback: (state: NavigationState) => string;
}

/** Messages of the platform's web view may travel as addresses. */
export const isPostMessageUrl = (url: string): boolean =>
  /^(about:srcdoc|react-js-navigation:|.*[?#]postMessage\?)/i.test(url);

/** A page's download goes to the system. */
export const isArchive = ({ url, loading }: PageNotice): boolean =>
  Boolean(loading) && /\.zip/i.test(url ?? '');

function countSteps(state: NavigationState, api: string | undefined): Partial<NavigationState> {
  if (api === 'pushState') return { pushCount: state.pushCount + 1, canGoBack: true };
  if (api !== 'popState') return {};
  const pushCount = Math.max(state.pushCount - 1, 0);
  return { pushCount, ...(pushCount === 0 && { canGoBack: false }) };
}

function chooseTitle(
  state: NavigationState,
  notice: PageNotice,
  rules: TitleRules,
): Partial<NavigationState> {
  const pageTitle = notice.title;
  if (!pageTitle) return notice.canGoBack === undefined ? { title: rules.getFallback(state) } : {};
  const host = getHostFromUrl(notice.url);
  const isAtOrigin = host === rules.originHost;
  const ownTitle = isAtOrigin ? rules.presetTitle || pageTitle : pageTitle;
  const isNew = !isAtOrigin || (host !== state.previousHost && pageTitle !== state.title);
  const title = isNew ? ownTitle : state.title;
  const isAddress = is.httpOrHttps(title) && !is.httpOrHttps(pageTitle);
  return { title: isAddress ? ownTitle : title, ...(isNew && { previousHost: host }) };
}

/** The state after what the web view or its page tells. */
export function followNavigation(
  state: NavigationState,
  notice: PageNotice,
  rules: TitleRules,
): NavigationState {
  const { canGoBack = state.canGoBack } = notice;
  const url = toWebUrl(notice.url)?.href;
  const moved = { ...state, canGoBack };
  if (url && !isPostMessageUrl(url) && url !== state.url) {
    Object.assign(moved, countSteps(moved, notice.api), { url });
  }
  return { ...moved, ...chooseTitle(moved, notice, rules) };
}
