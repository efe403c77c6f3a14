/** Lays the views out as the phones do, with the same layout engine; the sizes of texts are estimates. */
import Yoga, { Direction, MeasureMode, type Node, PositionType } from 'yoga-layout';
import type { Device, Rect, ViewNode } from '../protocol';
import { makeStyledNode } from './styles';
import { measureText, readRuns } from './text';

export interface PlacedNode extends ViewNode {
  rect: Rect;
}

export const isText = ({ name }: { name: string }): boolean =>
  /^(RCTText|RCTVirtualText|RCTParagraph|RCTSelectableText)$/.test(name);
export const isField = ({ name }: { name: string }): boolean => name.includes('TextInput');
export const isModal = ({ name }: { name: string }): boolean => name.includes('ModalHostView');
const isPage = ({ name }: { name: string }): boolean => name === 'RNSScreen' || isModal({ name });

const FIELD_WIDTH = 100;
const NOWHERE: Rect = [0, 0, 0, 0, 0, 0];

/**
 * Holds the views of the last tree by id and works out their places. Each `update` builds a new
 * Yoga tree from scratch, so a view that wasn't sent again still gets its present place.
 */
export class Layout {
  readonly nodes = new Map<number, PlacedNode>();
  top: number[] = [];
  /** When a page or window last came or went. */
  changedAt = 0;
  /**
   * The tags of the pages at the last update, joined to a text so that two lists compare at once.
   */
  #pages = '';
  /**
   * The places last reported, by tag and not by id: a view that is replaced under a new id is
   * reported just if it moved.
   */
  readonly #rects = new Map<number, Rect>();

  constructor(readonly window: Device['window']) {}

  find = (id: number): PlacedNode => {
    const node = this.nodes.get(id);
    if (!node) throw new Error(`No view ${id}`);
    return node;
  };

  #build(id: number, built: Map<number, Node>): Node {
    const view = this.find(id);
    const node = makeStyledNode(view.props);
    built.set(id, node);
    if (isModal(view)) {
      node.setPositionType(PositionType.Absolute);
      node.setWidth(this.window.width);
      node.setHeight(this.window.height);
    }
    // A text is one leaf for Yoga: its children get no nodes of their own, and `place` later gives
    // them the text's rectangle.
    if (isText(view)) {
      const runs = readRuns(view, ({ children }) => children.map(this.find));
      const lines = Number(view.props.numberOfLines) || undefined;
      node.setMeasureFunc((width, mode) =>
        measureText(runs, mode === MeasureMode.Undefined ? Number.MAX_SAFE_INTEGER : width, lines),
      );
    } else if (isField(view)) {
      // The height of one line: size 16 gives 20.8, so 21; without a size, 14 gives 18.2, so 19.
      const height = Math.ceil((Number(view.props.fontSize) || 14) * 1.3);
      node.setMeasureFunc((width) => ({ width: Number.isNaN(width) ? FIELD_WIDTH : width, height }));
    } else view.children.forEach((child, at) => void node.insertChild(this.#build(child, built), at));
    return node;
  }

  /** Takes the new views of a tree, and answers the places of those that have moved. */
  update(fresh: ViewNode[], top: number[]): [number, ...Rect][] {
    for (const view of fresh) this.nodes.set(view.id, { ...view, rect: NOWHERE });
    this.top = top;
    const { width, height } = this.window;
    const built = new Map<number, Node>();
    const root = Yoga.Node.create();
    root.setWidth(width);
    root.setHeight(height);
    top.forEach((id, at) => void root.insertChild(this.#build(id, built), at));
    root.calculateLayout(width, height, Direction.LTR);

    const moved: [number, ...Rect][] = [];
    const alive = new Set<number>();
    const pages: number[] = [];
    const place = (id: number, pageX: number, pageY: number, text?: Rect) => {
      alive.add(id);
      const view = this.find(id);
      const node = built.get(id);
      if (node) {
        const { left, top: y, width: wide, height: high } = node.getComputedLayout();
        // Yoga's places are relative to the parent; the last two numbers are on the page, so 10
        // inside a parent at 20 gives 30.
        view.rect = [left, y, wide, high, pageX + left, pageY + y];
      } else if (text) view.rect = text;
      const { tag, rect } = view;
      if (isPage(view)) pages.push(tag);
      if (node && String(this.#rects.get(tag)) !== String(rect)) {
        this.#rects.set(tag, rect);
        moved.push([tag, ...rect]);
      }
      // A modal is a window of its own.
      const [x, y] = isModal(view) ? [0, 0] : [rect[4], rect[5]];
      for (const child of view.children) place(child, x, y, rect);
    };
    for (const id of top) place(id, 0, 0);
    // Yoga's nodes live outside the garbage collector's reach, so they are freed by hand, after
    // `place` has read them.
    root.freeRecursive();
    if (this.#pages !== String(pages)) this.changedAt = Date.now();
    this.#pages = String(pages);
    // Views that the tree no longer reaches go; `find` throws for them from here on, so a later
    // tree has to send them afresh.
    for (const id of this.nodes.keys()) if (!alive.has(id)) this.nodes.delete(id);
    return moved;
  }
}
