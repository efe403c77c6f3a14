import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { createTx } from '@/store/transactions/transactions';
import { selectTxById } from '@/store/transactions/txSelectors';
import { ALICE, BOB, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams, SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { normalizeEthereumSignParams } from '@/wallet/signRequest/validation/ethereumParams';
import { validateSignRequest } from '@/wallet/signRequest/validation/validate';
import { cancelTx, speedTx } from './requests';
import { pending } from './testPending';

const app = vi.hoisted(() => ({
  signed: [] as unknown[][],
  alerts: [] as unknown[],
  visited: [] as unknown[],
  askGas: async (): Promise<number> => 21_000,
  send: async (_signed: unknown, _payParams: { value?: unknown }): Promise<string> => '',
}));

vi.mock('@/wallet/signRequest/signFlowService', () => {
  const sign = async (...request: unknown[]) => void app.signed.push(request);
  const holdSheet = () => async () => {};
  return { signFlowService: { ethereumSignTransaction: sign, filecoinSignTransaction: sign, holdSheet } };
});
vi.mock('@/chains/ethereum/networkNode', () => ({
  createNetworkNode: () => ({ getEstimateGas: () => app.askGas() }),
}));
vi.mock('@/wallet/transfer/transferSend', () => ({
  transferSend: (signed: unknown, payParams: object) => app.send(signed, payParams),
}));
vi.mock('@/ui/toast/Toast', () => ({
  Toast: { success: (_: string, onClose: () => void) => onClose() },
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: (...alert: unknown[]) => app.alerts.push(alert) }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    pop: () => app.visited.push('back'),
    navigate: ({ screen }: { screen: string }) => app.visited.push(screen),
  },
}));

beforeEach(() => {
  startWalletStore();
  Object.assign(app, { signed: [], alerts: [], visited: [] });
});

const signed = { chainType: 'ETHEREUM' } as const;

test.each([
  ['speed-up', speedTx, { to: BOB, value: '5' }, 'back'],
  ['cancellation', cancelTx, { to: ALICE, value: 0, data: '', gas: '21000' }, 'AccountHistory'],
])(
  'a %s has the nonce and network of the transaction that it replaces',
  async (_, replace, fields, target) => {
    const old = pending();
    dispatch(createTx(old));
    await replace(old, { gasPrice: '12' }, mainnet);
    const [signParams, , options] = app.signed[0] as [object, object, SignFlowOptions];
    expect(signParams).toMatchObject({ ...fields, chainId: 1, nonce: 7, gasPrice: '12', type: undefined });

    app.send = async () => {
      dispatch(createTx(pending({ id: `ETHEREUM-1-0xnew-${ADDRESS_ETH}-SEND`, txHash: '0xnew' })));
      return '0xnew';
    };
    await options.onSignComplete?.({ sign: '0x' }, { ...signed, contractAddress: ADDRESS_ETH });
    expect(selectTxById('old')?.speedTo).toBe(`ETHEREUM-1-0xnew-${ADDRESS_ETH}-SEND`);
    expect(app.visited).toEqual([target]);

    app.send = () => Promise.reject({ message: 'refused' });
    await options.onSignComplete?.({ sign: '0x' }, signed);
    expect([app.alerts, app.visited]).toEqual([[['', 'refused']], [target]]);
    const ofHardware = options.onSignComplete?.({ sign: '0x' }, signed, true);
    await expect(ofHardware).rejects.toEqual({ message: 'refused' });
  },
);

test.each([
  ['what the network asks', async () => 25_000, '25000'],
  ['the usual one without an answer', () => Promise.reject(new Error('timeout')), '21000'],
])('the gas of a cancellation is %s', async (_, askGas, gas) => {
  Object.assign(app, { askGas });
  await cancelTx(pending(), { gasPrice: '12' }, mainnet);
  expect(app.signed[0]?.[0]).toMatchObject({ gas });
  app.askGas = async () => 21_000;
});

test('nothing is cancelled for whoever has left the page while the network was asked for gas', async () => {
  await cancelTx(pending(), { gasPrice: '12' }, mainnet, () => false);
  expect(app.signed).toEqual([]);
});

test('a replacement whose page has gone is sent, and leaves other pages alone', async () => {
  dispatch(createTx(pending()));
  app.send = vi.fn(async () => '0xnew');
  let isOpen = true;
  for (const replace of [speedTx, cancelTx])
    await replace(pending(), { gasPrice: '9' }, mainnet, () => isOpen);
  isOpen = false;
  for (const [, , options] of app.signed) {
    await (options as SignFlowOptions).onSignComplete?.({ sign: '0x' }, signed);
  }
  expect(app.send).toHaveBeenCalledTimes(2);
  expect(app.visited).toEqual([]);
});

test.each([
  ['a payment', speedTx, BOB, '5'],
  ['a payment to oneself', speedTx, ALICE, '5'],
  ['a cancellation', speedTx, ALICE, '0'],
  ['a payment, by a cancellation', cancelTx, BOB, '5'],
])('the signing sheet takes the replacement of %s', async (_, replace, to, value) => {
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  const old = pending({ counterparty: to });
  await replace({ ...old, rawSignParams: { ...old.rawSignParams, to, value } }, { gasPrice: '9' }, mainnet);
  const request = app.signed[0] as [TransactionParams<'ETHEREUM'>, PreviewParams, SignFlowOptions];
  normalizeEthereumSignParams('onlineTransaction', ...request);
  expect(() => validateSignRequest('onlineTransaction', ...request)).not.toThrow();
  // The gas of a cancellation pays for nothing else.
  const [{ gas, accessList }] = request;
  expect([gas, accessList]).toEqual(
    replace === cancelTx ? ['21000', undefined] : ['90000', expect.any(Array)],
  );
});

test.each([
  ['gives way by what a higher fee lacks', 0, {}, '1000000000000'],
  ['keeps what a part of the rest pays for', 40_000, {}, '1000000040000'],
  ['stays where a call goes along', 0, { data: '0x01' }, '1000000090000'],
  ['stays where the old fee was not covered either', -1, {}, '1000000090000'],
])('the amount of a payment that is sped up %s', async (_, rest, fields, value) => {
  const old = pending();
  // 90000 units of gas, for one more wei each.
  const rawSignParams = { ...old.rawSignParams, gasPrice: '10', value: '1000000090000', ...fields };
  const balance = String(1_000_000_090_000 + 900_000 + rest);
  const owner = { chainType: 'ETHEREUM' as const, chainId: 1, walletAddress: ALICE, address: ADDRESS_ETH };
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  dispatch(createAssetToken([{ ...owner, symbol: 'ETH', decimal: 18, balance }]));
  await speedTx({ ...old, rawSignParams }, { gasPrice: '11' }, mainnet);
  expect(app.signed[0]?.[0]).toMatchObject({ value, gasPrice: '11' });
});
