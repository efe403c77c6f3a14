import { expect, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { refresh } from './refresh';

const app = vi.hoisted(() => ({ init: vi.fn(), clear: vi.fn(), updateNotifications: vi.fn() }));
vi.mock('@/services/remoteConfig/remoteConfig', () => ({ HotConfig: { init: app.init } }));
vi.mock('@/services/notifications/notifications', () => ({
  notificationCenter: { updateNotifications: app.updateNotifications },
}));
vi.mock('@/wallet/signRequest/TransactionQueueService', () => ({
  TransactionQueueService: { getInstance: () => ({ clear: app.clear }) },
}));

test('sign requests and notifications follow a successful reload only', async () => {
  app.init.mockRejectedValueOnce(new Error('offline'));
  await refresh();
  expect(app.clear).not.toHaveBeenCalled();
  await refresh();
  expect(app.clear).toHaveBeenCalledOnce();
  expect(app.updateNotifications).toHaveBeenCalledOnce();
});

test('a request that the user is signing keeps its place', async () => {
  app.clear.mockClear();
  eventBus.once('SignFlow/hide', () => {});
  await refresh();
  expect(app.clear).not.toHaveBeenCalled();
  eventBus.removeAllListeners('SignFlow/hide');
});
