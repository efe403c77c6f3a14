/** Marks one part of a text that is too long for one code: index and count. */
export const MULTIPLE_QR_REGEX = /qr:(\d+)@(\d+)\?/i;

const MAX_PARTS = 1000;

/** The parts read so far, in their places. */
export type Parts = readonly (string | undefined)[];

export const isMultipleQR = (text: string): boolean => MULTIPLE_QR_REGEX.test(text);

/** The parts with that of the text in its place; nothing when the text is no part. */
export function addPart(parts: Parts, text: string): Parts | undefined {
  const [marker = '', ...numbers] = text.match(MULTIPLE_QR_REGEX) ?? [];
  const [index = 0, count = 0] = numbers.map(Number);
  if (index >= count || count > MAX_PARTS) return undefined;

  const content = text.replace(marker, '');
  const isOfSameCode = parts.length === count && (parts[index] ?? content) === content;
  const slots: Parts = isOfSameCode ? parts : Array.from({ length: count }, () => undefined);
  return slots.map((part, place) => (place === index ? content : part));
}

/** The whole text once no part is missing. */
export const joinParts = (parts: Parts): string | undefined =>
  parts.includes(undefined) ? undefined : parts.join('');
