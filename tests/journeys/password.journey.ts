/*
 * Checks when the app asks for a password, and which one it takes. The first journey goes through
 * the refusals of the form for a new password, changes it and pays, with the old password refused
 * on the signing sheet. The second makes the server demand a login, cancels the prompt and pays
 * without seeing it again.
 */
import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import {
  find,
  findButton,
  findText,
  PASSWORD,
  preparePayment,
  recoverIdentity,
  sendCoins,
  sign,
} from './steps';

/** As long as a password manager makes them. */
const NEW_PASSWORD = 'Another-horse-7'.padEnd(64, '-8z');
const TO = '0x00000000000000000000000000000000000A11cE';

async function changePassword(phone: Phone, [old, next, again]: [string, string, string]): Promise<void> {
  await find(phone, 'oldPassword').fill(old);
  await find(phone, 'newPassword').fill(next);
  await find(phone, 'repeatNewPassword').fill(again);
  await find(phone, 'done').click();
}

/**
 * Closes the alert by its only button; with several, the click would fail as ambiguous.
 */
const confirmAlert = async (phone: Phone, text: string) => {
  const alert = phone.page.getByRole('alertdialog');
  await alert.getByText(text).waitFor();
  await alert.getByRole('button').click();
};

journey('after a change of password the next payment takes only the new one', async ({ phone }) => {
  await recoverIdentity(phone);
  await find(phone, 'manageWallet').click();
  await find(phone, 'changePassword').waitFor();
  await picture(phone.page, 'wallet');
  await find(phone, 'changePassword').click();
  expect(await find(phone, 'done').isDisabled()).toBe(true);
  // Each attempt fails for a different reason. This one is too short and also repeated wrongly,
  // and the length is what gets reported.
  await changePassword(phone, [PASSWORD, 'short', 'other']);
  await confirmAlert(phone, 'At least 8 characters');
  await changePassword(phone, [PASSWORD, NEW_PASSWORD, 'Another-horse-8']);
  await confirmAlert(phone, "The passwords don't match.");
  await changePassword(phone, ['wrong-password', NEW_PASSWORD, NEW_PASSWORD]);
  await confirmAlert(phone, 'Wrong password. Please try again.');
  await picture(phone.page, 'change password');
  await changePassword(phone, [PASSWORD, NEW_PASSWORD, NEW_PASSWORD]);
  await findText(phone, 'Changed').waitFor();
  await find(phone, 'changePassword').waitFor();
  await find(phone, 'navBack').click();

  await preparePayment(phone, { symbol: 'ETH', to: TO, amount: '1' });
  await findButton(phone, 'Next').click();
  // The refusal leaves the sheet open, so the new password can be given on the same payment.
  await sign(phone, PASSWORD);
  await findText(phone, 'Wrong password. Please try again.').waitFor();
  await sign(phone, NEW_PASSWORD);
  await find(phone, 'signSheet').waitFor({ state: 'detached' });
});

journey('whoever cancels a lapsed login pays without being asked again', async ({ phone }) => {
  const { state } = phone.network;
  await recoverIdentity(phone);
  // The server must demand a login and forget its tokens before the restart, or the app would come
  // up still logged in.
  state.requiresLogin = true;
  state.tokens.clear();
  await phone.reopen();
  await findText(phone, "Confirm it's you").waitFor();
  await find(phone, 'promptCancel').click();
  await sendCoins(phone, { symbol: 'ETH', to: TO, amount: '1' });
  expect(await find(phone, 'promptCancel').count()).toBe(0);
  // Refreshes in the background are refused until now, and heard of a little later.
  state.requiresLogin = false;
  await picture(phone.page, 'password-not-asked');
  // Refills the same array, so whoever else holds it sees the shortened list; errors without 401
  // stay in it.
  phone.errors.splice(0, phone.errors.length, ...phone.errors.filter((error) => !error.includes('401')));
});
