/*
 * Checks how build settings become host addresses. The settings are read while buildConfig loads,
 * so they are stubbed first and the module is imported inside the test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

// Without this a second import would return the cached module with the earlier settings.
beforeEach(() => vi.resetModules());
afterEach(() => vi.unstubAllEnvs());

it('finds the hosts of an environment under its base address, single ones elsewhere', async () => {
  vi.stubEnv('EXPO_PUBLIC_LOCAL_NETWORK', 'http://10.0.0.2:8080/');
  vi.stubEnv(
    'EXPO_PUBLIC_PRODUCTION_HOSTS',
    '{"ETHEREUM":"https://eth.example","support":"https://help.example"}',
  );
  const { APP_HOST_CONFIG, BUILD_ENV } = await import('@/base/buildConfig');
  const { DEVELOPMENT, PRODUCTION } = APP_HOST_CONFIG;

  expect(BUILD_ENV).toBe('PRODUCTION');
  // The slash that ends the base address is dropped.
  expect(DEVELOPMENT.requestHost.ETHEREUM).toBe('http://10.0.0.2:8080/hosts/ETHEREUM');
  expect(DEVELOPMENT.requestHost.quandrel.publisher).toBe(
    'http://10.0.0.2:8080/hosts/quandrel/publisher/rpc',
  );
  expect(DEVELOPMENT.SITES_URL).toBe('http://10.0.0.2:8080/hosts/sites');
  // Overrides are keyed by host name, here "support", not by the field SUPPORT_URL.
  expect([PRODUCTION.requestHost.ETHEREUM, PRODUCTION.SUPPORT_URL]).toEqual([
    'https://eth.example',
    'https://help.example',
  ]);
});
