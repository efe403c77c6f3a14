/** The engine for animations and gestures. It has its own copies of all values, and takes turns with the first. */
import { now } from './host';
import { later, report, run, startTimer } from './loop';
import { watchGaps } from './views';

type Run = (...args: unknown[]) => unknown;
type Parts = Record<string, unknown>;

/** The global object of an engine; the library puts its unpackers there. */
export type Engine = typeof globalThis & {
  __valueUnpacker(value: unknown, kind: string): Run;
  __remoteFunctionUnpacker(name?: string): object;
  __shareableHostUnpacker: Run;
  __shareableGuestUnpacker: Run;
  __callMicrotasks?(): void;
  __runTimeoutCallback(id: number): void;
};

/**
 * Object returns the very same object; it merely loosens the type for the assignment.
 */
const first: Engine = Object(globalThis);
export const second: Engine = Object(first).__makeEngine();

/** A value on its way between the engines. The library gives it properties of its own. */
class Parcel {
  readonly __serializableRef = true;
  readonly #make: (engine: Engine) => unknown;
  constructor(make: (engine: Engine) => unknown) {
    this.#make = make;
  }
  /**
   * Being static, it can read the private field, and the library's own properties on a parcel
   * can't get in its way.
   */
  static make = (parcel: Parcel, engine: Engine) => parcel.#make(engine);
}
/** Functions of one engine are held by such a one in the other. */
const holders = new WeakMap<object, Parcel>();

/** When the second engine last got something to do. */
let usedAt = 0;

/** Makes the engine's own copy. */
export function open(item: unknown, engine = second): unknown {
  // Opening something for the second engine counts as activity and keeps its frames fast, see
  // getFrameTime.
  if (engine === second) usedAt = now();
  // undefined passes as it is, which lets callers leave out optional parts. Anything else has to
  // be a parcel or a holder, or it throws.
  if (item === undefined) return undefined;
  // Object() wraps plain values, so that the lookup simply finds nothing for them.
  const parcel = item instanceof Parcel ? item : holders.get(Object(item));
  if (!parcel) throw new Error('Expecting the object to be of type SerializableJSRef.');
  return Parcel.make(parcel, engine);
}
const call = (item: unknown, engine: Engine, ...args: unknown[]): unknown => {
  // Just the function is opened; the arguments go in as they are, so callers open them first.
  const work = open(item, engine);
  if (typeof work !== 'function') throw new Error('Only functions run in an engine.');
  return work(...args);
};

/** An engine's copy that it keeps. */
function once(make: (engine: Engine) => unknown): (engine: Engine) => unknown {
  // Asks has() and not the value, so a copy that is undefined is kept as well.
  const made = new Map<Engine, unknown>();
  return (engine) => {
    if (!made.has(engine)) made.set(engine, make(engine));
    return made.get(engine);
  };
}

/**
 * For what needs no copy: both engines get the same value.
 */
const box = (value: unknown) => new Parcel(() => value);
/**
 * Built with the engine's own Array, so that the list has that engine's prototype and passes its
 * instanceof checks. Maps, sets, errors and objects are made the same way.
 */
const openList = (parts: unknown[], engine: Engine) => engine.Array.from(parts, (part) => open(part, engine));
const openParts = (parts: Parts) => (engine: Engine) => {
  const made: Parts = Object(new engine.Object());
  for (const [key, part] of Object.entries(parts)) made[key] = open(part, engine);
  return made;
};
/**
 * The parts are opened first, then the engine's own unpacker makes a function of them. It has to
 * be loaded in that engine by then.
 */
const openWorklet = (parts: Parts) => (engine: Engine) =>
  engine.__valueUnpacker(openParts(parts)(engine), 'Worklet');
/**
 * Opened once for each engine, so every later opening there gives the same handle.
 */
const openInitializer = (parts: Parts) =>
  new Parcel(once((engine) => engine.__valueUnpacker(openParts(parts)(engine), 'Handle')));

/** What wraps values, for each engine. */
const makeWrappers = (home: Engine) => ({
  createSerializableNull: () => box(null),
  createSerializableUndefined: () => box(undefined),
  createSerializableString: box,
  createSerializableNumber: box,
  createSerializableBoolean: box,
  createSerializableBigInt: box,
  createSerializableHostObject: box,
  createSerializableRegExp: (pattern: string, flags: string) =>
    new Parcel((engine) => new engine.RegExp(pattern, flags)),
  createSerializableError: (name: string, message: string) =>
    new Parcel((engine) => Object.assign(new engine.Error(message), { name })),
  createSerializableArray: (parts: unknown[]) => new Parcel((engine) => openList(parts, engine)),
  createSerializableMap: (keys: unknown[], values: unknown[]) =>
    new Parcel(
      (engine) => new engine.Map(keys.map((key, at) => [open(key, engine), open(values[at], engine)])),
    ),
  createSerializableSet: (values: unknown[]) =>
    new Parcel((engine) => new engine.Set(openList(values, engine))),
  // A kept object is the same one at each opening in an engine, so changes to it last; otherwise
  // every opening makes a fresh copy.
  createSerializableObject: (parts: Parts, isKept: boolean) =>
    new Parcel(isKept ? once(openParts(parts)) : openParts(parts)),
  createSerializableWorklet: (parts: Parts, isKept = false) =>
    new Parcel(isKept ? once(openWorklet(parts)) : openWorklet(parts)),
  createSerializableInitializer: openInitializer,
  createSerializableLEGACY: (parts: Parts) => {
    // The order decides: a hash marks a worklet, then __init marks an initializer, and whatever is
    // left is a plain object.
    if (parts.__workletHash) return new Parcel(openWorklet(parts));
    return parts.__init ? openInitializer(parts) : new Parcel(openParts(parts));
  },
  createSerializableNonWorkletFunction(work: Run, name?: string) {
    // At home the parcel opens to the function itself, elsewhere to a holder. The holder is noted
    // down, so when it is sent back, open finds this parcel and the original function comes out
    // again.
    const parcel: Parcel = new Parcel((engine) => {
      if (engine === home) return work;
      const holder = engine.__remoteFunctionUnpacker(name);
      holders.set(holder, parcel);
      return holder;
    });
    return parcel;
  },
});

const scheduleOnRuntimeWithId = (_id: number, worklet: unknown) => later(() => void call(worklet, second));
/**
 * The worklet's result is itself a parcel or undefined, so it is opened once more for the first
 * engine.
 */
const runOnRuntimeSyncWithId = (_id: number, worklet: unknown) => open(call(worklet, second), first);

const makeProxy = (home: Engine) =>
  watchGaps(
    {
      ...makeWrappers(home),
      loadUnpackers(...sources: string[]) {
        // Each comes with its place and its map.
        for (let at = 0; at < sources.length; at += 3) second.eval(`(${sources[at]})();`);
      },
      getStaticFeatureFlag: () => false,
      setDynamicFeatureFlag() {},
      getUIRuntimeHolder: () => ({}),
      getUISchedulerHolder: () => ({}),
      // For objects that no animation uses.
      registerCustomSerializable() {},

      scheduleOnUI: (worklets: unknown) =>
        later(() => {
          // The list arrives as one parcel. Opening it makes functions of its entries; undefined
          // becomes an empty object, and nothing runs.
          for (const worklet of Object.values(Object(open(worklets)))) run(Object(worklet));
          // Once after the whole batch, so that microtasks of one worklet wait until the others
          // have run.
          second.__callMicrotasks?.();
        }),
      runOnUISync: (worklet: unknown) => runOnRuntimeSyncWithId(0, worklet),
      runOnRuntimeSyncWithId,
      scheduleOnRuntimeWithId,
      // The arguments are opened for the first engine when the turn comes, not when the call is
      // made; without any, the function is called bare.
      scheduleOnRN: (work: unknown, args: unknown) =>
        later(() => void call(work, first, ...Object.values(Object(open(args, first) ?? [])))),
      reportFatalErrorOnJS: (message: string, stack: string) =>
        report(Object.assign(new Error(message), { stack })),

      /** Lives in the second engine; the first has a guest of it. */
      createShareable(id: number, initial: unknown, _isSync: boolean, ...decorate: [unknown, unknown]) {
        // Made when the second engine first opens the shareable, and then kept: opening it again
        // must not reset the value to the initial one.
        const host = once(() => second.__shareableHostUnpacker(open(initial), open(decorate[0])));
        // The guest is given the parcel itself, by which it can reach the host in the other
        // engine.
        const parcel: Parcel = new Parcel((engine) =>
          engine === second
            ? host(engine)
            : engine.__shareableGuestUnpacker(id, parcel, open(decorate[1], engine)),
        );
        return parcel;
      },
    },
    'worklets',
  );

/** Android's frames take that long; while nothing moves, fewer will do. */
const FRAME_MS = 16;
const STILL_FRAME_MS = 200;
const LONGEST_MOVE_MS = 1000;
/**
 * 300 ms after the last opening a frame takes 16 ms; after 1500 ms it takes 200.
 */
const getFrameTime = () => (now() - usedAt < LONGEST_MOVE_MS ? FRAME_MS : STILL_FRAME_MS);

const UI_KIND = 2;

export function installWorklets(): boolean {
  Object.assign(first, { __workletsModuleProxy: makeProxy(first) });
  // Worklets find the wrappers as globals with an underscore, such as _createSerializableString.
  // With second as their home, functions wrapped there open to themselves there.
  for (const [name, wrap] of Object.entries(makeWrappers(second)))
    Object.assign(second, { [`_${name}`]: wrap });
  Object.assign(second, {
    global: second,
    _WORKLET: true,
    __DEV__: false,
    __RUNTIME_KIND: UI_KIND,
    __RUNTIME_NAME: 'UI',
    __workletsModuleProxy: makeProxy(second),
    performance: { now },
    _toString: String,
    _log() {},
    // Just the number crosses over; the second engine looks up the callback by it.
    _scheduleTimeoutCallback: (delay: number, id: number) =>
      void startTimer(() => second.__runTimeoutCallback(id), delay),
    // The delay is settled when the frame is asked for, so one already waiting at the slow pace
    // isn't hurried by new activity.
    __nativeRequestAnimationFrame: (callback: (time: number) => void) =>
      void startTimer(() => callback(now()), getFrameTime()),
  });
  return true;
}
