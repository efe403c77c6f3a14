import axios from 'axios';
import { TIMEOUT } from '@/base/constants';
import { is } from '@/base/is';
import { toPlainHost } from '@/platform/hostNames';

function split(url: string) {
  const queryStart = url.indexOf('?');
  const fragmentStart = url.indexOf('#', Math.max(queryStart, 0));
  const end = fragmentStart < 0 ? url.length : fragmentStart;
  return {
    base: url.slice(0, queryStart < 0 ? end : queryStart),
    query: queryStart < 0 ? '' : url.slice(queryStart + 1, end),
    fragment: url.slice(end),
  };
}

const decode = (text: string): string => {
  try {
    return decodeURI(text);
  } catch {
    return text;
  }
};

/** The address in readable signs. Those that part its pieces stay escaped, and malformed text stays as it is. */
export const decodeAddress = (url: string): string => url.split('%25').map(decode).join('%25');

export const getParamsObject = (url: string): URLSearchParams => new URLSearchParams(split(url).query);

/** The fragment of a URL that has a query, up to a further "#" or "?". */
export const getAnchorString = (url: string): string =>
  url.includes('?') ? (split(url).fragment.match(/^#[^#?]*/)?.[0] ?? '') : '';

/** A key given several times holds the list of its values. */
export function getParams(url: string): Record<string, string | string[]> {
  const params = getParamsObject(url);
  const entries = [...new Set(params.keys())].map((key) => {
    const values = params.getAll(key);
    return [key, values.length > 1 ? values : (values[0] ?? '')] as const;
  });
  return Object.fromEntries(entries);
}

export const hasParams = (url: string, key: string): boolean => getParamsObject(url).has(key);

/** Adds the parameters to the URL; those it already has stay unless `force` is set. */
export function addParams({
  url,
  params,
  force = false,
}: {
  url: string;
  params?: Record<string, unknown> | null;
  force?: boolean;
}): string {
  const { base, query, fragment } = split(url);
  const all = new URLSearchParams(query);
  for (const [key, value] of Object.entries(params ?? {})) {
    if (value !== undefined && (force || !all.has(key))) all.set(key, String(value));
  }
  return `${base}?${all}${fragment}`;
}

/** A web address as the browser that opens it writes it; nothing for what is none. */
export function toWebUrl(text: unknown): URL | undefined {
  if (!is.string(text) || !URL.canParse(text)) return undefined;
  const url = new URL(text);
  const host = toPlainHost(url.hostname);
  if (!host || !/^https?:$/.test(url.protocol)) return undefined;
  if (host !== url.hostname) url.hostname = host;
  return url;
}

/** The host that a browser goes to. Settings can name a bare host. */
export function getHostFromUrl(url: unknown): string {
  if (!is.string(url)) return '';
  if (/^\s*https?:/i.test(url)) return toWebUrl(url)?.hostname ?? '';
  const authority = url.match(/[^\\/?#]+/)?.[0] ?? '';
  const host = authority.slice(authority.lastIndexOf('@') + 1);
  return host.replace(/:.*$/s, '').trim();
}

const SHOWN_LENGTH = 60;

/** An address for a place that may not hold it all: a long one keeps the end of its host, which says whose it is. */
export function shortenAddress(address: string): string {
  const text = address.replace(/\/$/, '');
  if (text.length <= SHOWN_LENGTH) return text;
  const host = getHostFromUrl(address);
  return host.length <= SHOWN_LENGTH ? host : `…${host.slice(1 - SHOWN_LENGTH)}`;
}

export const getDomainArrayFromUrl = (url: unknown): string[] => getHostFromUrl(url).split('.');

const IP_ADDRESS = /^\d+(\.\d+){3}$/;

export function getRootDomainFromUrl(url: unknown): string {
  const host = getHostFromUrl(url);
  if (IP_ADDRESS.test(host)) return host;
  const [last = '', beforeLast] = getDomainArrayFromUrl(url).reverse();
  return last && beforeLast ? `${beforeLast}.${last}` : last;
}

/** A URL as short as a screen can show it without hiding whose it is. */
export function ellipsisUrl(url: string): string {
  const host = getHostFromUrl(url);
  return url.endsWith(host) || url.endsWith(`${host}/`) ? host : `${host}/...`;
}

/** The language segment of help-centre addresses. */
export const getSupportLocale = (locale: string | null | undefined): 'zh-cn' | 'en-us' =>
  /zh/i.test(locale ?? '') ? 'zh-cn' : 'en-us';

/** For a URL that begins with the address of a DApp: it is that entry page, with parameters. */
export const isDAppEntryUrl = (url: string, entryUrl: string): boolean =>
  /^\/?\?/.test(url.slice(entryUrl.length));

/** The https form of an http address when that form answers, else the address unchanged. */
export async function tryRedirectToHttps(url: string): Promise<string> {
  if (!is.http(url)) return url;
  const secureUrl = url.replace(/^http:/i, 'https:');
  try {
    const { status, data } = await axios.get(secureUrl, { timeout: TIMEOUT });
    return String(status).startsWith('2') && data ? secureUrl : url;
  } catch {
    return url;
  }
}
