/** The text with its middle left out when it is longer than `length` characters. */
export function ellipsis(text: string, length = 20): string {
  if (text.length <= length) return text;
  const kept = Math.max(length - 3, 2);
  const head = Math.ceil(kept / 2);
  return `${text.slice(0, head)}...${text.slice(head - kept)}`;
}

/** The characters whose codes are the text's pairs of hexadecimal digits. */
export const toAscii = (hex: string): string =>
  (hex.replace(/^0x/i, '').match(/../g) ?? [])
    .map((pair) => String.fromCharCode(Number.parseInt(pair, 16)))
    .join('');

/** The key of the text for what says nothing of itself. */
const UNKNOWN_FAILURE = 'unknown_error';

/** What a failure says, whatever was thrown. */
export function messageOf(error: unknown): string {
  if (error === undefined || error === null) return UNKNOWN_FAILURE;
  if (typeof error !== 'object') return String(error);
  const { message, error: cause } = error as { message?: unknown; error?: unknown };
  if (typeof message === 'string' && message) return message;
  if (cause) return messageOf(cause);
  const text = String(error);
  return text.startsWith('[object ') ? UNKNOWN_FAILURE : text;
}

/** Writes a line to the developer's log. */
export function printInfo(...values: unknown[]): void {
  // biome-ignore lint/suspicious/noConsole: the one place that writes debug lines
  if (__DEV__) console.log(...values);
}

/** Control characters, and those that take no space or turn the direction of writing. */
const HIDDEN =
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it looks for
  /[\u0000-\u0008\u000e-\u001f\u007f-\u009f\u00ad\u061c\u115f\u1160\u180e\u200b-\u200f\u202a-\u202e\u2060-\u206f\u3164\ufeff\uffa0\ufff9-\ufffb]/g;
/** The braille pattern without a dot is one of them. */
const BLANKS = /[\s\u2800]+/g;
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]|[\ud802\ud803\ud83a\ud83b][\udc00-\udfff]/;

/** What others wrote, for a place among the app's own words: one line, which leaves the order around it as it is. */
export function isolateText(text: string): string {
  const visible = text.replace(HIDDEN, '').replace(BLANKS, ' ').trim();
  return RIGHT_TO_LEFT.test(visible) ? `\u2068${visible}\u2069` : visible;
}

/** Marks that turn the direction of writing, spelled out: unseen, they make a text read like another one. */
export const spellOutMarks = (text: string): string =>
  text.replace(/[\u202a-\u202e\u2066-\u2069]/g, (mark) => `\\u${mark.charCodeAt(0).toString(16)}`);

/** The value if it is a text, else the empty one. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

export const matches = (pattern: RegExp) => (value: unknown) => pattern.test(textOf(value));

/** Undoes what an iPhone's keyboard makes of quotes and dashes in a field that isn't hidden. */
export const toPlainCharacters = (text: string): string =>
  text.replace(/[‘’‚]/g, "'").replace(/[“”„]/g, '"').replaceAll('—', '--');
