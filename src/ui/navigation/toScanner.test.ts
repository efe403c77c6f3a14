/*
 * Runs the real scanner opening against a hand-made container that only logs the names of opened
 * screens; camera and alert are mocked, so permission is granted at once.
 */
import { expect, it, vi } from 'vitest';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toScanner } from './toScanner';

vi.mock('@/platform/camera', () => ({ getCameraPermission: async () => 'granted' }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: () => {} }));

it('lets a code that is read at once open its screen', async () => {
  vi.useFakeTimers();
  const opened: unknown[] = [];
  const state = { stale: false as const, type: 'stack', key: 'root', index: 0, routes: [] };
  NavigationService.setTopLevelNavigator({
    dispatch: (action) => void opened.push((action as { payload: { name: string } }).payload.name),
    canGoBack: () => true,
    getCurrentRoute: () => undefined,
    getRootState: () => ({ ...state, routeNames: ['Scanner', 'WalletsManage'] }),
  });
  await toScanner();
  vi.advanceTimersByTime(400);
  // The scanner opened at 100 ms, so this call comes 300 ms later; had that opening counted for
  // the 500 ms throttle, this one would be dropped.
  NavigationService.navigate({ screen: 'WalletsManage' });
  expect(opened).toEqual(['Scanner', 'WalletsManage']);
  vi.useRealTimers();
});
