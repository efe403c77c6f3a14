import { getReadableVersion } from '@/base/device';
import { messageOf } from '@/base/text';
import { toFailureText } from '@/chains/failures/failureText';
import { t } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { getContentByPath, putContentByPath } from '@/services/api/ipfs';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { ContactRecord, IdentityRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { selectAllContacts, selectIdentity } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { noteChangedContacts } from './changedContacts';
import { createContact, deleteContact } from './contactActions';
import { forgetSettledDeletions, getDeletedContacts, keepDeletedContacts } from './deletedContacts';
import { type ContactBook, mergeContacts } from './mergeContacts';

type Owner = Pick<IdentityRecord, 'identifier' | 'ipfsId'>;

const PATH = 'contact.json';
const NO_FILE = /no such file or directory/i;
/** So often a run begins anew because another phone has changed the book meanwhile. */
const MOST_ROUNDS = 3;

async function readFile({ ipfsId }: Owner): Promise<string> {
  try {
    return await getContentByPath({ ipfsId, path: PATH });
  } catch (error) {
    if (NO_FILE.test(messageOf(error))) return '';
    throw error;
  }
}

const isContact = (value: unknown): value is ContactRecord => {
  const { id, chainType, address } = (value ?? {}) as Partial<ContactRecord>;
  return [id, chainType, address].every((text) => typeof text === 'string' && text !== '');
};

function toContacts(value: unknown): ContactRecord[] {
  if (!Array.isArray(value ?? [])) throw new Error('no address book');
  return ((value ?? []) as unknown[]).filter(isContact);
}

async function decrypt({ identifier }: Owner, encrypted: string): Promise<ContactBook> {
  const { content } = encrypted
    ? await legacyKeyStore.decryptDataFromIpfs({ identifier, encrypted })
    : { content: '' };
  const book = JSON.parse(content || '{}');
  return { contacts: toContacts(book.contacts), deleted: toContacts(book.deleted) };
}

/** Takes the stored book into this phone's, at one go: what the user changed until now counts. */
function mergeHere(stored: ContactBook): ContactBook {
  const own = selectAllContacts();
  const merged = mergeContacts(own, getDeletedContacts(), stored);
  forgetSettledDeletions(stored.contacts);
  noteChangedContacts(own, merged.contacts);

  const ids = new Set(merged.contacts.map(({ id }) => id));
  dispatch(createContact(merged.contacts));
  dispatch(deleteContact(own.filter(({ id }) => !ids.has(id))));
  return merged;
}

async function encrypt({ identifier }: Owner, book: ContactBook): Promise<string> {
  const content = JSON.stringify({ ...book, version: getReadableVersion() });
  return (await legacyKeyStore.encryptDataToIpfs({ identifier, content })).encrypted;
}

/** False when the stored book must be read again. */
async function syncOnce(owner: Owner, isLast: boolean): Promise<boolean> {
  let file: string;
  let merged: ContactBook;
  try {
    file = await readFile(owner);
    const stored = await decrypt(owner, file);
    // The contacts of an identity that was removed meanwhile must not come back.
    if (selectIdentity().identifier !== owner.identifier) return true;
    merged = mergeHere(stored);
  } catch {
    // Offline or unreadable: nothing has changed, and the next run tries again.
    return true;
  }

  try {
    const content = await encrypt(owner, merged);
    if (!isLast && (await readFile(owner)) !== file) return false;
    await putContentByPath({ ipfsId: owner.ipfsId, path: PATH, content });
  } catch (error) {
    showAlert(null, toFailureText(error), [{ text: t('ok') }]);
  }
  return true;
}

async function run(): Promise<void> {
  const { identifier, ipfsId } = selectIdentity();
  if (!identifier || !ipfsId) return;
  for (let round = 1; round <= MOST_ROUNDS; round += 1) {
    if (await syncOnce({ identifier, ipfsId }, round === MOST_ROUNDS)) return;
  }
}

let lastRun = Promise.resolve();
let isRunWaiting = false;

/**
 * Merges the address book with the identity's encrypted copy, which its other phones share. Never fails.
 * One run follows the other; calls during a run share the next one.
 */
export function syncContacts(deleted: readonly ContactRecord[] = []): Promise<void> {
  keepDeletedContacts(deleted);
  if (!isRunWaiting) {
    isRunWaiting = true;
    lastRun = lastRun.then(() => {
      isRunWaiting = false;
      return run();
    });
  }
  return lastRun;
}

/** What the screens of the address book start and don't wait for. */
export function syncContactsOnline(): void {
  if (!selectIsOffline()) void syncContacts();
}
