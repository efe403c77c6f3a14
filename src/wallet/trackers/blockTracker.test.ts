/*
 * Drives the block polling with fake timers and a fake node, so that minutes of waiting pass at
 * once. Each poll lands in `asked`, and each "block/update" lands in `announced` and is written to
 * the store, which the next poll compares with. Real timers and a stopped tracker are restored
 * after each test, since the tracker is one shared object.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { dispatch } from '@/store/storeAccessor';
import { bitcoin, mainnet, polygon, startWalletStore } from '@/store/wallets/testStore';
import { blockTracker } from './blockTracker';
import { updateChain } from './chainRecords';
import type { BlockUpdate } from './followedTxs';

/**
 * Hoisted so that the mock factory can reach it; the client looks `ask` up at each call, which
 * lets a test swap it midway.
 */
const nodes = vi.hoisted(() => ({ ask: async (_url: string): Promise<number> => 0 }));

vi.mock('@/chains/ethereum/client', () => ({
  createEthereumClient: (url: string) => ({ getBlockNumber: () => nodes.ask(url) }),
}));
vi.mock('@/chains/chainClients', () => ({ chainClients: {} }));
vi.mock('./evmTracker', () => ({ EvmTxStateManager: {} }));
vi.mock('./filecoinTracker', () => ({ FilecoinTxStateManager: {} }));

const heights: Record<string, number> = {};
let asked: string[] = [];
let announced: string[] = [];

const wait = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

beforeEach(() => {
  vi.useFakeTimers();
  startWalletStore();
  [asked, announced] = [[], []];
  Object.assign(heights, { 'https://mainnet': 100, 'https://polygon': 100 });
  nodes.ask = async (url) => {
    asked.push(url);
    return heights[url] ?? 0;
  };
  eventBus.on('block/update', ({ latestBlockNumber: latest, network }: BlockUpdate) => {
    announced.push(`${network.id} ${latest}`);
    // Without this write the stored height would stay behind, and each poll would announce 100 as
    // new again.
    dispatch(updateChain({ id: 'ETHEREUM', block: { [network.caip2]: { latest } } }));
  });
});
afterEach(() => {
  blockTracker.stop();
  eventBus.removeAllListeners('block/update');
  vi.useRealTimers();
});

test('new heights are announced once each: asked for after half a block time, else after a whole one', async () => {
  blockTracker.start(mainnet);
  // Ignored, because mainnet is already followed; hence one request and not two.
  blockTracker.start(polygon);
  await wait(5999);
  expect(asked).toHaveLength(1);
  await wait(1);
  expect(asked).toHaveLength(2);
  // The poll at 6 s found 100 again, so the next one comes a whole block time later, at 18 s.
  heights['https://mainnet'] = 101;
  await wait(11_999);
  expect(announced).toEqual(['mainnet 100']);
  await wait(1);
  expect(announced).toEqual(['mainnet 100', 'mainnet 101']);

  nodes.ask = () => Promise.reject(new Error('timeout'));
  await wait(60_000);
  expect(announced).toHaveLength(2);
});

test('the answer for a network that the user has left is silent', async () => {
  let answer = (_height: number) => {};
  const ask = nodes.ask;
  nodes.ask = () => new Promise((resolve) => (answer = resolve));
  blockTracker.start(mainnet);
  blockTracker.stop();
  nodes.ask = ask;
  blockTracker.start(polygon);
  // Mainnet's answer arrives after its tracker was stopped, so 200 must not be announced.
  answer(200);
  await wait(0);
  expect(announced).toEqual(['polygon 100']);
  await wait(30_000);
  expect(asked).not.toContain('https://mainnet');
});

test('nothing follows the blocks of Bitcoin', async () => {
  blockTracker.start(bitcoin);
  await wait(60_000);
  expect(asked).toEqual([]);
});
