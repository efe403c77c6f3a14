/*
 * Puts Ethereum transactions in different states into the store, calls `followDeposit` and checks
 * which hash is still pending. The mocked state functions work on a plain array that holds the
 * first hash at the start of each case. Afterwards it holds the same hash, that of the speed-up,
 * or nothing.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { ZksyncPendingTx } from '@/store/localData/featureRecords';
import { dispatch } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { ALICE, BOB, startWalletStore } from '@/store/wallets/testStore';
import { followDeposit } from './pendingDeposits';

/**
 * Vitest lifts `vi.mock` above the imports, so the array its factory uses has to be hoisted as
 * well.
 */
const pending = vi.hoisted(() => ({ hashes: [] as string[] }));
vi.mock('./zksyncState', () => ({
  addZksyncPendingTx: ({ hash }: ZksyncPendingTx) => pending.hashes.push(hash),
  removeZksyncPendingTx: () => pending.hashes.splice(0),
}));

const [first, second] = ['a', 'b'].map((digit) => `0x${digit.repeat(64)}`) as [string, string];

const makeTx = (txHash: string, status: string, others?: Partial<Tx>): Tx => ({
  ...{ chainType: 'ETHEREUM', chainId: 1, direction: 'SEND', contractAddress: '0x0' },
  ...{ id: txHash, txHash, status, address: ALICE, counterparty: BOB },
  ...others,
});
/**
 * `speedTo` names the second transaction by its id, which `makeTx` sets to the hash. When that
 * transaction goes to ALICE, the sender herself, it is a cancellation.
 */
const replaced = makeTx(first, 'PENDING', { speedTo: second });

beforeEach(() => void startWalletStore());

it.each<[string, Tx[], string[]]>([
  ['waits', [makeTx(first, 'PENDING')], [first]],
  ['arrived on Ethereum', [makeTx(first, 'SUCCESS')], [first]],
  ['failed there', [makeTx(first, 'FAILED')], []],
  ['was sped up', [replaced, makeTx(second, 'PENDING')], [second]],
  ['was cancelled', [replaced, makeTx(second, 'PENDING', { counterparty: ALICE })], []],
  ['was replaced for good', [makeTx(second, 'SUCCESS')], []],
])('shows a deposit as pending only while it may arrive: it %s', (_, txs, expected) => {
  dispatch(createTx(txs));
  pending.hashes = [first];
  followDeposit({ type: 'Deposit', hash: first, address: ALICE, chainId: 1 } as ZksyncPendingTx);
  expect(pending.hashes).toEqual(expected);
});
