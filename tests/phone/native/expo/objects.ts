/** The classes that the native side of Expo's modules gives to scripts. */
type Listener = (...args: unknown[]) => void;

export class EventEmitter {
  #listeners = new Map<string, Set<Listener>>();
  startObserving?(name: string): void;

  addListener(name: string, listener: Listener) {
    const all = this.#listeners.get(name) ?? new Set();
    this.#listeners.set(name, all.add(listener));
    if (all.size === 1) this.startObserving?.(name);
    return { remove: () => this.removeListener(name, listener) };
  }
  removeListener(name: string, listener: Listener): void {
    this.#listeners.get(name)?.delete(listener);
  }
  removeAllListeners(name: string): void {
    this.#listeners.delete(name);
  }
  emit(name: string, ...args: unknown[]): void {
    for (const listener of [...(this.#listeners.get(name) ?? [])]) listener.apply(this, args);
  }
  listenerCount(name: string): number {
    return this.#listeners.get(name)?.size ?? 0;
  }
}

export class NativeModule extends EventEmitter {}

let lastObject = 0;
export class SharedObject extends EventEmitter {
  constructor() {
    super();
    lastObject += 1;
    Object.defineProperty(this, '__expo_shared_object_id__', { value: lastObject, enumerable: false });
  }
  release(): void {}
}
export class SharedRef extends SharedObject {}
