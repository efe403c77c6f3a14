/*
 * Checks in a real history that a link put into the address reaches the link listener once,
 * without counting as a back press.
 */
import { expect, test, vi } from 'vitest';
import { addBackListener } from './backButton';
import { onUrl } from './linking';

test('a link in the address of the open page is no press, and opens once', async () => {
  const press = vi.fn(() => true);
  const open = vi.fn();
  const release = [addBackListener(press), onUrl(open)];

  window.location.hash = `link=${encodeURIComponent('velmorav2://navigate/Node')}`;
  await vi.waitFor(() => expect(open).toHaveBeenCalledExactlyOnceWith('velmorav2://navigate/Node'));
  expect(press).not.toHaveBeenCalled();

  // A handled press makes sure the extra history entry is there again, so presses in a row all
  // arrive.
  for (const count of [1, 2, 3]) {
    window.history.back();
    await vi.waitFor(() => expect(press).toHaveBeenCalledTimes(count));
  }
  expect(open).toHaveBeenCalledOnce();
  for (const stop of release) stop();
});
