import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import {
  choosePassword,
  enterPassword,
  find,
  findButton,
  findText,
  followTour,
  readTables,
  writePhraseDown,
} from './steps';

async function createWithoutBackup(phone: Phone): Promise<void> {
  await find(phone, 'createIdentity').click();
  await findButton(phone, 'OK').click();
  await find(phone, 'name').fill('Anna');
  await choosePassword(phone);
  await find(phone, 'agree').click();
  await find(phone, 'submit').click();
  await findText(phone, 'Add wallets of other chains').waitFor();
  await findButton(phone, 'Confirm').click();
  await find(phone, 'notNow').click();
  await phone.page.getByRole('alertdialog').getByRole('button').last().click();
  await followTour(phone);
}

/** The names of all that the browser keeps for the app. */
const readStoredKeys = ({ page }: Phone) =>
  page.evaluate(
    () =>
      new Promise<string[]>((resolve, reject) => {
        const opening = indexedDB.open('velmora-storage');
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const request = opening.result.transaction('entries').objectStore('entries').getAllKeys();
          request.onsuccess = () => {
            opening.result.close();
            resolve(request.result.map(String));
          };
        };
      }),
  );

journey(
  'a backup that was put off is made later, and only then the identity can be quit',
  async ({ phone }) => {
    const { page } = phone;
    await createWithoutBackup(phone);
    await find(phone, 'copyAddress').click();
    await findButton(phone, 'Back up now').click();
    await findText(phone, 'Not backed up').waitFor();
    await picture(page, 'quit-manage');

    await find(phone, 'quit').click();
    await findText(phone, 'Your identity is not backed up').waitFor();
    expect(await find(phone, 'confirmQuit').count()).toBe(0);
    await picture(page, 'quit-refused');
    await find(phone, 'goBackup').click();
    await enterPassword(phone);
    await writePhraseDown(phone);
    await find(phone, 'quit').waitFor();
    expect(await page.getByText('Not backed up').count()).toBe(0);

    await find(phone, 'identity').click();
    await find(phone, 'newsletter').waitFor();
    await picture(page, 'quit-detail');
    await find(phone, 'newsletter').click();
    await find(phone, 'email').fill('anna@example.com');
    await picture(page, 'quit-newsletter');
    await find(phone, 'subscribe').click();
    await findText(phone, 'anna@example.com').waitFor();
    await findButton(phone, /back/i).click();

    expect((await readStoredKeys(phone)).some((key) => key.startsWith('keyStore'))).toBe(true);
    await find(phone, 'quit').click();
    await picture(page, 'quit-question');
    await find(phone, 'confirmQuit').click();
    await enterPassword(phone);
    await find(phone, 'createIdentity').waitFor();
    expect((await readStoredKeys(phone)).filter((key) => /keyStore|Removal/.test(key))).toEqual([]);
    const { Wallet, AssetToken, Tx } = await readTables(phone);
    expect([Wallet.items, AssetToken.items, Tx.items]).toEqual([[], [], []]);
    await phone.reopen();
    await find(phone, 'createIdentity').waitFor();
  },
);

/** Leaves the storage as an app that ended while it removed the identity: the keys are gone, the records aren't. */
const removeOnlyKeys = ({ page }: Phone) =>
  page.evaluate(
    () =>
      new Promise<void>((resolve, reject) => {
        const opening = indexedDB.open('velmora-storage');
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const transaction = opening.result.transaction('entries', 'readwrite');
          const entries = transaction.objectStore('entries');
          entries.delete(IDBKeyRange.bound('keyStore/', 'keyStore0'));
          const identity = entries.get('reduxPersist:identity');
          identity.onsuccess = () =>
            entries.put(JSON.parse(identity.result).identifier, 'reduxPersist:identityRemoval');
          transaction.onabort = () => reject(transaction.error);
          transaction.oncomplete = () => {
            opening.result.close();
            resolve();
          };
        };
      }),
  );

journey('an identity whose removal was interrupted is gone after the next start', async ({ phone }) => {
  await createWithoutBackup(phone);
  await phone.reopen();
  await find(phone, 'copyAddress').waitFor();
  await removeOnlyKeys(phone);
  await phone.reopen();
  await find(phone, 'createIdentity').waitFor();
  expect((await readTables(phone)).Wallet.items).toEqual([]);
});
