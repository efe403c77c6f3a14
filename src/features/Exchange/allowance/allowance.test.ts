/*
 * Exercises reading, changing and estimating allowances against a test wallet store, with the
 * node, the exchange, the signing sheet and the broadcast mocked. Reading turns the node's hex
 * answer into `enough` and weighs it against a recorded pending change. Changing builds the call
 * data and hands it to the signing service; the mock signs nothing, so a test takes
 * `onSignComplete` from the recorded call and runs it itself. `actions` collects what reached the
 * store.
 */
import type { UnknownAction } from 'redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { ethereumClient } from '@/chains/ethereum/client';
import { getQuandrelTokenAllowance } from '@/services/exchange/quandrelApi';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import { genAllowancePendingId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { startWalletStore } from '@/store/wallets/testStore';
import { showAlert } from '@/ui/dialog/showAlert';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import { transferSend } from '@/wallet/transfer/transferSend';
import { createAllowancePending, selectAllowancePendingById } from './allowancePendings';
import { getApproveGas, isApprovalRefused, updateApproveGasAsync } from './approval';
import { changeAllowance } from './changeAllowance';
import { getAllowanceAndPendingAsync } from './readAllowance';

const SPENDER = `0x${'5'.repeat(40)}`;
const OWNER = `0x${'a'.repeat(40)}`;
const TOKEN = `0x${'7'.repeat(40)}`;
const token = { contractAddress: TOKEN, symbol: 'USDT', decimal: 6 };

const PENDING = genAllowancePendingId(OWNER, 'dex', TOKEN);

const shared = vi.hoisted(() => ({ spender: '' }));

vi.mock('@/services/exchange/quandrelStore', () => ({
  selectQuandrelStore: () => ({ addressBookV5: { AllowanceTarget: shared.spender } }),
}));
vi.mock('@/services/exchange/quandrelApi', () => ({ getQuandrelTokenAllowance: vi.fn() }));
vi.mock('@/features/Exchange/rules/exchangeUtils', () => ({ getGasParams: async () => ({ gasPrice: '5' }) }));
vi.mock('@/services/http/ethRpcClient', () => ({ ethRpcClient: { request: vi.fn() } }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: vi.fn() }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { ethereumSignTransaction: vi.fn(async () => undefined), holdSheet: () => async () => {} },
}));
vi.mock('@/wallet/transfer/transferSend', () => ({ transferSend: vi.fn() }));
vi.mock('@/wallet/transfer/transfer', () => ({
  getWalletAndAssetToken: (_chainId: number, chainType: string, address: string, from: string) => ({
    selectedWallet: { chainType, address: from },
    selectedAssetToken: { address, decimal: 18, symbol: 'ETH' },
  }),
}));

const request = vi.mocked(ethRpcClient.request);
/**
 * Takes whole tokens and answers in base units as hex: 10 gives 10,000,000, which is 0x989680.
 */
const toAnswer = (units: number) => `0x${(units * 1e6).toString(16)}`;

let actions: UnknownAction[];
beforeEach(() => {
  // Clears the recorded calls but keeps answers set with mockResolvedValue and the like, so a test
  // has to set the answers it depends on.
  vi.clearAllMocks();
  shared.spender = SPENDER;
  actions = startWalletStore();
});

const read = (amount: string) =>
  getAllowanceAndPendingAsync({ token, walletAddress: OWNER, protocol: 'dex', amount });

test('compares the allowance with the amount in whole units', async () => {
  // Amounts are whole tokens and answers base units: 9.999 is 9,999,000 and falls short of
  // 10,000,000. An empty '0x' counts as no allowance instead of an error.
  for (const [answer, enough] of [
    [toAnswer(10), true],
    [toAnswer(9.999), false],
    ['0x', false],
  ] as const) {
    request.mockResolvedValueOnce(answer);
    expect(await read('10')).toMatchObject({ enough, pendingTx: '' });
  }
  // ERC-20 allowance(owner, spender): the 4-byte selector, then both addresses without 0x, each
  // padded on the left to 64 hex digits.
  const data = `0xdd62ed3e${OWNER.slice(2).padStart(64, '0')}${SPENDER.slice(2).padStart(64, '0')}`;
  expect(request).toHaveBeenCalledWith('eth_call', [{ to: TOKEN, data }, 'latest']);
});

// BNB with 1 base unit counts as closed, because closing it leaves exactly 1 approved, as the test
// of changes below shows. The symbol matches in capitals and in small letters.
test.each([
  ['USDT', 1, true],
  ['USDT', 0, false],
  ['BNB', 2, true],
  ['bnb', 1, false],
])('without an amount, %s with an allowance of %i base units is open: %s', async (symbol, units, enough) => {
  request.mockResolvedValueOnce(toAnswer(units / 1e6));
  const query = { token: { ...token, symbol }, walletAddress: OWNER, protocol: 'dex' };
  expect(await getAllowanceAndPendingAsync(query)).toMatchObject({ enough });
});

test('asks the exchange where the chain gives no answer', async () => {
  // Stays in force for both reads. The first is rescued by the exchange's 10,000,000 base units,
  // the second fails with the exchange's error, not the node's.
  request.mockRejectedValue(new Error('node down'));
  vi.mocked(getQuandrelTokenAllowance).mockResolvedValueOnce({ allowance: '10000000' } as never);
  expect(await read('10')).toMatchObject({ enough: true, pendingTx: '' });
  vi.mocked(getQuandrelTokenAllowance).mockRejectedValueOnce(new Error('exchange down'));
  await expect(read('10')).rejects.toThrow('exchange down');
});

const MINED = { blockNumber: '0x5', gasUsed: '0x1' };
// After the name come the kind of change, its age in seconds, the allowance on the chain, the
// receipt and the hash still expected. Without a receipt the record stands at 10 seconds and is
// dropped at 901; with one it is dropped whether or not the allowance came about.
test.each([
  ['in effect before its receipt', 'open', 10, 10, null, '0xf'],
  ['unknown to the node', 'open', 10, 0, null, '0xf'],
  ['expired', 'open', 901, 0, null, ''],
  ['mined without effect', 'open', 10, 0, MINED, ''],
  ['mined', 'open', 10, 10, MINED, ''],
  ['a close on its way', 'close', 10, 10, null, '0xf'],
] as const)('a pending change: %s', async (_, operateType, age, units, receipt, pendingTx) => {
  // Sets the clock back just for the dispatch, so that the record looks `age` seconds old once
  // real time returns.
  vi.useFakeTimers({ now: Date.now() - age * 1000 });
  const sent = { walletAddress: OWNER, contractAddress: TOKEN, protocol: 'dex', tx: '0xf', operateType };
  dispatch(createAllowancePending(sent));
  vi.useRealTimers();
  request.mockImplementation(async (method) => (method === 'eth_call' ? toAnswer(units) : receipt) as never);
  // While a change is pending, `enough` stays at the state before it: an open change reads false
  // even with 10 already allowed, a close reads true. After that the chain decides, so 10 covers
  // the 10 asked for and 0 doesn't.
  const isOpen = pendingTx ? operateType === 'close' : units === 10;
  expect(await read('10')).toMatchObject({ enough: isOpen, pendingTx });
  expect(selectAllowancePendingById(PENDING)?.tx ?? '').toBe(pendingTx);
});

const change = (enable: boolean, symbol = 'USDT') => {
  const callbacks = { sendCallback: vi.fn(), errorCallback: vi.fn() };
  const currentWallet = { chainType: 'ETHEREUM', address: OWNER } as WalletRecord;
  const currentNetwork = { chainId: 56, caip2: 'eip155:56' } as NetworkRecord;
  const options = { protocol: 'dex', token: { ...token, symbol }, enable, currentWallet, currentNetwork };
  return changeAllowance(options, callbacks).then(() => callbacks);
};

test.each([
  ['opens without limit', true, 'USDT', 'f'.repeat(64)],
  ['closes', false, 'USDT', '0'.repeat(64)],
  ['closes BNB with one base unit', false, 'bnb', '1'.padStart(64, '0')],
])('%s and records it once, also when the notice is replaced', async (_, enable, symbol, amount) => {
  vi.useFakeTimers();
  request.mockResolvedValue('0x10');
  vi.mocked(transferSend).mockResolvedValue('0xHash');
  const onChange = vi.fn();
  eventBus.once('Allowance/change', onChange);
  const { sendCallback } = await change(enable, symbol);

  const [signParams, , options] = vi.mocked(signFlowService.ethereumSignTransaction).mock.calls[0] ?? [];
  // ERC-20 approve(spender, amount). The amount travels in the data, so the transaction's own
  // value is 0.
  const data = `0x095ea7b3${SPENDER.slice(2).padStart(64, '0')}${amount}`;
  expect(signParams).toMatchObject({ to: TOKEN, value: '0', data, chainId: 56, gasPrice: '5' });
  expect(options?.previewType).toBe('PreviewERC20Approve');

  const signed = signParams as TransactionParams<'ETHEREUM'>;
  await options?.onSignComplete?.({ sign: '0x' }, signed);
  // The second completion brings the same hash and must not add a second record or callback.
  await options?.onSignComplete?.({ sign: '0x' }, signed);
  expect(actions).toEqual([]);
  // The record is written after a delay, so nothing is there before the clock moves and one entry
  // is there 1600 ms later.
  await vi.advanceTimersByTimeAsync(1600);
  const record = { walletAddress: OWNER, contractAddress: TOKEN, protocol: 'dex' };
  const payload = { ...record, tx: '0xHash', operateType: enable ? 'open' : 'close' };
  expect(actions).toEqual([expect.objectContaining({ payload })]);
  expect(onChange).toHaveBeenCalledWith({ ...record, pendingTx: '0xHash', enough: !enable });
  expect(sendCallback.mock.calls).toEqual([['0xHash']]);
  vi.useRealTimers();
});

test('a refused broadcast is told and leaves no record', async () => {
  request.mockResolvedValue('0x10');
  vi.mocked(transferSend).mockRejectedValue(new Error('refused'));
  const { sendCallback } = await change(true);
  await vi
    .mocked(signFlowService.ethereumSignTransaction)
    .mock.calls[0]?.[2]?.onSignComplete?.({}, { chainType: 'ETHEREUM' });
  expect(showAlert).toHaveBeenCalledWith(null, 'refused');
  expect([...actions, ...sendCallback.mock.calls]).toEqual([]);
});

test('approves nobody before the exchange has named its contract', async () => {
  shared.spender = '';
  const { errorCallback } = await change(true);
  expect(errorCallback).toHaveBeenCalledWith('quandrel_network_request_failed');
  expect(showAlert).toHaveBeenCalledWith(null, 'quandrel_network_request_failed');
  expect(signFlowService.ethereumSignTransaction).not.toHaveBeenCalled();
});

test('estimates the gas of an approval for each wallet, and knows when the token takes none', async () => {
  // The first estimate fails, which leaves the default of 100,000 in place; 46,111 then gives
  // 50,261, which is 9% more (50,260.99) as a whole number.
  const estimate = vi.spyOn(ethereumClient, 'getEstimateGas').mockRejectedValueOnce(new Error('down'));
  await updateApproveGasAsync(TOKEN, true, OWNER);
  expect(getApproveGas(TOKEN, OWNER)).toBe(100_000);
  estimate.mockResolvedValue(46_111);
  await updateApproveGasAsync(TOKEN, true, OWNER);
  // The address is in capitals here and still finds its entry, while another wallet, here SPENDER,
  // keeps the default.
  expect(getApproveGas(TOKEN.toUpperCase().replace('X', 'x'), OWNER)).toBe(50_261);
  expect(getApproveGas(TOKEN, SPENDER)).toBe(100_000);
  expect(isApprovalRefused(TOKEN, OWNER)).toBe(false);
  estimate.mockRejectedValue(Object.assign(new Error('execution reverted'), { code: 3 }));
  await updateApproveGasAsync(TOKEN, true, OWNER);
  expect(isApprovalRefused(TOKEN, OWNER)).toBe(true);
});
