/** The views of the app as a person sees them. */
import { screens } from '../devices';
import type { App, OpenAlert } from '../host/app';
import { isField, isModal, isText } from '../host/layout';
import type { Props, Rect } from '../protocol';

export interface View {
  name: string;
  props: Props;
  /** Where it is on the screen. */
  rect: Rect;
  /** How far the lists around it are scrolled, and it is moved back: the app's own side counts without. */
  scrolled: [x: number, y: number];
  /** Missing for what the system draws. */
  tag?: number;
  children: View[];
  /** All that it lies in, the outermost first. */
  path: View[];
  /** On a page below the one in front, or not drawn. */
  isHidden: boolean;
  /** Screen readers pass it over. */
  isSilent: boolean;
  press?: () => Promise<void>;
}

export const squash = (text: string): string => text.replace(/\s+/g, ' ').trim();

export const isSame = (one: View, other: View): boolean =>
  one === other || (one.tag !== undefined && one.tag === other.tag);
export const isInside = (view: View, outer: View): boolean => view.path.some((one) => isSame(one, outer));

export const contentOf = ({ name, props, children }: View): string =>
  name === 'RCTRawText' ? String(props.text ?? '') : children.map(contentOf).join('');

export function linesOf(view: View): string[] {
  if (isText(view)) return contentOf(view).split('\n');
  return view.children.flatMap(linesOf);
}

export const roleOf = (view: View): unknown =>
  view.props.role ?? view.props.accessibilityRole ?? (isField(view) ? 'textbox' : undefined);

export function nameOf(view: View): string {
  const { accessibilityLabel, placeholder } = view.props;
  return String(
    accessibilityLabel ?? (isField(view) ? placeholder : undefined) ?? squash(linesOf(view).join(' ')),
  );
}

export const stateOf = ({ props }: View): { disabled?: boolean; checked?: boolean | 'mixed' } =>
  Object(props.accessibilityState);

export const isVisible = ({ isHidden, rect: [, , width, height], props }: View): boolean =>
  !isHidden && width > 0 && height > 0 && props.opacity !== 0;

export const isDisabled = (view: View): boolean =>
  [view, ...view.path].some((one) => Boolean(stateOf(one).disabled || one.props.disabled)) ||
  (isField(view) && view.props.editable === false);

const NOT_SCROLLED: View['scrolled'] = [0, 0];
const ALERT_RECT: Rect = [0, 0, 10, 10, 0, 0];

/** The system draws alerts; here they are views like others. */
function drawAlert({ title, message, buttons, answer }: OpenAlert): View[] {
  const all: View[] = [];
  const add = (name: string, props: Props, path: View[], press?: View['press']): View => {
    const view = {
      name,
      props,
      path,
      press,
      rect: ALERT_RECT,
      scrolled: NOT_SCROLLED,
      children: [],
      isHidden: false,
      isSilent: false,
    };
    path.at(-1)?.children.push(view);
    all.push(view);
    return view;
  };
  const addText = (text: string, path: View[]) =>
    add('RCTRawText', { text }, [...path, add('RCTText', {}, path)]);
  const window = add('RCTView', {}, []);
  const dialog = add('RCTView', { role: 'alertdialog' }, [window]);
  for (const text of [title, message]) if (text) addText(text, [window, dialog]);
  for (const [key, label] of buttons)
    addText(label || 'OK', [
      window,
      dialog,
      add('RCTView', { role: 'button' }, [window, dialog], () => answer(key)),
    ]);
  return all;
}

/** Colours travel as numbers; the first byte tells how much of them is seen. */
const isOpaque = ({ props: { backgroundColor } }: View) =>
  typeof backgroundColor === 'number' && backgroundColor >>> 24 === 0xff;
const isMoved = ({ transform }: Props) =>
  Array.isArray(transform) &&
  transform.some((step) =>
    Object.entries(Object(step)).some(([key, by]) => by !== (key.startsWith('scale') ? 1 : 0)),
  );

/** As the app has laid it down. */
const movementOf = ({ transform }: Props, axis: 'translateX' | 'translateY'): number =>
  Array.isArray(transform) ? transform.reduce((sum, step) => sum + (Number(Object(step)[axis]) || 0), 0) : 0;

function addScroll(around: View | undefined, scrolls: App['scrolled']): View['scrolled'] {
  const own = around?.tag === undefined ? undefined : scrolls.get(around.tag);
  const [x, y] = around?.scrolled ?? NOT_SCROLLED;
  return own ? [x + own[0], y + own[1]] : [x, y];
}

const moveUp = ([x, y, width, height, left, top]: Rect, [byX, byY]: View['scrolled']): Rect => [
  x,
  y,
  width,
  height,
  left - byX,
  top - byY,
];

/** Hides all that an opaque page covers. Where a page that has slid in lies isn't known. */
function hideCovered(views: View[], { width, height }: { width: number; height: number }): void {
  // Android's buttons for back and home have a place of their own.
  const lowest = height - screens.android.insets.bottom;
  const isWhole = ({ rect: [, , wide, high, left, top] }: View) =>
    wide === width && high >= lowest && left === 0 && top === 0;
  const isInPlace = ({ props }: View) => !isMoved(props) && (props.opacity ?? 1) === 1;
  const cover = views.findLast(
    (view) => !view.isHidden && isOpaque(view) && isWhole(view) && [view, ...view.path].every(isInPlace),
  );
  const below = cover ? views.slice(0, views.indexOf(cover)) : [];
  for (const view of below) if (!cover?.path.includes(view)) view.isHidden = true;
}

/** All views in the order in which they are drawn. */
export function readScreen({ layout, refused, animated, scrolled: scrolls, alerts }: App): View[] {
  const windows: { tag: number; views: View[] }[] = [{ tag: 0, views: [] }];
  /** Views of a higher one lie over those beside them. */
  const levelOf = (id: number) => Number(layout.find(id).props.zIndex ?? 0);
  const visit = (id: number, path: View[], outer = windows[0]): View => {
    const { tag, name, props, rect, children } = layout.find(id);
    const around = path.at(-1);
    const [x, y] = isModal({ name }) ? NOT_SCROLLED : addScroll(around, scrolls);
    const isPlaced = !animated.has(tag);
    const scrolled: View['scrolled'] = isPlaced
      ? [x - movementOf(props, 'translateX'), y - movementOf(props, 'translateY')]
      : [x, y];
    const view: View = {
      tag,
      name,
      props,
      rect: moveUp(rect, scrolled),
      scrolled,
      path,
      children: [],
      isHidden:
        (around?.isHidden ?? false) ||
        props.display === 'none' ||
        refused.has(tag) ||
        (name === 'RNSScreen' && props.activityState === 0),
      isSilent:
        (Boolean(around?.isSilent) && !isModal({ name })) ||
        props.importantForAccessibility === 'no-hide-descendants' ||
        props.accessibilityElementsHidden === true,
    };
    // A modal lies over all that was there before it.
    const window = isModal(view) ? { tag, views: [] } : outer;
    if (window && window !== outer) windows.push(window);
    window?.views.push(view);
    const drawn = [...children].sort((one, other) => levelOf(one) - levelOf(other));
    view.children = drawn.map((child) => visit(child, [...path, view], window));
    return view;
  };
  for (const id of layout.top) visit(id, []);
  windows.sort((one, other) => one.tag - other.tag);
  for (const { views } of windows) hideCovered(views, layout.window);
  return [...windows.flatMap(({ views }) => views), ...alerts.flatMap(drawAlert)];
}

/** The screen in words, for whoever looks for a fault. */
export const describe = (app: App): string =>
  readScreen(app)
    .filter((view) => !view.isHidden && !view.path.some(isText))
    .flatMap((view) => {
      const { testID } = view.props;
      if (isText(view)) return contentOf(view);
      if (isField(view)) return `[${testID ?? ''} ${nameOf(view)}: ${textIn(app, view)}]`;
      return testID ? `(${testID})` : [];
    })
    .join('\n');

/** What a field holds. */
export const textIn = ({ typed }: App, { tag, props }: View): string =>
  (tag === undefined ? undefined : typed.get(tag)) ?? String(props.text ?? '');
