/** What a measured header offers on every platform. */
export interface Measurable {
  measure(
    callback: (x: number, y: number, width: number, height: number, pageX: number, pageY: number) => void,
  ): void;
}

export interface ScrollableSections {
  scrollToLocation(target: { sectionIndex: number; itemIndex: number; animated?: boolean }): void;
}

/** A header this far above the screen belongs to rows that the list has given up drawing. */
const FAR_ABOVE = -15000;

const measureTop = (header: Measurable) =>
  new Promise<number>((resolve) => {
    header.measure((_x, _y, _width, _height, _pageX, pageY) => resolve(Math.round(pageY)));
  });

/** The section whose header is the last one above the offset. */
function findSection(tops: { index: number; top: number }[], offset: number) {
  let found = tops[0];
  for (const header of tops.slice(1)) {
    if (header.top > offset) break;
    found = header;
  }
  return found;
}

/** Finds the section whose header stays pinned at the offset and tells when it is another than now. */
export async function getStickIndex(
  offset: number,
  currentIndex: number,
  headers: readonly (Measurable | null | undefined)[],
  onChange: (index: number) => void,
): Promise<void> {
  const tops = await Promise.all(
    headers.flatMap((header, index) => (header ? [measureTop(header).then((top) => ({ index, top }))] : [])),
  );
  const found = findSection(tops, offset);
  if (!found) return;
  const index = found.top < FAR_ABOVE ? headers.length - 1 : found.index;
  if (index !== currentIndex) onChange(index);
}

export const scrollTop = (sectionList: ScrollableSections | null | undefined): void =>
  sectionList?.scrollToLocation({ sectionIndex: 0, itemIndex: 0, animated: true });
