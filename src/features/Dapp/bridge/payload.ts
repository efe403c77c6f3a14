import { is } from '@/base/is';

/** The fields of what a page sent; none when it sent something else. */
export const toFields = (value: unknown): Record<string, unknown> =>
  is.objectLike(value) && !Array.isArray(value) ? { ...value } : {};

/** A page's value as a text to show: pages hand over numbers and objects too. */
export const toText = (value: unknown): string =>
  is.nil(value) ? '' : is.objectLike(value) ? JSON.stringify(value) : String(value);

/** A number as a page writes it, as a text too; nothing for an absent one. */
export function toNumeric(value: unknown): number | string | undefined {
  if (is.nil(value)) return undefined;
  if (is.number(value) || is.string(value)) return value;
  throw new Error('invalid_data');
}

/** Nothing for an absent value, which then takes its default. */
export const toOptionalText = (value: unknown): string | undefined =>
  is.nil(value) ? undefined : toText(value);
