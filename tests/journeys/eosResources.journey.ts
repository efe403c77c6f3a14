import { expect } from 'vitest';
import { createEosAccount } from '../../local/services/eosAccounts';
import type { WalletState } from '../../src/store/state';
import { backHome } from './chains';
import { EOS_PAYER, EOS_RECEIVER, makeEosWallet, passEosTip, readEos } from './eos';
import { journey, type Phone, picture } from './phone';
import {
  enterPassword,
  find,
  findButton,
  findText,
  readSlice,
  readTables,
  recoverWallets,
  sign,
} from './steps';

const patience = { timeout: 30_000 };
const THREE_DAYS = 3 * 86_400_000;

async function openAlice(phone: Phone): Promise<void> {
  await recoverWallets(phone, ['EOS']);
  await makeEosWallet(phone);
  await find(phone, 'switchWallet').click();
  await phone.page.getByTestId('walletRow').filter({ hasText: 'Alice', visible: true }).click();
  await passEosTip(phone);
}

/** From the home page, by way of the wallet's settings. */
async function openSetting(phone: Phone, title: string): Promise<void> {
  await backHome(phone);
  await find(phone, 'manageWallet').click();
  await findText(phone, title).waitFor();
  // The page still slides in, and takes no second step so soon.
  await phone.page.waitForTimeout(1000);
  await findText(phone, title).click();
}

async function openResources(phone: Phone): Promise<void> {
  await openSetting(phone, 'Resources');
  await findText(phone, 'Total assets').waitFor();
  await phone.page.waitForTimeout(1000);
}

/** Signs what the sheet shows, and follows the app to the history of the coin. */
async function signSheet(phone: Phone, shown: string[]): Promise<void> {
  const sheet = find(phone, 'signSheet');
  for (const text of shown) await sheet.getByText(text).first().waitFor();
  await picture(phone.page, `eos-sign-${shown[0]}`);
  await findButton(phone, /^(Next|Confirm)$/).click();
  await sign(phone);
  await find(phone, 'assetTxList').waitFor();
}

journey('an account buys RAM, stakes, takes a stake back and claims it when it is due', async ({ phone }) => {
  const { eos } = phone.network.state;
  const readAccount = () => eos.accounts.get(EOS_PAYER);
  const findStake = (to: string) => eos.stakes.find((stake) => stake.from === EOS_PAYER && stake.to === to);
  await openAlice(phone);

  await openResources(phone);
  await expect.poll(() => find(phone, 'totalAssets').innerText(), patience).toBe('12 EOS');
  await picture(phone.page, 'eos-resources');
  await find(phone, 'Ram-buy').click();
  await expect.poll(() => find(phone, 'ramPrice').innerText(), patience).toBe('0.0512 EOS / KB');
  await find(phone, 'ramAmount').fill('1.5');
  // Pressed before the field has settled, the button still pays for the account that it shows.
  await find(phone, 'eosReceiver').fill('nobody123451');
  await find(phone, 'resourceSubmit').click();
  await findText(phone, 'Recipient Address: Account name does not exist').waitFor();
  await findButton(phone, 'OK').click();
  await find(phone, 'eosReceiver').fill(EOS_RECEIVER);
  await picture(phone.page, 'eos-ram');
  await find(phone, 'resourceSubmit').click();
  await signSheet(phone, ['1.5000 EOS', EOS_RECEIVER, '30000 Bytes']);
  expect(readEos(phone.network.state, EOS_PAYER)).toBe(85_000n);
  expect(eos.accounts.get(EOS_RECEIVER)?.ram.quota).toBeGreaterThan(8192 + 29_000);
  await picture(phone.page, 'eos-history');

  await openResources(phone);
  await find(phone, 'Bandwidth-stake').click();
  await find(phone, 'eosReceiver').fill(EOS_RECEIVER);
  await find(phone, 'stake_transfer').click();
  await find(phone, 'stakeAmount').fill('2');
  await picture(phone.page, 'eos-stake');
  // What is given away is gone: another receiver without that choice only borrows it.
  await find(phone, 'eosReceiver').fill(EOS_PAYER);
  await find(phone, 'resourceSubmit').click();
  await signSheet(phone, ['2.0000 EOS']);
  expect(findStake(EOS_PAYER)).toMatchObject({ cpu: 24_000, net: 16_000 });

  await openResources(phone);
  await find(phone, 'Bandwidth-refund').click();
  await find(phone, 'refund-cpu').fill('2.4');
  await find(phone, 'resourceSubmit').click();
  await findText(phone, 'Less than this amount of what you staked for CPU can be taken back.').waitFor();
  await findButton(phone, 'OK').click();
  await find(phone, 'refund-cpu').fill('1.4');
  await picture(phone.page, 'eos-unstake');
  await find(phone, 'resourceSubmit').click();
  await signSheet(phone, ['1.4000 EOS']);
  expect(findStake(EOS_PAYER)).toMatchObject({ cpu: 10_000, net: 16_000 });

  await openResources(phone);
  await expect.poll(() => find(phone, 'refundTime').innerText(), patience).toMatch(/^71h 5\dm$/);
  await picture(phone.page, 'eos-refunding');
  const refund = readAccount()?.refund;
  if (refund) refund.time -= THREE_DAYS;
  await openResources(phone);
  await find(phone, 'refundManually').click();
  await signSheet(phone, ['1.4 EOS']);
  expect(readAccount()?.refund).toBeUndefined();
  expect(readEos(phone.network.state, EOS_PAYER)).toBe(79_000n);
  // What is finished stays in the history: claimed, taken back, staked, bought.
  for (const amount of [/^\+1\.4000 eos$/i, /^1\.4000 eos$/i, /^-2\.0000 eos$/i, /^-1\.5000 eos$/i]) {
    await find(phone, 'assetTxList').getByText(amount).waitFor();
  }
  await picture(phone.page, 'eos-history-resources');
  // The node's answer for the account that nobody has.
  const others = phone.errors.filter((error) => !error.includes('status of 500'));
  phone.errors.splice(0, phone.errors.length, ...others);
});

const readEosWallets = async (phone: Phone) =>
  Object.values((await readTables(phone)).Wallet.itemsById)
    .filter(({ chainType }) => chainType === 'EOS')
    .map(({ address }) => address);

async function chooseAccount(phone: Phone, name: string): Promise<void> {
  await find(phone, `account-${name}`).click();
  await picture(phone.page, `eos-accounts-${name}`);
  await find(phone, 'switchEOSAccount').click();
}

journey('a key takes an account that is registered for it, and moves to another', async ({ phone }) => {
  const { state } = phone.network;
  await recoverWallets(phone, ['EOS']);
  const readKey = async () => {
    const { eosPendingAccounts } = await readSlice<Partial<WalletState>>(phone, 'wallet');
    const [key] = (eosPendingAccounts?.[0]?.publicKeys ?? []) as { publicKey: string }[];
    return key?.publicKey;
  };
  await expect.poll(readKey, patience).toBeDefined();
  const key = (await readKey()) ?? '';
  for (const name of [EOS_PAYER, EOS_RECEIVER]) {
    // Younger accounts have to wait for the chain to be sure of them.
    createEosAccount(state, name, { owner: key, active: key }, 3).created = '2020-01-01T00:00:00.000';
  }

  await find(phone, 'switchWallet').click();
  await phone.page.getByTestId('walletRow').filter({ hasText: 'EOS', visible: true }).click();
  await chooseAccount(phone, EOS_PAYER);
  await passEosTip(phone);
  await expect.poll(() => readEosWallets(phone), patience).toEqual([EOS_PAYER]);

  await openSetting(phone, 'Permissions');
  await find(phone, 'permission-owner').getByText(key).waitFor();
  expect(await phone.page.getByTestId('ownKey').count()).toBe(2);
  await picture(phone.page, 'eos-permissions');

  await openSetting(phone, 'Switch account');
  await chooseAccount(phone, EOS_RECEIVER);
  await enterPassword(phone, 'not the password');
  await findText(phone, 'Wrong password. Please try again.').waitFor();
  await findButton(phone, 'Understood').click();
  await find(phone, 'switchEOSAccount').click();
  await enterPassword(phone);
  await expect.poll(() => readEosWallets(phone), patience).toEqual([EOS_RECEIVER]);
  await findText(phone, EOS_RECEIVER).waitFor();
});
