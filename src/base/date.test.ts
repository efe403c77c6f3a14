import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dateLib, fromNow, getEosRefundTime, updateMomentLocal } from '@/base/date';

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
