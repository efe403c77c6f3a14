import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keyValueStorage } from './keyValueStorage';
import { createVantorHooks, VANTOR_CONSTANTS } from './remoteConfigClient';

vi.mock('./settings', () => ({
  setting: (name: string, fallback: string) =>
    name === 'REMOTE_CONFIG_HOST' ? 'https://config.example' : fallback,
}));

const fallback = { color: 'fallback' };
const fetchMock = vi.fn();

const sync = () =>
  createVantorHooks('velmora-v2', 'chain-theme', {
    env: VANTOR_CONSTANTS.VANTOR_ENVS.PROD,
  }).syncChainThemeConfig(fallback);

/** Lets five seconds pass at most, with time for the storage in every tenth. */
async function withinSeconds<Value>(work: Promise<Value>): Promise<Value> {
  let settled = false;
  work.finally(() => {
    settled = true;
  });
  for (let tenth = 0; tenth < 50 && !settled; tenth++) {
    for (let turn = 0; turn < 10; turn++) await new Promise(setImmediate);
    await vi.advanceTimersByTimeAsync(100);
  }
  expect(settled).toBe(true);
  return work;
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.stubGlobal('fetch', fetchMock);
  await keyValueStorage.clear();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const failures: [string, () => Promise<Response>][] = [
  ['no network', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['an error answer', async () => new Response('{"color":"error"}', { status: 500 })],
  ['a page instead of data', async () => new Response('<html>')],
  ['data of another kind', async () => new Response('[1]')],
  ['no answer ever', () => new Promise(() => {})],
];

test.each(failures)('%s: the fallback first, later the last good value', async (_name, fail) => {
  fetchMock.mockImplementation(fail);
  expect(await withinSeconds(sync())).toEqual(fallback);

  fetchMock.mockImplementation(async () => new Response('{"color":"blue"}'));
  expect(await sync()).toEqual({ color: 'blue' });
  expect(fetchMock).toHaveBeenLastCalledWith(
    'https://config.example/velmora-v2/production/chain-theme',
    expect.anything(),
  );

  fetchMock.mockImplementation(fail);
  expect(await withinSeconds(sync())).toEqual({ color: 'blue' });
});
