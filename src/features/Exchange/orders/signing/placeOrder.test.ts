import { beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { selectAllAllowancePendings } from '@/features/Exchange/allowance/allowancePendings';
import { quandrelReducer } from '@/store/slices/quandrel';
import { storeAccessor } from '@/store/storeAccessor';
import { startWalletStore } from '@/store/wallets/testStore';
import { isHeldAlready } from './heldOrders';
import { type OrderToPlace, placeOrderOrApproveSwapAsync } from './placeOrder';
import type { QuotedOrder, SignedTransaction } from './types';

const steps: [name: string, ...args: unknown[]][] = [];
const answers: Record<string, () => unknown> = {};
const log = vi.hoisted(() => ({ take: (_name: string, ..._args: unknown[]): unknown => undefined }));

vi.mock('@/services/exchange/quandrelApi', () => ({
  quandrelApi: {
    placeOrder: async (body: object, headers: object) => log.take('place', body, headers),
    approveAndSwap: async (body: object, headers: object) => log.take('approveAndSwap', body, headers),
    getOrderState: async (hash: string) => log.take('state', hash),
  },
}));
vi.mock('@/wallet/transfer/transferSend', () => ({
  transferSend: async (signed: { hash: string }, params: object) => log.take(signed.hash, params),
}));
vi.mock('@/wallet/senders/ethereum', () => ({
  EthereumTx: class {
    constructor(readonly params: object) {}
    insertToModel = async (hash: string) => log.take(`record ${hash}`, this.params);
  },
}));

beforeEach(() => {
  startWalletStore();
  steps.length = 0;
  for (const name of Object.keys(answers)) delete answers[name];
  answers.place = () => ({ success: true });
  log.take = (name, ...args) => {
    steps.push([name, ...args]);
    return answers[name]?.() ?? {};
  };
});

const signed = (hash: string, contractAddress: string) =>
  ({
    amount: '1',
    signParams: { to: '0xe', nonce: 7, chainType: 'ETHEREUM' },
    signResult: { hash, sign: `0xraw${hash}` },
    previewParams: { from: '0xMe', contractAddress, selectedAssetToken: { symbol: 'TSD', decimal: 6 } },
  }) as SignedTransaction;

const approval = {
  approvalTx: { rawTx: '0xrawapproval', txHash: 'approval' },
  signApproveTxResult: signed('approval', '0xToken'),
};
const fill = { signFillOrderWithEthResult: signed('fill', '0x0') };

const place = (sendOrderMode: OrderToPlace['sendOrderMode'], extra: object) =>
  placeOrderOrApproveSwapAsync({
    userAddress: '0xMe',
    order: { executeTxHash: '0x1' },
    rate: '2',
    sendOrderMode,
    ...extra,
  } as OrderToPlace);
const names = () => steps.map(([name]) => name);
const body = { userAddress: '0xMe', order: { executeTxHash: '0x1' }, rate: '2' };

test('the exchange gets an approval together with its order, and the allowance counts as pending', async () => {
  const changes = vi.fn();
  eventBus.on('Allowance/change', changes);
  await place('SendOrderByRelayer', approval);
  expect(steps[0]).toEqual([
    'approveAndSwap',
    { ...body, approvalTx: approval.approvalTx },
    { 'X-SEND-BY-RELAYER': 'true' },
  ]);
  expect(names()).toEqual(['approveAndSwap', 'approval']);
  expect(selectAllAllowancePendings()).toMatchObject([{ tx: 'approval', operateType: 'open' }]);
  expect(changes).toHaveBeenCalledWith(
    expect.objectContaining({ contractAddress: '0xToken', pendingTx: 'approval', enough: false }),
  );
});

test('the wallet sends the approval, then has the order taken, then sends the trade', async () => {
  await place('SendOrderBySelf', { ...approval, ...fill });
  expect(names()).toEqual(['approval', 'place', 'fill']);
  expect(steps[1]).toEqual(['place', body, { 'X-SEND-BY-RELAYER': 'false' }]);
  expect(steps[2]?.[1]).toMatchObject({ mode: 'quandrel', from: '0xMe', symbol: 'TSD', nonce: 7 });
});

const LOCAL_TEXT = 'in the language of the user';
const refuse = (key: string) => () => {
  throw { key, message: LOCAL_TEXT };
};

test.each<[string, Record<string, () => unknown>, object, string[], string?]>([
  ['a refused approval', { approval: refuse('nonce_too_low') }, approval, ['approval'], 'nonce_too_low'],
  ['a refused order', { place: () => ({ success: false, message: 'expired' }) }, fill, ['place'], 'expired'],
  ['a refusal without a word', { place: () => ({ success: false }) }, fill, ['place'], 'unknown_error'],
  [
    'an answer that got lost',
    { place: refuse('offline'), state: () => ({ status: 'unbroadcast', order: {} }) },
    fill,
    ['place', 'state', 'fill'],
  ],
  ['an order that got lost', { place: refuse('offline') }, fill, ['place', 'state'], LOCAL_TEXT],
  ['an answer that says nothing', { place: () => ({}) }, fill, ['place']],
  ['a refused trade', { fill: refuse('nonce_too_low') }, fill, ['place', 'fill']],
  [
    'a trade that the node has already',
    { fill: refuse('transaction_was_already_imported') },
    fill,
    ['place', 'fill', 'record fill'],
  ],
])('after %s', async (_case, given, extra, expected, failure) => {
  Object.assign(answers, given);
  const outcome = await place('SendOrderBySelf', extra).catch((error: Error) => error.message);
  expect(outcome).toBe(failure);
  expect(names()).toEqual(expected);
});

test.each([
  ['refused', () => ({ success: false })],
  ['left without an answer', refuse('offline')],
  ['taken', () => ({ success: true })],
])('an order that the exchange has %s can be carried out until its deadline', async (name, answer) => {
  const quandrel = quandrelReducer(undefined, { type: 'START' });
  const state = { ...storeAccessor.getState(), quandrel };
  storeAccessor.getState = () => state;
  answers.place = answer;
  const order = {
    ...{ executeTxHash: name, takerAssetAddress: '0xA', makerAssetAddress: name },
    ...{ takerAssetAmount: '10', makerAssetAmount: '20', expirationTimeSeconds: 1000 },
  };
  await place('SendOrderByRelayer', { order }).catch(() => undefined);
  const isHeld = (now: number, fields = {}) =>
    isHeldAlready('0xme', { ...order, ...fields } as unknown as QuotedOrder, now);
  expect([await isHeld(999), await isHeld(1000)]).toEqual([true, false]);
  // Who types one amount again is offered another price.
  expect(await isHeld(999, { makerAssetAmount: '21' })).toBe(true);
  expect(await isHeld(999, { makerAssetAmount: '21', takerAssetAmount: '11' })).toBe(false);
});
