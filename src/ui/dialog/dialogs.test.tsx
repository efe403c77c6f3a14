/*
 * Drives the dialogs through a real OverlayContainer under fake timers and checks that each tested
 * way of leaving one gives a single answer. The module for the back button is replaced by a set of
 * listeners, through which a test can press back and the teardown can see that the dialogs let go
 * of it. A test opens a dialog, waits until it is drawn, leaves it and looks at the callbacks.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Overlay, OverlayContainer } from '@/ui/overlay/Overlay';
import { BottomDialog } from './BottomDialog';
import { showBottomConfirm } from './showBottomConfirm';
import { passwordPrompt, showPrompt } from './showPrompt';

/**
 * vi.mock is lifted above the imports, so its factory cannot rely on a plain const; vi.hoisted
 * lifts the set with it. A Set keeps the order of adding, so its last entry is the newest
 * listener.
 */
const backListeners = vi.hoisted(() => new Set<() => boolean>());
vi.mock('@/platform/backButton', () => ({
  addBackListener: (listener: () => boolean) => {
    backListeners.add(listener);
    return () => backListeners.delete(listener);
  },
}));

/**
 * Even with 0 this lets due timers and pending promises run inside act, so that the screen is up
 * to date afterwards.
 */
const wait = (milliseconds = 0) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const press = (testId: string) => {
  const button = screen.getByTestId(testId);
  fireEvent.mouseDown(button);
  fireEvent.mouseUp(button);
  fireEvent.click(button);
};

beforeEach(() => {
  // Comes before render, so that timers started on mounting are fake too.
  vi.useFakeTimers();
  render(<OverlayContainer />);
});
afterEach(async () => {
  await act(() => {
    // Fake timers move only when told. Awaiting the closing at once would hang if it needs a
    // timer, so the timers run between the call and the wait.
    const closing = Overlay.close();
    vi.runAllTimers();
    return closing;
  });
  expect(backListeners.size).toBe(0);
  vi.useRealTimers();
});

describe('a prompt', () => {
  const type = (text: string) =>
    fireEvent.change(screen.getByTestId('promptInput'), { target: { value: text } });

  // The last two columns are the expected argument lists: [] means not called, [[]] means called
  // once without arguments. `void` keeps a returned promise from act, which would then have to be
  // awaited.
  it.each<[string, () => void, unknown[][], unknown[][]]>([
    ['confirmed untouched', () => press('promptConfirm'), [['ETH']], []],
    [
      'confirmed with a new text',
      () => {
        type('Savings');
        press('promptConfirm');
      },
      [['Savings']],
      [],
    ],
    ['cancelled', () => press('promptCancel'), [], [[]]],
    ['left by Escape', () => fireEvent.keyDown(document, { key: 'Escape' }), [], [[]]],
    ['left by the back button', () => void [...backListeners].at(-1)?.(), [], [[]]],
    ['replaced by other content', () => void Overlay.show(), [], [[]]],
    ['closed by somebody else', () => void Overlay.close(), [], [[]]],
  ])('%s answers once', async (_, leave, confirmed, cancelled) => {
    const onConfirm = vi.fn();
    const onCancel = vi.fn();
    act(() => showPrompt({ title: 'Name', defaultValue: 'ETH', onConfirm, onCancel }));
    await wait();
    act(leave);
    await wait(1000);
    // Closes once more after the answer: a late closing must not add a second one.
    act(() => void Overlay.close());
    await wait();
    expect(onConfirm.mock.calls).toEqual(confirmed);
    expect(onCancel.mock.calls).toEqual(cancelled);
    expect(screen.queryByText('Name')).toBeNull();
  });

  it('has gone when its callback runs, so that the callback can ask again', async () => {
    const onSecond = vi.fn();
    act(() => passwordPrompt('First', '', () => passwordPrompt('Second', '', onSecond)));
    await wait();
    type('of the first');
    act(() => press('promptConfirm'));
    await wait();
    // The field must belong to the second prompt by now; an empty one shows that the text of the
    // first was not carried over.
    expect((screen.getByTestId('promptInput') as HTMLInputElement).value).toBe('');
    type('secret');
    act(() => press('promptConfirm'));
    expect(onSecond.mock.calls).toEqual([['secret']]);
  });

  it('shows and answers what is made of a typed text', async () => {
    const onConfirm = vi.fn();
    act(() => showPrompt({ title: 'Amount', readTyped: (text) => text.replace(/,$/, '.'), onConfirm }));
    await wait();
    // Adds each key to what the field shows, as a keyboard would: '1,' is shown as '1.', then come
    // '1.2', '1.23' and '1.234'.
    for (const key of '1,234') type(screen.getByTestId<HTMLInputElement>('promptInput').value + key);
    act(() => press('promptConfirm'));
    expect(onConfirm.mock.calls).toEqual([['1.234']]);
  });
});

describe('a bottom question', () => {
  it.each<[string, () => void, string]>([
    ['confirmed', () => press('confirm'), 'confirm'],
    ['cancelled', () => press('cancel'), 'cancel'],
    // A cancel may mean "go on": it must never be made up.
    ['replaced', () => void Overlay.show(), 'dismiss'],
  ])('%s calls one callback once', async (_, leave, expected) => {
    // One list for all three callbacks, so that an extra call of any of them fails the comparison.
    const calls: string[] = [];
    act(() =>
      showBottomConfirm({
        title: 'Go on?',
        onConfirm: () => calls.push('confirm'),
        onCancel: () => calls.push('cancel'),
        onDismiss: () => calls.push('dismiss'),
        leftButton: { title: 'No' },
      }),
    );
    await wait();
    act(leave);
    await wait(1000);
    expect(calls).toEqual([expected]);
  });

  it('stays open after a press with a handler of its own, and can still be answered', async () => {
    const onPress = vi.fn();
    const onCancel = vi.fn();
    const onDismiss = vi.fn();
    // An own onPress goes through handOver, which does not close the overlay, so the cancel button
    // is still there to answer.
    act(() => showBottomConfirm({ title: 'Go on?', onCancel, onDismiss, rightButton: { onPress } }));
    await wait();
    act(() => press('confirm'));
    expect(onPress).toHaveBeenCalledOnce();
    expect(screen.getByText('Go on?')).toBeTruthy();
    act(() => press('cancel'));
    expect(onCancel).toHaveBeenCalledOnce();
    expect(onDismiss).not.toHaveBeenCalled();
  });
});

it('a bottom dialog that closed itself tells its owner and shows again on the next change', async () => {
  const onClose = vi.fn();
  const draw = (visible: boolean) => (
    <BottomDialog visible={visible} title="Offer" backdropPressToClose onClose={onClose} />
  );
  const { rerender } = render(draw(true));
  await wait(400);
  fireEvent.click(screen.getByTestId('modalBackdrop'));
  await wait(400);
  expect(onClose).toHaveBeenCalledOnce();
  expect(screen.queryByText('Offer')).toBeNull();

  // The owner's flag was still true after the dialog closed itself; it has to go to false and back
  // before the dialog opens again.
  rerender(draw(false));
  rerender(draw(true));
  await wait(400);
  expect(screen.getByText('Offer')).toBeTruthy();
  rerender(draw(false));
});
