/*
 * Trades ether on the exchange up to the moment of signing, once with a password and once with a
 * hardware wallet. Both journeys share prepareTrade, which ends at the sheet with the offer. The
 * first lets the offer lapse before the password is given and checks that no order came in; the
 * second pairs a device, gives it ether and answers its questions one by one.
 */
import { parseEther, parseUnits, toQuantity } from 'ethers';
import { expect } from 'vitest';
import { openExchange, waitForRate } from './exchange';
import { journey, type Phone, picture } from './phone';
import { enterPassword, find, findButton, findText, findToken, readTables } from './steps';

/** From an amount of ether to the sheet that shows the offer. */
async function prepareTrade(phone: Phone, amount: string): Promise<void> {
  // confirmTrade is pressed twice: the first press leads to the terms, and once these are accepted
  // and a rate is there, the second opens the sheet.
  await find(phone, 'maker-input').fill(amount);
  await find(phone, 'confirmTrade').click();
  await find(phone, 'agreeToTerms').click();
  await find(phone, 'confirmTerms').click();
  await phone.page.waitForTimeout(1000);
  await waitForRate(phone);
  await find(phone, 'confirmTrade').click();
  await find(phone, 'orderConfirm').waitFor();
}

journey('an offer that runs out while the password is typed is not signed', async ({ phone }) => {
  const { state } = phone.network;
  // Short enough to lapse during the test, so it has to be set before the offer is asked for.
  state.exchange.orderSeconds = 12;
  await openExchange(phone);
  await prepareTrade(phone, '1');
  await find(phone, 'orderConfirm').click();
  // The password comes only after the offer has lapsed, although the sheet was confirmed in time.
  await phone.page.getByText('The offer has expired').waitFor();
  await enterPassword(phone);
  const alert = phone.page.getByRole('alertdialog');
  expect(await alert.innerText()).toContain('The offer has expired');
  await picture(phone.page, 'expired offer');
  await findButton(phone, 'OK').click();
  await findButton(phone, 'Close').click();
  // A trial hover presses nothing but waits until the sheet no longer covers the button.
  await find(phone, 'confirmTrade').hover({ trial: true });
  expect(state.orders.size).toBe(0);
});

/** From the home page to a paired device whose wallet is the current one. */
async function pairDevice(phone: Phone): Promise<string> {
  const { device } = phone.network;
  await findButton(phone, 'Switch wallet').click();
  await findText(phone, 'Manage').click();
  await find(phone, 'pairHardWallet').click();
  await find(phone, 'connectDevice').click();
  // The code is typed only once the device shows that it is pairing.
  await expect.poll(() => device.read()[0]).toBe('Pairing code');
  await find(phone, 'bindingCode').fill(device.state.bindCode);
  await find(phone, 'understood').click();
  await findText(phone, 'Set up your Torvi').waitFor();
  device.createWallet();
  await find(phone, 'next').click();
  await findButton(phone, 'Receive').waitFor();
  await findButton(phone, 'Close').click();
  // The address is read from the app's stored wallets, where the source marks the one on the
  // device.
  const wallets = Object.values((await readTables(phone)).Wallet.itemsById);
  return wallets.find(({ source }) => source === 'TORVI')?.address ?? '';
}

journey('a hardware wallet trades what its device confirms', async ({ phone }) => {
  const { device, ethereum } = phone.network;
  await openExchange(phone);
  await findText(phone, 'Wallet').click();
  const address = await pairDevice(phone);
  // The node takes the balance in wei as hexadecimal: 5 ether are 5 followed by 18 zeros.
  await ethereum.request('anvil_setBalance', [address, toQuantity(parseEther('5'))]);
  await ethereum.mine();
  // Whoever comes back to the wallet sees what it holds by now.
  await findText(phone, 'Market').click();
  await findText(phone, 'Wallet').click();
  await findToken(phone, 'ETH').filter({ hasText: '5' }).waitFor();
  await findText(phone, 'Market').click();

  await prepareTrade(phone, '1');
  const promised = await find(phone, 'orderReceived').innerText();
  // Waits for the expected text on the device before pressing, so that the answer goes to the
  // right question.
  const sign = async (isConfirmed: boolean, text: string) => {
    await expect.poll(() => device.read().join(' '), { timeout: 20_000 }).toContain(text);
    await picture(phone.page, `device ${text}`);
    device.press(isConfirmed);
  };
  await findButton(phone, 'Sign with Torvi').click();
  // Declining the first request must leave the sheet usable, as the same button starts over below.
  await sign(false, `From: ${address}`);
  await findText(phone, 'You declined on your Torvi.').waitFor();

  // The order, the trade, and what can replace it.
  await findButton(phone, 'Sign with Torvi').click();
  await sign(true, `From: ${address}`);
  await sign(true, 'Pay: 1 ETH');
  await sign(true, `To: ${address}`);
  await findText(phone, 'Completed').waitFor();
  // The promise was read before signing. With 6 decimals, 2990.5 becomes 2990500000, and the
  // wallet must hold at least that.
  expect(await ethereum.getTokenBalance(address)).toBeGreaterThanOrEqual(parseUnits(promised, 6));
});
