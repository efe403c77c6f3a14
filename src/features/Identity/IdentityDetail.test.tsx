/*
 * Tests renaming through the page and the real store. The prompt is mocked, so the test picks up
 * its onConfirm and calls it with texts of its own.
 */
import { act } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { IdentityDetail } from './IdentityDetail';
import { press, renderScreen } from './testScreen';

const app = vi.hoisted(() => ({ alert: vi.fn(), prompt: vi.fn() }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/ui/dialog/showPrompt', () => ({ showPrompt: app.prompt }));

it('takes a name of 1 to 12 characters without the blanks around it', () => {
  renderScreen(<IdentityDetail />);
  press('rename');
  const { onConfirm } = app.prompt.mock.lastCall?.[0] ?? {};
  for (const [text, name, alerts] of [
    [' Anna of Oslo ', 'Anna of Oslo', 0],
    ['  ', 'Anna of Oslo', 0],
    ['Anna of Paris', 'Anna of Oslo', 1],
  ] as const) {
    act(() => onConfirm(text));
    // The rows build on each other: the blank text and the 13 characters of Anna of Paris both
    // leave the first row's name standing.
    expect([selectIdentity().name, app.alert.mock.calls.length]).toEqual([name, alerts]);
  }
});
