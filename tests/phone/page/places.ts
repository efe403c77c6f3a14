/** What lies where on the screen. */
import type { App } from '../host/app';
import { isInside, isSame, type View } from './screen';

export interface Point {
  x: number;
  y: number;
}

export const middleOf = ({ rect: [, , width, height, left, top] }: View): Point => ({
  x: left + width / 2,
  y: top + height / 2,
});

const contains = ({ rect: [, , width, height, left, top] }: View, { x, y }: Point): boolean =>
  x >= left && x <= left + width && y >= top && y <= top + height;

const ignores = ({ props }: View, ...kinds: string[]) => kinds.includes(String(props.pointerEvents));

/** What takes a touch at this place. */
export const findTouched = (all: View[], point: Point): View | undefined =>
  all.findLast(
    (view) =>
      view.tag !== undefined &&
      view.name !== 'RCTRawText' &&
      !view.isHidden &&
      !ignores(view, 'none', 'box-none') &&
      !view.path.some((outer) => ignores(outer, 'none', 'box-only')) &&
      contains(view, point),
  );

/** What lies over the middle of a view and takes its touches. */
export function findCover(all: View[], view: View): View | undefined {
  const middle = middleOf(view);
  // What has to be scrolled to lies elsewhere by then.
  const isInReach = view.path.every((outer) => !/ScrollView/.test(outer.name) || contains(outer, middle));
  const found = view.tag !== undefined && isInReach ? findTouched(all, middle) : undefined;
  if (!found || isSame(found, view) || isInside(found, view) || isInside(view, found)) return undefined;
  return found;
}

/** The app counts the place of a finger as if nothing were scrolled. */
const withoutScroll = ({ scrolled: [byX, byY] }: View, { x, y }: Point) => [x + byX, y + byY] as const;

export async function touchView(app: App, view: View, type: string, point: Point): Promise<void> {
  if (view.tag !== undefined) await app.command('touch', view.tag, type, ...withoutScroll(view, point));
}

export async function tapView(app: App, view: View, point = middleOf(view)): Promise<void> {
  if (view.tag !== undefined) await app.command('tap', view.tag, ...withoutScroll(view, point));
}
