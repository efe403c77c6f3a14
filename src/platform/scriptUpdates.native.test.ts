import { expect, test, vi } from 'vitest';
import { getInitialUrl } from './linking.native';
import { scriptUpdates } from './scriptUpdates.native';

const app = vi.hoisted(() => ({
  changeState: (_state: string) => {},
  reload: vi.fn(async () => {}),
  mayInstall: false,
}));
vi.mock('expo-updates', () => ({
  isEnabled: true,
  setUpdateRequestHeadersOverride: () => {},
  checkForUpdateAsync: async () => ({ isAvailable: true }),
  fetchUpdateAsync: async () => ({ isNew: true }),
  addUpdatesStateChangeListener: () => ({ remove: () => {} }),
  reloadAsync: app.reload,
}));
vi.mock('./appState', () => ({
  onAppStateChange: (listener: (state: string) => void) => {
    app.changeState = listener;
    return () => {};
  },
}));
vi.mock('react-native', () => ({ Linking: { getInitialURL: async () => 'ethereum:0x1' } }));

const comeBack = async (openLink = () => {}) => {
  app.changeState('background');
  app.changeState('active');
  openLink();
  await new Promise((resolve) => setTimeout(resolve, 600));
};

test('an update waits until nothing is lost by it, and opens no link again', async () => {
  const options = { deploymentKey: 'key', minimumBackgroundDuration: 0, mayInstall: () => app.mayInstall };
  const onStatus = vi.fn();
  scriptUpdates.sync(options, onStatus, () => {});
  await vi.waitFor(() => expect(onStatus).toHaveBeenLastCalledWith('updateInstalled'));
  await comeBack();
  expect(app.reload).not.toHaveBeenCalled();
  expect(await getInitialUrl()).toBe('ethereum:0x1');

  app.mayInstall = true;
  await comeBack(() => {
    app.mayInstall = false;
  });
  expect(app.reload).not.toHaveBeenCalled();

  app.mayInstall = true;
  await comeBack();
  await vi.waitFor(() => expect(app.reload).toHaveBeenCalledOnce());
  expect([await getInitialUrl(), await getInitialUrl()]).toEqual([null, 'ethereum:0x1']);
});
