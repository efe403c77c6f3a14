import { expect } from 'vitest';
import type { Phone } from './phone';
import { find, findButton, findText, recoverIdentity } from './steps';

/** From the landing page to the trading screen. */
export async function openExchange(phone: Phone): Promise<void> {
  await recoverIdentity(phone);
  await findText(phone, 'Market').click();
  await find(phone, 'confirmTrade').waitFor();
}

/** Until the amount to sell has its price. */
export const waitForRate = (phone: Phone) =>
  expect.poll(() => find(phone, 'taker-input').inputValue(), { timeout: 60_000 }).not.toBe('');

/** From the landing page to the confirmation of a first trade of 1000 QDX. */
export async function sellQdx(phone: Phone): Promise<void> {
  await openExchange(phone);
  await find(phone, 'maker-token').click();
  await find(phone, 'token-QDX').click();
  await find(phone, 'maker-input').fill('1000');
  await acceptTerms(phone);
  await waitForRate(phone);
  await find(phone, 'confirmTrade').click();
}

/** The first trade asks for it. */
export async function acceptTerms(phone: Phone): Promise<void> {
  await find(phone, 'confirmTrade').click();
  await findText(phone, 'I have read and agree to the Quandrel Terms of Service').click();
  await findButton(phone, 'Confirm').click();
  await phone.page.waitForTimeout(1000);
}
