/*
 * Checks how pages of server history merge into the stored transactions, and how a status lookup
 * writes back what a chain answers. The insertTxs tests store what the app already knows, insert a
 * page that may contradict it, and compare the records left over. The updateTxStatus tests give
 * faked chain clients an answer and compare the returned value and the stored record. Heights are
 * passed in as plain numbers, so the depths are fixed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { dispatch } from '@/store/storeAccessor';
import { createTx, updateTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectAllTxs, selectTxById } from '@/store/transactions/txSelectors';
import { ALICE, BOB, bitcoin, eos, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { verifyServerTxStatus } from '@/wallet/trackers/evmTracker';
import { insertTxs, updateTxStatus } from './history';

/**
 * The lookups in history.ts are built from these clients while it is being imported, so they must
 * exist before the imports run; vi.hoisted sees to that. Chains left out are undefined, which does
 * no harm until a test looks one up.
 */
const clients = vi.hoisted(() => {
  const client = () => ({ getRawTransaction: vi.fn(), getTxByHash: vi.fn(), getBlock: vi.fn() });
  return {
    BITCOIN: client(),
    EOS: client(),
    COSMOS: client(),
    NERVOS: client(),
    KUSAMA: client(),
    TRON: { getConfirmedTransaction: vi.fn() },
  };
});
vi.mock('@/chains/chainClients', () => ({ chainClients: clients }));
vi.mock('@/wallet/trackers/evmTracker', () => ({ verifyServerTxStatus: vi.fn() }));

const stored = () => selectAllTxs().map(({ txHash, status }) => `${txHash} ${status}`);

beforeEach(() => {
  startWalletStore();
  vi.resetAllMocks();
});

test('what the trackers know of an Ethereum send stays; a send unknown to them is checked at the node', () => {
  const send = (txHash: string, fields: Partial<Tx> = {}): Tx => ({
    txHash,
    address: ALICE,
    contractAddress: ADDRESS_ETH,
    direction: 'SEND',
    status: 'SUCCESS',
    latestBlockNumber: 100,
    ...fields,
  });
  // The rawTx marks a payment signed by the app: its counterparty, amount and nonce win over the
  // server's, while the fee, which it lacks, is taken over.
  const signed = { counterparty: ALICE, amount: '1', nonce: 4, rawTx: '0x1', rawSignParams: { to: ALICE } };
  const own = { chainType: 'ETHEREUM', chainId: 1 } as const;
  // The record "from history" has a final status but neither nonce nor receipt, so it is deleted
  // and written anew, which is why its memo is gone below.
  dispatch(
    createTx([
      send('pending', { ...own, ...signed, status: 'PENDING' }),
      send('from history', { ...own, status: 'SUCCESS', memo: 'old' }),
    ]),
  );
  const lie = { counterparty: BOB, amount: '9', nonce: 1, rawTx: '0x2', rawSignParams: { to: BOB } };
  const page = [
    send('pending', { fee: '7', ...lie, ext: JSON.stringify({ ...lie, id: 'other' }) }),
    send('from history', { status: 'FAILED' }),
    send('elsewhere'),
    send('told late', { latestBlockNumber: 99 }),
    send('incoming', { direction: 'RECEIVE' }),
  ];
  // Latest block 112 less the server's 100 is a lag of 12, still recent enough to verify
  // "elsewhere"; "told late" lags by 13 and is stored without a check. Sends with a stored record
  // and incoming transfers aren't verified.
  insertTxs(page, 'ETHEREUM', mainnet, ALICE, 112);

  const idOf = (txHash: string) => `ETHEREUM-1-${txHash}-${ADDRESS_ETH}-SEND`;
  expect(selectTxById(idOf('pending'))).toMatchObject({ ...signed, status: 'PENDING', fee: '7' });
  expect(selectTxById(idOf('from history'))).toMatchObject({ status: 'FAILED' });
  expect(selectTxById(idOf('from history'))?.memo).toBeUndefined();
  expect(selectAllTxs()).toHaveLength(5);
  expect(vi.mocked(verifyServerTxStatus).mock.calls.map(([, id]) => id)).toEqual([idOf('elsewhere')]);

  insertTxs([], 'ETHEREUM', mainnet, ALICE);
  expect(selectAllTxs()).toHaveLength(5);
});

test.each(['ETHEREUM', 'FILECOIN'] as const)(
  'the server changes nothing about how a payment on %s has ended by its receipt',
  (chainType) => {
    // The two chains get here by different ways: an Ethereum send drops the server's status
    // because the record with a receipt is kept, Filecoin checks for the receipt directly. The
    // memo still comes through.
    const payment: Tx = { chainType, chainId: 1, txHash: '0x1', direction: 'SEND', contractAddress: BOB };
    dispatch(createTx({ ...payment, status: 'SUCCESS', hasReceipt: true }));
    insertTxs([{ ...payment, status: 'FAILED', memo: 'told' }], chainType, mainnet, ALICE);
    expect(selectAllTxs()).toEqual([expect.objectContaining({ status: 'SUCCESS', memo: 'told' })]);
  },
);

const sent: Partial<Tx> = { rawTx: '0x', nonce: 1, status: 'PENDING' };
const transferData = `0xa9059cbb${'0'.repeat(128)}`;

// In the expected rows "-" stands for the record with the plain id, a number for the event index
// in another id. An own record claims the send with its counterparty, in any letter case, and its
// amount; a rawTx of null still counts as own, since finishTx clears it to null. A plain transfer
// is matched by counterparty alone, so Alice 6 takes the send of 5. The call to Shop matches
// nobody and takes the first send, while Carol, without call data, takes none.
test.each<[string, Partial<Tx> | undefined, string[]]>([
  ['nothing yet', undefined, ['- Alice 5', '2 Bob 5', '3 Bob 7', '4 Bob 7']],
  ["the server's record of one", { eventIndex: 2 }, ['1 Alice 5', '- Bob 5', '3 Bob 7', '4 Bob 7']],
  [
    "the app's own payment",
    { ...sent, counterparty: 'BOB', amount: '7' },
    ['1 Alice 5', '2 Bob 5', '- BOB 7', '4 Bob 7'],
  ],
  [
    "the app's own payment, by now final",
    { ...sent, rawTx: null, status: 'SUCCESS', counterparty: 'Bob', amount: '7' },
    ['1 Alice 5', '2 Bob 5', '- Bob 7', '4 Bob 7'],
  ],
  [
    'a transfer of which the token has kept a part',
    { ...sent, counterparty: 'Alice', amount: '6', data: transferData },
    ['- Alice 6', '2 Bob 5', '3 Bob 7', '4 Bob 7'],
  ],
  [
    'a call of a contract that has paid them',
    { ...sent, counterparty: 'Shop', amount: '0', data: '0x12345678' },
    ['- Shop 0', '2 Bob 5', '3 Bob 7', '4 Bob 7'],
  ],
  [
    'a payment that the server does not tell of yet',
    { ...sent, counterparty: 'Carol', amount: '7' },
    ['- Carol 7', '1 Alice 5', '2 Bob 5', '3 Bob 7', '4 Bob 7'],
  ],
])('several sends of a token in one transaction all show; stored is %s', (_, stored, expected) => {
  const token = { txHash: 'batch', address: ALICE, contractAddress: BOB, direction: 'SEND' } as const;
  const send = (eventIndex: number, counterparty: string, amount: string): Tx => ({
    ...{ ...token, eventIndex, counterparty, amount, status: 'SUCCESS' },
  });
  if (stored) dispatch(createTx({ ...token, chainType: 'ETHEREUM', chainId: 1, ...stored }));

  const pages = [[send(1, 'Alice', '5'), send(2, 'Bob', '5')], [send(3, 'Bob', '7')], [send(4, 'Bob', '7')]];
  // The pages come one by one, then again, then as a single page: repeating or regrouping them
  // must neither add rows nor move the plain id to another send.
  for (const page of [...pages, ...pages, pages.flat()]) insertTxs(page, 'ETHEREUM', mainnet, ALICE);
  const rows = selectAllTxs().map(({ id, counterparty, amount }) => {
    const index = id === `ETHEREUM-1-batch-${BOB}-SEND` ? '-' : id?.split('-')[3];
    return `${index} ${counterparty} ${amount}`;
  });
  expect(rows.sort()).toEqual([...expected].sort());
});

test('Bitcoin history waits for depth, and local EOS records give way to those of the server', () => {
  const tx = (txHash: string, blockNumber: number, fields: Partial<Tx> = {}): Tx => ({
    txHash,
    blockNumber,
    status: 'SUCCESS',
    ...fields,
  });
  const many = Array(6).fill({});
  // At block 100, a depth of 100 - 93 = 7 is final and 100 - 94 = 6 isn't yet; a block of -1
  // counts as unconfirmed.
  insertTxs(
    [tx('deep', 93), tx('shallow', 94), tx('none', -1, { vin: many, vout: many })],
    'BITCOIN',
    bitcoin,
    '1Alice',
    100,
  );
  expect(stored()).toEqual(['deep SUCCESS', 'shallow CONFIRMING', 'none CONFIRMING']);
  expect(selectAllTxs()[2]).toMatchObject({
    address: '1Alice',
    counterparty: 'Coinbase',
    vin: null,
    vout: null,
  });

  const eosTx = { address: 'alice', contractAddress: 'EOS@eosio.token', direction: 'SEND' } as const;
  // The local record has action number -1, so its id differs from the server's; without the
  // deletion at the end of insertTxs the payment would be listed twice.
  dispatch(
    createTx({
      ...eosTx,
      chainType: 'EOS',
      chainId: eos.chainId,
      txHash: 'e',
      status: 'PENDING',
      actionNumber: -1,
    }),
  );
  insertTxs([tx('e', 5, { ...eosTx, actionNumber: 2 })], 'EOS', eos, 'alice', 9);
  expect(stored().filter((text) => text.startsWith('e '))).toEqual(['e SUCCESS']);
});

test.each([
  ['ETHEREUM', { nonce: 1 }, {}],
  ['TRON', {}, {}],
  ['KUSAMA', {}, { eventIndex: 2 }],
  ['COSMOS', { rowId: -1 }, { rowId: 8 }],
  ['EOS', { actionNumber: -1 }, { actionNumber: 2 }],
] as const)('whom the phone has paid on %s, and how much, no history changes', (chainType, sent, told) => {
  const key = { txHash: 't', address: 'me', contractAddress: 'coin', direction: 'SEND' } as const;
  const own = { counterparty: 'friend', amount: '1', symbol: 'COIN', isPaymentRead: true };
  // Without a rawTx, pickSigned doesn't apply on Ethereum, so withOwnPayment has to keep these
  // values. On EOS and COSMOS they must reach the record with the server's id before the local one
  // is deleted.
  dispatch(createTx({ ...key, ...own, ...sent, chainType, chainId: 1, status: 'SUCCESS', hasReceipt: true }));
  const answer = { ...key, ...told, counterparty: 'thief', amount: '5', symbol: 'GEM', status: 'SUCCESS' };
  for (const _ of ['once', 'again']) {
    insertTxs([answer], chainType, mainnet, 'me', 9);
    expect(selectAllTxs()).toEqual([expect.objectContaining({ ...own, ...told })]);
  }
});

type Answer = (latestBlock: number) => unknown;

// EOS needs a depth above its limit: 314 is still confirming, at height 1000 - 314 = 686, and 315
// is final. Bitcoin is final on reaching its 6. A refused Cosmos transaction also answers true, as
// its fate is settled.
test.each<[string, Tx['chainType'], Answer, boolean | number | undefined, string]>([
  ['no answer', 'BITCOIN', () => null, undefined, 'PENDING -1'],
  ['in the pool', 'BITCOIN', () => ({ hash: 't' }), false, 'PENDING -1'],
  ['5 confirmations', 'BITCOIN', () => ({ confirmations: 5 }), 5, 'CONFIRMING -1'],
  ['6 confirmations', 'BITCOIN', () => ({ confirmations: 6 }), true, 'SUCCESS -1'],
  ['block 314 below', 'EOS', (latest) => ({ blockNumber: latest - 314 }), 314, 'CONFIRMING 686'],
  ['block 315 below', 'EOS', (latest) => ({ blockNumber: latest - 315 }), true, 'SUCCESS 685'],
  ['block not reached', 'COSMOS', () => ({ height: '1001', code: 0 }), false, 'PENDING -1'],
  ['executed', 'COSMOS', () => ({ height: '1000', code: 0 }), true, 'SUCCESS 1000'],
  ['in a block but refused', 'COSMOS', () => ({ height: '1000', code: 5 }), true, 'FAILED 1000'],
  ['not confirmed', 'TRON', () => ({}), false, 'PENDING -1'],
  ['executed', 'TRON', () => ({ ret: [{ contractRet: 'SUCCESS' }] }), true, 'SUCCESS 0'],
  ['reverted', 'TRON', () => ({ ret: [{ contractRet: 'REVERT' }] }), false, 'FAILED 0'],
  ['final on the server', 'KUSAMA', () => ({ status: 'SUCCESS' }), true, 'SUCCESS -1'],
  ['open on the server', 'KUSAMA', () => ({ status: 'CONFIRMING' }), false, 'CONFIRMING -1'],
  ['unknown on the server', 'KUSAMA', () => ({ status: 'done' }), undefined, 'PENDING -1'],
])('a transaction %s (%s)', async (_, chainType, answer, result, status) => {
  for (const client of Object.values(clients)) {
    for (const ask of Object.values(client)) ask.mockImplementation(async () => answer(1000));
  }
  const tx: Tx = { id: 't', txHash: 't', chainType, status: 'PENDING', blockNumber: -1 };
  dispatch(createTx(tx));
  expect(await updateTxStatus(tx, 1000)).toBe(result);
  expect(`${selectTxById('t')?.status} ${selectTxById('t')?.blockNumber}`).toBe(status);
});

test('a status changes the status alone, however long its chain took to answer', async () => {
  const tx: Tx = { id: 't', txHash: 't', chainType: 'BITCOIN', status: 'PENDING' };
  dispatch(createTx(tx));
  // The memo is written while the lookup waits. It survives because the lookup stores just the id
  // and the status, not the record it was given.
  clients.BITCOIN.getRawTransaction.mockImplementation(async () => {
    dispatch(updateTx({ id: 't', memo: 'written meanwhile' }));
    return { confirmations: 9, valid: false };
  });
  await updateTxStatus(tx);
  expect(selectTxById('t')).toMatchObject({ memo: 'written meanwhile', status: 'SUCCESS' });

  // For an Omni token, valid: false keeps even a deep transaction from being stored as a success:
  // the 9 confirmations are returned and the status stays.
  dispatch(createTx({ ...tx, id: 'omni', contractAddress: 'omni_31' }));
  expect(await updateTxStatus({ ...tx, id: 'omni', contractAddress: 'omni_31' })).toBe(9);
  expect(selectTxById('omni')?.status).toBe('PENDING');
  await expect(updateTxStatus({ ...tx, chainType: 'ETHEREUM' })).rejects.toThrow('chainType not matched');
});
