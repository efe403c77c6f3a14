/*
 * Follows identities through being quit: refused while there is no backup, carried out,
 * interrupted halfway, and undone by recovery. The screen alone isn't believed, so the journeys
 * also look at stored keys, the app's tables or the chain. Two of them start from an identity
 * without a backup, the last from a recovered one, which can be quit straight away.
 */
import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import {
  choosePassword,
  enterPassword,
  find,
  findButton,
  findText,
  findToken,
  followTour,
  readTables,
  recoverIdentity,
  sendCoins,
  writePhraseDown,
} from './steps';

/**
 * Goes through creation to the home screen and turns the backup down twice, at notNow and in the
 * dialog that follows.
 */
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
    // count() doesn't wait, so the refusal has to be on the screen first; before that, 0 could
    // merely mean that the page isn't open yet.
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

    // Proves that keys are stored under this name, so that the empty list after quitting means a
    // removal and not a wrong name.
    expect((await phone.storage.listKeys()).some((key) => key.startsWith('keyStore'))).toBe(true);
    await find(phone, 'quit').click();
    await picture(page, 'quit-question');
    await find(phone, 'confirmQuit').click();
    await enterPassword(phone);
    await find(phone, 'createIdentity').waitFor();
    // Removal entries must be gone too, as one that stays would mark the removal as unfinished.
    expect((await phone.storage.listKeys()).filter((key) => /keyStore|Removal/.test(key))).toEqual([]);
    const { Wallet, AssetToken, Tx } = await readTables(phone);
    expect([Wallet.items, AssetToken.items, Tx.items]).toEqual([[], [], []]);
    // Starting anew shows that nothing of the identity comes back from the storage.
    await phone.reopen();
    await find(phone, 'createIdentity').waitFor();
  },
);

/** Leaves the storage as an app that ended while it removed the identity: the keys are gone, the records aren't. */
async function removeOnlyKeys({ storage }: Phone): Promise<void> {
  // The identifier goes into the removal entry, which tells the next start whose removal is to be
  // finished.
  const { identifier } = JSON.parse(await storage.read('reduxPersist:identity'));
  await storage.remove('keyStore/');
  await storage.write('reduxPersist:identityRemoval', identifier);
}

journey('an identity whose removal was interrupted is gone after the next start', async ({ phone }) => {
  await createWithoutBackup(phone);
  // A plain restart first shows that the identity survives one, so its absence after the second is
  // due to the removal.
  await phone.reopen();
  await find(phone, 'copyAddress').waitFor();
  // The storage is changed while the app is ended, so the running app can't write over it.
  await phone.reopen(() => removeOnlyKeys(phone));
  await find(phone, 'createIdentity').waitFor();
  expect((await readTables(phone)).Wallet.items).toEqual([]);
});

journey('whoever quits the identity and comes back can pay at once', async ({ phone }) => {
  const { network } = phone;
  const to = '0x00000000000000000000000000000000000A11cE';
  await recoverIdentity(phone);
  await sendCoins(phone, { symbol: 'ETH', to, amount: '1' });
  // The payment has to be in a block before the identity is quit, as the balance is checked after
  // the recovery.
  await network.ethereum.mine();

  await find(phone, 'manageWallet').click();
  await find(phone, 'identity').click();
  await find(phone, 'quit').click();
  await find(phone, 'confirmQuit').click();
  await enterPassword(phone);
  await find(phone, 'createIdentity').waitFor();
  await recoverIdentity(phone);
  // Fits both 9998 and 9,998, the whole coins left of 10000 after one coin and the fee.
  await findToken(phone, 'ETH')
    .filter({ hasText: /9\D?998/ })
    .waitFor();
  // The account has paid before, so the recovered identity must go on from the nonce on the chain
  // and not from zero.
  await sendCoins(phone, { symbol: 'ETH', to, amount: '2' });
  await network.ethereum.mine();
  // The payer bears the fees, so the receiver holds exactly 1 + 2 = 3 coins.
  expect(await network.ethereum.getBalance(to)).toBe(3n * 10n ** 18n);
});
