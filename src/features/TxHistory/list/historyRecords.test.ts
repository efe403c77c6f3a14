import { expect, test } from 'vitest';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { mergeRecords, toListedTx } from './historyRecords';
import { groupByMonth } from './historyRows';

const make = (txHash: string, fields: Partial<HistoryTx> = {}): HistoryTx => ({
  txHash,
  caip2: 'eip155:1',
  walletAddress: '0xMe',
  tokenAddress: null,
  txFrom: '0xMe',
  nonce: 7,
  ...fields,
});

const local = (txHash: string, fields?: Partial<HistoryTx>) =>
  make(txHash, { status: 'PENDING', isLocal: true, rawTx: `raw ${txHash}`, ...fields });

const old = local('0xold', { speedTo: 'new' });
const replacement = local('0xnew', { speedFrom: 'old' });
const other = local('0xother', { nonce: 8 });

test.each([
  ['the replacement', '0xnew'],
  ['the old payment, though it was sped up', '0xOLD'],
])('a final record takes the place of all that wanted its nonce: %s', (_case, txHash) => {
  const told = make(txHash, { status: 'SUCCESS', txFrom: '0xME' });
  expect(mergeRecords([old, replacement, other], [told])).toEqual({
    superseded: [old, replacement],
    records: [told],
  });
});

test('a record that still waits keeps what can speed it up, and leaves its replacement alone', () => {
  const told = make('0xold', { status: 'PENDING', rawTx: null, memo: 'rent' });
  expect(mergeRecords([old, replacement], [told])).toEqual({
    superseded: [old],
    records: [{ ...told, rawTx: 'raw 0xold', speedTo: 'new' }],
  });
});

test('months follow each other, and what two pages bring stands once', () => {
  const at = (txHash: string, dateStr: string) => ({ ...toListedTx(make(txHash)), dateStr });
  const txs = [at('0x3', '2024-03'), at('0x2', '2024-02'), at('0x3', '2024-03'), at('0x1', '2024-02')];
  expect(groupByMonth(txs).map((row) => (row.type === 'tx' ? row.tx.txHash : row.key))).toEqual([
    '2024-03',
    '0x3',
    '2024-02',
    '0x2',
    '0x1',
  ]);
});
