import { isolateText, textOf } from '@/base/text';
import { makeLocalData } from '@/store/localData/localData';
import type { ContactRecord } from '@/store/models/types';

/** An address that another device has put in place of the one that this phone knew. */
interface Change {
  id: string;
  from: string;
  to: string;
}

/** Stays on this phone: whoever can write the shared book must not be able to settle it. */
const changesDb = makeLocalData<Change[]>({ key: 'changedContacts', default: [] });

/** Whom another device has removed or renamed, as the user knew them: from there they may come back with another address. */
const removedDb = makeLocalData<ContactRecord[]>({ key: 'removedContacts', default: [] });
const MOST_REMOVED = 100;

/** Cyrillic and Greek letters, and the Latin ones that each looks like. */
const STRANGE = 'авекмнорстухіѕјαβεζηικμνορτυχ';
const USUAL = 'abekmhopctyxisjabezhikmnoptyx';

/** Users know a contact by how its name looks. */
function nameOf({ chainType, name }: ContactRecord): string {
  const look = isolateText(textOf(name).normalize('NFKC')).toLowerCase();
  return `${chainType} ${look.replace(/[\u0370-\u04ff]/g, (letter) => USUAL[STRANGE.indexOf(letter)] ?? letter)}`;
}

/** What this phone has known so far of whom the user takes the contact for: names are what people choose by. */
function findKnown(contact: ContactRecord, own: readonly ContactRecord[]): ContactRecord[] {
  const namesakes = own.filter((known) => nameOf(known) === nameOf(contact));
  return namesakes.length > 0 ? namesakes : own.filter(({ id }) => id === contact.id);
}

/** Notes which addresses of the merged book differ from those that this phone has had until now. */
export function noteChangedContacts(
  present: readonly ContactRecord[],
  merged: readonly ContactRecord[],
): void {
  const removed = removedDb.get();
  const own = [...present, ...removed];
  const names = new Set(merged.map(nameOf));
  const gone = own
    .filter((known) => !names.has(nameOf(known)))
    .map((known) => ({ ...known, address: findFormerAddress(known) ?? known.address }))
    .slice(0, MOST_REMOVED);
  if (gone.length > 0 || removed.length > 0) removedDb.upsert(gone);
  const open = changesDb.get();
  const changes = merged.flatMap((contact): Change[] => {
    const { id, address } = contact;
    const known = findKnown(contact, own);
    const [first] = known;
    if (!first || known.some((one) => one.address === address)) {
      return open.filter((change) => change.id === id && change.to === address);
    }
    // The user has never been told of what came between.
    const from = open.find((change) => change.id === first.id && change.to === first.address)?.from;
    return from === address ? [] : [{ id, from: from ?? first.address, to: address }];
  });
  if (changes.length > 0 || open.length > 0) changesDb.upsert(changes);
}

/** The address that the contact had before another device changed it, unless the user knows that already. */
export const findFormerAddress = ({ id, address }: ContactRecord): string | undefined =>
  changesDb.get().find((change) => change.id === id && change.to === address)?.from;

export function settleChangedContact({ id }: ContactRecord): void {
  changesDb.upsert(changesDb.get().filter((change) => change.id !== id));
}
