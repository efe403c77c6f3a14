import { getParamsObject } from '@/base/url';

const toText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value));

/** The parameters as a URL query in the order of their names; those without a value are left out. */
export const writeQuery = (params: Record<string, unknown>): string =>
  Object.keys(params)
    .filter((key) => params[key] !== undefined && params[key] !== null)
    .sort()
    .map((key) => `${encodeURIComponent(key)}=${encodeURIComponent(toText(params[key]))}`)
    .join('&');

/** The texts of a URL's query; of a parameter that is given several times the first counts. */
export const readQuery = (url: string): Record<string, string> =>
  Object.fromEntries([...getParamsObject(url)].reverse());

/** The part of a URL that holds no parameters. */
export const withoutQuery = (url: string): string => url.replace(/[?#].*$/s, '');
