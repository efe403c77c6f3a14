/** Digits are about this wide, by the size of the font; the marks between them take half of that. */
const DIGIT = 0.58;
const MARK = 0.29;

/** The size at which a number shows whole on one line: a cut amount would be a wrong one. */
export function fitFontSize(text: string, fontSize: number, width: number): number {
  const marks = text.match(/[.,\s]/g)?.length ?? 0;
  const needed = ((text.length - marks) * DIGIT + marks * MARK) * fontSize;
  return needed > width ? (fontSize * width) / needed : fontSize;
}
