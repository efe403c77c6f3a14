/*
 * Exercises fetching, storing, pruning and selecting notifications against the database that
 * openRealm opens, with the HTTP client, the wallets and the error reporter replaced. A test sets
 * the service's answer in the shared server object, calls notificationCenter or a thunk, and reads
 * the result back through the selectors. These find the rows because the store accessor is wired
 * to build its state from the database. The database and the server object are reset before each
 * test.
 */
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import type { NewNotification } from '@/services/notifications/records';
import {
  selectAlertNotifications,
  selectAllNotifications,
  selectNotificationsByDisplayGroup,
  selectStickyNotifications,
  selectUnreadNotifications,
} from '@/services/notifications/selectors';
import { openRealm, tryRealm } from '@/store/database/realm';
import { NOTIFICATIONS_TABLE_NAME } from '@/store/database/schemas';
import type { WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import { createNotification, notificationCenter, readNotification } from './notifications';

/**
 * Vitest lifts vi.mock calls above the imports, so the state that their factories use has to be
 * lifted with vi.hoisted as well.
 */
const server = vi.hoisted(() => ({
  wallets: [] as Partial<WalletRecord>[],
  queries: [] as unknown[],
  answer: (async () => []) as () => Promise<unknown[]>,
}));

vi.mock('@/store/wallets/walletSelectors', () => ({ selectAllWallets: () => server.wallets }));
vi.mock('@/base/errorReporter', () => ({ addBreadcrumb: () => {}, captureException: () => {} }));
vi.mock('@/services/http/hosts', () => ({ getRailsHost: () => 'rails' }));
vi.mock('@/services/http/client', () => ({
  jsonrpc: {
    // The query is the first element of the third argument. It is recorded before the answer is
    // made, so a request that fails is counted too.
    get: (_host: string, _method: string, [query]: unknown[]) => {
      server.queries.push(query);
      return server.answer();
    },
  },
}));

/**
 * The callback's result is the second element of what tryRealm returns; without a result the list
 * is empty.
 */
const readRows = () => tryRealm((database) => database.objects(NOTIFICATIONS_TABLE_NAME))[1] ?? [];

beforeAll(async () => {
  await openRealm();
  // The rows are read again at each call, so a selector sees a write without any action that syncs
  // the store.
  storeAccessor.getState = () =>
    ({ db: {}, localData: {}, notification: { notifications: readRows() } }) as unknown as RootState;
  // A thunk runs at once and gets dispatch alone, so its write is done when dispatch returns.
  storeAccessor.dispatch = ((thunk: (dispatch: unknown) => void) =>
    thunk(storeAccessor.dispatch)) as typeof storeAccessor.dispatch;
});

beforeEach(() => {
  // A row left by an earlier test would move the start of a fetch; with an empty table a fetch
  // starts at the wallet's creation, here 100.
  tryRealm((database) => database.write(() => database.deleteAll()));
  server.wallets = [{ createdAt: 100 }];
  server.queries.length = 0;
  server.answer = async () => [];
});

/**
 * Sets no displayGroup, so the category decides: 'transfer' counts as wallet, the 'marketing' of
 * the next helper as system.
 */
const notice = (id: number, timestamp: number, fields: Partial<NewNotification> = {}): NewNotification => ({
  id,
  timestamp,
  category: 'transfer',
  ...fields,
});
const system = (id: number, timestamp: number, fields: Partial<NewNotification> = {}) =>
  notice(id, timestamp, { category: 'marketing', displayGroup: 'system', ...fields });

const store = (records: NewNotification[]) => storeAccessor.dispatch(createNotification(records));
const idsOf = (rows: { id: string }[]) => rows.map(({ id }) => id);

describe('a fetch', () => {
  it('starts each group at its own newest notification', async () => {
    store([notice(1, 500, { displayGroup: 'wallet' }), system(2, 900)]);
    await notificationCenter.updateNotifications('wallet');
    await notificationCenter.updateNotifications('system');
    await notificationCenter.updateNotifications();
    // The request without a group serves both, so it starts at the older of the two newest rows:
    // min(500, 900) = 500.
    expect(server.queries).toEqual([
      { displayGroup: 'wallet', timeRange: [500] },
      { displayGroup: 'system', timeRange: [900] },
      { displayGroup: 'all', timeRange: [500] },
    ]);
  });

  it('keeps read marks and brings nothing back that was pruned', async () => {
    store([notice(1, 500, { displayGroup: 'wallet' }), system(2, 900)]);
    storeAccessor.dispatch(readNotification('2', true));
    server.answer = async () => [system(2, 900), system(3, 800), notice(4, 800)];
    await notificationCenter.updateNotifications();
    // The system group starts at 900, so 3 at 800 is dropped, while 4 at 800 passes the wallet
    // start of 500. By time that leaves 900, 800, 500.
    expect(idsOf(selectAllNotifications())).toEqual(['2', '4', '1']);
    expect(selectNotificationsByDisplayGroup('system')[0]).toMatchObject({ isRead: true, isOpen: true });
  });

  it('completes what the service leaves out and skips what the table refuses', async () => {
    server.answer = async () => [
      notice(1, 200, { category: 'transfer_approve', contractAddress: '0xc', amount: 5, link: 'velmora' }),
      { ...system(2, 300), displayGroup: undefined },
      notice(3, 400, { eventIndex: 'none' }),
    ];
    // Record 3 is refused because of its eventIndex; the error is caught for that record alone, so
    // 1 and 2 are stored.
    await notificationCenter.updateNotifications();
    expect(server.queries).toEqual([{ displayGroup: 'all', timeRange: [100] }]);
    expect(idsOf(selectNotificationsByDisplayGroup('system'))).toEqual(['2']);
    // The link has become the url. The item has no metaInfo, so a copy of the whole item takes its
    // place, and amount 5 is read back as text.
    expect(selectNotificationsByDisplayGroup('wallet')).toMatchObject([
      { id: '1', url: 'velmora', isRead: false, metaInfo: { contractAddress: '0xc', amount: '5' } },
    ]);
  });

  it('is not sent without a wallet or while one of the same group runs, and may follow a failed one', async () => {
    server.wallets = [];
    await expect(notificationCenter.updateNotifications()).resolves.toEqual([]);
    expect(server.queries).toEqual([]);

    server.wallets = [{ createdAt: 100 }];
    server.answer = async () => {
      throw new Error('down');
    };
    // The call marks its group as running before its first await, so the next call finds the mark
    // although this one is still pending.
    const first = notificationCenter.updateNotifications('system');
    await expect(notificationCenter.updateNotifications('system')).resolves.toEqual([]);
    await expect(first).rejects.toThrow('down');
    expect(server.queries).toHaveLength(1);
    // The failure has cleared the mark, so this call reaches the service and fails there itself.
    await expect(notificationCenter.updateNotifications('system')).rejects.toThrow('down');
  });
});

it('prunes read notifications beyond the newest fifty of a group', async () => {
  const many = Array.from({ length: 60 }, (_, index) => index + 1);
  store(many.map((id) => notice(id, id, { displayGroup: 'wallet', isRead: true })));
  store(many.map((id) => system(id + 100, id)));
  await notificationCenter.deleteNotifications();
  // Newest first, the wallet rows run from 60 down to 1. The first fifty end at 11, and the read
  // rows 10 to 1 behind them are deleted.
  expect(idsOf(selectNotificationsByDisplayGroup('wallet')).at(-1)).toBe('11');
  // These rows are unread, so the ten beyond the fiftieth stay as well.
  expect(selectUnreadNotifications('system')).toHaveLength(60);
});

it('shows alerts and sticky notes only inside their window', () => {
  // Faking Date is enough, since the window check reads nothing but Date.now(). 1,000,000 ms is
  // second 1000 in terms of the ranges.
  vi.useFakeTimers({ now: 1_000_000, toFake: ['Date'] });
  store([
    system(1, 1, { type: 'announcement', timeRange: [900, 1010] }),
    system(2, 2, { type: 'activity', timeRange: [1005, 2000] }),
    system(3, 3, { type: 'stickyNote', timeRange: null, isRead: true }),
    system(4, 4, { type: 'activity', isRead: true }),
  ]);
  const rows = readRows();
  const state = { ...storeAccessor.getState(), notification: { notifications: rows } } as RootState;
  // At second 1000 the range of 1 is open and that of 2 has not begun; 4 is left out because it is
  // read. Being read does not hide the sticky note 3, which has no range.
  expect(idsOf(selectAlertNotifications(state))).toEqual(['1']);
  expect(idsOf(selectStickyNotifications(state))).toEqual(['3']);
  // At second 1020 the first range is over and the second open. The state is the same object as
  // before, so the new result shows that the lists follow the clock too.
  vi.setSystemTime(1_020_000);
  expect(idsOf(selectAlertNotifications(state))).toEqual(['2']);
  vi.useRealTimers();
});
