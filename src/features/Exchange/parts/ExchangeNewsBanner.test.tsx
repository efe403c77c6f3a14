/*
 * Checks when the picture of the latest news appears and how news times are written. News,
 * storage, opened pages and tracked events live in one app object, so a test can unmount the
 * banner, mount it again and still find what was stored.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import type { QuandrelNews } from '@/services/exchange/types';
import { ExchangeNewsBanner } from './ExchangeNewsBanner';

const app = vi.hoisted(() => ({
  news: [] as QuandrelNews[],
  stored: new Map<string, string>(),
  opened: [] as string[],
  events: [] as unknown[],
}));
vi.mock('react-redux', async (original) => ({
  ...(await original<object>()),
  useSelector: (select: (state: object) => unknown) => select({}),
}));
vi.mock('@/platform/keyValueStorage', () => ({
  keyValueStorage: {
    // Gives null for a missing key, as the real storage does, which the banner must read as
    // "nothing seen yet".
    getItem: async (key: string) => app.stored.get(key) ?? null,
    setItem: async (key: string, value: string) => void app.stored.set(key, value),
  },
}));
vi.mock('@/services/exchange/marketScreenData', () => ({ selectMarketQuandrelNews: () => app.news }));
vi.mock('@/services/support/pages', () => ({ toDappView: (url: string) => app.opened.push(url) }));
vi.mock('@/services/analytics/analytics', () => ({
  // Keeps just the name and the index, which is what tells a press on the picture from one on a
  // row.
  track: (name: string, fields?: { entryIndex?: string }) => app.events.push([name, fields?.entryIndex]),
}));

const makeNews = (name: string, more?: Partial<QuandrelNews>): QuandrelNews => ({
  title: name,
  url: `https://${name}.example`,
  image: `https://${name}.example/picture.png`,
  ...more,
});
/**
 * The empty act lets the storage read settle. Before that the banner is held back, and a check for
 * it would fail.
 */
const open = async () => {
  const view = render(<ExchangeNewsBanner />);
  await act(async () => {});
  return view;
};
const banner = () => screen.queryByTestId('newsBanner');

beforeEach(() => {
  // Storage is emptied between tests, but not between two mounts within one test.
  app.stored.clear();
  Object.assign(app, { news: [makeNews('one')], opened: [], events: [] });
});

it('shows the picture of the latest news until the user has seen it', async () => {
  const first = await open();
  expect(banner()).toBeTruthy();
  fireEvent.click(screen.getByTestId('exchangeNews'));
  // Closing the list counts as having seen the picture, even though the picture itself was not
  // pressed.
  fireEvent.click(screen.getByTestId('sheetClose'));
  expect(banner()).toBeNull();
  first.unmount();

  // A fresh mount has lost the component's state, so only the stored picture can keep the banner
  // away.
  const second = await open();
  expect(banner()).toBeNull();
  second.unmount();

  // Newer news with another picture brings the banner back. Pressing it opens that item, with
  // index -1.
  app.news = [makeNews('two'), ...app.news];
  await open();
  fireEvent.click(banner() as HTMLElement);
  expect(app.opened).toEqual(['https://two.example']);
  expect(app.events.at(-1)).toEqual(['quandrel_iex$message', '-1']);
  expect(banner()).toBeNull();
});

it('tells the time of news on a clock of twelve hours, whether it comes in seconds or not', async () => {
  // The month counts from 0, so 4 is May. The same moment is given once in milliseconds and once
  // in seconds, and 15:05 must read 03:05 for both.
  const time = new Date(2026, 4, 1, 15, 5).getTime();
  app.news = [makeNews('one', { published_on: time }), makeNews('two', { published_on: time / 1000 })];
  await open();
  fireEvent.click(screen.getByTestId('exchangeNews'));
  expect(screen.getAllByText('2026-05-01 03:05')).toHaveLength(2);
});
