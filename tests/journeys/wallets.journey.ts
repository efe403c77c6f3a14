import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import {
  choosePassword,
  enterPassword,
  find,
  findButton,
  findText,
  readTables,
  recoverIdentity,
  writePhraseDown,
} from './steps';

async function openWalletCreate(phone: Phone, chain: string): Promise<void> {
  await findButton(phone, 'Switch wallet').click();
  await findText(phone, 'Manage').click();
  await find(phone, 'addWallet').click();
  await find(phone, chain).click();
}

async function readCurrentAddress(phone: Phone, name: string): Promise<string> {
  await findText(phone, name).waitFor();
  await find(phone, 'manageWallet').click();
  return (await find(phone, 'address').innerText()).split('\n').at(-1) ?? '';
}

/** From the wallet's page to its private key and back. */
async function exportPrivateKey(phone: Phone): Promise<string> {
  await find(phone, 'advancedMode').click();
  await find(phone, 'export-privatekey').click();
  await enterPassword(phone);
  await find(phone, 'next').click();
  await find(phone, 'screenshotRead').click();
  const secret = await find(phone, 'secret').innerText();
  await find(phone, 'copySecret').click();
  await find(phone, 'stillCopy').click();
  await findButton(phone, 'Copied').waitFor();
  await findButton(phone, /back/i).click();
  return secret;
}

const WITHOUT_BACKUP = "Make sure that your wallet is backed up. Without a backup it can't be recovered.";

journey(
  'wallets of single chains are made, renamed, exported, removed and brought back',
  async ({ phone }) => {
    const { page } = phone;
    await recoverIdentity(phone);
    // One for each of the two key stores.
    for (const chain of ['ETH', 'LTC']) {
      await openWalletCreate(phone, chain);
      await picture(page, `wallets-ways-${chain}`);
      await find(phone, 'createWallet').click();
      await find(phone, 'name').fill('Savings');
      await choosePassword(phone);
      await find(phone, 'create').click();
      await writePhraseDown(phone);
      const address = await readCurrentAddress(phone, 'Savings');

      await find(phone, 'walletNameItem').click();
      await find(phone, 'promptInput').fill('Holidays');
      await find(phone, 'promptConfirm').click();
      await findText(phone, 'Holidays').waitFor();
      await picture(page, `wallets-manage-${chain}`);
      const privateKey = await exportPrivateKey(phone);

      await find(phone, 'remove').click();
      await findText(phone, WITHOUT_BACKUP).waitFor();
      await enterPassword(phone, 'not the password');
      await page.getByRole('alertdialog').getByRole('button').click();
      await find(phone, 'remove').click();
      await enterPassword(phone);
      await findButton(phone, 'Switch wallet').waitFor();
      await expect.poll(async () => (await readTables(phone)).Wallet.items).toHaveLength(2);

      await openWalletCreate(phone, chain);
      await find(phone, 'importPRIVATE').click();
      await find(phone, 'privateKeyTextArea').fill(privateKey);
      await choosePassword(phone);
      await find(phone, 'privateKeySubmit').click();
      expect(await readCurrentAddress(phone, chain)).toBe(address);
      await find(phone, 'remove').click();
      await enterPassword(phone);
      await findButton(phone, 'Switch wallet').waitFor();
    }
  },
);

async function switchAddressType(phone: Phone, type: string): Promise<void> {
  await find(phone, 'advancedMode').click();
  await find(phone, 'addressType').click();
  await findText(phone, type).click();
  await enterPassword(phone);
  await findButton(phone, 'Switch wallet').waitFor();
}

journey('a Bitcoin wallet receives at an address of its choice and changes their type', async ({ phone }) => {
  const { page } = phone;
  await recoverIdentity(phone);
  await findButton(phone, 'Switch wallet').click();
  await findText(phone, 'BTC').click();
  const address = await readCurrentAddress(phone, 'BTC');
  await find(phone, 'advancedMode').click();
  await find(phone, 'subAddresses').click();
  const rows = page.getByTestId('subAddress');
  await rows.first().waitFor();
  const count = await rows.count();
  await find(phone, 'addAddress').click();
  await rows.nth(count).waitFor();
  await rows.first().click();
  await picture(page, 'wallets-addresses');
  const chosen = (await rows.first().innerText()).split('\n')[0];
  const readBitcoin = async () =>
    Object.values((await readTables(phone)).Wallet.itemsById).find(
      ({ chainType }) => chainType === 'BITCOIN',
    );
  await expect.poll(readBitcoin).toMatchObject({ externalAddress: { address: chosen } });
  await findButton(phone, /back/i).click();
  await findButton(phone, /back/i).click();

  await find(phone, 'manageWallet').click();
  await switchAddressType(phone, 'Legacy');
  expect(await readCurrentAddress(phone, 'BTC')).not.toBe(address);
  await switchAddressType(phone, 'SegWit');
  expect(await readCurrentAddress(phone, 'BTC')).toBe(address);
});
