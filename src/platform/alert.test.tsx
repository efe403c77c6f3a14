/*
 * Drives the alert dialog through the page, by roles, clicks and hand-made cancel and close
 * events, and checks which handlers run and whether the dialog is gone. The tests share one
 * document, so each has to settle the dialogs it opens.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { alert } from './alert';
import { cancelAlerts } from './openAlerts';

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
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Later' }));
  await userEvent.click(button);
  // The dialog is already settled here, so neither this second click nor the cancel event below
  // may run a handler.
  button.click();
  dialog.dispatchEvent(new Event('cancel'));
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(onDismiss).not.toHaveBeenCalled();
  expect(screen.queryByRole('alertdialog')).toBeNull();
});

test('leaving a question means no', () => {
  const answers: string[] = [];
  const button = (text: string, style?: 'cancel') => ({ text, style, onPress: () => answers.push(text) });
  alert('Sign?', null, [button('Sign'), button('No', 'cancel')]);
  // With no onDismiss given, leaving falls back to the handler of the cancel button.
  screen.getByRole('alertdialog').dispatchEvent(new Event('cancel', { cancelable: true }));
  expect(answers).toEqual(['No']);
});

test('a notice can be left without its button, unless something follows from that', () => {
  const leave = () => new Event('cancel', { cancelable: true });
  // The default OK button has no handler, so leaving loses nothing and is allowed.
  alert('Copied');
  screen.getByRole('alertdialog').dispatchEvent(leave());
  expect(screen.queryByRole('alertdialog')).toBeNull();

  const onDismiss = vi.fn();
  alert('Locked', null, [{ text: 'OK', onPress: () => {} }], { onDismiss });
  const dialog = screen.getByRole('alertdialog');
  dialog.dispatchEvent(leave());
  // Imitates a browser that closes the dialog on its own; as it is still unanswered, it has to
  // open again.
  dialog.removeAttribute('open');
  dialog.dispatchEvent(new Event('close'));
  expect(dialog.hasAttribute('open')).toBe(true);
  expect(onDismiss).not.toHaveBeenCalled();
  screen.getByRole('button', { name: 'OK' }).click();
  expect(screen.queryByRole('alertdialog')).toBeNull();
});

test('the lock settles open dialogs as cancelled', () => {
  const answers: string[] = [];
  const button = (text: string, style?: 'cancel') => ({ text, style, onPress: () => answers.push(text) });
  alert('Sign?', null, [button('Sign'), button('No', 'cancel')]);
  alert('Failed', null, [button('Understood')]);
  alert('Update?', null, [button('Now'), button('Later')], { onDismiss: () => answers.push('dismissed') });
  cancelAlerts();
  // The second call finds nothing open and must add no answers.
  cancelAlerts();
  // The cancel button answers for the first dialog, the sole button for the second, and onDismiss
  // for the third, which has no cancel button.
  expect(answers).toEqual(['No', 'Understood', 'dismissed']);
  expect(screen.queryByRole('alertdialog')).toBeNull();
});
