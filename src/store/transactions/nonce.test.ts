/*
 * Checks how the nonce helpers pick and change transactions in the store: which waiting sends
 * raise the next nonce, which are marked replaced once a rival is final, how speed-ups are linked
 * and cleared away, and when a rebroadcast pauses. The tests store records with createTx, call a
 * helper and read the outcome through selectors, because helpers that change a record dispatch the
 * change instead of returning it. Records come in two shapes, by chain id and address or by CAIP-2
 * id and wallet address.
 */
import { beforeEach, expect, test } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { dispatch } from '@/store/storeAccessor';
import type { Tx } from '@/store/transactions/txRecord';
import { selectAllTxs, selectTxById } from '@/store/transactions/txSelectors';
import { ALICE, BOB, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import {
  createSpeedupRelationship,
  deleteSpeedupRelatedTx,
  getNextContinuedNonce,
  getPendingTxWithSameNonce,
  isChainIdEqual,
  isInValidNonce,
  isNonceTaken,
  makeSameNonceTxAsReplaced,
  shouldSkipRetryThisTime,
  updateRetryCount,
  updateTxStatus,
} from './nonce';
import { createTx } from './transactions';

const CONTRACT = ADDRESS_ETH;
/**
 * The id of a stored record that brings neither an id nor a CAIP-2 id. It has to agree with
 * genTxId, which createSpeedupRelationship uses to find the replacement.
 */
const idOf = (txHash: string, chainId = 1) => `ETHEREUM-${chainId}-${txHash}-${CONTRACT}-SEND`;

const send = (txHash: string, fields: Partial<Tx> = {}): Tx => ({
  chainType: 'ETHEREUM',
  chainId: 1,
  address: ALICE,
  contractAddress: CONTRACT,
  direction: 'SEND',
  status: 'PENDING',
  txHash,
  ...fields,
});
/**
 * Names no chain id, so the search falls back to the network the wallet is on, here mainnet.
 */
const sender = { walletAddress: ALICE, chainType: 'ETHEREUM' } as const;
/**
 * Keyed by hash, so the records of one test need distinct hashes or they would hide each other.
 */
const statuses = () => Object.fromEntries(selectAllTxs().map(({ txHash, status }) => [txHash, status]));

beforeEach(() => {
  startWalletStore();
  // A search without a chain id goes by wallet id and finds nothing unless this wallet exists.
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
});

test("a new send's nonce follows the account's own waiting sends on the network that is meant", () => {
  expect(getNextContinuedNonce({ ...sender, nonce: 8 })).toBe(9);
  dispatch(
    createTx([
      send('seven', { nonce: 7 }),
      send('nine', { nonce: '9' }),
      send('superseded', { nonce: 12, speedTo: 'x' }),
      send('done', { nonce: 20, status: 'SUCCESS' }),
      send('incoming', { nonce: 30, direction: 'RECEIVE' }),
      send('without nonce'),
      send('on polygon', { nonce: 40, chainId: 137 }),
    ]),
  );
  // Only 7 and 9 count on mainnet: max(8, 7, 9) + 1 = 10. On Polygon 40 is waiting, which gives
  // 41.
  expect(getNextContinuedNonce({ ...sender, nonce: 8 })).toBe(10);
  expect(getNextContinuedNonce({ ...sender, nonce: 8, chainId: 137 })).toBe(41);

  const find = (nonce: number, chainId?: number) =>
    getPendingTxWithSameNonce({ ...sender, nonce, chainId })?.txHash;
  // Nonce 9 matches although it is stored as text, and 40 is found once its network is named.
  expect([find(9), find(12), find(20), find(30), find(40), find(40, 137)]).toEqual([
    'nine',
    undefined,
    undefined,
    undefined,
    undefined,
    'on polygon',
  ]);
});

test('once a send is final, only waiting sends of the same account, chain and nonce are replaced', () => {
  dispatch(
    createTx([
      send('final', { nonce: 5, status: 'SUCCESS' }),
      send('newest, without nonce', { timestamp: 99 }),
      send('waiting', { nonce: '5' }),
      send('unsubmitted', { nonce: 5, status: 'UNSUBMIT' }),
      send('failed before', { nonce: 5, status: 'FAILED' }),
      send('incoming', { nonce: 5, direction: 'RECEIVE' }),
      send('other nonce', { nonce: 6 }),
      send('other network', { nonce: 5, chainId: 137 }),
      send('other account', { nonce: 5, address: BOB }),
    ]),
  );
  const before = statuses();
  // The waiting and the unsubmitted send lose. The failed one keeps its status, since it is no
  // longer open.
  makeSameNonceTxAsReplaced(selectTxById(idOf('final')) as Tx);
  const replaced = { ...before, waiting: 'REPLACED', unsubmitted: 'REPLACED' };
  expect(statuses()).toEqual(replaced);

  // The winner need not be stored: its account, network, nonce and hash are read from the
  // argument.
  makeSameNonceTxAsReplaced(send('on polygon', { nonce: 5, chainId: 137 }));
  expect(statuses()).toEqual({ ...replaced, 'other network': 'REPLACED' });

  // Nonce 0 makes the helper return early, so even a matching waiting send stays as it is.
  dispatch(createTx(send('first ever', { nonce: 0 })));
  makeSameNonceTxAsReplaced(send('another', { nonce: 0 }));
  expect(statuses()['first ever']).toBe('PENDING');
});

test("the wallet server's rows name a CAIP-2 id and the sender in place of chain id and direction", () => {
  const row = (txHash: string, txFrom: string, caip2 = 'eip155:1'): Tx => ({
    ...{ txHash, txFrom, caip2, walletAddress: ALICE, nonce: 5, status: 'PENDING' },
  });
  dispatch(createTx([row('incoming', BOB), row('elsewhere', ALICE, 'eip155:137')]));
  expect(getPendingTxWithSameNonce({ ...sender, nonce: 5 })).toBeUndefined();
  // This row has neither chain type nor chain id: the type falls back to Ethereum and 137 is
  // decoded from the CAIP-2 id.
  makeSameNonceTxAsReplaced(row('final', ALICE, 'eip155:137'));
  expect(statuses()).toEqual({ incoming: 'PENDING', elsewhere: 'REPLACED' });
});

test('of a chain of speed-ups the final member stays alone, with its final fields', () => {
  dispatch(createTx(['a', 'b', 'c'].map((hash) => send(hash, { nonce: 1 }))));
  createSpeedupRelationship({ id: idOf('a') }, 'b');
  createSpeedupRelationship({ id: idOf('b') }, 'c', CONTRACT);
  // Without a record for the new hash neither side is linked, so c stays the end of the chain.
  createSpeedupRelationship({ id: idOf('c') }, 'never stored');
  expect(selectTxById(idOf('b'))).toMatchObject({ speedFrom: idOf('a'), speedTo: idOf('c') });
  expect(selectTxById(idOf('c'))?.speedTo).toBeUndefined();

  updateTxStatus({ id: idOf('b') }, 'SUCCESS');
  // From the middle member both directions are followed, to a and to c; its own links are cleared
  // last, as they lead to the others.
  deleteSpeedupRelatedTx({ id: idOf('b') });
  expect(selectAllTxs()).toHaveLength(1);
  expect(selectTxById(idOf('b'))).toMatchObject({
    status: 'SUCCESS',
    speedFrom: undefined,
    speedTo: undefined,
  });
});

test('a replacement that is stored by account is linked too, also when it cancels a token transfer', () => {
  const account = { caip2: 'eip155:1', walletAddress: ALICE };
  dispatch(createTx([send('a', { ...account, id: 'first', tokenAddress: BOB }), send('b', account)]));
  // The lookup by chain id fails, and so does the one with the replaced transfer's token address;
  // the key without a token finds b.
  createSpeedupRelationship({ id: 'first' }, 'b', CONTRACT);
  const id = `eip155:1:${ALICE}-b`;
  expect([selectTxById('first')?.speedTo, selectTxById(id)?.speedFrom]).toEqual([id, 'first']);
});

test('rebroadcasts pause twice as long after each counted one', () => {
  dispatch(createTx(send('a', { status: 'UNSUBMIT' })));
  const attempts: number[] = [];
  for (let height = 100; height <= 131; height++) {
    // Read afresh in each round, as the count changes in the store. After two attempts the pause
    // is 2 ** 2 - 2 = 2 blocks from the first, so 102 is skipped and 103 tried.
    if (shouldSkipRetryThisTime(selectTxById(idOf('a')) as Tx, height)) continue;
    attempts.push(height);
    updateRetryCount({ id: idOf('a') }, height);
  }
  expect(attempts).toEqual([100, 101, 103, 107, 115, 131]);
  // Without a height nothing is counted, so the count stays at 6.
  updateRetryCount({ id: idOf('a') });
  expect(selectTxById(idOf('a'))?.retryCount).toBe(6);
});

test('nonces and chain ids compare as numbers and texts', () => {
  // The arrow keeps map's index from arriving as the radix, which would make '7' at index 1
  // unreadable.
  expect([0, '7', undefined, null, '', 'x'].map((nonce) => isInValidNonce(nonce))).toEqual([
    false,
    false,
    true,
    true,
    true,
    true,
  ]);
  // Compared as texts, '9' would come after '10'. An account nonce equal to the transaction's
  // means it is still free.
  expect([isNonceTaken('9', 10), isNonceTaken(10, 10), isNonceTaken(undefined, 10)]).toEqual([
    true,
    false,
    false,
  ]);
  expect(isChainIdEqual(send('a'), '1')).toBe(true);
  expect(isChainIdEqual(send('a'), 137)).toBe(false);
  // Filecoin records match whatever chain id is asked for.
  expect(isChainIdEqual(send('a', { chainType: 'FILECOIN' }), 'any')).toBe(true);
});
