import { expect, test } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { type HistoryTx, TxDirection } from '@/store/transactions/historyTx';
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
  ['the replacement', '0xnew', [replacement]],
  ['the old payment, though it was sped up', '0xOLD', [old]],
])(
  'a final record takes the place of its own, and once a node has its receipt, of all that wanted its nonce: %s',
  (_case, txHash, superseded) => {
    const told = make(txHash, { status: 'SUCCESS', txFrom: '0xME' });
    const records = [old, replacement, other];
    expect(mergeRecords(records, [told])).toEqual({ superseded, records: [told], claims: [told] });
    const proven = { ...told, hasReceipt: true };
    expect(mergeRecords(records, [proven])).toMatchObject({
      superseded: [old, replacement],
      records: [proven],
    });
  },
);

test('a record that still waits keeps what can speed it up, and leaves its replacement alone', () => {
  const told = make('0xold', { status: 'PENDING', rawTx: null, memo: 'rent' });
  expect(mergeRecords([old, replacement], [told])).toEqual({
    superseded: [old],
    records: [{ ...told, rawTx: 'raw 0xold', speedTo: 'new' }],
    claims: [],
  });
});

const signed = {
  address: '0xMe',
  chainType: 'ETHEREUM' as const,
  chainId: 1,
  rawSignParams: { to: '0xShop' },
  speedTo: undefined,
};

test.each([
  ['address', '0xMyOther'],
  ['walletAddress', '0xMyOther'],
  ['txFrom', '0xMyOther'],
  ['nonce', 8],
  ['chainType', 'FILECOIN'],
  ['chainId', 137],
  ['caip2', 'eip155:137'],
  ['rawTx', 'raw other'],
  ['rawSignParams', { to: '0xThief' }],
  ['speedTo', 'other'],
])('no answer changes what the app has signed: %s', (field, lie) => {
  const own = local('0xold', signed);
  const told = make('0xOLD', { status: 'CONFIRMING', memo: 'rent', [field]: lie });
  const { isLocal: _, ...kept } = own;
  const expected = { ...kept, status: 'CONFIRMING', memo: 'rent' };
  expect(mergeRecords([own], [told]).records).toEqual([expected]);
  // By now the record is a listed one, and still the app's own.
  expect(mergeRecords([expected], [told]).records).toEqual([expected]);
});

test.each<[string, Partial<HistoryTx>]>([
  ['PENDING', {}],
  ['SUCCESS', {}],
  ['SUCCESS', { hasReceipt: true }],
  ['SUCCESS', { isLocal: undefined, rawTx: undefined, status: 'SUCCESS' }],
])('whom the phone has paid, and what, no answer changes: %s, %o', (status, fields) => {
  const pay = (payee: string, value: string, logoUrl = '') => ({
    ...{ txTo: payee, target: payee, counterparty: payee, value, amount: value, contractAddress: '0x0' },
    tokenFlow: [{ counterparty: payee, direction: TxDirection.OUT, value, token: '0x0' }],
    tokenInfo: [{ address: '0x0', symbol: `${value} ETH`, tokenType: '' as const, logoUrl, tokenIdList: [] }],
  });
  const told = make('0x1', { ...pay('0xThief', '5', 'ether.png'), status, memo: 'rent' });
  const merge = (isPaymentRead: boolean) =>
    mergeRecords([local('0x1', { ...pay('0xFriend', '1'), ...fields, isPaymentRead })], [told]).records[0];
  expect(merge(true)).toMatchObject({
    ...pay('0xFriend', '1', 'ether.png'),
    memo: 'rent',
    isPaymentRead: true,
  });
  // Of a call the service knows what it has moved.
  expect(merge(false)).toMatchObject(pay('0xThief', '5', 'ether.png'));
});

test.each([
  ['a token', '0x700b6A60ce7EaaEA56F065753d8dcB9653dbAD35', 'ETHER_GAS_USED'],
  ['the coin', ADDRESS_ETH, 'SEND'],
])("what the coin's history calls a mere fee: a payment of %s", (_, contractAddress, txType) => {
  const own = { ...local('0x1', { txType: 'SEND', isPaymentRead: true }), contractAddress };
  const told = make('0x1', { txType: 'ETHER_GAS_USED', status: 'SUCCESS' });
  expect(mergeRecords([own], [told]).records[0]?.txType).toBe(txType);
});

const receipt = { hasReceipt: true, blockNumber: 9, rawTx: null };

test.each<[string, Partial<HistoryTx>, string, string | undefined]>([
  ['a receipt', { status: 'SUCCESS', ...receipt }, 'FAILED', 'SUCCESS'],
  ['a receipt', { status: 'SUCCESS', ...receipt }, 'PENDING', 'SUCCESS'],
  ['a receipt', { status: 'FAILED', ...receipt }, 'SUCCESS', 'FAILED'],
  ['no receipt', { status: 'REPLACED' }, 'SUCCESS', 'SUCCESS'],
  ['no receipt, and waits', { status: 'PENDING' }, 'SUCCESS', 'SUCCESS'],
  ['no receipt, and waits', { status: 'PENDING' }, 'FAILED', undefined],
])('of a payment with %s (%o) the service says %s', (_, fields, told, expected) => {
  const { superseded, records } = mergeRecords([local('0x1', fields)], [make('0x1', { status: told })]);
  expect(records.map(({ status }) => status)).toEqual(expected ? [expected] : []);
  expect(superseded).toHaveLength(expected ? 1 : 0);
});

test('a payment with a receipt stays beside another one that is said to have taken its nonce', () => {
  const told = make('0x2', { status: 'SUCCESS', hasReceipt: true });
  expect(mergeRecords([local('0x1', { status: 'SUCCESS', ...receipt })], [told]).superseded).toEqual([]);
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
