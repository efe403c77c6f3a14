/** True when the touched element lies in something that can still scroll back: a downward swipe belongs to that. */
export function isScrolledDown(target: unknown): boolean {
  for (let element = target as Element | null; element; element = element.parentElement) {
    if (element.scrollTop > 0) return true;
  }
  return false;
}
