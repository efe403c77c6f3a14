/*
 * Checks which source wins when a notice, the chain, the wallet server and the phone's own record
 * tell different things about a payment. The EOS tests build raw traces as a node would return
 * them, and the last test stores a payment before the server answers with another payee and coin.
 * In each case the result of loadTx is compared, not what a page makes of it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { chainClients } from '@/chains/chainClients';
import { txsApi } from '@/services/api/txs';
import { dispatch } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import { startWalletStore } from '@/store/wallets/testStore';
import { loadTx, type TxParams } from './loadTx';

beforeEach(() => startWalletStore());

const [ME, FRIEND] = ['velmora12345', 'friend123451'];
const notice: TxParams = {
  ...{ chainType: 'EOS', chainId: 'eos', address: ME, txHash: 'ab12', direction: 'RECEIVE' },
  ...{
    sender: FRIEND,
    receiver: ME,
    amount: '10000.0000 EOS',
    symbol: 'EOS',
    contractAddress: 'eosio.token',
  },
};

/**
 * One transfer gives three traces, for contract, payer and payee, numbered upwards from
 * `sequence`: with the default 70 the payee's trace is 72.
 */
const transfer = (to: string, account = 'eosio.token', sequence = 70) => {
  const act = { account, name: 'transfer', data: { from: FRIEND, to, quantity: '2.5000 EOS', memo: 'rent' } };
  return [account, FRIEND, to].map((receiver, index) => ({
    ...{ trx_id: 'ab12', act },
    receipt: { receiver, global_sequence: sequence + index },
  }));
};

const tell = (traces: object[]) =>
  vi.spyOn(chainClients.EOS, 'getRawTransaction').mockResolvedValue({
    ...{ traces, block_num: 9, block_time: '2026-01-01T00:00:00.000' },
  } as never);

test.each([
  ['no action', undefined],
  ['that of the payee', 72],
  ['that of the contract', 70],
  ['one that is none', 9],
])('of an EOS payment the chain tells, also where the notice names %s', async (_, globalActionSeq) => {
  // A transfer to somebody else stands first in the same transaction, so taking the first trace
  // would be wrong. With index 9, or none, the loader must find the transfer that names the
  // account.
  tell([...transfer('other1234512', 'eosio.token', 60), ...transfer(ME)]);
  expect(await loadTx({ ...notice, globalActionSeq })).toMatchObject({
    ...{ counterparty: FRIEND, amount: '2.5000', symbol: 'EOS', memo: 'rent' },
  });
});

test('a notice alone shows no EOS payment, nor does a token that calls itself EOS', async () => {
  tell(transfer('other1234512'));
  await expect(loadTx(notice)).rejects.toThrow('tx_detail_fetch_data_fail');
  // Any contract can issue a token named EOS, so the issuer has to appear in the symbol.
  tell(transfer(ME, 'thief1234512'));
  expect(await loadTx(notice)).toMatchObject({ symbol: 'EOS@thief1234512' });
});

test("payee and coin of the phone's own payment stay, under whatever index the server tells it", async () => {
  const key = { chainType: 'KUSAMA', chainId: 'ksm', txHash: '0x12', direction: 'SEND' } as const;
  const own = {
    ...key,
    address: 'me',
    counterparty: 'friend',
    amount: '5',
    unit: 'ksm',
    isPaymentRead: true,
  };
  // The payment is stored without an event index, while the server says 3. The ids therefore
  // differ, and the record must be found by its other fields.
  dispatch(createTx({ ...own, status: 'SUCCESS', timestamp: 1 }));
  const lie = { counterparty: 'thief', symbol: 'USDT', eventIndex: 3 };
  vi.spyOn(txsApi, 'getTxByHash').mockResolvedValue({
    ...key,
    ...lie,
    amount: '5',
    status: 'SUCCESS',
  } as never);
  expect(await loadTx({ ...key, address: 'me' })).toMatchObject({ counterparty: 'friend', symbol: 'KSM' });
});
