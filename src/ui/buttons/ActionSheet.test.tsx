import { act, fireEvent, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ActionSheet, type ActionSheetHandle } from './ActionSheet';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

it('answers once a showing, half a second later, to the handler of that moment', async () => {
  const sheet = createRef<ActionSheetHandle>();
  const old = vi.fn();
  const current = vi.fn();
  const draw = (onPress: (index: number) => void) => (
    <ActionSheet
      ref={sheet}
      options={['a', 'b', 'c']}
      disabledItems={[0]}
      cancelText="Cancel"
      onPress={onPress}
    />
  );
  const { rerender } = render(draw(old));
  const open = () => act(() => sheet.current?.show());
  const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

  open();
  press('a');
  press('c');
  press('b');
  rerender(draw(current));
  await wait(499);
  expect(current).not.toHaveBeenCalled();
  await wait(1);
  expect(current.mock.calls).toEqual([[2]]);
  expect(old).not.toHaveBeenCalled();

  open();
  press('Cancel');
  await wait(1000);
  expect(current).toHaveBeenCalledOnce();
  expect(screen.queryByText('a')).toBeNull();
});
