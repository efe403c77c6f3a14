/** A window of iOS shows one modal: another one beside it never appears. */
import { call } from './host';
import type { Node } from './views';

/** The window that each shown modal lies in, by its tag; 0 is the app's. */
const shown = new Map<number, number>();
const refused = new Set<number>();

function findModals(nodes: Node[], window: number, found: Map<number, number>): Map<number, number> {
  for (const { family, children } of nodes) {
    const isModal = /ModalHostView/.test(family.name);
    if (isModal) found.set(family.tag, window);
    findModals(children, isModal ? family.tag : window, found);
  }
  return found;
}

export function followModals(top: Node[]): void {
  const open = findModals(top, 0, new Map());
  for (const tag of shown.keys()) if (!open.has(tag)) shown.delete(tag);
  for (const tag of refused) if (!open.has(tag)) refused.delete(tag);
  for (const [tag, window] of open) {
    if (shown.has(tag) || refused.has(tag)) continue;
    if ([...shown.values()].includes(window)) {
      refused.add(tag);
      call('refused', tag);
    } else shown.set(tag, window);
  }
}
