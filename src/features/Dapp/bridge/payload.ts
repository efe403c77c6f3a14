import { is } from '@/base/is';

/** The fields of what a page sent; none when it sent something else. */
export const toFields = (value: unknown): Record<string, unknown> =>
  is.objectLike(value) && !Array.isArray(value) ? { ...value } : {};

/** A page's value as a text to show: pages hand over numbers and objects too. */
export const toText = (value: unknown): string =>
  is.nil(value) ? '' : is.objectLike(value) ? JSON.stringify(value) : String(value);

/** Nothing for an absent value, which then takes its default. */
export const toOptionalText = (value: unknown): string | undefined =>
  is.nil(value) ? undefined : toText(value);
