/*
 * Renders the RPC settings inside their real state context and drives them through test ids, with
 * dialogs, toasts, chain validation and speed tests replaced by mocks. Each test opens the screen
 * with one default URL and one own URL, the own one selected. Prompts are answered by calling the
 * onConfirm handler that the screen passed in, and results are read from the last record reported
 * to onSelectedNetworkChange. Speed tests stay pending until a test resolves them by URL.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import type { ChainType } from '@/base/chainTypes';
import type { NetworkRecord } from '@/store/models/types';
import { NetworkStateContext } from './NetworkStateContext';
import { RPCSetting } from './RPCSetting';

/**
 * The mock factories below run before the imports of this module, so what they refer to has to be
 * hoisted with them.
 */
const app = vi.hoisted(() => ({
  ask: vi.fn(),
  alert: vi.fn(),
  warn: vi.fn(),
  isRightChain: vi.fn(async () => true),
  probes: new Map<string, (blockNumber: number) => void>(),
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/ui/dialog/showPrompt', () => ({ showPrompt: app.ask }));
vi.mock('@/ui/toast/Toast', () => ({
  Toast: { info: () => {}, loading: () => {}, hide: async () => {}, warning: app.warn },
  ToastContainer: () => null,
}));
vi.mock('@/chains/networks/chainValidation', () => ({ validateChainIdOnSubmit: app.isRightChain }));
vi.mock('@/chains/networks/rpcHealth', () => ({
  NetworkStates: { FAST: 0, NORMAL: 1, SLOW: 2, OFFLINE: 3, DISABLED: 4 },
  // Answers nothing by itself: the resolver is stored under its URL, so a test decides which node
  // replies first and with what block number.
  calcPingAndBlockNumberByRPCWithState: (_chainType: string, url: string) =>
    new Promise((resolve) => {
      app.probes.set(url, (blockNumber) => resolve({ networkState: 0, ping: 523, blockNumber }));
    }),
}));

const DEFAULT = 'https://default.example';
const OWN = 'https://own.example';
const onRPCChange = vi.fn();
const onChange = vi.fn();

function open(chainType: ChainType = 'ETHEREUM') {
  const selectedNetwork = {
    id: 'network',
    selectedRpc: OWN,
    rpcUrlObjs: [{ url: DEFAULT }],
    customRpcUrlObjs: [{ url: OWN }],
  } as NetworkRecord;
  const callbacks = { onRPCChange, onSelectedNetworkChange: onChange };
  render(
    <NetworkStateContext>
      <RPCSetting {...{ selectedNetwork, chainType, chainId: 1 }} {...callbacks} />
    </NetworkStateContext>,
  );
  // The screen reports its record once on opening. Clearing that call lets the tests claim that
  // nothing has changed since.
  onChange.mockClear();
}

const press = (testId: string) => fireEvent.click(screen.getByTestId(testId));
/**
 * Confirms the latest prompt, which can be answered repeatedly without pressing the button again.
 * The async act waits for the checks that follow.
 */
const answer = (url: string) => act(async () => app.ask.mock.lastCall?.[0].onConfirm(url));
/**
 * Gives the selected URL and the list of own URLs from the last report, or two undefined values if
 * there was none.
 */
const reported = () => {
  const { selectedRpc, customRpcUrlObjs } = onChange.mock.lastCall?.[0] ?? {};
  return [selectedRpc, customRpcUrlObjs?.map(({ url }: { url: string }) => url)];
};

/**
 * Works on the row's action sheet. The clock moves on by 600 ms so that timers started by the
 * press have run before the caller checks the outcome.
 */
async function pickAction(url: string, name: string) {
  press(`rpcInfo-${url}`);
  fireEvent.click(await screen.findByRole('button', { name }));
  await act(() => vi.advanceTimersByTimeAsync(600));
}

beforeEach(() => {
  // The fake clock also advances with real time; otherwise the polling of findByRole could wait
  // forever.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  vi.clearAllMocks();
  // Vitest runs a function returned from beforeEach as the cleanup of that test.
  return () => vi.useRealTimers();
});

it('takes only new URLs of the right chain, and a refused one changes nothing', async () => {
  open();
  press('addRpc');
  // Among these are a bare prefix, a URL without a scheme, the default URL with a slash added and
  // the own URL again. Each must cause exactly one warning.
  for (const url of ['https://', 'node.example', 'https://rpc.flashbots.net', `${DEFAULT}/`, OWN]) {
    await answer(url);
  }
  expect(app.warn).toHaveBeenCalledTimes(5);
  // Applies to the next check alone, so the URL after it meets the default answer of true.
  app.isRightChain.mockResolvedValueOnce(false);
  await answer('https://hostile.example');
  expect(onChange).not.toHaveBeenCalled();

  await answer(' https://new.example ');
  // The spaces around the URL are gone, and adding it leaves the selection on OWN.
  expect(reported()).toEqual([OWN, [OWN, 'https://new.example']]);
  press('rpc-https://new.example');
  expect(onRPCChange).toHaveBeenCalledWith('https://new.example');
  expect(reported()).toEqual(['https://new.example', [OWN, 'https://new.example']]);
});

it('moves the selection with an edited URL and keeps the one in use from being deleted', async () => {
  open();
  await pickAction(OWN, 'rpc_settings_button_delete');
  expect(app.alert).toHaveBeenCalledWith('rpc_settings_alert_cannot_delete_selected_rpc');
  expect(onChange).not.toHaveBeenCalled();

  await pickAction(OWN, 'rpc_settings_button_edit');
  await answer('https://moved.example');
  expect(reported()).toEqual(['https://moved.example', ['https://moved.example']]);

  // The edited URL took over the selection, so another one has to be selected before it can be
  // deleted.
  press(`rpc-${DEFAULT}`);
  await pickAction('https://moved.example', 'rpc_settings_button_delete');
  expect(reported()).toEqual([DEFAULT, []]);
});

it('asks no node of another chain type for a chain id', async () => {
  open('BITCOIN');
  press('addRpc');
  await answer('https://bitcoin.example');
  expect(app.isRightChain).not.toHaveBeenCalled();
  expect(reported()).toEqual([OWN, [OWN, 'https://bitcoin.example']]);
});

it('shows each answer of the speed test as it comes', async () => {
  open();
  // A single match proves that the row of the other node is still waiting.
  await act(async () => app.probes.get(DEFAULT)?.(17));
  expect(screen.getByText('523ms')).toBeTruthy();
  // A block number of -1 still comes with a ping, so both rows show 523ms, but this one has a dash
  // for its height.
  await act(async () => app.probes.get(OWN)?.(-1));
  expect(screen.getAllByText('523ms')).toHaveLength(2);
  expect(screen.getByText('rpc_settings_label_block_height: 17')).toBeTruthy();
  expect(screen.getByText('rpc_settings_label_block_height: -')).toBeTruthy();
});
