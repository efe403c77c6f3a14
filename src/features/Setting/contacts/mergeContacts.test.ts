import { expect, it } from 'vitest';
import type { ContactRecord } from '@/store/models/types';
import { mergeContacts } from './mergeContacts';

const contact = (id: string, timestamp: number, name = ''): ContactRecord => ({
  id,
  chainType: 'ETHEREUM',
  address: id,
  name,
  description: '',
  timestamp,
});

const keysOf = (contacts: ContactRecord[]) =>
  contacts.map(({ id, timestamp, name }) => `${id}${timestamp}${name}`).join(' ');

const a1 = contact('a', 1);
const a2 = contact('a', 2);
const a3 = contact('a', 3);
const b1 = contact('b', 1);
const b2 = contact('b', 2);

it.each([
  ['contacts of both', [a1], [], [b1], [], 'b1 a1', ''],
  ['the newer version from here', [a2], [], [a1, b1], [], 'a2 b1', ''],
  ['the newer version from there', [a1], [], [a2], [], 'a2', ''],
  [
    'the stored one of two equally old',
    [contact('a', 1, 'own')],
    [],
    [contact('a', 1, 'stored')],
    [],
    'a1stored',
    '',
  ],
  ['a deletion from here', [], [a1], [a1, b1], [], 'b1', 'a1'],
  ['a deletion from there', [a1, b1], [], [], [a1], 'b1', 'a1'],
  ['a change there after the deletion here', [], [a1], [a2], [], 'a2', ''],
  ['changes here after deletions there', [a2, b2], [], [], [a1, b1], 'a2 b2', ''],
  ['what was deleted and added again here', [a3], [a1], [a1], [a1], 'a3', ''],
  ['one entry of a deletion that both know', [], [a1], [], [a1], '', 'a1'],
])('keeps %s', (_title, own, ownDeleted, stored, deleted, contacts, left) => {
  const merged = mergeContacts(own, ownDeleted, { contacts: stored, deleted });
  expect([keysOf(merged.contacts), keysOf(merged.deleted)]).toEqual([contacts, left]);
});

it('keeps what newer versions of the app have added to a contact', () => {
  const stored = { ...a1, color: 'red' };
  expect(mergeContacts([a1], [], { contacts: [stored], deleted: [] }).contacts).toEqual([stored]);
});

it.each([
  [95, 4, 4],
  [95, 5, 5],
  [100, 30, 10],
])('of %i contacts and %i deletions keeps the newest %i deletions', (count, deletions, left) => {
  const many = (name: string, length: number) =>
    Array.from({ length }, (_, index) => contact(`${name}${index}`, index));
  const merged = mergeContacts(many('c', count), many('d', deletions), { contacts: [], deleted: [] });
  expect(merged.contacts).toHaveLength(count);
  const times = merged.deleted.map(({ timestamp = 0 }) => timestamp).sort((x, y) => x - y);
  expect(times).toEqual(Array.from({ length: left }, (_, index) => deletions - left + index));
});
