/*
 * Sets an amount on the receive page, reads the code off a screenshot, then gives the same
 * screenshot to the app's own scanner. The request is thus checked from both ends: as text that
 * others would read, and as a form that the app fills in from it.
 */
import { expect } from 'vitest';
import { journey, picture } from './phone';
import { find, findButton, findText, findToken, recoverIdentity } from './steps';

journey('the code on the screen asks for the amount that was set', async ({ phone }) => {
  const { page, network } = phone;
  const address = network.accounts[0]?.address ?? '';
  await recoverIdentity(phone);

  await findButton(phone, 'Receive').click();
  await findText(phone, address).waitFor();
  expect(await phone.readCode(await page.screenshot())).toBe(address);

  await find(phone, 'showMore').click();
  await findText(phone, 'Set token and amount').click();
  await findToken(phone, 'ETH').click();
  await page.getByPlaceholder('Enter an amount').fill('1.5');
  await findButton(phone, 'Confirm').click();
  await findText(phone, 'Receive 1.5 ETH').waitFor();
  // The list of tokens must have left the tree first, because this one screenshot is both decoded
  // and scanned.
  await page.getByTestId('tokenRow').first().waitFor({ state: 'detached' });
  await picture(page, 'receive-amount');
  const code = await page.screenshot();
  const request = `ethereum:${address}@1?decimal=18&value=1500000000000000000`;
  expect(await phone.readCode(code)).toBe(request);

  await find(phone, 'navBack').click();
  await find(phone, 'scan').click();
  await phone.scan(code);
  await picture(page, 'receive-scanned');
  await expect.poll(() => find(phone, 'amount').inputValue()).toBe('1.5');
  expect(await find(phone, 'receiver').inputValue()).toBe(address);
});
