/*
 * Pins down how stored transactions are selected, sorted, timed out and pruned, and how list
 * filters turn into a query. Most tests fill a fresh store with records that differ in one
 * respect, run a selector or a maintenance function, and compare the hashes or statuses that
 * remain. Hashes therefore serve as readable labels. Two record shapes live side by side, the
 * older by chain id, address and contract, the newer by CAIP-2 id and wallet address, and the
 * selectors differ in which of them they return.
 */
import { beforeEach, expect, test } from 'vitest';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import type { Tx } from '@/store/transactions/txRecord';
import {
  selectAllTxs,
  selectPendingTxsByAccount,
  selectTxById,
  selectTxsByAccount,
  selectTxsByAssetToken,
  selectTxsByNetwork,
  selectTxsByToken,
  selectTxsByWalletId,
} from '@/store/transactions/txSelectors';
import { ALICE, BOB, eos, mainnet, polygon, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet, updateWallet } from '@/store/wallets/walletActions';
import * as transactions from './transactions';

const { createTx } = transactions;

/**
 * Whole seconds, the unit of the records' timestamps.
 */
const now = () => Math.round(Date.now() / 1000);
const DAY = 24 * 3600;
const hashes = (txs: Tx[]) => txs.map(({ txHash }) => txHash);

/**
 * The wallet's id becomes chain type and address, such as ETHEREUM- followed by the address, and
 * the tests rely on that form.
 */
const addWallet = (network: NetworkRecord, address: string) =>
  dispatch(createWallet({ wallet: { chainType: network.chainType, address }, network }));

/**
 * A record of the older shape; a test turns it into one with both shapes by adding caip2 and
 * walletAddress.
 */
const send = (fields: Partial<Tx>): Tx => ({
  chainType: 'ETHEREUM',
  chainId: 1,
  address: ALICE,
  contractAddress: '0x0000000000000000000000000000000000000000',
  direction: 'SEND',
  txHash: '0x',
  ...fields,
});

beforeEach(() => {
  startWalletStore();
});

test("a wallet's transactions are those of its address on its current network, newest first", () => {
  addWallet(mainnet, ALICE);
  const walletId = `ETHEREUM-${ALICE}`;
  dispatch(
    createTx([
      send({ txHash: 'old form', timestamp: 1, chainId: '1' }),
      send({ txHash: 'lower case', timestamp: 3, address: ALICE.toLowerCase() }),
      { txHash: 'new form', timestamp: 2, caip2: 'eip155:1', walletAddress: ALICE.toLowerCase() },
      send({ txHash: 'both forms', timestamp: 4, caip2: 'eip155:1', walletAddress: ALICE }),
      send({ txHash: 'other network', chainId: 137 }),
      send({ txHash: 'other network, both forms', caip2: 'eip155:137', walletAddress: ALICE }),
      send({ txHash: 'other address', address: BOB }),
      send({ txHash: 'other chain type', chainType: 'BITCOINCASH' }),
    ]),
  );
  // Address case and a chain id given as text make no difference. The timestamps 4, 3, 2, 1 set
  // the order.
  expect(hashes(selectTxsByWalletId(walletId))).toEqual(['both forms', 'lower case', 'new form', 'old form']);
  expect(selectTxsByWalletId('ETHEREUM-nobody')).toEqual([]);

  dispatch(updateWallet({ id: walletId, networkConfig: { currentId: 'polygon' } }));
  // The record with both forms still has chain id 1 from the helper, yet it belongs to Polygon:
  // its CAIP-2 id decides. Neither record has a timestamp, so the hashes are sorted before they
  // are compared.
  expect(hashes(selectTxsByWalletId(walletId)).sort()).toEqual([
    'other network',
    'other network, both forms',
  ]);
});

test('token and account selectors keep tokens, coins and networks apart', () => {
  addWallet(mainnet, ALICE);
  const token = {
    chainType: 'ETHEREUM',
    walletAddress: ALICE,
    address: USDC,
    symbol: 'USDC',
    decimal: 6,
  } as const;
  dispatch(createAssetToken({ ...token, chainId: 1 }));
  const onMainnet = { caip2: 'eip155:1', walletAddress: ALICE };
  dispatch(
    createTx([
      send({ txHash: 'token', contractAddress: USDC.toLowerCase(), chainId: '1' }),
      send({ txHash: 'token elsewhere', contractAddress: USDC, chainId: 137 }),
      send({ txHash: 'coin' }),
      { ...onMainnet, txHash: 'new token', tokenAddress: USDC.toLowerCase(), status: 'PENDING' },
      { ...onMainnet, txHash: 'new coin', status: 'SUCCESS', timestamp: 1 },
      { ...onMainnet, txHash: 'open coin', status: 'TIMEOUT', tokenAddress: undefined },
      { ...onMainnet, txHash: 'new coin elsewhere', caip2: 'eip155:137' },
    ]),
  );
  const account = { address: ALICE };
  // Selecting by the stored token's id yields the older shape alone; the newer record of the same
  // token is found by selectTxsByToken below.
  expect(hashes(selectTxsByAssetToken(`ETHEREUM-1-${ALICE}-${USDC}`))).toEqual(['token']);
  expect(hashes(selectTxsByToken(token, mainnet))).toEqual(['new token']);
  // Rows with a token address are left out of the coin's history, and an explicit undefined counts
  // as none.
  expect(hashes(selectTxsByAccount(account, mainnet))).toEqual(['new coin', 'open coin']);
  // A timed-out transaction still counts as open.
  expect(hashes(selectPendingTxsByAccount(account, mainnet))).toEqual(['open coin']);
  // The older record with chain id 137 is not among the results, as it has no CAIP-2 id.
  expect(hashes(selectTxsByNetwork(polygon))).toEqual(['new coin elsewhere']);
});

// No block, or -1, is not final. With the chain's height unknown, a transaction in a block counts
// as final. Six blocks on top (94 of 100) are too few, seven (93) are enough.
test.each([
  [undefined, 100, false],
  [-1, 100, false],
  [90, undefined, true],
  [94, 100, false],
  [93, 100, true],
])('a Bitcoin transaction in block %s with the chain at %s is final: %s', (block, latest, isFinal) => {
  expect(transactions.checkTxIsConfirmed(block, latest, 'BITCOIN')).toBe(isFinal);
});

test('only transactions that have waited too long for a block time out, as the store knows them now', () => {
  // By default five seconds past fourteen days, just beyond Bitcoin's limit. The fresh one is a
  // minute short of it, which leaves the test time to run.
  const tx = (txHash: string, fields: Partial<Tx>): Tx => ({
    id: txHash,
    txHash,
    chainType: 'BITCOIN',
    status: 'PENDING',
    blockNumber: -1,
    timestamp: now() - 14 * DAY - 5,
    ...fields,
  });
  const txs = [
    tx('late', {}),
    tx('fresh', { timestamp: now() - 14 * DAY + 60 }),
    tx('mined', { blockNumber: 5 }),
    tx('final', { status: 'SUCCESS' }),
    tx('settled since', {}),
  ];
  dispatch(createTx(txs));
  // The copy in txs still says PENDING, so this shows that the stored status decides.
  dispatch(transactions.updateTx({ id: 'settled since', status: 'FAILED' }));
  // The record that was never stored must not come into being through the update; the list below
  // has no sixth entry.
  transactions.makePendingTxsTimeout([...txs, tx('deleted since', {})], 'BITCOIN');
  expect(
    selectAllTxs()
      .map(({ txHash, status }) => `${txHash}: ${status}`)
      .sort(),
  ).toEqual(['final: SUCCESS', 'fresh: PENDING', 'late: TIMEOUT', 'mined: PENDING', 'settled since: FAILED']);
  // Under Bitcoin's limit this stored record stayed pending; with TRON as the chain type it times
  // out.
  transactions.makePendingTxsTimeout([{ ...tx('fresh', {}) }], 'TRON');
  expect(selectTxById('fresh')?.status).toBe('TIMEOUT');
});

test('pruning keeps open transactions, recent timeouts and the newest others', () => {
  addWallet(mainnet, ALICE);
  addWallet(eos, 'alice');
  // A higher index means an older record, so index 0 is the newest. The chain type goes into the
  // hash when it is given, which keeps the EOS hashes apart.
  const history = (count: number, fields: Partial<Tx>) =>
    Array.from({ length: count }, (_, index) =>
      send({
        txHash: `${fields.chainType ?? ''}${index}`,
        status: 'SUCCESS',
        timestamp: now() - 100 - index,
        ...fields,
      }),
    );
  const eosTx = { chainType: 'EOS', chainId: eos.chainId, address: 'alice' } as const;
  dispatch(
    createTx([
      ...history(60, {}),
      ...[1, 2, 3].map((index) => send({ txHash: `open${index}`, status: 'PENDING', timestamp: now() })),
      ...history(3, eosTx),
      send({ ...eosTx, txHash: 'open', status: 'PENDING' }),
      send({ ...eosTx, txHash: 'timeout', status: 'TIMEOUT', timestamp: now() - 9 * DAY }),
      send({ ...eosTx, txHash: 'old timeout', status: 'TIMEOUT', timestamp: now() - 11 * DAY }),
    ]),
  );
  transactions.deleteTxsByWalletIds([`ETHEREUM-${ALICE}`, 'EOS-alice']);
  const left = hashes(selectTxsByWalletId(`ETHEREUM-${ALICE}`));
  // The three open ones count towards the 50, which leaves room for 47 finished ones, 0 to 46. The
  // selector puts the newest first, so the last is the oldest kept.
  expect([left.length, left.at(-1)]).toEqual([50, '46']);
  // On EOS even the three finished ones go. A timeout of nine days stays, one of eleven does not.
  expect(hashes(selectTxsByWalletId('EOS-alice')).sort()).toEqual(['open', 'timeout']);
});

test("pruning leaves the payments on the user's own networks, whose history nobody else keeps", () => {
  const own = { ...mainnet, id: 'own', chainId: 1337, caip2: 'eip155:1337', isSystem: false };
  // Starts the store again with the custom network, in place of the one that beforeEach made.
  startWalletStore([own]);
  addWallet(own, ALICE);
  const txs = Array.from({ length: 60 }, (_, index) =>
    send({ txHash: `${index}`, chainId: 1337, status: 'SUCCESS' }),
  );
  dispatch(createTx(txs));
  transactions.deleteTxsByWalletIds([`ETHEREUM-${ALICE}`]);
  // All 60 stay, although a wallet on mainnet would be cut to 50.
  expect(selectAllTxs()).toHaveLength(60);
});

test('sends follow their nonces, everything else its time', () => {
  const txs = [
    send({ txHash: 'nonce 5', nonce: 5, timestamp: 10 }),
    send({ txHash: 'nonce 6', nonce: '6', timestamp: 8 }),
    send({ txHash: 'receive', direction: 'RECEIVE', nonce: 99, timestamp: 9 }),
    send({ txHash: 'nonce 0', nonce: 0, timestamp: 11 }),
  ];
  // By time alone the order would be nonce 0, nonce 5, receive, nonce 6. The sends 5 and 6 swap
  // places so that the higher nonce comes first, while the receive keeps its place and its nonce
  // 99 is ignored. Nonce 0 stays where its time puts it.
  const order = ['nonce 0', 'nonce 6', 'receive', 'nonce 5'];
  expect(hashes(transactions.getSortedTxs(txs))).toEqual(order);
  // The reversed input shows that the result does not depend on the order of arrival.
  expect(hashes(transactions.getSortedTxs(txs.reverse()))).toEqual(order);
});

test('large inputs and outputs are dropped from the stored record alone', () => {
  const tx = {
    id: 'big',
    txHash: 'big',
    chainType: 'BITCOIN',
    vin: Array(6).fill(0),
    vout: Array(5).fill(0),
  } as const;
  dispatch(createTx([tx as Tx, { id: 'small', txHash: 'small', vin: [0], vout: [0] }]));
  // Both records are passed in. The one with 6 inputs and 5 outputs loses the two lists, which
  // become null, and keeps its other fields; the one with a single entry in each is left as it
  // was.
  transactions.makeLagerUTXOTxSmallers(selectAllTxs());
  expect(selectTxById('big')).toMatchObject({ txHash: 'big', vin: null, vout: null });
  expect(selectTxById('small')?.vin).toEqual([0]);
});

test('filters become the query of a month, types and one status', () => {
  const none = { txTypes: [], toAddresses: [], txState: [] };
  // Empty lists and a missing date leave no keys in the query.
  expect(transactions.getArbListQuery({ selectBiz: none })).toEqual({});
  // Months count from 0, so the date is 14 February: the range runs from the first second of that
  // month to the last one before 1 March, in local time. Of the two states the first is sent.
  expect(
    transactions.getArbListQuery({
      selectDate: new Date(2023, 1, 14),
      selectBiz: { ...none, txTypes: ['SWAP'], txState: ['SUCCESS', 'FAILED'] },
    }),
  ).toEqual({
    tsStart: new Date(2023, 1, 1).getTime() / 1000,
    tsEnd: new Date(2023, 2, 1).getTime() / 1000 - 1,
    txTypes: ['SWAP'],
    status: 'SUCCESS',
  });
});
