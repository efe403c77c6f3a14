/*
 * Switches the phone's touch sensor between the owner's finger (true) and a stranger's (false),
 * and checks both uses of it: signing a payment and opening the app. Biometric signing is first
 * enabled with the password. After a refused finger the password still works, and the app lock
 * gives way to the right finger alone.
 */
import { expect } from 'vitest';
import { phoneJourney, picture } from './phone';
import {
  enterPassword,
  find,
  findButton,
  findText,
  preparePayment,
  readPayments,
  recoverIdentity,
  sign,
} from './steps';

const payment = { symbol: 'ETH', to: '0x70997970C51812dc3A010C7d01b50e0d17dc79C8', amount: '1' };

phoneJourney(
  "the owner's finger signs payments and opens the app, another one does not",
  async ({ phone }) => {
    const { page } = phone;
    phone.touchSensor?.(true);
    await recoverIdentity(phone);
    await preparePayment(phone, payment);
    await findButton(phone, 'Biometric signing').click();
    await find(phone, 'biometrySwitch').click();
    await enterPassword(phone);
    await findText(phone, 'Saved').waitFor();
    await picture(page, 'finger-known');
    await find(phone, 'navBack').click();

    phone.touchSensor?.(false);
    await findButton(phone, 'Confirm').click();
    await findText(phone, 'Quit signing?').waitFor();
    // The refused finger must leave no payment behind, before the password completes the same one.
    expect(await readPayments(phone)).toEqual([]);
    await findButton(phone, 'Enter password').click();
    await sign(phone);
    await findButton(phone, 'Receive').waitFor();

    phone.touchSensor?.(true);
    await preparePayment(phone, payment);
    await findButton(phone, 'Confirm').click();
    await findButton(phone, 'Receive').waitFor();
    // One payment was signed by password and one by finger.
    expect(await readPayments(phone)).toHaveLength(2);

    await find(phone, 'TabProfile').click();
    await find(phone, 'settings').click();
    await find(phone, 'touchIDSwitch').click();
    await picture(page, 'finger-lock');
    // Set before the app reopens, so that the lock meets the wrong finger first.
    phone.touchSensor?.(false);
    await phone.reopen();
    await find(phone, 'touchIn').click();
    await picture(page, 'finger-refused');
    // isVisible answers at once without waiting, so the picture before it also gives the screen a
    // moment to change.
    expect(await find(phone, 'copyAddress').isVisible()).toBe(false);
    phone.touchSensor?.(true);
    await find(phone, 'touchIn').click();
    await find(phone, 'copyAddress').waitFor();
  },
);
