import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dateLib, formatDuration, fromNow, getEosRefundTime, updateMomentLocal } from '@/base/date';

const HOUR = 3600 * 1000;

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2019, 4, 4, 8) });
});
afterEach(() => {
  vi.useRealTimers();
  updateMomentLocal('en-US');
});

it.each([
  [71 * HOUR + 59.5 * 60_000, '71h 59m'],
  [5 * HOUR, '5h '],
  [120_000, '2m'],
  [40_000, ''],
  [-HOUR, ''],
])('with %i ms left an EOS refund takes "%s"', (left, text) => {
  const requested = new Date(Date.now() + left - 72 * HOUR).toISOString().replace('Z', '');
  expect(getEosRefundTime(requested)).toBe(text);
});

it('knows no refund time without a readable request time', () => {
  expect([getEosRefundTime(''), getEosRefundTime('soon')]).toEqual([null, '']);
});

it('writes dates in the language of the app', () => {
  const inThreeHours = Date.now() + 3 * HOUR;
  const texts = ['de-DE', 'zh-Hant-HK', 'zh-Hant-US', 'vi-VN', 'xx'].map((locale) => {
    updateMomentLocal(locale);
    return [dateLib().locale(), fromNow(inThreeHours)];
  });
  expect(texts).toEqual([
    ['de', 'in 3 Stunden'],
    ['zh-hk', '3 小時內'],
    ['zh-tw', '3 小時內'],
    ['vi', '3 giờ tới'],
    ['en', 'in 3 hours'],
  ]);
});

it('tells a length of time without rounding it up to the next unit', () => {
  const [minute, hour, day] = [60, 3600, 86_400];
  const lengths = [44, 45, 50 * minute, hour, 23 * hour, 28 * day, 30 * day, 335 * day, 365 * day, 800 * day];
  expect(lengths.map(formatDuration)).toEqual([
    'a few seconds',
    'a minute',
    '50 minutes',
    'an hour',
    '23 hours',
    '28 days',
    'a month',
    '11 months',
    'a year',
    '2 years',
  ]);
  const texts = ['de-DE', 'ru-RU', 'zh-CN', 'ja-JP'].map((locale) => {
    updateMomentLocal(locale);
    return formatDuration(5 * day);
  });
  expect(texts).toEqual(['5 Tage', '5 дней', '5 天', '5日']);
});
