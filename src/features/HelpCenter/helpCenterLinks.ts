import { getHostFromUrl } from '@/base/url';
import { getSupportHost } from '@/services/http/hosts';
import { getLocale } from './helpCenterClient';

/** The kinds of pages that links lead to, by their part of the address. */
export const TYPE_PATTERN = { articles: 'article', categories: 'category' } as const;

export type ElementType = keyof typeof TYPE_PATTERN;
export type ResourceType = (typeof TYPE_PATTERN)[ElementType];

export interface HelpLink {
  type: ElementType;
  id: string;
  title?: string;
}

export const getHelpCenterURLWithLocale = (): string => `${getSupportHost()}/hc/${getLocale()}`;

export const escapeURIName = (name: string): string => encodeURIComponent(name.replace(/\s/g, '-'));

export const consZendeskURI = (id: number | string, name: string): string => `${id}-${escapeURIName(name)}`;

export const relativePathOfHelpCenter = (...parts: string[]): string =>
  [getHelpCenterURLWithLocale(), ...parts].join('/');

const isHelpCenterHost = (url: string) =>
  getHostFromUrl(url).toLowerCase() === getHostFromUrl(getSupportHost()).toLowerCase();

/** The article or category that a link of the help centre leads to. */
export function extractElementFromURL(url: string): HelpLink | undefined {
  if (!isHelpCenterHost(url)) return undefined;
  const [, type, id, title] = /\/(articles|categories)\/(\d+)-?(.*)$/s.exec(url) ?? [];
  return id ? { type: type as ElementType, id, title: title || undefined } : undefined;
}
