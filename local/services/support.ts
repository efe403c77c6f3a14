/*
 * Answers help-centre requests from the fixed lists of articles, categories and sections, and
 * keeps votes in the shared state. A GET is tried as a search first, then against the API pattern,
 * whose captured rest goes to the reader; other paths fall through to the ordinary website. A POST
 * matters just for votes.
 */
import { ARTICLES, CATEGORIES, SECTIONS } from './articles';
import type { MakeService } from './service';
import { website } from './sites';

/**
 * The language and a trailing .json stay outside the lazy group, so
 * /api/v2/help_center/en-us/articles.json captures "articles".
 */
const API = /^\/api\/v2\/help_center\/(?:en-us|zh-cn)\/(.*?)(?:\.json)?$/;

function search(query: URLSearchParams) {
  // One matching word is enough for a hit; an empty query leaves no words and finds nothing.
  const words = (query.get('query') ?? '').toLowerCase().split(/\W+/).filter(Boolean);
  const found = ARTICLES.filter(({ title, body }) =>
    words.some((word) => `${title} ${body}`.toLowerCase().includes(word)),
  );
  // Pages count from 1: page 2 of 25 slices entries 25 to 49, while the count still covers all the
  // hits.
  const size = Number(query.get('per_page') ?? 25);
  const start = (Number(query.get('page') ?? 1) - 1) * size;
  return { count: found.length, results: found.slice(start, start + size) };
}

/** Links of articles name the whole address. */
const withSite = <Article extends { body: string }>(article: Article, site: string): Article => ({
  ...article,
  body: article.body.replaceAll('href="/', `href="${site}/`),
});

function read(path: string, query: URLSearchParams, site: string): object | undefined {
  // "categories/7/articles" splits into kind, id and part; a missing id becomes NaN, which equals
  // no id.
  const [kind = '', id, part] = path.split('/');
  const number = Number(id);
  const sections = SECTIONS.filter((section) => section.category_id === number);
  const label = query.get('label_names');
  if (path === 'articles') {
    const found = ARTICLES.filter(({ label_names: labels }) => !label || labels.includes(label));
    return { articles: found.map((article) => withSite(article, site)) };
  }
  if (path === 'categories') return { categories: CATEGORIES };
  if (kind === 'articles') {
    const article = ARTICLES.find((each) => each.id === number);
    return article && { article: withSite(article, site) };
  }
  if (kind === 'categories' && part === 'sections') return { sections };
  if (kind === 'categories' && part === 'articles') {
    // Articles name just their section, so a category reaches them through its sections' ids.
    const ids = sections.map((section) => section.id);
    return { articles: ARTICLES.filter((article) => ids.includes(article.section_id)) };
  }
  return undefined;
}

/** The hosted help centre: its pages, and the articles for the app. */
export const support: MakeService = (context) => ({
  isPublic: true,
  get(path, query) {
    if (path === '/api/v2/help_center/articles/search.json') return search(query);
    const [, place] = API.exec(path) ?? [];
    return place === undefined
      ? website('Help centre')(context).get?.(path, query)
      : read(place, query, `${context.url}/hosts/support`);
  },
  post(path) {
    const [, id, direction] = /\/articles\/(\d+)\/(up|down)\.json$/.exec(path) ?? [];
    if (!id) return undefined;
    // Votes are numbered from 1 in order of arrival.
    const vote = {
      id: context.state.votes.length + 1,
      article: Number(id),
      value: direction === 'up' ? 1 : -1,
    };
    context.state.votes.push(vote);
    return { vote };
  },
});
