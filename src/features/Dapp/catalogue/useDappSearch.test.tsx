import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useDappSearch } from './useDappSearch';

type Answer = { id: number; name: string; url: string }[];

const app = vi.hoisted(() => ({
  navigate: vi.fn(),
  remember: vi.fn(),
  toast: vi.fn(),
  searches: [] as { query: string; resolve: (answer: Answer) => void; reject: (error: Error) => void }[],
}));

vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { navigate: app.navigate } }));
vi.mock('@/store/dapps/dappActions', () => ({ addSearchHistory: app.remember }));
vi.mock('@/ui', () => ({ Toast: { info: app.toast } }));
vi.mock('@/services/api/api', () => ({
  api: {
    dapps: {
      getTitleFromUrl: async () => 'Title',
      getSearchedDapps: (query: string) =>
        new Promise((resolve, reject) => app.searches.push({ query, resolve, reject })),
    },
  },
}));

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  app.searches.length = 0;
});
afterEach(() => void vi.useRealTimers());

const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const start = () => renderHook(() => useDappSearch('')).result;
const found = (name: string): Answer => [{ id: 1, name, url: 'https://a.example' }];

it('searches once when the typing has stopped, and shows the answer to the newest search alone', async () => {
  const search = start();
  for (const text of ['u', 'un', 'uni']) act(() => search.current.type(text));
  await wait(1000);
  act(() => search.current.type('unit'));
  await wait(1000);
  expect(app.searches.map(({ query }) => query)).toEqual(['uni', 'unit']);
  app.searches[1]?.resolve(found('new'));
  await wait(0);
  app.searches[0]?.reject(new Error('late'));
  await wait(0);
  expect(search.current.results.map(({ name }) => name)).toEqual(['new']);
  expect(app.toast).not.toHaveBeenCalled();
});

it.each([
  ['shop.example', 'https://shop.example'],
  ['shop.example/a', 'https://shop.example/a'],
  ['http://shop.example', 'http://shop.example'],
])('opens the address %s', async (text, url) => {
  const search = start();
  act(() => search.current.type(text));
  act(() => search.current.submit(text));
  expect(app.navigate.mock.calls[0]?.[0].passProps).toMatchObject({ url, from: 'InputUrl' });
  expect(app.remember).toHaveBeenCalledWith({ keyword: text });
});

const eosKey = 'PVT_K1_2bfGi9rYsXQSXXTvJbDAPhHLQUojjaNLomdm3cEJ1XTzMqUt3V';
it.each([`${'test '.repeat(11)}junk`, 'Test test test test jun', eosKey])(
  'keeps a secret that got here by mistake to itself: %s',
  async (secret) => {
    const search = start();
    act(() => search.current.type(secret));
    act(() => search.current.submit(secret));
    await wait(1000);
    expect([search.current.isSearching, app.searches, app.remember.mock.calls]).toEqual([false, [], []]);
  },
);
