/** What a finger does on the screen. */
import { followTouch } from './gestures';
import { call, device, isAndroid, now } from './host';
import { later, startTimer } from './loop';
import { emit } from './modules/registry';
import { dispatch, findNode, onCommand, rectOf, whenChanged } from './views';

export function touch(tag: number, type: string, x: number, y: number): void {
  // The last two numbers are the view's corner on the page. A touch at 110, 210 on a view at 100,
  // 200 has the location 10, 10.
  const [, , , , left, top] = rectOf(tag);
  const finger = {
    identifier: 0,
    target: tag,
    timestamp: now(),
    force: 1,
    pageX: x,
    pageY: y,
    locationX: x - left,
    locationY: y - top,
  };
  const send = (event: string) => {
    // A lifted finger is no longer among the touches, but is still the one that changed.
    const touches = /End|Cancel/.test(event) ? [] : [finger];
    dispatch(tag, event, { ...finger, touches, changedTouches: [finger], targetTouches: touches });
  };
  // Gestures get the touch first. The app hears of it here unless followTouch returns something
  // truthy; the callback lets the gesture side cancel the touch for the app.
  if (!followTouch(tag, type, { x, y }, () => send('topTouchCancel'))) send(type);
}

const PRESS_MS = 20;

/** The finger leaves by the app's own clock: a slow machine would make a long press of a tap. */
export function tap(tag: number, x: number, y: number): Promise<void> {
  touch(tag, 'topTouchStart', x, y);
  return new Promise((resolve) =>
    startTimer(() => {
      touch(tag, 'topTouchEnd', x, y);
      resolve();
    }, PRESS_MS),
  );
}

const KEYBOARD_HEIGHT = 300;

let focused: number | undefined;

function moveKeyboard(isOpen: boolean): void {
  const height = isOpen ? KEYBOARD_HEIGHT : 0;
  const { width, height: bottom } = device.window;
  // screenY is the keyboard's upper edge: in a window 800 high it is 500 when open and 800 when
  // closed.
  const endCoordinates = { screenX: 0, screenY: bottom - height, width, height };
  // Only closing is told here; focus has told the host about opening, along with the field.
  if (!isOpen) call('keyboard', null);
  const event = { duration: 250, easing: 'keyboard', endCoordinates };
  if (!isAndroid) emit(isOpen ? 'keyboardWillShow' : 'keyboardWillHide', event);
  emit(isOpen ? 'keyboardDidShow' : 'keyboardDidHide', event);
}

const texts = new Map<number, { text: string; changes: number }>();

function leaveField(): void {
  if (focused === undefined) return;
  const tag = focused;
  // Cleared before the events, so that a handler that blurs the field again finds nothing left to
  // do.
  focused = undefined;
  dispatch(tag, 'topEndEditing', { text: texts.get(tag)?.text ?? '' });
  dispatch(tag, 'topBlur');
}

/** The keyboard stays open from one field to the next. */
export function focus(tag: number): void {
  if (focused === tag) return;
  // Has to be read before leaveField, which clears focused.
  const isOpen = focused !== undefined;
  leaveField();
  focused = tag;
  call('keyboard', { tag, top: device.window.height - KEYBOARD_HEIGHT });
  dispatch(tag, 'topFocus');
  if (!isOpen) moveKeyboard(true);
}

export function blur(tag: number): void {
  // A late blur of a field already left must not close the keyboard of the next one.
  if (focused !== tag) return;
  leaveField();
  moveKeyboard(false);
}

// The keyboard goes with the field that it belongs to; the field itself tells nothing any more.
whenChanged(() => {
  if (focused === undefined || findNode(focused)) return;
  focused = undefined;
  // The new screen may focus a field of its own in the meantime; then the keyboard stays.
  later(() => {
    if (focused === undefined) moveKeyboard(false);
  });
});

/**
 * The count goes up for text set by the app as well as for typed text, and write sends it along as
 * eventCount.
 */
function keepText(tag: number, text: string): number {
  const changes = (texts.get(tag)?.changes ?? 0) + 1;
  texts.set(tag, { text, changes });
  call('typed', tag, text);
  return changes;
}

export function write(tag: number, text: string): void {
  focus(tag);
  const eventCount = keepText(tag, text);
  // The text is the field's whole new content, so the key is its last character: 'c' for 'abc'.
  dispatch(tag, 'topKeyPress', { key: text.slice(-1) });
  dispatch(tag, 'topChange', { text, eventCount });
}

const offsets = new Map<number, { x: number; y: number }>();
const offsetOf = (tag: number) => offsets.get(tag) ?? { x: 0, y: 0 };

/** What a list tells of a scroll by the app, and of one by a finger. */
const BY_APP = isAndroid ? ['topScroll'] : ['topScroll', 'topMomentumScrollEnd'];
const BY_FINGER = ['topScrollBeginDrag', 'topScroll', 'topScrollEndDrag', 'topMomentumScrollEnd'];

function scrollTo(tag: number, x: number, y: number, types = BY_APP): void {
  const [, , width, height] = rectOf(tag);
  // The refresh control can be a child of the list too, but it isn't what scrolls.
  const content = findNode(tag)?.children.find(({ family }) => !/Refresh/.test(family.name));
  const [, , innerWidth, innerHeight] = rectOf(content?.family.tag ?? 0);
  const within = (value: number, most: number) => Math.max(0, Math.min(value, most));
  // Content 1000 high in a list 600 high scrolls from 0 to 400, so 900 ends at 400. Shorter
  // content gives a negative limit, which becomes 0. scrollToEnd relies on this and asks for a
  // huge number.
  const contentOffset = { x: within(x, innerWidth - width), y: within(y, innerHeight - height) };
  const before = offsetOf(tag);
  // At the edge nothing moves, so no event goes out, not even those of the drag.
  if (before.x === contentOffset.x && before.y === contentOffset.y) return;
  // Stored before the events, so that a handler that scrolls again starts from the new place.
  offsets.set(tag, contentOffset);
  call('scrolled', tag, contentOffset.x, contentOffset.y);
  const event = {
    contentOffset,
    contentSize: { width: innerWidth, height: innerHeight },
    layoutMeasurement: { width, height },
    contentInset: { top: 0, left: 0, right: 0, bottom: 0 },
    zoomScale: 1,
    velocity: { x: 0, y: 0 },
  };
  for (const type of types) dispatch(tag, type, event);
}

export function scroll(tag: number, distance: number): void {
  const { x, y } = offsetOf(tag);
  scrollTo(tag, x, y + distance, BY_FINGER);
}

onCommand('focus', focus);
onCommand('blur', blur);
// The text is the second argument. The field gets no change event for it, and null leaves its text
// alone.
onCommand('setTextAndSelection', (tag, [, text]) => {
  if (typeof text === 'string') keepText(tag, text);
});
onCommand('scrollTo', (tag, [x, y]) => scrollTo(tag, Number(x), Number(y)));
onCommand('scrollToEnd', (tag) => scrollTo(tag, Number.MAX_SAFE_INTEGER, Number.MAX_SAFE_INTEGER));
