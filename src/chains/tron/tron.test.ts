import { afterAll, beforeAll, beforeEach, expect, it, test, vi } from 'vitest';
import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { ADDRESS_TRON } from '@/base/constants';
import { providerRegistry } from '@/chains/providers/providers';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import { openTestAccount, type TestAccount } from '@/chains/testAccount';
import { getTRC20TokenByAddress } from '@/chains/tron/assets';
import { calcBandwidthFee, countTransferBytes } from '@/chains/tron/bandwidth';
import { tronErrorMessageFormat } from '@/chains/tron/errors';
import { getTransactions } from '@/chains/tron/history';
import { type Received, startServer } from '@/services/http/testServer';
import type { TxRecord } from '@/store/models/types';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { payTron, TRON_DOLLAR } from '../../../local/services/tron';
import * as tron from './client';

vi.mock('@/services/http/hosts', () => ({ getBlockchainHost: () => '' }));
vi.mock('@/services/http/client', async () => ({ gatewayHttpClient: (await import('axios')).default }));
vi.mock('@/store/tokens/tokenSelectors', () => ({
  selectAssetTokenById: (id: string) => (id.endsWith('-_') ? { unit: 'trx', decimal: 6 } : null),
}));

const RECEIVER = 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL';
const NEWCOMER = 'TAcN9gFvXZAxsWQQzWWbydBmscBHnEi5nZ';
/** Has seven digits in a row, as the numbers of TRC-10 tokens. */
const CONTRACT_WITH_DIGITS = 'TSGmBe78NyoFNmjr9952771GXmSq8t7FDc';

let local: LocalNetwork;
let account: TestAccount<'TRON'>;
let from = '';

beforeAll(async () => {
  local = await startLocalNetwork({ port: 0 });
  account = await openTestAccount({ chainType: 'TRON', path: "m/44'/195'/0'/0/0" });
  from = account.address;
});
afterAll(() => local.close());
beforeEach(() => {
  providerRegistry.trx.setProvider(`${local.url}/nodes/tip174-00000000000000001ebf88508a03865c`);
});

function send(transaction?: TronTransaction) {
  if (!transaction) throw new Error('nothing was built');
  const { signatures } = account.sign({ rawData: transaction.raw_data_hex });
  return tron.sendRawTransaction({ ...transaction, signature: signatures });
}

const pay = (amount: string, tokenAddress = ADDRESS_TRON) =>
  tron.buildTransferTxAsync({ from, to: RECEIVER, amount, tokenAddress, decimal: 6 });

it('pays TRX and tokens and finds the payments again', async () => {
  expect(await tron.getAccount(from)).toEqual({});
  payTron(local.state, from, 12_000_000, 2_000_000n);
  expect(await getTRC20TokenByAddress(TRON_DOLLAR)).toMatchObject({ symbol: 'USDT', decimal: 6 });
  await expect(getTRC20TokenByAddress(RECEIVER)).rejects.toThrow('token_not_found');
  const transfer = { contractAddress: TRON_DOLLAR, walletAddress: from, receiveAddress: RECEIVER };
  expect(await tron.estimateTransferEnergy({ ...transfer, amount: '2', decimal: 6 })).toBeGreaterThan(0);
  const refused = tron.estimateTransferEnergy({ ...transfer, amount: '2.000001', decimal: 6 });
  await expect(refused).rejects.toThrow('contract_validate_error');

  const trx = await pay('1.5');
  expect(trx?.raw_data.contract[0]?.parameter.value.amount).toBe(1_500_000);
  const { transaction } = await send(trx);
  await send(await pay('1.25', TRON_DOLLAR));
  const tokens = [TRON_DOLLAR, ADDRESS_TRON, '1002000', CONTRACT_WITH_DIGITS, ''];
  expect(await tron.getBalance(from, tokens)).toEqual(['750000', 7_935_000, 0, null, undefined]);

  const id = transaction?.txID ?? '';
  expect(await tron.getConfirmedTransaction(id)).toMatchObject({ ret: [{ contractRet: 'SUCCESS' }] });
  expect((await tron.getConfirmedTransaction('00')).ret).toBeUndefined();
  const query = { address: RECEIVER, start: 0, limit: 20, chainId: 195 };
  expect(await getTransactions({ ...query, contractAddress: ADDRESS_TRON })).toMatchObject([
    { txHash: id, direction: 'RECEIVE', counterparty: from, amount: '1500000', unit: 'trx', decimal: 6 },
  ]);
  expect(await getTransactions({ ...query, contractAddress: TRON_DOLLAR })).toMatchObject({
    fingerprint: undefined,
    txs: [{ counterparty: from, amount: '1250000', contractAddress: TRON_DOLLAR, decimal: 6 }],
  });
});

it('learns the energy of a transfer from a trial run where the node does not estimate', async () => {
  const answers: Record<string, object> = {
    '/wallet/estimateenergy': { result: { code: 'CONTRACT_VALIDATE_ERROR' } },
    '/wallet/triggerconstantcontract': { energy_used: 14_650 },
  };
  const node = await startServer(({ url }) => ({ body: answers[url] }));
  providerRegistry.trx.setProvider(node.url);
  const transfer = { contractAddress: TRON_DOLLAR, walletAddress: from, receiveAddress: RECEIVER };
  expect(await tron.estimateTransferEnergy({ ...transfer, amount: '1', decimal: 6 })).toBe(14_650);
  await node.stop();
});

it('takes the prices of the network, and the usual ones from a node that does not tell', async () => {
  expect(await tron.getResourcePrices()).toEqual({ bandwidth: 900, energy: 100 });
  const chainParameter = [{ key: 'getEnergyFee', value: -1 }, { key: 'getTransactionFee' }];
  const nodes = await Promise.all([
    startServer(() => ({ body: { chainParameter } })),
    startServer(() => ({ status: 404 })),
  ]);
  for (const node of nodes) {
    providerRegistry.trx.setProvider(node.url);
    expect(await tron.getResourcePrices()).toEqual({ bandwidth: 1000, energy: 100 });
    await node.stop();
  }
});

it('refuses what cannot be sent, as the node does', async () => {
  await expect(pay('0.0000001')).rejects.toThrow('invalid_amount');
  await expect(
    tron.buildTransferTxAsync({ from, to: from, amount: '1', tokenAddress: ADDRESS_TRON, decimal: 6 }),
  ).rejects.toThrow('duplicate_address');
  expect(await pay('1', 'no token')).toBeUndefined();
  expect([await tron.isEOA(TRON_DOLLAR), await tron.isEOA(RECEIVER)]).toEqual([false, true]);
  const toContract = { from, to: TRON_DOLLAR, amount: '1', tokenAddress: ADDRESS_TRON, decimal: 6 };
  expect(await send(await tron.buildTransferTxAsync(toContract))).toMatchObject({
    code: 'CONTRACT_VALIDATE_ERROR',
  });
  const { transaction, code, message } = await send(await pay('99'));
  expect([transaction, code]).toEqual([undefined, 'CONTRACT_VALIDATE_ERROR']);
  const text = Buffer.from(message ?? '', 'hex').toString();
  // The later of the known phrases counts.
  expect(tronErrorMessageFormat(text).message).toBe('contract_validate_error');
});

it('freezes for bandwidth or energy', async () => {
  const ownership = { ownerAddress: from, receiverAddress: RECEIVER, resource: 'ENERGY' as const };
  const built = await Promise.all([
    tron.buildFreezeBalanceTxAsync({ ...ownership, amount: 1_000_000 }),
    tron.buildUnfreezeBalanceTxAsync(ownership),
  ]);
  expect(built.map(({ raw_data }) => raw_data.contract[0])).toMatchObject([
    {
      type: 'FreezeBalanceContract',
      parameter: { value: { frozen_balance: 1_000_000, frozen_duration: 3 } },
    },
    { type: 'UnfreezeBalanceContract', parameter: { value: { resource: 'ENERGY' } } },
  ]);
  const { resource } = await tron.getAccountResources(from);
  expect(resource).toMatchObject({ balance: 7_935_000, totalBandwidthPoints: 600, totalEnergy: 0 });
});

test.each([
  [ADDRESS_TRON, AssetType.TRX],
  ['1002000', AssetType.TRC10],
  [TRON_DOLLAR, AssetType.TRC20],
  [CONTRACT_WITH_DIGITS, AssetType.TRC20],
  ['', undefined],
])('the kind of %s', (address, type) => {
  expect(getAssetType(address)).toBe(type);
});

test.each([
  [undefined, ''],
  ['Invalid AMOUNT provided', 'invalid_amount'],
  [new Error('Contract validate error: balance is not sufficient'), 'contract_validate_error'],
  [{ message: 'other' }, 'other'],
  [{ Error: 'No frozenBalance' }, 'no_frozenbalance'],
])('the failure %o', (failure, message) => {
  expect(tronErrorMessageFormat(failure).message).toBe(message);
});

test('pages of the explorer: offsets by record, both lists of TRX newest first, failures as empty', async () => {
  const time = 1_700_000_000_000;
  const answer = ({ url }: Received) => {
    const isInternal = url.startsWith('/api/internal');
    if (isInternal)
      return { body: { data: [{ hash: 'I', from: 'C', to: 'A', call_value: 5, timestamp: time }] } };
    if (url.startsWith('/api/transaction')) {
      const entry = { ownerAddress: 'A', toAddress: 'B', amount: 1, tokenId: '_' };
      const times = [time + 2000, time - 2000];
      return {
        body: { data: times.map((timestamp, index) => ({ ...entry, hash: `T${index}`, timestamp })) },
      };
    }
    return { status: 500 };
  };
  const node = await startServer(answer);
  providerRegistry.trx.setProvider(node.url);
  const query = { address: 'A', start: 2, limit: 2, chainId: 195 };
  const trx = (await getTransactions({ ...query, contractAddress: ADDRESS_TRON })) as TxRecord[];
  expect(trx.map(({ txHash, direction }) => [txHash, direction])).toEqual([
    ['T0', 'SEND'],
    ['I', 'RECEIVE'],
    ['T1', 'SEND'],
  ]);
  expect(await getTransactions({ ...query, contractAddress: '1002000' })).toEqual([]);
  expect(node.received.map(({ url }) => new URL(url, node.url).searchParams.get('start'))).toEqual([
    '4',
    '4',
    '4',
  ]);
  const page = { ...query, contractAddress: TRON_DOLLAR, fingerprint: 'F' };
  expect(await getTransactions(page)).toEqual({ fingerprint: undefined, txs: [] });
  expect(node.received.at(-1)?.url).toMatch(/^\/v1\/accounts\/A\/transactions\/trc20\?.*fingerprint=F/);
  await node.stop();
  expect(await tron.getBlockNumber()).toBeUndefined();
});

test.each([
  { bytesTakenFrom: 'the stake', points: { staked: 268, freeUsed: 600 }, fee: 0, activation: 1_000_000 },
  { bytesTakenFrom: 'the free points', points: { freeUsed: 332 }, fee: 0, activation: 1_100_000 },
  {
    bytesTakenFrom: 'the balance',
    points: { staked: 267, freeUsed: 333 },
    fee: 268 * 900,
    activation: 1_100_000,
  },
])('sends all, with the bytes from $bytesTakenFrom', async ({ points, fee, activation }) => {
  const price = (await tron.getResourcePrices()).bandwidth;
  for (const [to, expected] of [
    [RECEIVER, fee],
    [NEWCOMER, activation],
  ] as const) {
    const { accounts } = local.state.tron;
    accounts.delete(to);
    if (to === RECEIVER) payTron(local.state, to, 1);
    accounts.set(from, { balance: 5_000_000, dollars: 0n, bits: 0n, ...points });
    const { resource } = await tron.getAccountResources(from);
    const bytes = countTransferBytes(ADDRESS_TRON, resource.balance);
    expect(calcBandwidthFee(resource, { bytes, price, isActivating: to !== RECEIVER })).toBe(expected);
    const payAll = async (sun: number) => {
      const amount = (sun / 1e6).toFixed(6);
      return send(
        await tron.buildTransferTxAsync({ from, to, amount, tokenAddress: ADDRESS_TRON, decimal: 6 }),
      );
    };
    expect(await payAll(5_000_001 - expected)).toMatchObject({ code: expect.any(String) });
    expect(await payAll(5_000_000 - expected)).toMatchObject({ result: true });
    expect(accounts.get(from)?.balance).toBe(0);
  }
});
