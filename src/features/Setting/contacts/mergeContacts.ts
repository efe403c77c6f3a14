import type { ContactRecord } from '@/store/models/types';

/** The address book as phones exchange it. A deleted contact bears the time of its last change. */
export interface ContactBook {
  contacts: ContactRecord[];
  deleted: ContactRecord[];
}

const MOST_RECORDS = 100;
const MOST_DELETED_IN_LARGE_BOOKS = 10;

const timeOf = ({ timestamp }: ContactRecord) => timestamp ?? 0;

const describe = (contact: ContactRecord) => ({ ...contact, description: contact.description || '' });

const toMap = (contacts: readonly ContactRecord[]) =>
  new Map(contacts.map((contact) => [contact.id, contact]));

/** What the deletions leave; each removes the version it names and older ones. */
const withoutDeleted = (contacts: readonly ContactRecord[], deleted: readonly ContactRecord[]) =>
  contacts.filter(
    (contact) => !deleted.some(({ id, timestamp = 0 }) => id === contact.id && timestamp >= timeOf(contact)),
  );

/** The deletions that no later change has overtaken. */
function withoutOvertaken(deleted: readonly ContactRecord[], contacts: readonly ContactRecord[]) {
  const byId = toMap(contacts);
  return deleted.filter((deletion) => {
    const contact = byId.get(deletion.id);
    return !contact || timeOf(deletion) >= timeOf(contact);
  });
}

function joinDeleted(stored: ContactRecord[], own: ContactRecord[]): ContactRecord[] {
  const known = toMap(stored);
  return [...stored, ...own.filter((deletion) => known.get(deletion.id)?.timestamp !== deletion.timestamp)];
}

function capDeleted(deleted: ContactRecord[], contactCount: number): ContactRecord[] {
  if (contactCount + deleted.length < MOST_RECORDS) return deleted;
  return [...deleted].sort((a, b) => timeOf(b) - timeOf(a)).slice(0, MOST_DELETED_IN_LARGE_BOOKS);
}

/** Joins this phone's contacts and deletions with the stored book: of each contact the newest version stays. */
export function mergeContacts(
  own: readonly ContactRecord[],
  ownDeleted: readonly ContactRecord[],
  stored: ContactBook,
): ContactBook {
  const left = withoutDeleted(own, stored.deleted).map(describe);
  const storedLeft = withoutDeleted(stored.contacts, ownDeleted).map(describe);

  const ownById = toMap(left);
  const storedIds = new Set(storedLeft.map(({ id }) => id));
  const merged = [
    ...storedLeft.map((contact) => {
      const ownVersion = ownById.get(contact.id);
      return ownVersion && timeOf(ownVersion) > timeOf(contact) ? ownVersion : contact;
    }),
    ...left.filter(({ id }) => !storedIds.has(id)),
  ];

  const deleted = joinDeleted(
    withoutOvertaken(stored.deleted, own),
    withoutOvertaken(ownDeleted, stored.contacts),
  );
  const contacts = withoutDeleted(merged, deleted);
  return { contacts, deleted: capDeleted(withoutOvertaken(deleted, contacts), contacts.length) };
}
