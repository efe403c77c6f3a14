/*
 * Reads articles, categories and sections from the help centre's API and sends votes on articles.
 * All requests end in send, which adds the host, the header and the language filter. Reads by
 * label, category or id pass through getInLocale, which puts the language in the path too, while
 * search and votes call send directly. Callers receive the promise as it is, so handling a failure
 * is up to them.
 */
import { getSupportLocale } from '@/base/url';
import { sendRequest } from '@/services/http/client';
import { getSupportHost } from '@/services/http/hosts';
import { selectLocale } from '@/store/deviceSelectors';

export interface Article {
  id: number;
  name: string;
  /** The name in search results. */
  title?: string;
  /** HTML. */
  body?: string | null;
  updated_at: string;
  /**
   * Ties the article to its Section; the page of a category groups by it.
   */
  section_id: number;
}

export interface Category {
  id: number;
  name: string;
  description: string;
}

export interface Section {
  id: number;
  name: string;
}

type Id = number | string;
/**
 * Undefined is allowed so that an optional value such as page can be handed on without a check.
 */
type Params = Record<string, string | number | undefined>;

/** The help centre speaks two languages. */
export const getLocale = () => getSupportLocale(selectLocale());

/** Sends none of the wallet backend's headers: the help centre is another company's. */
function send<Answer>(method: 'get' | 'post', path: string, params: Params = {}): Promise<Answer> {
  // The params are spread last, so a caller's value would win over the filter of the same name. A
  // get sends them in the query, a post in the body.
  const all = { 'filter[locales]': getLocale(), ...params };
  return sendRequest<Answer>({
    method,
    url: `${getSupportHost()}/api/v2/help_center/${path}`,
    headers: { 'Content-Type': 'application/json' },
    ...(method === 'get' ? { params: all } : { data: all }),
  });
}

/**
 * In English, getArticleById(42) asks for en-us/articles/42 below the API's root.
 */
const getInLocale = <Answer>(path: string, params?: Params) =>
  send<Answer>('get', `${getLocale()}/${path}`, params);

/** Ids come from links too. */
const segment = (id: Id) => encodeURIComponent(id);

export const getArticlesByLabel = (labels: string) =>
  getInLocale<{ articles: Article[] }>('articles.json', { label_names: labels });

/**
 * The label alone decides what the home page recommends, so the choice is made on the articles and
 * not here.
 */
export const getFQAArticles = () => getArticlesByLabel('recommend');

export const getCategories = () => getInLocale<{ categories: Category[] }>('categories');

export const getSectionsByCategoryId = (id: Id) =>
  getInLocale<{ sections: Section[] }>(`categories/${segment(id)}/sections.json`);

export const getArticlesByCategoryId = (id: Id) =>
  getInLocale<{ articles: Article[] }>(`categories/${segment(id)}/articles.json`);

export const getArticleById = (id: Id) => getInLocale<{ article: Article }>(`articles/${segment(id)}`);

/** Pages count from 1. */
export const getRelatedArticlesByTitle = (query: string, perPage: number, page?: number) =>
  send<{ results: Article[]; count: number }>('get', 'articles/search.json', {
    locale: getLocale(),
    query,
    per_page: perPage,
    page,
  });

/**
 * The path has no language, as in articles/42/up.json; send still puts the filter in the body.
 */
const voteArticle = (id: Id, direction: 'up' | 'down') =>
  send('post', `articles/${segment(id)}/${direction}.json`);

export const voteArticleUp = (id: Id) => voteArticle(id, 'up');
export const voteArticleDown = (id: Id) => voteArticle(id, 'down');
