/*
 * Checks how a node's latency is rated, how the block height is read from the answers of different
 * chains, and how often a failing node causes a warning. Requests go to a local server or to a
 * port where nothing should answer. Storage, error reports, analytics and warnings end up in the
 * collections of app, which the tests inspect.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startServer } from '@/services/http/testServer';
import { globalIsOfflineDb } from '@/store/localData/globalStates';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { showLocalData } from '@/store/testStore';
import { startWalletStore } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import {
  calcPingAndBlockNumberByRPC,
  calcPingAndBlockNumberByRPCWithState,
  detectCurrentNetworkHealthStateWithLogger,
  NetworkStates,
  transitionNetworkStateFromDuringResult,
} from './rpcHealth';

const app = vi.hoisted(() => ({
  stored: new Map<string, string>(),
  reports: [] as string[],
  events: [] as unknown[],
  warnings: [] as string[],
}));

vi.mock('@/base/storage', () => ({
  storage: {
    getItem: async (key: string) => app.stored.get(key) ?? null,
    setItem: async (key: string, value: string) => void app.stored.set(key, value),
  },
}));
vi.mock('@/base/errorReporter', () => ({
  addBreadcrumb: () => {},
  captureException: (error: Error) => app.reports.push(error.message),
}));
vi.mock('@/chains/networks/rpcWarning', () => ({
  showRpcWarning: ({ id }: NetworkRecord) => app.warnings.push(id),
}));
vi.mock('@/services/analytics/analytics', () => ({
  track: (_name: string, params: unknown) => app.events.push(params),
}));
vi.mock('@/services/http/client', () => import('@/services/http/testClient'));

beforeEach(() => {
  app.stored.clear();
  for (const list of [app.reports, app.events, app.warnings]) list.length = 0;
});
afterEach(() => void vi.useRealTimers());

const { FAST, NORMAL, SLOW, OFFLINE } = NetworkStates;

// A limit belongs to the slower state: 799 is still fast, 800 is normal, 1500 is slow. A ping of
// -1 marks a failed measurement and is offline without an error report, unlike 10,000 below.
it.each([
  [0, FAST],
  [799, FAST],
  [800, NORMAL],
  [1499, NORMAL],
  [1500, SLOW],
  [9999, SLOW],
  [-1, OFFLINE],
])('rates a latency of %i ms', (ping, networkState) => {
  expect(transitionNetworkStateFromDuringResult([ping, 7])).toEqual({ networkState, ping, blockNumber: 7 });
  expect(app.reports).toEqual([]);
});

it('reports a latency beyond the limit', () => {
  expect(transitionNetworkStateFromDuringResult([10_000, 7]).networkState).toBe(OFFLINE);
  expect(app.reports).toEqual(['Network state transition failed, please check the timeout rules']);
});

it("asks every chain's node at the given address, and takes no answer without a height for one", async () => {
  // The height is 21 throughout, as a number, as decimal text or as hexadecimal 0x15, which is 16
  // + 5.
  const bodies: Record<string, object> = {
    BITCOIN: { result: 21 },
    LITECOIN: { result: 21 },
    BITCOINCASH: { result: 21 },
    ETHEREUM: { id: 1, result: '0x15' },
    FILECOIN: { result: { Height: 21 } },
    EOS: { head_block_num: 21 },
    COSMOS: { block: { header: { height: '21' } } },
    TRON: { block_header: { raw_data: { number: 21 } } },
    NERVOS: { result: '0x15' },
    TEZOS: { level: 21 },
    KUSAMA: { result: { block: { header: { number: '0x15' } } } },
    POLKADOT: { result: { block: { header: { number: '0x15' } } } },
  };
  let isWorking = true;
  // The first part of the path names the chain. The node address ends in a slash, so a path joined
  // without care would contain two in a row; it gets an empty answer and the probe comes out
  // offline.
  const node = await startServer(({ url }) => ({
    body: isWorking && !url.includes('//') ? bodies[url.split('/')[1] ?? ''] : {},
  }));
  const probe = (chainType: string) =>
    calcPingAndBlockNumberByRPCWithState(chainType as 'BITCOIN', `${node.url}/${chainType}/`);
  for (const chainType of Object.keys(bodies)) {
    expect(await probe(chainType), chainType).toMatchObject({ networkState: FAST, blockNumber: 21 });
  }
  // The server still answers, but with an empty object: a quick reply alone must not count as a
  // working node.
  isWorking = false;
  for (const chainType of Object.keys(bodies)) {
    const offline = { networkState: OFFLINE, ping: -1, blockNumber: -1 };
    expect(await probe(chainType), chainType).toEqual(offline);
  }
  await node.stop();
  await expect(calcPingAndBlockNumberByRPC('ETHEREUM2', node.url)).rejects.toThrow('Cannot found such');
});

it('warns three times a day and tells every failure, unless the phone itself has no connection', async () => {
  // Only Date is faked, so the timers behind the requests run on. Months count from 0, which makes
  // this noon on 1 May.
  vi.useFakeTimers({ now: new Date(2024, 4, 1, 12), toFake: ['Date'] });
  const selectedRpc = 'http://127.0.0.1:1';
  const network = {
    id: 'bitcoin',
    caip2: 'bip122:0',
    chainType: 'BITCOIN',
    selectedRpc,
    rpcUrlObjs: [{ url: selectedRpc }],
  } as NetworkRecord;
  startWalletStore([network]);
  dispatch(createWallet({ wallet: { chainType: 'BITCOIN', address: '1' }, network }));
  dispatch(switchCurrentWallet('BITCOIN-1'));
  // An unreadable count must not stop the check; it is taken as no warnings yet, so three still
  // follow.
  app.stored.set('POP_LIMIT_KEY', 'not JSON');

  for (let check = 0; check < 4; check += 1) await detectCurrentNetworkHealthStateWithLogger('app_launch');
  expect(app.warnings).toHaveLength(3);
  // The fourth failure is still tracked, with is_toast 0 because the day's three warnings are used
  // up.
  expect(app.events).toEqual(
    [1, 1, 1, 0].map((is_toast) => ({
      actionType: 'view',
      caip2: 'bip122:0',
      type: 'app_launch',
      is_toast,
    })),
  );

  vi.setSystemTime(new Date(2024, 4, 2, 0, 1));
  await detectCurrentNetworkHealthStateWithLogger('app_launch');
  expect(app.warnings).toHaveLength(4);
  // One warning was shown on the new day, yet the stored count is 2: it runs one ahead.
  expect(JSON.parse(app.stored.get('POP_LIMIT_KEY') ?? '')).toEqual({ date: '2024-05-02', count: 2 });

  await detectCurrentNetworkHealthStateWithLogger('app_launch', {
    ...network,
    selectedRpc: '',
    rpcUrlObjs: [],
  });
  showLocalData(globalIsOfflineDb, true);
  await detectCurrentNetworkHealthStateWithLogger('app_launch');
  // Four events come from the first day and one from the second; the check without a node and the
  // one without a connection add none.
  expect(app.events).toHaveLength(5);
});
