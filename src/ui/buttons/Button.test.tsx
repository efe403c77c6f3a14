import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { Button } from './Button';

it('acts once a press, and only after the key event that brings it', () => {
  const onPressIn = vi.fn();
  render(<Button title="Pay" onPressIn={onPressIn} />);
  const button = screen.getByRole('button');

  fireEvent.mouseDown(button, { buttons: 1 });
  fireEvent.mouseUp(button);
  fireEvent.click(button);
  expect(onPressIn).toHaveBeenCalledTimes(1);

  // The browser presses what has the focus after this event.
  fireEvent.keyDown(button, { key: 'Enter' });
  expect(onPressIn).toHaveBeenCalledTimes(1);
  fireEvent.click(button);
  fireEvent.keyUp(button, { key: 'Enter' });
  expect(onPressIn).toHaveBeenCalledTimes(2);
});
