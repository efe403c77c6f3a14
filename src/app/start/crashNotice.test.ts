import { expect, it, vi } from 'vitest';
import { alert } from '@/platform/alert';
import { tellUser } from './crashNotice';

vi.mock('@/platform/alert', () => ({ alert: vi.fn() }));

it('holds the report of an uncaught exception until the user has read about it', async () => {
  await tellUser({ event_id: 'a', tags: {} }, new Error('handled'));
  expect(alert).not.toHaveBeenCalled();

  const release = vi.fn();
  const held = tellUser({ event_id: 'b', tags: { ex_type: 'global_js_exception' } }, new Error('broken'));
  held?.then(release);
  const [, message, buttons] = vi.mocked(alert).mock.calls[0] ?? [];
  expect(message).toMatch(/^event id: b\n {8}error message: broken\n {8}try_to_restart_the_app$/);
  await Promise.resolve();
  expect(release).not.toHaveBeenCalled();
  buttons?.[0]?.onPress?.();
  await held;
  expect(release).toHaveBeenCalled();
});
