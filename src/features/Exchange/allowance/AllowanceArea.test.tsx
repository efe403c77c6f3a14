/*
 * Renders the component and talks to it through its ref handle, since it draws nothing. The mocks
 * stand between it and the store, the gas prices and the chain, and take their answers from one
 * mutable `world`, which is reset before each test. A test that changes a balance has to rerender
 * afterwards, because the mocked selector has no store that could announce the change. Time is
 * faked, so `wait` moves the clock and also lets answered promises settle.
 */
import { act, render } from '@testing-library/react';
import { createRef } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { eventBus } from '@/base/eventBus';
import { toBN } from '@/base/math';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { AllowanceArea } from './AllowanceArea';
import type { AllowanceAreaHandle } from './allowanceWatcher';

const WALLET = `0x${'a'.repeat(40)}`;
const OTHER_WALLET = `0x${'b'.repeat(40)}`;
const makeToken = (digit: string, symbol: string) => ({
  contractAddress: `0x${digit.repeat(40)}`,
  symbol,
  decimal: 6,
});
const USDT = makeToken('7', 'USDT');
const DAI = makeToken('8', 'DAI');
const ETH = { contractAddress: ADDRESS_ETH, symbol: 'ETH', decimal: 18 };

/**
 * Hoisted because Vitest moves the vi.mock factories above the imports, where an ordinary constant
 * would not exist yet. The mocked functions read its fields when called, so a test can swap them
 * midway.
 */
const world = vi.hoisted(() => ({
  balances: {} as Record<string, number>,
  prices: {} as { gasPrice?: string; maxFeePerGas?: string },
  read: (_query: { token: { symbol: string }; amount?: unknown }): Promise<unknown> =>
    Promise.reject(new Error('down')),
  asked: [] as string[],
  isRefused: false,
}));
vi.mock('react-redux', async (original) => ({
  ...(await original<object>()),
  useSelector: (select: () => unknown) => select(),
}));
vi.mock('@/store/tokens/tokenSelectors', () => {
  const getBalance = (address: string) => toBN(world.balances[address] ?? 0);
  return { getAssetBalanceBN: getBalance, getSourceTokenBalanceBN: getBalance };
});
vi.mock('@/features/Exchange/rules/nonceAndGasPrice', () => ({ getNonceAndGasPrice: () => world.prices }));
vi.mock('./approval', () => ({
  getApproveGas: () => 50_000,
  isApprovalRefused: () => world.isRefused,
  updateApproveGasAsync: async () => {},
}));
vi.mock('./readAllowance', async (load) => ({
  ...(await load<object>()),
  getAllowanceAndPendingAsync: (query: { token: { symbol: string }; walletAddress: string }) => {
    // Character 2 is the first digit after 0x, so a read for WALLET is logged as 'USDT of a' and
    // one for OTHER_WALLET as 'USDT of b'.
    world.asked.push(`${query.token.symbol} of ${query.walletAddress[2]}`);
    return world.read(query);
  },
}));

const area = createRef<AllowanceAreaHandle>();
const show = ({ token = USDT, address = WALLET, amount = '', screenIsVisible = true } = {}) => (
  <AllowanceArea
    ref={area}
    token={token}
    amount={amount}
    address={address}
    wallet={{ chainType: 'ETHEREUM', address } as WalletRecord}
    network={{ chainId: 5 } as NetworkRecord}
    screenIsVisible={screenIsVisible}
  />
);
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const stateOf = () => area.current?.getCurrentAllowanceAndPending();
const CLOSED = { enough: false, pendingTx: '' };
const FREE = { enough: true, pendingTx: '' };

beforeEach(() => {
  vi.useFakeTimers();
  world.balances = { [USDT.contractAddress]: 10, [DAI.contractAddress]: 10, [ADDRESS_ETH]: 1 };
  world.prices = { maxFeePerGas: '1000000000' };
  world.read = async () => CLOSED;
  world.asked = [];
  world.isRefused = false;
});
afterEach(() => vi.useRealTimers());

it('reads at once, then every 15 seconds while it is seen, and never after its end', async () => {
  const { rerender, unmount } = render(show());
  await wait(0);
  expect(stateOf()).toEqual(CLOSED);
  expect(area.current?.currentNeedApprove({ isTorvi: false })).toBe(true);
  await wait(15_000);
  expect(world.asked).toEqual(['USDT of a', 'USDT of a']);

  rerender(show({ screenIsVisible: false }));
  await wait(60_000);
  expect(world.asked).toHaveLength(2);
  // Back on screen, exactly one read falls into these 15 seconds; the 60 hidden ones before added
  // none.
  rerender(show());
  await wait(15_000);
  expect(world.asked).toHaveLength(3);
  rerender(show({ screenIsVisible: false }));
  // The wallet changes while the area is hidden. The old wallet's CLOSED is gone as soon as the
  // area shows again, and FREE stands in until the new read has answered.
  rerender(show({ address: OTHER_WALLET, screenIsVisible: false }));
  rerender(show({ address: OTHER_WALLET }));
  expect(stateOf()).toEqual(FREE);
  await wait(0);
  expect(world.asked.slice(3)).toEqual(['USDT of b']);

  // The fifth read is left open across the unmount. Its late answer must not set off further
  // reads, so the count stays at 3 + 1 + 1 = 5.
  let answer = (_state: unknown) => {};
  world.read = () => new Promise((resolve) => (answer = resolve));
  void area.current?.getAllowanceAndPendingWrapAsync({ token: USDT, address: OTHER_WALLET });
  unmount();
  answer(CLOSED);
  await wait(60_000);
  expect(world.asked).toHaveLength(5);
});

it('drops the answer for a token that has been replaced', async () => {
  const answers: Record<string, (state: unknown) => void> = {};
  world.read = ({ token }) => new Promise((resolve) => (answers[token.symbol] = resolve));
  const { rerender } = render(show());
  rerender(show({ token: DAI }));
  // The answers arrive in the reverse order of the questions, so USDT's late FREE would overwrite
  // DAI's CLOSED if it were not dropped.
  answers.DAI?.(CLOSED);
  await wait(0);
  answers.USDT?.(FREE);
  await wait(0);
  expect(stateOf()).toEqual(CLOSED);
});

it('asks nothing for ether and for what the wallet lacks, until it holds some', async () => {
  const { rerender } = render(show({ token: ETH }));
  world.balances[USDT.contractAddress] = 0;
  rerender(show());
  await wait(30_000);
  expect([world.asked, stateOf()]).toEqual([[], FREE]);
  world.balances[USDT.contractAddress] = 3;
  rerender(show());
  await wait(0);
  expect([world.asked, stateOf()]).toEqual([['USDT of a'], CLOSED]);
});

it('holds a limited allowance against what is sold, and tells when it keeps out a wider one', async () => {
  const allowance = toBN(50e6);
  // 50e6 base units are 50 USDT at 6 decimals. An empty amount becomes Number('') = 0 and is
  // covered, 50 is covered exactly, and 50.1 asks for 50.1e6, which is too much.
  world.read = async ({ amount }) => ({ enough: allowance.gte(toBN(Number(amount)).times(1e6)), allowance });
  const { rerender } = render(show());
  await wait(0);
  const needsApproval = ['', '50', '50.1'].map((amount) => {
    rerender(show({ amount }));
    return area.current?.currentNeedApprove({ isTorvi: false });
  });
  expect(needsApproval).toEqual([false, false, true]);
  expect(world.asked).toHaveLength(1);
  world.isRefused = true;
  // Without an amount the handle uses the rendered one, still '50.1' from the loop; the 50 given
  // below overrides it and fits the allowance.
  const ask = (amount?: number) => area.current?.getRefuelAndNeedApproveAsync({ isTorvi: false, amount });
  expect(await ask()).toMatchObject({ needApprove: true, isOldOneInTheWay: true });
  expect(await ask(50)).toMatchObject({ needApprove: false, isOldOneInTheWay: false });
});

it('takes over a change of its own allowance alone', async () => {
  render(show());
  await wait(0);
  // The address comes in upper case and without its 0x, and must still match the wallet.
  const change = {
    walletAddress: WALLET.toUpperCase().slice(2),
    contractAddress: USDT.contractAddress,
    protocol: 'dex',
    enough: false,
    pendingTx: '0xf',
  };
  // With reads failing from here on, the final state can have come from the event alone.
  world.read = () => Promise.reject(new Error('down'));
  for (const other of [
    { walletAddress: OTHER_WALLET },
    { contractAddress: DAI.contractAddress },
    { protocol: 'other' },
  ]) {
    eventBus.emit('Allowance/change', { ...change, ...other });
    expect(stateOf()).toEqual(CLOSED);
  }
  eventBus.emit('Allowance/change', change);
  await wait(0);
  expect(stateOf()).toEqual({ enough: false, pendingTx: '0xf' });
});

it('knows who must approve first, and who can pay for it', async () => {
  render(show());
  await wait(0);
  const ask = (isTorvi = false) => area.current?.getRefuelAndNeedApproveAsync({ isTorvi });
  expect(await ask()).toEqual({ refuel: false, needApprove: true, isOldOneInTheWay: false });
  expect(await ask(true)).toEqual({ refuel: false, needApprove: false });

  // 50000 gas at 1 gwei are 0.00005 ether.
  for (const [ether, prices, refuel] of [
    [0.000_05, { maxFeePerGas: '1000000000' }, false],
    [0.000_049, { maxFeePerGas: '1000000000' }, true],
    [0.000_049, { gasPrice: '1000000000' }, true],
    [0.000_049, {}, false],
    [0, {}, true],
  ] as const) {
    // With a price, the balance must cover the whole fee: exactly 0.00005 is enough, 0.000049 is
    // not. Without one no fee can be worked out, and the wallet counts as short at a balance of 0.
    world.balances[ADDRESS_ETH] = ether;
    world.prices = prices;
    expect((await ask())?.refuel).toBe(refuel);
  }
  // `enough` is the state before the pending change: true with a hash is an allowance being
  // closed, so approval is needed again; false with a hash is one being opened, so it is not.
  const states = [CLOSED, FREE, { enough: false, pendingTx: '0xf' }, { enough: true, pendingTx: '0xf' }];
  expect(states.map((state) => area.current?.getRefuelHelper({ ...state, isTorvi: false }))).toEqual([
    true,
    false,
    false,
    true,
  ]);
  expect(states.map((state) => area.current?.getAllowanceNoticeDesc({ ...state, isTorvi: true }))).toEqual([
    'quandrel_need_allowance',
    '',
    'USDT allowance_open_pending',
    'USDT allowance_close_pending',
  ]);

  world.read = () => Promise.reject(new Error('down'));
  await expect(ask()).rejects.toThrow('quandrel_network_request_failed');
});
