/** Gestures and what follows them from frame to frame, in the second engine. Nothing is moved on the screen. */
import { now } from './host';
import { later } from './loop';
import { provide } from './modules/registry';
import { open, second } from './secondEngine';
import { findPath, type Node, rectOf } from './views';

interface Listener {
  hear: unknown;
  name: string;
  tag: number;
}
const listeners = new Map<number, Listener>();
let lastListener = 0;

/** Values of the second engine's own kind. */
const copy = (value: object): object => second.JSON.parse(JSON.stringify(value));

function tell(tag: number, name: string, payload: object): void {
  const event = copy({ ...payload, eventName: name });
  for (const listener of [...listeners.values()])
    if (listener.name === name && [tag, -1].includes(listener.tag)) Object(open(listener.hear))(now(), event);
}

/** A gesture that wants to know of each touch; others would have to be recognised here. */
interface Gesture {
  hearsTouches: boolean;
  view?: number;
}
const gestures = new Map<number, Gesture>();

const HAS_FAILED = 1;
const IS_ACTIVE = 4;
const TOUCHES: Record<string, number> = { topTouchStart: 1, topTouchMove: 2, topTouchEnd: 3 };

/** Those that follow the finger. */
let following: number[] = [];
let isTaken = false;
let cancel = () => {};

/** Whether a gesture has taken the finger from the app's own views. They hear of that first. */
export function followTouch(
  target: number,
  type: string,
  { x, y }: { x: number; y: number },
  onTaken: () => void,
): boolean {
  if (type === 'topTouchStart') {
    const path = findPath(target).map(({ family }) => family.tag);
    following = [...gestures].flatMap(([id, { hearsTouches, view = 0 }]) =>
      hearsTouches && path.includes(view) ? id : [],
    );
    isTaken = false;
  }
  cancel = onTaken;
  for (const handlerTag of following) {
    const { view = 0 } = gestures.get(handlerTag) ?? {};
    const [, , , , left, top] = rectOf(view);
    const finger = { id: 0, x: x - left, y: y - top, absoluteX: x, absoluteY: y };
    const touches = { numberOfTouches: 1, changedTouches: [finger], allTouches: [finger] };
    tell(view, 'onGestureHandlerEvent', { handlerTag, eventType: TOUCHES[type], ...touches });
  }
  return isTaken;
}

provide({
  RNGestureHandlerModule: {
    install: () => true,
    createGestureHandler: (_name: string, id: number, { needsPointerData }: { needsPointerData?: boolean }) =>
      void gestures.set(id, { hearsTouches: Boolean(needsPointerData) }),
    attachGestureHandler(id: number, view: number) {
      const gesture = gestures.get(id);
      if (gesture) gesture.view = view;
    },
    dropGestureHandler: (id: number) => void gestures.delete(id),
  },
});

const known: Record<string, (...args: never[]) => unknown> = {
  getStaticFeatureFlag: () => false,
  registerEventHandler(hear: unknown, name: string, tag: number) {
    lastListener += 1;
    const id = lastListener;
    later(() => void listeners.set(id, { hear, name, tag }));
    return id;
  },
  unregisterEventHandler: (id: number) => later(() => void listeners.delete(id)),
  registerSensor: () => -1,
  subscribeForKeyboardEvents: () => 1,
  getSettledUpdates: () => [],
};

export function installReanimated(): boolean {
  Object.assign(second, {
    _measure({ family }: Node) {
      const [x, y, width, height, pageX, pageY] = rectOf(family.tag);
      return copy({ x, y, width, height, pageX, pageY });
    },
    _setGestureState(id: number, state: number) {
      if (state === HAS_FAILED) following = following.filter((one) => one !== id);
      if (state !== IS_ACTIVE || isTaken) return;
      isTaken = true;
      later(cancel);
    },
    _getAnimationTimestamp: now,
    _updateProps() {},
    _dispatchCommand() {},
    _notifyAboutProgress() {},
    _notifyAboutEnd() {},
    _maybeFlushUIUpdatesQueue() {},
  });
  Object.assign(globalThis, {
    // What else it is asked for moves views, and none moves here.
    __reanimatedModuleProxy: new Proxy(known, {
      get: (methods, name) => methods[String(name)] ?? (() => undefined),
    }),
  });
  return true;
}
