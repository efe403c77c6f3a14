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

/** What a failure says, whatever was thrown. */
export const messageOf = (error: unknown): string =>
  (error as { message?: string } | null)?.message ?? String(error);

/** Writes a line to the developer's log. */
export function printInfo(...values: unknown[]): void {
  // biome-ignore lint/suspicious/noConsole: the one place that writes debug lines
  if (__DEV__) console.log(...values);
}
