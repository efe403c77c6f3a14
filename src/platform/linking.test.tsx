/*
 * Puts a link into the address before onUrl is called, then fires a further hashchange, which must
 * find nothing left to report.
 */
import { expect, test, vi } from 'vitest';
import { onUrl } from './linking';

test('a link that came before anybody listened is still opened, once, and stays in no address', () => {
  const link = 'velmorav2://navigate/About';
  window.location.hash = `link=${encodeURIComponent(link)}`;
  const handle = vi.fn();
  const stop = onUrl(handle);
  window.dispatchEvent(new Event('hashchange'));
  expect(handle.mock.calls).toEqual([[link]]);
  expect(window.location.hash).toBe('');
  stop();
});
