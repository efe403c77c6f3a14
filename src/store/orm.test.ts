/*
 * Pins down how sessions over the `db` state create, change, find and store rows, using the real
 * reducer and serializer with only the defaults mocked. Most tests build a state with `makeDb`,
 * change it through a session or `dbReducer`, then compare the old and new states. Identity checks
 * with `toBe` matter as much as values, since persistence compares slices by reference to decide
 * what to write.
 */
import { expect, test, vi } from 'vitest';
import { dbReducer } from '@/store/models/models';
import type { AssetTokenRecord } from '@/store/models/types';
import type { DbState } from '@/store/tables';
import { orm } from './orm';
import { serializeDb } from './persistence/serialize';

// Vitest hoists this above the imports, so `orm` already gets these defaults when it loads. Only
// Wallet has any, which lets other rows be compared with exactly what was passed in.
vi.mock('@/store/models/defaults', () => {
  const none = () => ({});
  const Wallet = () => ({ avatar: 1, permissions: [] });
  return {
    defaults: { Chain: none, Wallet, AssetToken: none, Tx: none, Contact: none, AllowancePending: none },
  };
});

const token = (id: number, wallet: number) =>
  ({ id: `t${id}`, walletId: `w${wallet}`, symbol: 'A', balance: '0' }) as AssetTokenRecord;

const toText = (db: DbState) => [...serializeDb(db)].join('');

/**
 * Tokens go round ten wallets by `id % 10`, so 20 rows give w3 the tokens t3 and t13.
 */
const makeDb = (rows: number): DbState => {
  const session = orm.session(orm.getEmptyState());
  for (let id = 0; id < rows; id++) {
    session.AssetToken.create(token(id, id % 10));
    session.Tx.create({ id: `x${id}`, txHash: `${id}` });
  }
  return session.state;
};

test('a table keeps its layout, its order and its defaults', () => {
  const session = orm.session(orm.getEmptyState());
  session.Wallet.create({ id: 'a', address: '1', avatar: undefined });
  session.Wallet.create({ id: 'b', address: '2', avatar: 3 });
  session.Wallet.create({ id: 'c', address: '3' });
  session.Wallet.withId('a')?.delete();
  session.Wallet.upsert({ id: 'b', name: 'B' });
  session.Wallet.upsert({ id: 'a', address: '4' });
  const { Wallet } = session.state;
  // Row a was deleted and made again, so it moves to the end, has address 4 and takes the default
  // avatar. Row b existed, so its upsert only adds the name and avatar 3 stays.
  expect(JSON.parse(JSON.stringify(Wallet))).toEqual({
    items: ['b', 'c', 'a'],
    itemsById: {
      a: { id: 'a', address: '4', avatar: 1, permissions: [] },
      b: { id: 'b', address: '2', avatar: 3, permissions: [], name: 'B' },
      c: { id: 'c', address: '3', avatar: 1, permissions: [] },
    },
    meta: {},
  });
});

test('a change shares all rows and tables but its own and leaves the old state as it was', () => {
  const before = makeDb(1000);
  const { itemsById } = before.Tx;
  const after = dbReducer(before, { type: 'UPDATE_TX', payload: { id: 'x500', memo: 'hi' } });
  expect(after.AssetToken).toBe(before.AssetToken);
  expect(after.Tx.items).toBe(before.Tx.items);
  const changed = before.Tx.items.filter((id) => after.Tx.itemsById[id] !== itemsById[id]);
  expect(changed).toEqual(['x500']);
  expect(itemsById.x500).toEqual({ id: 'x500', txHash: '500' });
  expect(after.Tx.itemsById.x500).toEqual({ id: 'x500', txHash: '500', memo: 'hi' });

  // Repeating the same memo must return the very same state. `toString` is there because a plain
  // object inherits that name, so a careless handler lookup would find a function.
  for (const type of ['UPDATE_TX', 'UNKNOWN', 'toString']) {
    expect(dbReducer(after, { type, payload: { id: 'x500', memo: 'hi' } })).toBe(after);
  }
});

test('an index finds the same rows as a walk through the table, whatever has changed', () => {
  let db = makeDb(60);
  const steps: ((session: ReturnType<typeof orm.session>) => void)[] = [
    ({ AssetToken }) => AssetToken.withId('t3')?.update({ balance: '9' }),
    ({ AssetToken }) => AssetToken.withId('t3')?.update({ walletId: 'w4' }),
    ({ AssetToken }) => AssetToken.create(token(60, 3)),
    ({ AssetToken }) => AssetToken.where('walletId', 'w4').delete(),
    ({ AssetToken }) => AssetToken.create(token(4, 4)),
    ({ Wallet }) => Wallet.create({ id: 'w3' }).assetTokens.delete(),
  ];
  for (const step of steps) {
    const session = orm.session(db);
    const check = ({ AssetToken }: typeof session) => {
      for (const walletId of ['w3', 'w4', 'w5']) {
        expect(AssetToken.where('walletId', walletId).toRefArray()).toEqual(
          AssetToken.all()
            .filter((row) => row.walletId === walletId)
            .toRefArray(),
        );
      }
    };
    // Asking before the step lets an index exist when rows change. The later checks cover the same
    // session, then a new one on its state.
    check(session);
    step(session);
    check(session);
    db = session.state;
    check(orm.session(db));
    expect(JSON.parse(toText(db))).toEqual(JSON.parse(JSON.stringify(db)));
  }
  // The fourth step emptied w4, including the moved t3, so only the t4 created afterwards is left.
  expect(orm.session(db).AssetToken.where('walletId', 'w4').toRefArray()).toEqual([token(4, 4)]);
});

test('an index of the old state that is built while a session changes rows stays with the old state', () => {
  const db = makeDb(20);
  const session = orm.session(db);
  session.AssetToken.withId('t3')?.update({ walletId: 'new' });
  const idsOf = ({ AssetToken }: typeof session, walletId: string) =>
    AssetToken.where('walletId', walletId)
      .toRefArray()
      .map(({ id }) => id);
  // This lookup must come after the update but before the loop, so that the old state is first
  // asked while the session holds a changed t3.
  expect(idsOf(orm.session(db), 'w3')).toEqual(['t3', 't13']);
  for (const changed of [session, orm.session(session.state)]) {
    expect([idsOf(changed, 'w3'), idsOf(changed, 'new')]).toEqual([['t13'], ['t3']]);
  }
});

test('a session can go on after its state was taken', () => {
  const session = orm.session(makeDb(3));
  session.Tx.withId('x1')?.update({ memo: 'one' });
  const first = session.state;
  session.Tx.withId('x1')?.update({ memo: 'two' });
  session.Tx.create({ id: 'x9', txHash: '9' });
  expect(first.Tx.items).toHaveLength(3);
  expect(first.Tx.itemsById.x1?.memo).toBe('one');
  expect(session.state.Tx.itemsById.x1?.memo).toBe('two');
});

test('a mutable session writes into its state', () => {
  const db = orm.getEmptyState();
  const session = orm.mutableSession(db);
  session.Chain.create({ id: 'EOS' });
  session.Chain.create({ id: 'TRON' });
  expect(db.Chain.items).toEqual(['EOS', 'TRON']);
  // Empty states share one `EMPTY_TABLE`, so a mutable session must replace the table in its own
  // state rather than push into the shared one.
  expect(orm.getEmptyState().Chain.items).toEqual([]);
});

test('the stored text holds what the state holds, older tables too, but no exchange pairs', () => {
  const pairs = { items: ['p'], itemsById: { p: { id: 'p' } }, meta: {} };
  const db = { ...makeDb(3), Notification: pairs } as DbState;
  const text = toText({ ...db, ExchangePair: pairs } as DbState);
  expect(JSON.parse(text)).toEqual(JSON.parse(JSON.stringify(db)));
});

test('a number that JSON cannot hold is stored as text', () => {
  const session = orm.session(makeDb(1));
  // `JSON.stringify` throws on a bigint. The second upsert meets a row that already holds one, and
  // 8 must replace 7.
  for (const nonce of [7n, 8n]) session.Tx.upsert({ id: 'x0', rawSignParams: { nonce } });
  expect(JSON.parse(toText(session.state)).Tx.itemsById.x0.rawSignParams).toEqual({ nonce: '8' });
});
