import { IDBFactory } from 'fake-indexeddb';
import { beforeEach, expect, test, vi } from 'vitest';
import { openDatabase } from './database';
import type { ObjectSchema } from './databaseTypes';

const schema: ObjectSchema[] = [
  {
    name: 'Note',
    primaryKey: 'id',
    properties: {
      id: { type: 'string' },
      title: { type: 'string' },
      chainId: { type: 'string', isOptional: true },
      time: { type: 'double', isOptional: true },
      isRead: { type: 'bool', isOptional: true, default: false },
      tags: { type: 'string', isList: true },
      place: { type: 'Place' },
    },
  },
  { name: 'Place', properties: { city: { type: 'string' } } },
  { name: 'Other', primaryKey: 'id', properties: { id: { type: 'string' } } },
];

const open = () => openDatabase({ schema, schemaVersion: 2 });
const empty = { chainId: null, time: null, isRead: false, tags: [], place: null };

beforeEach(() => {
  globalThis.indexedDB = new IDBFactory();
});

test('keeps rows in the form of their schema and in order over a restart', async () => {
  const database = await open();
  database.write(() => {
    database.create('Note', { id: 'b', title: 'second', chainId: 1, place: { city: 'Ulm' }, extra: true });
    database.create('Note', { id: 'a', title: 'first', time: 5 });
  });
  database.write(() => database.create('Note', { id: 'b', title: 'changed' }, 'modified'));
  database.close();
  expect(() => database.objects('Note')).toThrow('closed');

  const notes = (await open()).objects('Note');
  expect([...notes]).toEqual([
    { ...empty, id: 'b', title: 'changed', chainId: '1', place: { city: 'Ulm' } },
    { ...empty, id: 'a', title: 'first', time: 5 },
  ]);
});

test('a failing write leaves the database as it was', async () => {
  const database = await open();
  database.write(() => database.create('Note', { id: 'a', title: 'kept' }));
  const failing = [
    () => database.create('Note', { id: 'a', title: 'again' }),
    () => database.create('Note', { id: 'b' }),
    () => database.create('Note', { id: 'b', title: 'x', isRead: 'yes' }),
    () => database.create('Missing', { id: 'b' }),
  ];
  for (const fail of failing) {
    expect(() =>
      database.write(() => {
        database.deleteAll();
        database.create('Note', { id: 'c', title: 'lost' });
        database.create('Note', { id: 'a', title: 'new' });
        fail();
      }),
    ).toThrow();
  }
  expect(() => database.create('Note', { id: 'd', title: 'outside' })).toThrow('transaction');
  database.close();
  expect([...(await open()).objects('Note')]).toEqual([{ ...empty, id: 'a', title: 'kept' }]);
});

test('what the device has refused is stored with the next write, in its last form', async () => {
  const onError = vi.fn();
  const database = await openDatabase({ schema, schemaVersion: 2, onError });
  const write = (id: string, title: string) =>
    database.write(() => database.create('Note', { id, title }, 'modified'));
  const commit = vi.spyOn(IDBTransaction.prototype, 'commit').mockImplementation(function abort(
    this: IDBTransaction,
  ) {
    this.abort();
  });
  write('a', 'first');
  write('b', 'first');
  commit.mockRestore();
  await vi.waitFor(() => expect(onError).toHaveBeenCalledTimes(2));
  write('b', 'last');
  database.close();
  expect((await open()).objects<{ title: string }>('Note').map(({ title }) => title)).toEqual([
    'first',
    'last',
  ]);
});

test('what the device has refused is stored later even when nothing else is written', async () => {
  const onError = vi.fn();
  const database = await openDatabase({ schema, schemaVersion: 2, onError });
  vi.spyOn(IDBTransaction.prototype, 'commit').mockImplementationOnce(function abort(this: IDBTransaction) {
    this.abort();
  });
  database.write(() => database.create('Note', { id: 'a', title: 'kept' }));
  await vi.waitFor(async () => expect((await open()).objects('Note')).toHaveLength(1));
  expect(onError).toHaveBeenCalledOnce();
});

test('listeners hear of the rows once after registering and after each write that changes them', async () => {
  const database = await open();
  const titles = vi.fn();
  const turn = () => new Promise((resolve) => setTimeout(resolve));
  const write = (table: string, record: object) =>
    database.write(() => database.create(table, record, 'modified'));

  database
    .objects<{ title: string; time: number }>('Note')
    .sorted('time', true)
    .addListener((notes) => titles(notes.map(({ title }) => title)));
  expect(titles).not.toHaveBeenCalled();
  await turn();
  write('Note', { id: 'a', title: 'old', time: 1 });
  await turn();
  write('Note', { id: 'b', title: 'new', time: 2 });
  await turn();
  write('Note', { id: 'b', title: 'new' });
  write('Other', { id: 'x' });
  await turn();
  expect(titles.mock.calls).toEqual([[[]], [['old']], [['new', 'old']]]);

  database.close();
  const reopened = await open();
  reopened.adoptListeners(database);
  await turn();
  expect(titles).toHaveBeenCalledTimes(4);
  reopened.removeAllListeners();
  reopened.write(() => reopened.deleteAll());
  await turn();
  expect(titles).toHaveBeenCalledTimes(4);
});
