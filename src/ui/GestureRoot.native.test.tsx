import { render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';

const window = vi.hoisted(() => ({ width: 0, height: 0, scale: 3, fontScale: 1 }));
vi.mock('react-native', async (load) => ({
  ...(await load<object>()),
  Dimensions: { get: () => window },
  useWindowDimensions: () => window,
}));

test.each([
  ['a phone', [393, 852], [393, 852], 393],
  ['the widest iPhone', [440, 956], [440, 956], 440],
  ['a phone that a page has turned', [440, 956], [956, 440], 832],
  ['the upper half of a split screen', [360, 800], [360, 300], 360],
  ['one half of a split screen held sideways', [360, 800], [400, 360], 360],
  ['a tablet', [800, 1280], [800, 1280], 440],
  ['a foldable that has been opened', [370, 840], [700, 840], 370],
])('on %s the app is as wide as it should be', async (_, atStart, now, expected) => {
  vi.resetModules();
  vi.doMock('./startWindow', () => import('./startWindow.native'));
  [window.width, window.height] = atStart as [number, number];
  const { GestureRoot } = await import('./GestureRoot.native');
  [window.width, window.height] = now as [number, number];
  render(<GestureRoot testID="root" />);
  const { maxWidth } = getComputedStyle(screen.getByTestId('root'));
  expect(Math.min(Number.parseFloat(maxWidth), window.width)).toBe(expected);
});
