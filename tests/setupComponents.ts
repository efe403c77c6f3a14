import 'fake-indexeddb/auto';
import { cleanup, configure, getConfig } from '@testing-library/react';
import { afterEach } from 'vitest';

/** A button takes presses only some tasks after it shows so, and a busy machine has a test press it in between. */
const TASKS = 5;
const { setImmediate } = globalThis;
const { asyncWrapper } = getConfig();

configure({
  asyncUtilTimeout: 60_000,
  async asyncWrapper(wait) {
    const result = await asyncWrapper(wait);
    for (let task = 0; task < TASKS; task++) await new Promise((resolve) => setImmediate(resolve));
    return result;
  },
});
afterEach(cleanup);

class ResizeObserverStub implements ResizeObserver {
  observe() {}
  unobserve() {}
  disconnect() {}
}
globalThis.ResizeObserver = ResizeObserverStub;

window.matchMedia = (query) =>
  ({
    matches: false,
    media: query,
    onchange: null,
    addEventListener() {},
    removeEventListener() {},
    addListener() {},
    removeListener() {},
    dispatchEvent: () => false,
  }) as MediaQueryList;

Object.defineProperties(HTMLElement.prototype, {
  offsetWidth: { get: () => 375 },
  offsetHeight: { get: () => 812 },
});
Object.defineProperties(document.documentElement, {
  clientWidth: { value: 375 },
  clientHeight: { value: 812 },
});
