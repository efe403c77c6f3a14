import { expect, test } from 'vitest';
import type { Tx } from '@/store/transactions/txRecord';
import { ALICE, startWalletStore } from '@/store/wallets/testStore';
import { isTxCancelAble, isTxSpeedAble } from './rules';
import { now, pending } from './testPending';

test.each<[string, Partial<Tx>, number, [boolean, boolean]]>([
  ['waits for two minutes', {}, 7, [true, true]],
  ['has waited less', { timestamp: now() - 60 }, 7, [false, false]],
  ['waits for an earlier one', {}, 6, [false, false]],
  ['goes to oneself', { counterparty: ALICE }, 7, [true, false]],
  ['was sped up before', { speedTo: 'new' }, 7, [true, false]],
  ['is a Filecoin message', { chainType: 'FILECOIN' }, 7, [true, false]],
  ['was signed elsewhere', { rawSignParams: null }, 7, [false, false]],
  ['is in a block', { status: 'CONFIRMING' }, 7, [false, false]],
  ['is of another chain', { chainType: 'BITCOIN' }, 7, [false, false]],
])('a transaction that %s', (_, fields, accountNonce, able) => {
  startWalletStore();
  const tx = pending(fields);
  expect([isTxSpeedAble(tx, accountNonce), isTxCancelAble(tx, accountNonce)]).toEqual(able);
});
