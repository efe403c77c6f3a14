import 'fake-indexeddb/auto';
import { cleanup, configure } from '@testing-library/react';
import { afterEach } from 'vitest';

configure({ asyncUtilTimeout: 60_000 });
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
