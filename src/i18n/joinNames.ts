import { translationRegistry } from './registry';

/** Names one after the other, as the app's language lists them. */
export const joinNames = (names: readonly string[]): string =>
  names.join(/^(zh|ja)/.test(translationRegistry.locale) ? '、' : ', ');
