/*
 * Checks that the gate's children and its guarded action follow the same rules, and what appears
 * where a feature is off. The mocks replace the store with one variable that each test sets, and
 * the toast with a spy. Rendering again after a change of that variable plays an update from the
 * backend.
 */
import { render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import type { GrayScalesRule } from '@/store/remoteConfig/types';
import { GrayScalesGate } from './GrayScalesGate';

/**
 * Hoisted because vi.mock is moved above the imports, and its factories can't reach ordinary
 * variables that are set later.
 */
const app = vi.hoisted(() => ({ rules: {} as unknown, show: vi.fn() }));
vi.mock('react-redux', async (load) => ({
  ...(await load<object>()),
  // Runs the selector at each render, with no provider needed.
  useSelector: (select: () => unknown) => select(),
}));
vi.mock('@/store/localData/configStates', () => ({ grayScalesState: { get: () => app.rules } }));
vi.mock('@/store/selectors', () => ({ newSelector: (read: () => unknown) => read }));
vi.mock('@/ui', async (load) => ({ ...(await load<object>()), Toast: { show: app.show } }));

beforeEach(() => void vi.clearAllMocks());

const on = <Text>on</Text>;
/**
 * The cast admits what the types forbid, such as the text 'false', which must not turn a feature
 * on.
 */
const rules = {
  Market: {
    disabled: false,
    Trade: { disabled: true, reason: 'policy', url: 'https://why.example' },
    Quotation: { disabled: false },
    Text: { disabled: 'false' },
    Silent: { disabled: true },
  },
} as unknown as GrayScalesRule;

// Silent has a rule without a reason: its label falls back to the one for networks, but its toast
// is a warning. Paths without a rule get the default one, which names that reason, and so an info
// toast. Stray dots are ignored, and a name that objects inherit, such as "constructor", finds
// nothing.
test.each([
  ['Market.Quotation', 'on'],
  ['.Market..Quotation.', 'on'],
  ['Market', 'on'],
  ['Market.Trade', 'gray_scales_policy', 'warning'],
  ['Market.Text', 'gray_scales_networks', 'warning'],
  ['Market.Silent', 'gray_scales_networks', 'warning'],
  ['Market.Quotation.Search', 'gray_scales_networks', 'info'],
  ['Market.Quotation.disabled', 'gray_scales_networks', 'info'],
  ['Market.constructor', 'gray_scales_networks', 'info'],
  ['Wallet', 'gray_scales_networks', 'info'],
])('the feature at %s: %s', (path, text, type?: string) => {
  app.rules = rules;
  render(<GrayScalesGate path={path}>{on}</GrayScalesGate>);
  expect(screen.getByText(text)).toBeTruthy();

  // Action, toast and onToastRenderBefore write to one list, which so proves their order too.
  const steps: string[] = [];
  app.show.mockImplementation(({ message }) => steps.push(message));
  const callback = () => steps.push('on');
  GrayScalesGate.InterceptAction(path, { callback, onToastRenderBefore: () => steps.push('closed') });
  expect(steps).toEqual(text === 'on' ? ['on'] : ['closed', text]);
  if (type) expect(app.show.mock.lastCall?.[0]).toMatchObject({ type, duration: 5000 });
});

test('in place of a feature that is off stands what the screen wants', () => {
  app.rules = {};
  const { container, rerender } = render(
    <GrayScalesGate path="Market" hidden replacement="other">
      {on}
    </GrayScalesGate>,
  );
  // Being hidden wins over a replacement.
  expect(container.textContent).toBe('');
  rerender(
    <GrayScalesGate path="Market" replacement="other">
      {on}
    </GrayScalesGate>,
  );
  expect(container.textContent).toBe('other');
});

test('a feature comes as soon as it is allowed, and stays while it is in use', () => {
  // Makes a new element each time, as React may skip a render for the very same one.
  const draw = () => <GrayScalesGate path="Market.Quotation">{on}</GrayScalesGate>;
  const { rerender } = render(draw());
  // Off at first, then allowed, then withdrawn while it is shown, which must leave it in place.
  for (const [allowed, text] of [
    [{}, 'gray_scales_networks'],
    [rules, 'on'],
    [{}, 'on'],
  ] as const) {
    app.rules = allowed;
    rerender(draw());
    expect(screen.getByText(text)).toBeTruthy();
  }
});
