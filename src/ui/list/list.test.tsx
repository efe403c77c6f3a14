import { act, fireEvent, render, screen } from '@testing-library/react';
import { View } from 'react-native';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { List } from './List';
import { SettingItem } from './SettingItem';
import { Switch } from './Switch';

describe('List', () => {
  it('draws a line after each setting row but the last of its list', () => {
    const { container } = render(
      <List>
        {false}
        <SettingItem title="One" />
        {[<SettingItem key="two" title="Two" />, <SettingItem key="three" title="Three" />]}
        <List.Item title="Four" />
        <SettingItem title="Five" />
        {null}
      </List>,
    );
    const children = [...(container.firstElementChild?.children ?? [])];
    expect(children.map((child) => child.textContent)).toEqual([
      'One',
      '',
      'Two',
      '',
      'Three',
      'Four',
      'Five',
    ]);
  });

  it('draws nothing without rows', () => {
    const { container } = render(
      <List>
        {false}
        {[]}
      </List>,
    );
    expect(container.innerHTML).toBe('');
  });

  it('ignores presses on a disabled row', () => {
    const handlePress = vi.fn();
    render(<List.Item title="Row" disabled onPress={handlePress} testID="row" />);
    fireEvent.click(screen.getByTestId('row'));
    expect([handlePress.mock.calls, screen.queryByRole('button')]).toEqual([[], null]);
  });
});

describe('Switch', () => {
  const calls: string[] = [];
  const handlers = {
    onActivate: () => calls.push('activate'),
    onDeactivate: () => calls.push('deactivate'),
    onValueChange: (value: boolean) => calls.push(String(value)),
  };
  const knob = () => screen.getByTestId('knob');
  const state = () => screen.getByRole('switch').getAttribute('aria-checked');
  const settle = () => act(() => vi.advanceTimersByTime(250));
  const takeCalls = () => calls.splice(0);
  const draw = (props: object) => <Switch testID="knob" {...handlers} {...props} />;

  const drag = (...path: number[]) => {
    fireEvent.mouseDown(knob(), { clientX: 100, buttons: 1 });
    for (const x of path) {
      vi.advanceTimersByTime(16);
      fireEvent.mouseMove(knob(), { clientX: 100 + x, buttons: 1 });
    }
    fireEvent.mouseUp(knob(), { clientX: 100 + (path.at(-1) ?? 0) });
    settle();
  };

  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    takeCalls();
  });

  it.each<[string, boolean, number[], string[]]>([
    ['a tap', false, [], ['activate', 'true']],
    ['a tap that trembles', true, [-1, -4], ['deactivate', 'false']],
    ['a drag past the middle', false, [3, 12], ['activate', 'true']],
    ['a drag short of the middle', false, [3, 10], []],
    ['a drag there and back', false, [3, 20, 0], []],
    ['a drag back past the middle', true, [-3, -30], ['deactivate', 'false']],
  ])('answers %s', (_, value, path, expected) => {
    render(draw({ value }));
    drag(...path);
    expect(takeCalls()).toEqual(expected);
    expect(state()).toBe(String(expected.length > 0 ? !value : value));
  });

  it("reports the user's changes, never its owner's", () => {
    const { rerender } = render(draw({ value: false }));
    rerender(draw({ value: true }));
    settle();
    expect([state(), takeCalls()]).toEqual(['true', []]);

    drag();
    expect([state(), takeCalls()]).toEqual(['false', ['deactivate', 'false']]);
    // The owner refuses.
    rerender(draw({ value: true }));
    settle();
    expect([state(), takeCalls()]).toEqual(['true', []]);
  });

  it('reports nothing when a second tap takes back the first', () => {
    render(draw({ value: false }));
    fireEvent.mouseDown(knob(), { buttons: 1 });
    fireEvent.mouseUp(knob());
    act(() => vi.advanceTimersByTime(100));
    drag();
    expect([state(), takeCalls()]).toEqual(['false', []]);
  });

  it('takes no touches and keys while disabled, but follows its owner', () => {
    const { rerender } = render(draw({ disabled: true }));
    drag();
    fireEvent.keyDown(screen.getByRole('switch'), { key: ' ' });
    settle();
    expect([state(), takeCalls()]).toEqual(['false', []]);
    rerender(draw({ disabled: true, value: true }));
    settle();
    expect([state(), takeCalls()]).toEqual(['true', []]);
  });

  it('is named by its row', () => {
    render(
      <View>
        <SettingItem title="Touch ID" extraAfter={<Switch />} />
        <List.Item title="Gesture" extraAfter={<Switch />} />
      </View>,
    );
    expect(screen.getAllByRole('switch').map((item) => item.getAttribute('aria-label'))).toEqual([
      'Touch ID',
      'Gesture',
    ]);
  });
});
