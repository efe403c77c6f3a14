import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getEndpoint } from '@/platform/gateway';
import { networks } from './builtIn';

vi.mock('@/platform/gateway', () => ({
  DOMAINS: { main: { ident: 'maker.example' }, exchange: { ident: 'exchange.example' } },
  getEndpoint: vi.fn(),
}));

/** The module remembers its hosts for a whole run. */
const start = async () => {
  vi.resetModules();
  return import('./hosts');
};

type Endpoint = Awaited<ReturnType<typeof getEndpoint>>;
const answer = (hosts: Record<string, string>) =>
  vi
    .mocked(getEndpoint)
    .mockImplementation(async ({ ident }) =>
      hosts[ident] ? ({ host: hosts[ident] } as Endpoint) : undefined,
    );

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
});

test('the built-in networks move to the host that the gateway chose for their domain', async () => {
  answer({ 'maker.example': 'eu.maker.example' });
  const { getDefaultNetworks } = await start();
  const [first, second] = await Promise.all([getDefaultNetworks(), getDefaultNetworks()]);
  expect(first).toBe(second);
  expect(getEndpoint).toHaveBeenCalledTimes(2);

  const moved = JSON.stringify(networks)
    .replaceAll('-mainnet.maker.example', '-mainnet.eu.maker.example')
    .replaceAll('https://images.maker.example', 'https://images.eu.maker.example');
  expect(first).toEqual(JSON.parse(moved));
  expect(JSON.stringify(first).match(/-testnet\.exchange\.example/g)).toHaveLength(2);
});

test('hosts stay where the gateway has no other', async () => {
  answer({});
  const { filterGlobalNetworks, getDefaultNetworks } = await start();
  expect(await getDefaultNetworks()).toEqual(networks);
  expect(await filterGlobalNetworks(undefined)).toBeUndefined();
});

test('a gateway that fails or never answers does not keep the app from starting', async () => {
  vi.mocked(getEndpoint).mockRejectedValue(new Error('offline'));
  const failing = await start();
  expect(await failing.getDefaultNetworks()).toEqual(networks);
  await expect(failing.filterGlobalNetworks([])).rejects.toThrow('offline');

  vi.mocked(getEndpoint).mockReturnValue(new Promise(() => {}));
  const { getDefaultNetworks } = await start();
  const pending = getDefaultNetworks();
  await vi.advanceTimersByTimeAsync(3000);
  expect(await pending).toEqual(networks);
});
