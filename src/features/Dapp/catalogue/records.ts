import { is } from '@/base/is';
import { isValidURL } from '@/base/validators';
import type { Dapp, DappBanner, DappCategory, HotSearch } from '@/store/localData/dappStates';

// The backend's answers, taken field by field.

type Fields = Record<string, unknown>;

const fieldsOf = (value: unknown): Fields => (is.objectLike(value) ? (value as Fields) : {});
const withoutGaps = <Value extends object>(value: Value): Value =>
  Object.fromEntries(Object.entries(value).filter(([, field]) => field !== undefined)) as Value;
const textOf = (value: unknown) => (is.string(value) ? value : undefined);
const numberOf = (value: unknown) => (is.number(value) ? value : undefined);
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

function toDapp(value: unknown): Dapp[] {
  const { id, url, name, desc, logo, categoryId, rank, chainType, needInjectWeb3 } = fieldsOf(value);
  if (!Number.isInteger(id) || !is.string(url) || !isValidURL(url)) return [];
  const dapp = withoutGaps({
    id: id as number,
    url,
    name: textOf(name) ?? '',
    desc: textOf(desc),
    logo: textOf(logo),
    categoryId: numberOf(categoryId),
    rank: numberOf(rank),
    chainType: textOf(chainType),
    needInjectWeb3: needInjectWeb3 === true,
  });
  return [dapp];
}

export const readDapps = (answer: unknown): Dapp[] => listOf(answer).flatMap(toDapp);

/** The DApps of all sections, and the ids of those that are recommended. */
export function readCatalogue(answer: unknown): { dapps: Dapp[]; recommendIds: number[] } {
  const sections = listOf(answer).map((entry) => {
    const { section, dapps } = fieldsOf(entry);
    return { isRecommended: section === 'RECOMMEND', dapps: readDapps(dapps) };
  });
  return {
    dapps: sections.flatMap(({ dapps }) => dapps),
    recommendIds: sections
      .flatMap(({ isRecommended, dapps }) => (isRecommended ? dapps : []))
      .map(({ id }) => id),
  };
}

function toCategory(value: unknown): DappCategory[] {
  const { categoryId, title } = fieldsOf(value);
  return is.number(categoryId) && is.string(title) ? [{ categoryId, title }] : [];
}

/** By chain type. */
export const readCategories = (categories: object): Record<string, DappCategory[]> =>
  Object.fromEntries(
    Object.entries(categories).map(([chainType, list]) => [chainType, listOf(list).flatMap(toCategory)]),
  );

export const readBanners = (answer: unknown): DappBanner[] =>
  listOf(answer).map((value) => {
    const { id, title, logo, url } = fieldsOf(value);
    return withoutGaps({
      id: numberOf(id) ?? textOf(id),
      title: textOf(title),
      logo: textOf(logo),
      url: textOf(url),
    });
  });

function toHotSearch(value: unknown): HotSearch[] {
  if (is.string(value)) return [value];
  const { keyword, logo, url } = fieldsOf(value);
  return is.string(keyword) ? [withoutGaps({ keyword, logo: textOf(logo), url: textOf(url) })] : [];
}

export const readHotSearches = (answer: unknown): HotSearch[] => listOf(answer).flatMap(toHotSearch);
