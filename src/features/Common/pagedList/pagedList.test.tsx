import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { onScrollReachEnd } from './scrollEnd';
import { type Page, usePagedList } from './usePagedList';

type Answer = Page<string, number>;

/** A server whose answers the test gives, in any order. */
function startServer() {
  const requests: { cursor?: number; resolve: (page: Answer) => void; reject: (error: Error) => void }[] = [];
  const makeLoad = () => (cursor?: number) =>
    new Promise<Answer>((resolve, reject) => requests.push({ cursor, resolve, reject }));
  const answer = (index: number, items: string[], hasNext = true) =>
    act(async () => requests[index]?.resolve({ items, hasNext, cursor: index + 1 }));
  const fail = (index: number) => act(async () => requests[index]?.reject(new Error('offline')));
  return { requests, makeLoad, answer, fail };
}

test('pages follow each other, and only the newest request counts', async () => {
  const { requests, makeLoad, answer } = startServer();
  const all = makeLoad();
  const march = makeLoad();
  const { result, rerender } = renderHook(({ load }) => usePagedList(load), { initialProps: { load: all } });
  await answer(0, ['a', 'b']);
  act(() => result.current.loadMore());
  act(() => result.current.loadMore());
  act(() => result.current.refresh());
  act(() => result.current.refresh());
  expect(requests.map(({ cursor }) => cursor)).toEqual([undefined, 1, undefined]);

  await answer(2, ['new', 'a']);
  await answer(1, ['c']);
  expect(result.current.items).toEqual(['new', 'a']);

  act(() => result.current.refresh());
  rerender({ load: march });
  await answer(4, ['m'], false);
  await answer(3, ['new', 'a']);
  expect(result.current).toMatchObject({ items: ['m'], hasNext: false });
  act(() => result.current.loadMore());
  expect(requests).toHaveLength(5);
});

test('a failure keeps the list, but not what another query has brought', async () => {
  const { makeLoad, answer, fail } = startServer();
  const options = { initialItems: ['cached'] };
  const { result, rerender } = renderHook(({ load }) => usePagedList(load, options), {
    initialProps: { load: makeLoad() },
  });
  await fail(0);
  expect(result.current).toMatchObject({ items: ['cached'], hasFailed: true });

  act(() => result.current.loadMore());
  await answer(1, ['a']);
  expect(result.current).toMatchObject({ items: ['a'], hasFailed: false });

  act(() => result.current.loadMore());
  await fail(2);
  expect(result.current).toMatchObject({ items: ['a'], hasNext: true, hasFailed: true });

  rerender({ load: makeLoad() });
  expect(result.current.items).toEqual(['a']);
  await fail(3);
  expect(result.current).toMatchObject({ items: [], hasFailed: true });
});

test.each([
  ['rounds a fraction up', 499.2, 500, 1000, 1],
  ['counts short content', 0, 600, 200, 1],
  ['waits for the end', 100, 500, 1000, 0],
])('the end of a scroll %s', (_case, y, height, contentHeight, calls) => {
  const callback = vi.fn();
  const nativeEvent = {
    contentOffset: { y },
    layoutMeasurement: { height },
    contentSize: { height: contentHeight },
  };
  onScrollReachEnd({ nativeEvent }, callback);
  expect(callback).toHaveBeenCalledTimes(calls);
});
