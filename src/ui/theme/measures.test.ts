import { expect, it } from 'vitest';
import { type Device, innerHeightOf, measureScreen } from './measures';

const device = (os: string, width: number, height: number, more: Partial<Device> = {}): Device => ({
  os,
  window: { width, height },
  screenHeight: height,
  statusBarHeight: 0,
  hasNotch: false,
  hasDynamicIsland: false,
  ratio: width / 375,
  ...more,
});

it.each([
  [
    'iPhone with a notch',
    device('ios', 375, 812, { hasNotch: true }),
    {
      safeAreaTopHeight: 24,
      safeAreaBottomHeight: 34,
      statusBarHeight: 20,
      rawHeaderHeight: 88,
      softMenuHeight: 0,
      statusBarFillObject: {},
    },
  ],
  [
    'iPhone with a dynamic island',
    device('ios', 393, 852, { hasNotch: true, hasDynamicIsland: true }),
    {
      safeAreaTopHeight: expect.closeTo(34.351),
      safeAreaBottomHeight: expect.closeTo(32.443),
      rawHeaderHeight: 100,
    },
  ],
  [
    'Android phone with soft keys',
    device('android', 360, 640, { statusBarHeight: 24, screenHeight: 688 }),
    {
      statusBarHeight: 25,
      rawHeaderHeight: 74,
      fullScreenHeight: expect.closeTo(666.67),
      softMenuHeight: 50,
      statusBarFillObject: { height: 74, paddingTop: 24 },
      safeAreaBottomHeight: 0,
    },
  ],
])('measures the screen of an %s', (_, phone, expected) => {
  expect(measureScreen(phone)).toMatchObject(expected);
});

it.each([
  [320, 479, 190],
  [320, 480, 210],
  [360, 640, 270],
  [375, 812, 300],
])('chooses the inner height of a %d by %d window', (width, height, expected) => {
  expect(innerHeightOf(height / width)).toBe(expected);
});
