/** The second engine, which runs animations, is left out: its functions run in the first one, on a later turn. */
import { now } from './host';
import { later, startTimer } from './loop';
import { watchGaps } from './views';

type Run = (...args: unknown[]) => unknown;
type Parts = Record<string, unknown>;

/** A value on its way to the other engine. The libraries give it properties of their own. */
class Parcel {
  /**
   * Runs at the first opening, not when the parcel is packed, so a parcel that nobody opens costs
   * nothing.
   */
  readonly #make: () => unknown;
  /**
   * The value sits in an object of its own, so that a made null or undefined still counts as made
   * and the maker isn't run again.
   */
  #made: { value: unknown } | undefined;
  constructor(make: () => unknown) {
    this.#make = make;
  }
  /**
   * What isn't a parcel passes through as it is, so callers needn't know which of the two they
   * hold. It opens one layer. A second opening gives the same value, so an unpacked function or
   * object keeps its identity.
   */
  static open(item: unknown): unknown {
    if (!(item instanceof Parcel)) return item;
    item.#made ??= { value: item.#make() };
    return item.#made.value;
  }
  /**
   * Sets the value whether or not the parcel has been opened. If it hasn't, the maker will never
   * run.
   */
  fill(value: unknown): void {
    this.#made = { value };
  }
}

/**
 * It can be taken off the class because it names the class instead of using `this`. It also reads
 * just its first argument, so it can be handed to map directly.
 */
const { open } = Parcel;
const box = (value: unknown) => new Parcel(() => value);
const openAll = (parts: Parts) =>
  Object.fromEntries(Object.entries(parts).map(([key, part]) => [key, open(part)]));
/**
 * Opens the function but passes the arguments on unopened. What turns out not to be a function is
 * skipped and gives undefined.
 */
const run = (item: unknown, ...args: unknown[]): unknown => {
  const work = open(item);
  return typeof work === 'function' ? work(...args) : undefined;
};

/** The libraries put them there: the first makes a function anew from its text. */
const unpackers: { __valueUnpacker: Run; __shareableHostUnpacker: Run; __runTimeoutCallback?: Run } =
  Object(globalThis);

/**
 * Leads from the function that throws back to the callback it was made for. scheduleOnRN needs
 * this to call the real one.
 */
const originals = new WeakMap<object, Run>();
/**
 * The result never calls the callback itself: a direct call throws, as it would between two
 * engines. The way back is through scheduleOnRN.
 */
function makeRemote(callback: Run): Run {
  const remote = Object.assign(
    () => {
      throw new Error(
        `Tried to synchronously call a Remote Function. Called "${callback.name}" on the UI Runtime.`,
      );
    },
    { __remoteFunction: true },
  );
  originals.set(remote, callback);
  return remote;
}

/**
 * Shared by all calls of runOnUISync, and not set back by a second install.
 */
let isPrepared = false;

const proxy = {
  loadUnpackers() {},
  getStaticFeatureFlag: () => false,
  setDynamicFeatureFlag() {},
  getUIRuntimeHolder: () => ({}),
  getUISchedulerHolder: () => ({}),

  createSerializableNull: () => box(null),
  createSerializableUndefined: () => box(undefined),
  createSerializableString: box,
  createSerializableNumber: box,
  createSerializableBoolean: box,
  createSerializableBigInt: box,
  createSerializableHostObject: box,
  createSerializableSynchronizable: box,
  createSerializableRegExp: (pattern: string, flags: string) => box(new RegExp(pattern, flags)),
  createSerializableError: (name: string, message: string) =>
    box(Object.assign(new Error(message), { name })),
  createSerializableObject: (parts: Parts) => new Parcel(() => openAll(parts)),
  // Null is let through here, since Object.entries would throw on it.
  createSerializableLEGACY: (parts: Parts | null) =>
    new Parcel(() => (parts && typeof parts === 'object' ? openAll(parts) : parts)),
  createSerializableArray: (parts: unknown[]) => new Parcel(() => parts.map(open)),
  // Keys and values belong together by their place in the two lists: the key at 1 gets the value
  // at 1.
  createSerializableMap: (keys: unknown[], values: unknown[]) =>
    new Parcel(() => new Map(keys.map((key, at) => [open(key), open(values[at])]))),
  createSerializableSet: (values: unknown[]) => new Parcel(() => new Set(values.map(open))),
  // The parts are opened before the unpacker sees them. The hash is set on the very function that
  // it returns, and the parcel keeps that function, so the unpacker runs once for each parcel that
  // opens well.
  createSerializableWorklet: (parts: Parts) =>
    new Parcel(() =>
      Object.assign(Object(unpackers.__valueUnpacker(openAll(parts))), {
        __workletHash: open(parts.__workletHash),
      }),
    ),
  createSerializableInitializer: (parts: Parts) =>
    new Parcel(() => unpackers.__valueUnpacker(openAll(parts))),
  createSerializableNonWorkletFunction: (callback: Run) => box(makeRemote(callback)),

  // The list is opened on the later turn, too. Its functions run in their order, and an empty
  // value runs nothing, because Object turns it into an object without entries.
  scheduleOnUI: (worklets: unknown) =>
    later(() => {
      for (const worklet of Object.values(Object(open(worklets)))) run(worklet);
    }),
  // Unlike the schedule functions, this one runs the work within the call. The result is opened
  // because a worklet may hand back a parcel.
  runOnUISync(worklet: unknown) {
    // The first prepares the global object of the second engine.
    if (isPrepared) return open(run(worklet));
    isPrepared = true;
    return undefined;
  },
  runOnRuntimeSyncWithId: (_id: number, worklet: unknown) => open(run(worklet)),
  scheduleOnRuntimeWithId: (_id: number, worklet: unknown) => later(() => void run(worklet)),
  // A callback packed by createSerializableNonWorkletFunction opens to the function that throws,
  // so its original is looked up first; any other function is called itself. Arguments [3, 4]
  // arrive as two, and missing ones as none.
  scheduleOnRN: (callback: unknown, args: unknown) =>
    later(() => {
      const target = open(callback);
      run(originals.get(Object(target)) ?? target, ...Object.values(Object(open(args) ?? [])));
    }),

  // Opened at once, so that the box holds the plain value and not a parcel within a parcel.
  createSynchronizable: (value: unknown) => box(open(value)),
  synchronizableGetDirty: open,
  synchronizableGetBlocking: open,
  // The target must be a parcel, as createSynchronizable makes it. Both getters see the new value
  // from the next call on.
  synchronizableSetBlocking(target: Parcel, value: unknown) {
    target.fill(open(value));
  },
  // Nothing to lock: with one engine, no other function can run in the middle of a change.
  synchronizableLock() {},
  synchronizableUnlock() {},
  createShareable: (_runtime: unknown, initial: unknown, _isSync: boolean, decorate: unknown) =>
    new Parcel(() => unpackers.__shareableHostUnpacker(open(initial), open(decorate))),
  createWorkletRuntime: () => ({}),
  registerCustomSerializable() {},
};

/**
 * The prefix decides what becomes global: createSerializableMap is also put there as
 * _createSerializableMap. A new method with such a name follows by itself.
 */
export function installWorklets(): boolean {
  // What the second engine's functions find in its global object.
  for (const [name, make] of Object.entries(proxy))
    if (name.startsWith('createSerializable')) Object.assign(globalThis, { [`_${name}`]: make });
  Object.assign(globalThis, {
    __workletsModuleProxy: watchGaps(proxy, 'worklets'),
    // Nothing moves here that would have to be followed from frame to frame.
    requestAnimationFrameFinalizer() {},
    _getAnimationTimestamp: now,
    _toString: String,
    _log() {},
    _updateProps() {},
    _maybeFlushUIUpdatesQueue() {},
    _notifyAboutProgress() {},
    _notifyAboutEnd() {},
    _dispatchCommand() {},
    _setGestureState() {},
    _measure: () => null,
    // The callback is looked up when the timer ends, so it may be put in place after this install.
    // Without one, nothing happens.
    _scheduleTimeoutCallback: (delay: number, id: number) =>
      startTimer(() => unpackers.__runTimeoutCallback?.(id), delay),
  });
  return true;
}

/**
 * Numbers start at 1 and aren't used twice, even after another install.
 */
let lastHandler = 0;
const reanimated: Record<string, Run> = {
  getStaticFeatureFlag: () => false,
  registerEventHandler() {
    lastHandler += 1;
    return lastHandler;
  },
  registerSensor: () => -1,
  subscribeForKeyboardEvents: () => 1,
  getSettledUpdates: () => [],
  getViewProp: () => null,
};

export function installReanimated(): boolean {
  Object.assign(globalThis, {
    _updatePropsFabric() {},
    // What else it is asked for moves views, and none moves here.
    __reanimatedModuleProxy: new Proxy(reanimated, {
      // An unknown name gives a function that does nothing, so calling it doesn't throw. A check
      // whether such a method exists therefore succeeds as well.
      get: (known, name) => known[String(name)] ?? (() => undefined),
    }),
  });
  return true;
}
