/*
 * Checks what callers of the overlay rely on: one content at a time, an `onGone` that runs exactly
 * once however the content goes, and a content that follows the topmost window. Contents are shown
 * through the same module-level `Overlay` the app uses, so the mounted container is what reacts to
 * them.
 */
import { act, render, screen, waitFor, within } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, it, vi } from 'vitest';
import { Modal } from '@/ui/modal/Modal';
import { Overlay, OverlayContainer } from './Overlay';

const show = (text: string, onGone?: () => void) =>
  act(() => void Overlay.show({ children: <Text>{text}</Text>, onGone }));

it('tells the caller when a restart takes its content away', () => {
  const { unmount } = render(<OverlayContainer />);
  const onGone = vi.fn();
  show('question', onGone);
  unmount();
  expect(onGone).toHaveBeenCalledOnce();
});

it('holds one content; a new one replaces it and one close clears it', async () => {
  render(<OverlayContainer />);
  const onFirstGone = vi.fn();
  const callback = vi.fn();
  show('first', onFirstGone);
  show('second');
  expect(screen.queryByText('first')).toBeNull();
  expect(onFirstGone).toHaveBeenCalledOnce();

  // The callback runs from a zero timeout, so the promise has to be awaited before it can be
  // counted.
  await act(() => Overlay.close(callback));
  expect(screen.queryByText('second')).toBeNull();
  expect(callback).toHaveBeenCalledOnce();
  // Still one: showing the second content had already taken the first `onGone` out of the module's
  // state.
  expect(onFirstGone).toHaveBeenCalledOnce();
});

it('closes as a button handler, whose event is no callback', async () => {
  await expect(Overlay.close({ nativeEvent: {} })).resolves.toBeUndefined();
});

it('shows its content above the full-screen modal that is open', async () => {
  const page = (isVisible: boolean) => (
    <>
      <OverlayContainer />
      <Modal isVisible={isVisible} accessibilityLabel="Below">
        <Text>content</Text>
      </Modal>
    </>
  );
  const { container, rerender } = render(page(true));
  const onGone = vi.fn();
  show('question', onGone);
  // Drawn once, but outside `container`: the modal's layer was on top when the question came.
  expect(within(container).queryByText('question')).toBeNull();
  expect(screen.getAllByText('question')).toHaveLength(1);

  // The question outlives the modal it was asked from.
  rerender(page(false));
  await waitFor(() => expect(screen.queryByText('content')).toBeNull());
  // Moving down to the root layer is no close, so `onGone` stays silent.
  expect(within(container).getByText('question')).toBeTruthy();
  expect(onGone).not.toHaveBeenCalled();
});
