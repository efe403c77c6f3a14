import { afterAll, beforeAll, expect, it, test, vi } from 'vitest';
import { isHeldByNode } from '@/chains/failures/sendErrors';
import { providerRegistry } from '@/chains/providers/providers';
import { openTestAccount } from '@/chains/testAccount';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { payFilecoin, takeMessages } from '../../../local/services/filecoin';
import * as filecoin from './client';

const app = vi.hoisted(() => ({ url: '' }));

vi.mock('@/services/http/client', () => import('@/services/http/testClient'));
vi.mock('@/services/http/hosts', () => ({
  getBlockchainHost: (service: string) => `${app.url}/hosts/${service}`,
}));

const RECEIVER = 'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za';
const FIL = 10n ** 18n;
let local: LocalNetwork;

beforeAll(async () => {
  local = await startLocalNetwork({ port: 0 });
  app.url = local.url;
  providerRegistry.fil.setProvider(`${app.url}/nodes/fil-f`);
});
afterAll(() => local.close());

it.each([
  ['less than', 10n ** 11n - 101n, false],
  ['as much as', 10n ** 11n - 100n, false],
  ['more than', 10n ** 11n - 99n, true],
])('a message may cost %s the wallet server finds sane', async (_, gasPremium, isExcessive) => {
  const message = { gasLimit: 1_000_000, gasPremium: String(gasPremium), gasFeeCap: String(10n ** 12n) };
  expect(await filecoin.isFeeExcessive(message, '100')).toBe(isExcessive);
  const { fil } = providerRegistry;
  fil.setProvider(`${app.url}/nodes/fil-f`, `${app.url}/nowhere`);
  expect(await filecoin.isFeeExcessive(message, '100')).toBe(false);
  fil.setProvider(`${app.url}/nodes/fil-f`);
});

it('pays, and finds the payment again', async () => {
  const { address, sign } = await openTestAccount({ chainType: 'FILECOIN', path: "m/44'/461'/0'/0/0" });
  const ask = (value: bigint) => filecoin.getGasLimit({ to: RECEIVER, from: address, value: String(value) });
  expect(await ask(FIL)).toBe(filecoin.GASLIMIT_NOT_FOUND_ACTOR_FALLBACK);
  await expect(filecoin.getNonce(address)).rejects.toThrow('actor not found');
  payFilecoin(local.state, address, 2n * FIL);
  expect(await ask(3n * FIL)).toBe(filecoin.GASLIMIT_ADDR_AMOUNT_DOES_NOT_ENOUGH);

  const message = {
    to: RECEIVER,
    from: address,
    // The sign flow keeps it as the text that a user may have changed.
    nonce: String(await filecoin.getNonce(address)),
    value: String(FIL),
    gasLimit: await ask(FIL),
    gasFeeCap: '300',
    gasPremium: '50',
    method: 0,
    params: '',
  };
  const { cid, signature } = sign(message);
  const changed = filecoin.sendRawTransaction({ ...message, value: '1' }, signature);
  await expect(changed).rejects.toThrow('signature verification failed');
  expect(await filecoin.sendRawTransaction(message, signature)).toBe(cid);
  await expect(filecoin.sendRawTransaction(message, signature)).rejects.toThrow('nonce too low');

  expect(await filecoin.getBalance(RECEIVER)).toBe(String(FIL));
  const receipt = await filecoin.getTransactionReceipt(cid);
  expect(receipt).toMatchObject({ To: RECEIVER, Receipt: { ExitCode: 0 } });
  expect(receipt.Height).toBeLessThanOrEqual(await filecoin.getBlockNumber());
  expect(await filecoin.getTxByHash(cid, address, 'Filecoin')).toMatchObject({
    direction: 'SEND',
    counterparty: RECEIVER,
    status: 'SUCCESS',
    // (base fee 100 + premium 50) × 1,500,000 units of gas
    fee: '0.000000000225',
  });
});

it('takes no other message’s receipt for that of a payment that was replaced', async () => {
  const { address, sign } = await openTestAccount({ chainType: 'FILECOIN', path: "m/44'/461'/0'/0/7" });
  payFilecoin(local.state, address, 2n * FIL);
  const fees = { gasLimit: 2_000_000, gasFeeCap: '300' };
  const send = async (gasPremium: string) => {
    const message = {
      to: RECEIVER,
      from: address,
      nonce: '0',
      value: '1',
      ...fees,
      gasPremium,
      method: 0,
      params: '',
    };
    const { signature } = sign(message);
    return filecoin.sendRawTransaction(message, signature);
  };
  local.state.filecoin.isPaused = true;
  const first = await send('50');
  const refusal = await send('60').catch((error) => error);
  expect(refusal.message).toContain('replace by fee');
  expect(isHeldByNode(refusal)).toBe(false);
  const second = await send('70');
  local.state.filecoin.isPaused = false;
  takeMessages(local.state);
  expect((await filecoin.getTransactionReceipt(first)).Receipt).toBeUndefined();
  expect((await filecoin.getTransactionReceipt(second)).Receipt).toMatchObject({ ExitCode: 0 });
});

test('the history tells directions and failures, and leaves waiting messages out', async () => {
  const blocks = [{ baseFee: '100', timestamp: 5, height: 7 }];
  const entry = { to: 'f1a', from: 'f1b', value: '1', gasPremium: '0', gasUsed: 1, rowId: 1 };
  const entries = [
    { ...entry, cid: 'received', blocks, exit: 0 },
    { ...entry, cid: 'failed', blocks, exit: 6, to: 'f1c', from: 'f1a' },
    { ...entry, cid: 'waiting', blocks: null },
  ];
  const { fil } = providerRegistry;
  const { bcdb } = fil;
  fil.bcdb = { ...bcdb, getTxListByAddress: async () => entries } as unknown as typeof bcdb;
  expect(await filecoin.getTxListByAddress({ addresses: ['f1a'], chainId: 'Filecoin' })).toMatchObject([
    { txHash: 'received', direction: 'RECEIVE', counterparty: 'f1b', status: 'SUCCESS', height: 7 },
    { txHash: 'failed', direction: 'SEND', counterparty: 'f1c', status: 'FAILED', chainId: 'Filecoin' },
  ]);
  fil.bcdb = bcdb;
});

test.each([
  ['0.000000001', 1_000_000, { fee: '0.001', feeMoney: '0.01' }],
  ['0.000000001', filecoin.GASLIMIT_NOT_FOUND_ACTOR_FALLBACK, { fee: '~', feeMoney: '0' }],
  ['0.000000001', filecoin.GASLIMIT_ADDR_AMOUNT_DOES_NOT_ENOUGH, { fee: '~', feeMoney: '0' }],
])('shows the fee of %s FIL × %s', (feeCap, gasLimit, shown) => {
  expect(filecoin.formatFee(feeCap, gasLimit, 10)).toEqual(shown);
});

test.each([
  [500, 550],
  [999, 1098],
])('a gas estimate of %s becomes a limit of %s', async (estimate, limit) => {
  const { fil } = providerRegistry;
  const { lotus } = fil;
  fil.lotus = { gasEstimateGasLimit: async () => estimate } as unknown as typeof lotus;
  expect(await filecoin.getGasLimit({ to: 'f1a', from: 'f1b', value: '1' })).toBe(limit);
  fil.lotus = lotus;
});

test('converts units exactly', () => {
  const { FIL: fil, NanoFIL, AttoFIL } = filecoin.FilecoinUnit;
  expect(fil('1.000000000000000001').toAttoFIL().toFixed()).toBe('1000000000000000001');
  expect(AttoFIL('1').toFIL().toFixed()).toBe('0.000000000000000001');
  expect(NanoFIL('2.5').toAttoFIL().toFixed()).toBe('2500000000');
});
