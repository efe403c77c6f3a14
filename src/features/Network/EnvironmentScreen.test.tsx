/*
 * Checks the environment switch by the order of its side effects. The mocks that stand for its
 * steps push a word to one shared list, app.steps, and both tests compare that list with the exact
 * sequence expected. A helper taps a row, proves that nothing has happened yet, then presses the
 * dialog's button by hand, because the alert is a mock that draws nothing.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { EnvironmentScreen } from './EnvironmentScreen';

/**
 * Hoisted because Vitest moves vi.mock calls above the imports, where a plain const would not be
 * initialised yet when the factories read it.
 */
const app = vi.hoisted(() => ({ steps: [] as string[], alert: vi.fn(), isReachable: true }));
/**
 * Looks up app.steps when the step runs, not when the mock is made, so it still writes to the
 * right list after beforeEach has put in a new array.
 */
const step = vi.hoisted(() => (name: string) => () => void app.steps.push(name));

vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/base/errorReporter', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  captureException: ({ message }: Error) => app.steps.push(message),
}));
vi.mock('@/store/localData/globalSetters', () => ({ updateEnv: (env: string) => app.steps.push(env) }));
vi.mock('@/services/remoteConfig/remoteConfig', () => ({
  updateHotConfig: async () => {
    if (!app.isReachable) throw new Error('unreachable');
    app.steps.push('configuration');
  },
}));
vi.mock('@/services/login/login', () => ({
  runAuthFlow: async () => {
    if (!app.isReachable) throw new Error('user_canceled');
    app.steps.push('login');
  },
}));
vi.mock('@/services/http/hosts', () => ({ getMarketV2Host: () => '', getBlockchainHost: () => '' }));
vi.mock('@/native/nativeModules', () => ({ tokenWidget: { switchEnvironment: step('widget') } }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { restartApp: step('restart'), execDelayTaskSoon: () => {} },
}));

beforeEach(() => {
  Object.assign(app, { steps: [], isReachable: true });
  render(<EnvironmentScreen />);
});

async function confirm(env: string) {
  fireEvent.click(screen.getByTestId(`env-${env}`));
  expect(app.steps).toEqual([]);
  // The third argument of showAlert holds the buttons: index 0 is cancel, index 1 is confirm.
  const [, , [, button]] = app.alert.mock.lastCall ?? [];
  await act(async () => button.onPress());
}

it('changes nothing before the user agrees, then restarts once, logged in to the new backend', async () => {
  await confirm('STAGING');
  await vi.waitFor(() => expect(app.steps).toContain('restart'));
  expect(app.steps).toEqual(['STAGING', 'configuration', 'login', 'widget', 'restart']);
});

it('restarts also when the backend is out of reach and the login was left', async () => {
  app.isReachable = false;
  await confirm('PRODUCTION');
  await vi.waitFor(() => expect(app.steps).toContain('restart'));
  expect(app.steps).toEqual(['PRODUCTION', 'unreachable', 'user_canceled', 'widget', 'restart']);
});
