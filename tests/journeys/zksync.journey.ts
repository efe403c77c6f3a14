import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import { enterPassword, find, findButton, findText, findToken, recoverIdentity, sign } from './steps';

const RECEIVER = '0x00000000000000000000000000000000000A11cE';

/** From the page of the zkSync account to a form for one of its tokens. */
async function openForm(phone: Phone, action: string, symbol: string): Promise<void> {
  await find(phone, `zksync-${action}`).click();
  if (action === 'deposit') await find(phone, 'preDeposit-deposit').click();
  await phone.page.getByTestId('tokenRow').filter({ hasText: symbol, visible: true }).click();
  await find(phone, 'amount').waitFor();
}

/** Confirms the payment in the sheet and goes back to the account when it is made. */
async function confirm(phone: Phone, name: string): Promise<void> {
  await find(phone, 'zksyncPreview').waitFor();
  await picture(phone.page, `zksync-${name}`);
  await find(phone, 'zksyncConfirm').click();
  await enterPassword(phone);
  await find(phone, 'zksyncBalance').waitFor();
  await picture(phone.page, `zksync-${name}-history`);
  await phone.page.goBack();
  await find(phone, 'zksync-deposit').waitFor();
}

const getAccount = ({ network }: Phone, address: string) =>
  network.state.zksync.mainnet.accounts.get(address.toLowerCase());

journey('money goes to zkSync, moves there and comes back', async ({ phone }) => {
  const { page, network } = phone;
  const owner = network.accounts[0]?.address ?? '';
  await recoverIdentity(phone);
  await find(phone, 'TabProfile').click();
  await find(phone, 'explore').click();
  await find(phone, 'zksyncSwitch').click();
  await picture(page, 'zksync-explore');
  await page.goBack();
  await find(phone, 'TabAssets').click();
  await find(phone, 'zksync-deposit').waitFor();
  await findToken(phone, 'ETH').waitFor();
  await picture(page, 'zksync-account');

  await openForm(phone, 'deposit', 'ETH');
  await find(phone, 'amount').fill('2');
  await picture(page, 'zksync-deposit-form');
  await find(phone, 'deposit').click();
  const warning = find(phone, 'confirmTransferWarning');
  await warning.or(find(phone, 'zksyncPreview')).waitFor();
  if (await warning.isVisible()) await warning.click();
  await confirm(phone, 'deposit-ether');

  await openForm(phone, 'deposit', 'TSD');
  await find(phone, 'approve').click();
  await findButton(phone, /Next|Confirm/).click();
  await sign(phone);
  await findText(phone, 'Approved').waitFor();
  await find(phone, 'amount').fill('100');
  await find(phone, 'deposit').click();
  await confirm(phone, 'deposit-dollars');
  await findToken(phone, 'TSD').filter({ hasText: '100' }).waitFor();
  expect(getAccount(phone, owner)?.balances).toEqual({ ETH: 2n * 10n ** 18n, TSD: 100_000_000n });

  await openForm(phone, 'transfer', 'TSD');
  await find(phone, 'receiver').fill(RECEIVER);
  await find(phone, 'amount').fill('12.5');
  await picture(page, 'zksync-transfer-form');
  await find(phone, 'next').click();
  await confirm(phone, 'transfer');
  expect(getAccount(phone, RECEIVER)?.balances).toEqual({ TSD: 12_500_000n });
  expect(getAccount(phone, owner)).toMatchObject({ nonce: 2 });

  const before = await network.ethereum.getBalance(owner);
  await openForm(phone, 'withdraw', 'ETH');
  await find(phone, 'amount').fill('0.5');
  await find(phone, 'withdraw').click();
  await confirm(phone, 'withdraw-normal');

  await openForm(phone, 'withdraw', 'ETH');
  await find(phone, 'amount').fill('0.25');
  await find(phone, 'toFeeSetting').click();
  await find(phone, 'speed-fast').click();
  await picture(page, 'zksync-speeds');
  await find(phone, 'confirmSpeed').click();
  await find(phone, 'withdraw').click();
  await confirm(phone, 'withdraw-fast');
  await expect
    .poll(() => network.ethereum.getBalance(owner), { timeout: 30_000 })
    .toBe(before + 75n * 10n ** 16n);
});
