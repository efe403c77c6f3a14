import dayjs from 'dayjs';
import { type ChainType, findByChain } from '@/base/chainTypes';
import { captureException } from '@/base/errorReporter';
import { toBN } from '@/base/math';
import { storage } from '@/base/storage';
import { withTimeout } from '@/base/withTimeout';
import { showRpcWarning } from '@/chains/networks/rpcWarning';
import { track } from '@/services/analytics/analytics';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { NetworkRecord } from '@/store/models/types';
import { selectNetworkById } from '@/store/networks/networkSelectors';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';

/** How well an RPC URL answers. */
export const NetworkStates = {
  FAST: 0,
  NORMAL: 1,
  SLOW: 2,
  OFFLINE: 3,
  /** For display; no probe gives it. */
  DISABLED: 4,
} as const;
export type NetworkStates = (typeof NetworkStates)[keyof typeof NetworkStates];

export interface RPCProbeResult {
  networkState: NetworkStates;
  /** In milliseconds; -1 when the probe failed, as the block number. */
  ping: number;
  blockNumber: number;
}

type Probe = [ping: number, blockNumber: number];

export const NEVER_NUMBER = -1;
export const CANNOT_FOUND_GETTER = 'Cannot found such function of block height of the chain';
const TIME_LIMIT = 10_000;

/** Each bound is the lowest ping of its state. */
const sections: [from: number, to: number, state: NetworkStates][] = [
  [0, 800, NetworkStates.FAST],
  [800, 1500, NetworkStates.NORMAL],
  [1500, TIME_LIMIT, NetworkStates.SLOW],
  [NEVER_NUMBER, 0, NetworkStates.OFFLINE],
];

/** How long a task takes, with its result. */
export async function during<Result>(
  task: () => Promise<Result>,
): Promise<[elapsed: number, result: Result]> {
  const start = performance.now();
  const result = await task();
  return [Math.round(performance.now() - start), result];
}

export async function calcPingAndBlockNumberByRPC(chainType: ChainType, url: string): Promise<Probe> {
  // It brings the clients of all chains, which the start can do without.
  const { BLOCK_HEIGHT_GETTERS } = await import('./blockHeights');
  const getHeight = findByChain(BLOCK_HEIGHT_GETTERS, chainType);
  if (!getHeight) throw new Error(CANNOT_FOUND_GETTER);
  try {
    const [ping, height] = await withTimeout(() => during(() => getHeight(url)), TIME_LIMIT);
    const blockNumber = toBN(height as string | number | null).toNumber();
    return Number.isNaN(blockNumber) ? [NEVER_NUMBER, NEVER_NUMBER] : [ping, blockNumber];
  } catch {
    return [NEVER_NUMBER, NEVER_NUMBER];
  }
}

export function transitionNetworkStateFromDuringResult([ping, blockNumber]: Probe): RPCProbeResult {
  const section = sections.find(([from, to]) => ping >= from && ping < to);
  if (section) return { networkState: section[2], ping, blockNumber };
  captureException(new Error('Network state transition failed, please check the timeout rules'));
  return { networkState: NetworkStates.OFFLINE, ping: NEVER_NUMBER, blockNumber: NEVER_NUMBER };
}

export const calcPingAndBlockNumberByRPCWithState = async (chainType: ChainType, url: string) =>
  transitionNetworkStateFromDuringResult(await calcPingAndBlockNumberByRPC(chainType, url));

export const calcPingAndBlockNumberByRPCsWithState = (chainType: ChainType, urls: string[]) =>
  Promise.all(urls.map((url) => calcPingAndBlockNumberByRPCWithState(chainType, url)));

export const isNetworkHealthy = ({ networkState }: RPCProbeResult): boolean =>
  networkState !== NetworkStates.OFFLINE && networkState !== NetworkStates.DISABLED;

export const getNetworkHealthState = async (chainType: ChainType, url: string) =>
  isNetworkHealthy(await calcPingAndBlockNumberByRPCWithState(chainType, url));

/** How many warnings the user may still see on a day. */
export interface PopLimitRecord {
  /** The local day as YYYY-MM-DD. */
  date: string;
  count: number;
}

export const POP_LIMIT_KEY = 'POP_LIMIT_KEY';
export const DEFAULT_POP_LIMIT = 3;

const getToday = () => dayjs().format('YYYY-MM-DD');

export async function getPopLimitData(): Promise<PopLimitRecord | undefined> {
  try {
    return JSON.parse((await storage.getItem(POP_LIMIT_KEY)) ?? '') ?? undefined;
  } catch {
    return undefined;
  }
}

export const setPopLimitData = (record: PopLimitRecord): Promise<void> =>
  storage.setItem(POP_LIMIT_KEY, JSON.stringify(record)).catch(() => {});

export function resetPopLimit(): PopLimitRecord {
  const record = { date: getToday(), count: DEFAULT_POP_LIMIT };
  void setPopLimitData(record);
  return record;
}

export async function getNewestPopLimitData(day: string): Promise<PopLimitRecord> {
  const stored = await getPopLimitData();
  return stored?.date === day ? stored : resetPopLimit();
}

export const getNewestPopLimitDataByToday = () => getNewestPopLimitData(getToday());

export function showNetworkExceptionToastWithJumpBarAndCountModifier(
  { date, count }: PopLimitRecord,
  network: NetworkRecord,
): void {
  if (count <= 0) return;
  showRpcWarning(network);
  void setPopLimitData({ date, count: count - 1 });
}

/** Warns when the network's node doesn't answer; `onWarn` learns how many warnings were left. */
export async function detectCurrentNetworkHealthState(
  onWarn: (count: number) => void,
  network?: NetworkRecord,
): Promise<void> {
  const { chainType, networkConfig } = selectCurrentWallet();
  const checked = network ?? selectNetworkById(networkConfig?.currentId);
  const url = getSelectedRpcUrl(checked);
  if (!url || (await getNetworkHealthState(chainType, url))) return;
  // A phone without a connection, such as a cold wallet, reaches no node.
  if (selectIsOffline()) return;
  const limit = await getNewestPopLimitDataByToday();
  onWarn(limit.count);
  showNetworkExceptionToastWithJumpBarAndCountModifier(limit, checked);
}

export function detectCurrentNetworkHealthStateWithLogger(
  type: string,
  network?: NetworkRecord,
): Promise<void> {
  // During a switch, this is still the network that the wallet leaves.
  const { caip2 } = selectNetworkByWallet(selectCurrentWallet());
  return detectCurrentNetworkHealthState(
    (count) => track('node_test_error', { actionType: 'view', caip2, type, is_toast: count > 0 ? 1 : 0 }),
    network,
  );
}
