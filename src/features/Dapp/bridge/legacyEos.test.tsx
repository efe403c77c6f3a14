import { beforeEach, expect, test, vi } from 'vitest';
import type { WalletRecord } from '@/store/models/types';
import { eos, startWalletStore } from '@/store/wallets/testStore';
import type { EosTxOptions, EosTxPayload } from '@/wallet/eos/transactions';
import { legacyEos } from './legacyEos';
import type { DAppBridge } from './types';

const app = vi.hoisted(() => ({
  handleTransaction: vi.fn((..._request: unknown[]) => Promise.resolve()),
  transferSend: vi.fn(),
  approve: vi.fn(async () => {}),
  steps: [] as unknown[],
}));
vi.mock('@/features/Dapp/flows/DAppFlowBase', () => ({
  DAppFlowBase: class {
    approve = app.approve;
  },
}));
vi.mock('@/wallet/eos/transactions', () => ({ handleTransaction: app.handleTransaction }));
vi.mock('@/wallet/transfer/transferSend', () => ({ transferSend: app.transferSend }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { hide: async () => app.steps.push('hidden') },
}));
vi.mock('@/wallet/transfer/transfer', () => ({
  getWallet: (_chainType: string, address: string) => {
    if (address !== 'alice') throw new Error('can_not_find_wallet');
    return { chainType: 'EOS', address };
  },
  getWalletAndAssetToken: () => ({ selectedAssetToken: { unit: 'eos', symbol: 'EOS', decimal: 0 } }),
}));

beforeEach(() => {
  vi.clearAllMocks();
  app.steps = [];
  startWalletStore();
});

const bridge = {
  dappView: { getOriginHost: () => 'game.example', getOriginTitle: () => 'Game' },
  invokeAPICallback: ({ err, result }: { err: unknown; result: unknown }) => app.steps.push(err ?? result),
  ask: (question: (onShown: () => void) => unknown) => question(() => {}),
  showToast: async () => void app.steps.push('told'),
} as unknown as DAppBridge;

async function ask(actions: object[], from = 'alice') {
  const payinfo = { from, memo: 'order 12', amount: '0.0001', to: 'shop', skipValidFields: ['from'] };
  await legacyEos.transactions?.(bridge, 1, { payinfo, actions }, {} as WalletRecord, eos);
  const [request, options] = app.handleTransaction.mock.lastCall ?? [];
  return { request: request as EosTxPayload, options: options as Required<EosTxOptions> };
}
const settle = () => new Promise((resolve) => setTimeout(resolve));

test('the actions are read in each of their forms, and are what the sheet shows', async () => {
  const data = { from: 'alice', to: 'shop', quantity: '1.0000 EOS', memo: '' };
  const { request, options } = await ask([
    { name: 'transfer', account: 'eosio.token', params: [data] },
    { name: 'voteproducer', params: ['alice', '', ['one', 'two']] },
    { name: 'buyram', data: { payer: 'alice' } },
  ]);
  expect(request.actions).toEqual([
    { name: 'transfer', account: 'eosio.token', data },
    {
      name: 'voteproducer',
      account: 'eosio',
      data: { voter: 'alice', proxy: '', producers: ['one', 'two'] },
    },
    { name: 'buyram', account: 'eosio', data: { payer: 'alice' } },
  ]);
  expect(request.payinfo).not.toHaveProperty('skipValidFields');
  expect(options).toMatchObject({
    previewType: 'PreviewEosAction',
    asker: { host: 'game.example' },
    dappInfo: { dappUrl: 'game.example', dappName: 'Game' },
  });
});

test('a payment is answered once, after its sheet has gone', async () => {
  app.transferSend.mockResolvedValue('hash');
  const { options } = await ask([]);
  options.onSignComplete([{ signs: [] }], { chainType: 'EOS' });
  options.onSignCancel();
  await settle();
  expect(app.steps).toEqual(['told', 'hidden', 'hash']);
  expect(app.transferSend.mock.lastCall?.[1]).toMatchObject({
    memo: 'order 12',
    symbol: 'EOS',
    mode: 'dapp',
  });
});

test('whatever prevents a payment is answered', async () => {
  const { options } = await ask([]);
  options.onSignCancel();
  await settle();
  await ask([], 'bob');
  app.transferSend.mockRejectedValue({ message: 'overdrawn balance' });
  (await ask([])).options.onSignComplete([], { chainType: 'EOS' });
  await settle();
  expect(app.steps).toEqual([
    { message: expect.any(String), code: 4001 },
    { message: 'can_not_find_wallet' },
    'hidden',
    { message: 'overdrawn balance' },
  ]);
});

test('a page learns of no account before its user lets it', async () => {
  app.approve.mockRejectedValueOnce(new Error('user_canceled'));
  await ask([], 'bob');
  expect(app.handleTransaction).not.toHaveBeenCalled();
  expect(app.steps).toEqual([{ message: expect.any(String), code: 4001 }]);
});
