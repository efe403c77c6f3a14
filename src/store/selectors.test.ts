/*
 * Checks when the memoised selectors run again and when they return the remembered result. The
 * tests share one mutable state: beforeEach rebuilds it with 200 wallets of one token each, change
 * replaces its db slice, and storeAccessor hands it to selectors that are called without a state.
 * Reruns are seen by counting calls of a mock or by comparing results by identity.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import type { Session } from '@/store/session';
import { orm } from './orm';
import { newSelector, newSessionSelector } from './selectors';
import type { RootState } from './state';
import { storeAccessor } from './storeAccessor';

// Vitest hoists this call above the imports, so the orm is built from these bare models; the
// factory therefore defines everything it needs inside itself.
vi.mock('@/store/models/models', () => {
  const model = { defaults: () => ({}), reducers: {} };
  const names = ['Chain', 'Wallet', 'AssetToken', 'Tx', 'Contact', 'AllowancePending'];
  return { models: Object.fromEntries(names.map((name) => [name, model])) };
});

let state: RootState;

const change = (run: (session: Session) => void) => {
  const session = orm.session(state.db);
  run(session);
  state = { ...state, db: session.state };
};

beforeEach(() => {
  // Selectors recognise a state argument by its db and localData keys, so localData must be
  // present even though it is empty.
  state = {
    db: orm.getEmptyState(),
    localData: {},
    wallet: { currentWalletId: 'w1' },
  } as unknown as RootState;
  // The function reads the variable at each call, so it also returns states that are assigned
  // later.
  storeAccessor.getState = () => state;
  change(({ Wallet, AssetToken }) => {
    for (let id = 0; id < 200; id++) {
      Wallet.create({ id: `w${id}`, address: `${id}` } as WalletRecord);
      AssetToken.create({ id: `t${id}`, walletId: `w${id}`, balance: '0' } as AssetTokenRecord);
    }
  });
});

test('session selectors recompute only for the rows that they have read', () => {
  const compute = vi.fn(({ AssetToken }: Session, walletId: string) =>
    AssetToken.where('walletId', walletId)
      .toRefArray()
      .map(({ balance }) => balance),
  );
  const selectBalances = newSessionSelector(compute);
  const ids = state.db.Wallet.items;
  const selectAll = () => ids.map((id) => selectBalances(id));

  const first = selectAll();
  expect(selectAll().every((balances, index) => balances === first[index])).toBe(true);
  expect(compute).toHaveBeenCalledTimes(200);

  // The Chain row is unrelated to the selector and must cause no rerun; only the token of w7 does,
  // which makes 201 calls.
  change(({ AssetToken, Chain }) => {
    Chain.create({ id: 'EOS' });
    AssetToken.withId('t7')?.update({ balance: '5' });
  });
  expect(selectAll().filter((balances, index) => balances !== first[index])).toEqual([['5']]);
  expect(compute).toHaveBeenCalledTimes(201);

  // No row that was read for w8 changes here, yet its list grows, so the lookup by walletId itself
  // has to be followed.
  change(({ AssetToken }) =>
    AssetToken.create({ id: 'new', walletId: 'w8', balance: '1' } as AssetTokenRecord),
  );
  expect(selectBalances('w8')).toEqual(['0', '1']);
});

test('a missing row is followed too', () => {
  const selectName = newSessionSelector(({ Wallet }, id: string) => Wallet.withId(id)?.ref.name ?? null);
  const selectIds = newSessionSelector(({ Wallet }) =>
    Wallet.all()
      .toRefArray()
      .map(({ id }) => id),
  );
  // Remembers the null for "x" first, so that creating the row must invalidate a result that found
  // nothing.
  expect([selectName('x'), selectIds().length]).toEqual([null, 200]);
  change(({ Wallet }) => Wallet.create({ id: 'x', name: 'X' } as WalletRecord));
  expect([selectName('x'), selectIds().length]).toEqual(['X', 201]);
});

test('selectors take each other as inputs, with or without the state before the arguments', () => {
  const selectCurrentId = newSelector(
    ({ wallet }: RootState) => wallet,
    (wallet) => wallet.currentWalletId,
  );
  const selectWalletById = newSessionSelector(({ Wallet }, id: string) => Wallet.withId(id)?.ref ?? null);
  // Here id is the result of selectCurrentId, not an argument of the caller.
  const selectCurrent = newSessionSelector(
    selectCurrentId,
    ({ Wallet }, id) => (id && Wallet.withId(id)?.ref) || null,
  );
  const compute = vi.fn((wallet: WalletRecord | null, id: string | null, label: string) => ({
    label: `${label}${wallet?.address}`,
    isCurrent: wallet?.id === id,
  }));
  const selectLabel = newSelector(
    selectWalletById,
    selectCurrentId,
    (_state: RootState, _id: string, label: string) => label,
    compute,
  );

  expect(selectCurrent()?.address).toBe('1');
  expect(selectLabel('w1', '#')).toEqual({ label: '#1', isCurrent: true });
  // Identity shows that both ways of calling share one remembered result.
  expect(selectLabel(state, 'w1', '#')).toBe(selectLabel('w1', '#'));
  expect(selectLabel('w2', '#')).toEqual({ label: '#2', isCurrent: false });

  // The new state object makes the inputs run again, but they return the same values, so the count
  // stays at two: one for w1 and one for w2.
  state = { ...state, identity: { ...state.identity } };
  selectLabel('w1', '#');
  expect(compute).toHaveBeenCalledTimes(2);
});
