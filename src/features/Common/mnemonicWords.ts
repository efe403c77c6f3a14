import { wordlist } from '@scure/bip39/wordlists/english.js';
import { isValidMnemonicCount, isValidMnemonicWord } from '@/base/validators';
import type { TextKey } from '@/i18n/translate';
import type { FormRules } from '@/ui/form/validate';

const MOST_SUGGESTIONS = 5;

// The key stores take capitals too, as metal plates have them.
const isListWord = (word: string) => wordlist.includes(word.toLowerCase());
const isBeginning = (text: string) => wordlist.some((word) => word.startsWith(text.toLowerCase()));

/** The words of a text; an empty text has one, which is empty. */
export const splitWords = (text: string): string[] => text.trim().split(/\s+/);

/** The phrase as the key stores take it. */
export const tidyMnemonic = (text: string): string => splitWords(text).join(' ');

export const suggestWords = (beginning: string): string[] =>
  beginning
    ? wordlist.filter((word) => word.startsWith(beginning.toLowerCase())).slice(0, MOST_SUGGESTIONS)
    : [];

/** The wrong word nearest the end. The last word may still be being typed. */
export function lastWrongMnemonicWord(text: string): string | undefined {
  const words = splitWords(text);
  const last = words.pop() ?? '';
  if (!isBeginning(last)) return last;
  return words.findLast((word) => !isListWord(word));
}

export interface Selection {
  start: number;
  end: number;
}

export interface EditingWord {
  word: string;
  index: number;
}

/** The word that the cursor is in; without a cursor the last one. */
export function findEditingWord(text: string, selection?: Selection): EditingWord {
  if (!selection || selection.start !== selection.end) {
    const words = splitWords(text);
    return { word: words.at(-1) ?? '', index: words.length - 1 };
  }
  const cursor = selection.start;
  const before = splitWords(text.slice(0, cursor));
  const isInWord = /\S/.test(text.charAt(cursor));
  const rest = isInWord ? (splitWords(text.slice(cursor))[0] ?? '') : '';
  return { word: (before.at(-1) ?? '') + rest, index: before.length - 1 };
}

/** The text with another word in the given place, and the cursor's place behind it. */
export function replaceWord(text: string, index: number, word: string): { text: string; cursor: number } {
  const words = splitWords(text).map((old, place) => (place === index ? word : old));
  const end = words.slice(0, index + 1).join(' ').length;
  return { text: `${words.join(' ')} `, cursor: index === words.length - 1 ? end + 1 : end };
}

/** What a typed phrase has to meet, with the text key of each failure; the key store checks the rest. */
export const mnemonicRules: FormRules<{ mnemonic: string }, TextKey> = {
  mnemonic: {
    validate: [
      { validator: (text) => text !== '', message: 'invalid_mnemonic_empty' },
      { validator: (text) => isValidMnemonicCount(text), message: 'invalid_mnemonic_length' },
      { validator: (text) => isValidMnemonicWord(text), message: 'invalid_mnemonic' },
    ],
  },
};
