import { isolateText } from '@/base/text';

const MARK = '...';

/** The address cut to its first and last characters. */
export function ellipsisAddress(address: string, headLength = 10, tailLength = headLength): string {
  if (!address || address.length <= headLength + tailLength + MARK.length) return address ?? '';
  return `${address.slice(0, headLength)}${MARK}${address.slice(-tailLength)}`;
}

/** The text cut to that many characters, the mark at its end included. */
export function textOverflow(text: string, maxLength: number): string {
  if (!text || text.length <= maxLength) return text;
  return `${text.slice(0, Math.max(maxLength - MARK.length, 0)).trimEnd()}${MARK}`;
}

const MAX_SYMBOL_LENGTH = 20;

/** How a coin or a token calls itself, on one line that leaves room for what the app says. */
export const toSymbol = (text: string): string =>
  isolateText(textOverflow(isolateText(text), MAX_SYMBOL_LENGTH));
