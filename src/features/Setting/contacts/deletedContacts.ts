import { makeLocalData } from '@/store/localData/localData';
import type { ContactRecord } from '@/store/models/types';
import { getTimestamp } from '@/store/serverTime';

interface Deletion {
  contact: ContactRecord;
  /** Since when the stored book has been without the contact, in seconds. */
  goneSince?: number;
}

/** A phone that read the stored book before the deletion may write it back as late as this, in seconds. */
const LATEST_REVIVAL = 60;

const deletionsDb = makeLocalData<Deletion[]>({ key: 'deletedContacts', default: [] });

/** What was deleted on this phone and may still stand in the stored book. */
export const getDeletedContacts = (): ContactRecord[] => deletionsDb.get().map(({ contact }) => contact);

export function keepDeletedContacts(contacts: readonly ContactRecord[]): void {
  if (contacts.length === 0) return;
  const ids = new Set(contacts.map(({ id }) => id));
  const others = deletionsDb.get().filter(({ contact }) => !ids.has(contact.id));
  deletionsDb.upsert([...others, ...contacts.map((contact) => ({ contact }))]);
}

/** Forgets the deletions that have reached the stored book for good, or that a later change there overtook. */
export function forgetSettledDeletions(stored: readonly ContactRecord[]): void {
  const deletions = deletionsDb.get();
  if (deletions.length === 0) return;
  const now = getTimestamp();
  const open = deletions.flatMap(({ contact, goneSince = now }): Deletion[] => {
    const found = stored.find(({ id }) => id === contact.id);
    if (found) return (found.timestamp ?? 0) > (contact.timestamp ?? 0) ? [] : [{ contact }];
    return now - goneSince > LATEST_REVIVAL ? [] : [{ contact, goneSince }];
  });
  deletionsDb.upsert(open);
}
