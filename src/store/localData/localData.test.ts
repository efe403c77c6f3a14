import { beforeEach, expect, test, vi } from 'vitest';
import { captureException } from '@/base/errorReporter';
import { getRealm } from '@/store/database/realm';
import { openFreshRealm } from '@/store/database/testRealm';
import { clearDbLocalData, getLocalData, makeLocalData, makeSyncRedux, upsertDbLocalData } from './localData';
import { startLocalDataStore } from './testStore';

vi.mock('@/base/errorReporter', () => ({ addBreadcrumb: vi.fn(), captureException: vi.fn() }));

interface Settings {
  tips: string[];
  level?: number;
}

const declare = () => makeLocalData<Settings>({ key: 'settings', default: { tips: [] } });

beforeEach(async () => {
  await openFreshRealm();
  startLocalDataStore();
});

test('a value reaches the row and its mirror, and both answer the default without one', () => {
  const record = declare();
  const state = makeSyncRedux(record);
  expect([record.get(), state.get(), record.getOrigin()]).toEqual([{ tips: [] }, { tips: [] }, null]);

  expect(state.set({ tips: ['a'] })).toBe(true);
  expect(state.set((current) => ({ ...current, level: 1 }))).toBe(true);
  const before = state.get();
  state.immerSet((draft) => {
    draft.tips.push('b');
  });
  expect(before).toEqual({ tips: ['a'], level: 1 });
  expect([record.get(), state.get()]).toEqual(Array(2).fill({ tips: ['a', 'b'], level: 1 }));

  expect(state.set()).toBe(true);
  expect(record.getOrigin()).toEqual({ tips: [] });
  expect(state.remove()).toBe(true);
  expect([record.getOrigin(), state.get()]).toEqual([null, { tips: [] }]);
});

test('a value that the database refuses does not reach the mirror', () => {
  const state = makeSyncRedux(declare());
  state.set({ tips: ['a'] });
  const write = vi.spyOn(getRealm(), 'write').mockImplementation(() => {
    throw new Error('disk full');
  });
  expect([state.set({ tips: ['b'] }), state.remove()]).toEqual([false, false]);
  expect(state.get()).toEqual({ tips: ['a'] });
  write.mockRestore();
});

test('a row that cannot be read is reported and leaves the others alone', () => {
  const record = declare();
  upsertDbLocalData({ key: 'settings', data: '{"tips":' });
  upsertDbLocalData({ key: 'isDev', data: 'true' });
  expect(getLocalData()).toEqual([true, { isDev: true }]);
  expect([record.get(), record.getOrigin()]).toEqual([{ tips: [] }, null]);
  expect(captureException).toHaveBeenCalled();
  upsertDbLocalData({ key: 'settings', data: 'null' });
  const empty = { localData: { settings: null } };
  expect([record.get(), makeSyncRedux(record).get(empty)]).toEqual(Array(2).fill({ tips: [] }));
  clearDbLocalData();
  expect(getLocalData()).toEqual([true, {}]);
});

test.each([
  ['"text"', { tips: [] }],
  ['[]', { tips: [] }],
])('a value of another kind counts as not set: %s', (data, expected) => {
  upsertDbLocalData({ key: 'settings', data });
  const localData = getLocalData()[1] ?? {};
  const [record, state] = [declare(), makeSyncRedux(declare())];
  expect([record.get(), state.get({ localData })]).toEqual([expected, expected]);
});

test('a list loses its empty entries, and stays the same list', () => {
  const state = makeSyncRedux(makeLocalData<object[]>({ key: 'sites', default: [] }));
  const mirror = { localData: { sites: [null, { id: 1 }] } };
  expect(state.get(mirror)).toEqual([{ id: 1 }]);
  expect(state.get(mirror)).toBe(state.get(mirror));
});

test('a default is computed when it is first needed', () => {
  const compute = vi.fn(() => ['computed']);
  const record = makeLocalData({
    key: 'late',
    get default() {
      return compute();
    },
  });
  expect(compute).not.toHaveBeenCalled();
  expect(record.get()).toBe(record.get());
  expect(compute).toHaveBeenCalledOnce();
});
