import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { alert } from './alert';

test('a dialog tells its text and settles once', async () => {
  const onPress = vi.fn();
  const onDismiss = vi.fn();
  const buttons = [
    { text: 'Later', style: 'cancel' as const },
    { text: 'Delete', onPress },
  ];
  alert('Delete the wallet?', 'This cannot be undone.', buttons, { cancelable: true, onDismiss });

  const dialog = screen.getByRole('alertdialog', { name: 'Delete the wallet?' });
  const button = screen.getByRole('button', { name: 'Delete' });
  expect(document.activeElement).toBe(button);
  await userEvent.click(button);
  button.click();
  dialog.dispatchEvent(new Event('cancel'));
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(onDismiss).not.toHaveBeenCalled();
  expect(screen.queryByRole('alertdialog')).toBeNull();
});

test('only a cancelable dialog can be left without a button', () => {
  const onDismiss = vi.fn();
  alert('Locked', null, undefined, { onDismiss });
  screen.getByRole('alertdialog').dispatchEvent(new Event('cancel', { cancelable: true }));
  expect(onDismiss).not.toHaveBeenCalled();
  screen.getByRole('button', { name: 'OK' }).click();
  expect(screen.queryByRole('alertdialog')).toBeNull();
});
