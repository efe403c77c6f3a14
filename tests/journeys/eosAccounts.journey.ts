import { expect, test } from 'vitest';
import { EOS_PAYER, makeEosWallet, readEos } from './eos';
import { journey, openPhone, type Phone, picture } from './phone';
import { find, findButton, findText, findToken, readTables, recoverWallets, sign } from './steps';

const OTHER_PHRASE =
  'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about';

/** From the home page to the accounts of the identity's EOS key, which has none yet. */
async function openAccounts(phone: Phone): Promise<void> {
  await findButton(phone, 'Switch wallet').click();
  await findText(phone, 'Manage').click();
  await findText(phone, 'EOS').click();
  await find(phone, 'registerEosAccount').waitFor();
  await picture(phone.page, 'eos-accounts');
}

/** The node answers with this when it is asked for a name that is free, and the browser logs it. */
const FREE_NAME = /status of 500/;

function forgetFreeNames({ errors }: Phone): void {
  const others = errors.filter((error) => !FREE_NAME.test(error));
  errors.splice(0, errors.length, ...others);
}

async function enterName(phone: Phone, name: string): Promise<void> {
  await find(phone, 'registerEosAccount').click();
  await find(phone, 'accountName').fill(name);
}

/** Makes a wallet of the account that the chain has by now. */
async function takeAccount(phone: Phone, name: string): Promise<void> {
  await find(phone, `account-${name}`).click();
  await picture(phone.page, `eos-accounts-${name}`);
  await find(phone, 'switchEOSAccount').click();
  const readWallet = async () => (await readTables(phone)).Wallet.itemsById[`EOS-${name}`];
  await expect.poll(readWallet, { timeout: 90_000 }).toMatchObject({ address: name });
}

journey('an EOS account is paid in ether, followed over a restart and taken', async ({ phone }) => {
  const { page } = phone;
  const name = 'savings12345';
  await recoverWallets(phone, ['EOS']);
  await findToken(phone, 'ETH').waitFor();
  await openAccounts(phone);

  await enterName(phone, `${name}6`);
  await findText(
    phone,
    'Please input a valid account name (12-bit characters combining a-z and 1-5)',
  ).waitFor();
  await find(phone, 'accountName').fill(name);
  await picture(page, 'eos-register');
  await find(phone, 'signup').click();
  await findText(phone, '0.01 ETH').waitFor();
  await picture(page, 'eos-payment');
  await find(phone, 'confirmPay').click();
  await findButton(phone, 'Next').waitFor();
  await picture(page, 'eos-payment-sign');
  await findButton(phone, 'Next').click();
  await sign(phone);
  await findText(phone, 'Registering').waitFor();
  await picture(page, 'eos-registering');

  await phone.reopen();
  await openAccounts(phone);
  await takeAccount(phone, name);
  forgetFreeNames(phone);
});

test('a friend creates an EOS account from the code on the screen', async () => {
  const phone = await openPhone();
  const friend = await openPhone({ network: phone.network });
  const name = 'fromafriend1';
  try {
    await Promise.all([recoverWallets(phone, ['EOS'], OTHER_PHRASE), recoverWallets(friend, ['EOS'])]);
    await makeEosWallet(friend);
    await openAccounts(phone);
    await enterName(phone, name);
    // The name is checked before it can be shared.
    await phone.page.waitForTimeout(1500);
    await find(phone, 'askFriend').click();
    const card = find(phone, 'shareCard');
    await card.getByText(name).waitFor();
    await picture(phone.page, 'eos-share');
    const code = await card.screenshot();

    await find(friend, 'scan').click();
    await friend.scan(code);
    await find(friend, 'totalCost').waitFor();
    await picture(friend.page, 'eos-new-account');
    await find(friend, 'next').click();
    await findButton(friend, 'Next').waitFor();
    await picture(friend.page, 'eos-new-account-sign');
    await findButton(friend, 'Next').click();
    await sign(friend);
    await expect
      .poll(() => readEos(phone.network.state, EOS_PAYER), { timeout: 30_000 })
      .toBeLessThan(100_000n);
    // The app lets a new account grow old before it is taken; this one is.
    const account = phone.network.state.eos.accounts.get(name);
    if (account) account.created = '2020-01-01T00:00:00';

    await findButton(phone, 'Cancel').click();
    await findButton(phone, /back/i).click();
    await takeAccount(phone, name);
    for (const each of [phone, friend]) forgetFreeNames(each);
    expect([...phone.errors, ...friend.errors]).toEqual([]);
  } finally {
    await picture(friend.page, 'eos-friend-end');
    await friend.close();
    await picture(phone.page, 'eos-phone-end');
    await phone.close();
  }
});
