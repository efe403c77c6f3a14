/*
 * Drives a simulated hardware wallet next to the app, with the device's state and buttons reached
 * through the network object. The first journey pairs a new device, breaks off three payments,
 * completes one, then updates, renames and unpairs it. The second begins with a device that
 * already has a wallet and an owner, and puts one obstacle after another in the way of a payment.
 * Both read the app's stored tables as well as the screen, since a refused payment must leave no
 * record.
 */
import { parseEther, toQuantity } from 'ethers';
import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import {
  find,
  findButton,
  findText,
  preparePayment,
  readPayments,
  readTables,
  recoverIdentity,
} from './steps';

const RECEIVER = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';

/** From the list of found devices to wallets in the app. */
async function setUp(phone: Phone): Promise<void> {
  const { page, network } = phone;
  await find(phone, 'connectDevice').click();
  await findText(phone, 'Pair your Torvi').waitFor();
  await picture(page, 'hardware binding');
  // A wrong code goes first, to show that pairing can be tried again.
  await find(phone, 'bindingCode').fill('ZZZZ2222');
  await findText(phone, 'Wrong pairing code. Please try again.').waitFor();
  await findButton(phone, 'Confirm').click();
  // The form must be empty and the device must show its code again before the right one is typed,
  // or the input would meet the end of the failed attempt.
  await expect.poll(() => find(phone, 'bindingCode').inputValue()).toBe('');
  await expect.poll(() => network.device.read()[0]).toBe('Pairing code');
  // Read from the device at this moment and not earlier, so it is the code that is valid after the
  // failed attempt.
  await find(phone, 'bindingCode').fill(network.device.state.bindCode);
  await find(phone, 'boundCode').waitFor();
  await picture(page, 'hardware code');
  await find(phone, 'understood').click();
  await picture(page, 'hardware activation');
  await findText(phone, 'Set up your Torvi').waitFor();
  await picture(page, 'hardware guide');
  // Plays the owner's part on the device, which the app can't do itself. It comes before 'next'
  // because the steps after it need a wallet to exist there.
  network.device.createWallet();
  await find(phone, 'next').click();
  await findText(phone, 'Install the applications').waitFor();
  await picture(page, 'hardware applets');
  await findText(phone, 'The last step').waitFor();
  await picture(page, 'hardware import');
  await findButton(phone, 'Receive').waitFor();
}

/** From the home page to the moment when the device waits for its button. */
async function toSignature(phone: Phone): Promise<void> {
  // Stops while the app is waiting, so the caller decides how the device answers: pressed, refused
  // or out of reach.
  await preparePayment(phone, { symbol: 'ETH', to: RECEIVER, amount: '1' });
  await findButton(phone, 'Sign with Torvi').click();
  await findButton(phone, 'Please confirm on your Torvi').waitFor();
}

const leaveForm = async (phone: Phone) => {
  // Needed after a payment that failed, where the form stays open. After a successful one the app
  // returns to the home page by itself.
  await find(phone, 'navBack').click();
  await findButton(phone, 'Receive').waitFor();
};

async function openWallets(phone: Phone): Promise<void> {
  await findButton(phone, 'Switch wallet').click();
  await findText(phone, 'Manage').click();
}

journey('a hardware wallet is paired, pays, is looked after and unpaired', async ({ phone }) => {
  const { page, network } = phone;
  const { device, ethereum } = network;
  await recoverIdentity(phone);
  await openWallets(phone);
  await find(phone, 'pairHardWallet').click();
  await picture(page, 'hardware search');
  await setUp(phone);
  await findText(phone, 'Torvi paired').waitFor();
  await findButton(phone, 'Close').click();

  const wallets = Object.values((await readTables(phone)).Wallet.itemsById);
  // The app also holds wallets of the recovered identity, so the device's wallet is picked by its
  // source.
  const wallet = wallets.find(({ source }) => source === 'TORVI');
  // The new wallet has no money. Anvil sets its balance to 5 ether directly, which covers the
  // payment of 1 and its fee.
  await ethereum.request('anvil_setBalance', [wallet?.address, toQuantity(parseEther('5'))]);
  await ethereum.mine();
  const before = await ethereum.getBalance(RECEIVER);

  // Refused, lost before the button was pressed, and lost after it.
  const failures: [end: () => void, text: string][] = [
    [() => device.press(false), 'You declined on your Torvi.'],
    [() => device.carry(false), 'Your Torvi is disconnected.'],
    [() => device.press(true, { losesConnection: true }), 'Your Torvi is disconnected.'],
  ];
  // The same payment is started anew for each failure. The device must show what it is asked to
  // sign before its answer is given.
  for (const [end, text] of failures) {
    await toSignature(phone);
    expect(device.read()).toContain('Pay: 1 ETH');
    await picture(page, 'hardware signing');
    end();
    await findText(phone, text).waitFor();
    await picture(page, `hardware ${text}`);
    // Brings the device back into reach for the next round; after a plain refusal it was never
    // away.
    device.carry(true);
    await leaveForm(phone);
  }
  expect(await readPayments(phone)).toEqual([]);
  // Covers the third case above all: the button was pressed, yet the signature must not have led
  // to a payment.
  expect(await ethereum.getBalance(RECEIVER)).toBe(before);

  await toSignature(phone);
  device.press(true);
  // The receiver has to gain exactly 1 ether, as the sender bears the fee. The wait allows for the
  // transaction to be mined.
  await expect.poll(() => ethereum.getBalance(RECEIVER), { timeout: 30_000 }).toBe(before + parseEther('1'));
  await findButton(phone, 'Receive').waitFor();
  expect(await readPayments(phone)).toHaveLength(1);

  // Publishing a newer application makes the notice about an update appear on the page opened
  // next. It is dismissed at first and taken up after the renaming.
  device.release('Ethereum', '1.1.0');
  await openWallets(phone);
  await findText(phone, '87%').waitFor();
  await picture(page, 'hardware manage');
  await findText(phone, 'Please update your Torvi').waitFor();
  await find(phone, 'cancel').click();

  await find(phone, 'viewCode').click();
  await expect.poll(() => find(phone, 'authCode').innerText()).toBe(device.state.bindCode);
  await picture(page, 'hardware view code');
  await find(phone, 'navBack').click();

  await find(phone, 'rename').click();
  await find(phone, 'promptInput').fill('Savings');
  await find(phone, 'promptConfirm').click();
  // The new name has to reach the device too, not just the app's own page.
  await expect.poll(() => find(phone, 'deviceName').innerText()).toBe('Savings');
  expect(device.state.name).toBe('Savings');

  // The new connection finds the update again.
  await findButton(phone, 'Upgrade now').click();
  await find(phone, 'applet-Ethereum').getByText('Installed').waitFor();
  expect(device.state.applets.Ethereum?.installed).toBe('1.1.0');
  await find(phone, 'install-TRON').click();
  await picture(page, 'hardware applet list');
  await find(phone, 'applet-TRON').getByText('Installed').waitFor();
  // Reads the chains of the device's wallets from storage. Installing the TRON application has to
  // add a wallet there, and unpairing has to remove both.
  const readChains = async () =>
    Object.values((await readTables(phone)).Wallet.itemsById)
      .filter(({ source }) => source === 'TORVI')
      .map(({ chainType }) => chainType);
  await expect.poll(readChains).toEqual(['ETHEREUM', 'TRON']);
  await find(phone, 'navBack').click();

  await find(phone, 'unbind').click();
  await findButton(phone, 'Confirm').click();
  await findButton(phone, 'Receive').waitFor();
  await expect.poll(readChains).toEqual([]);
});

journey('a hardware wallet that is not ready pays nothing and says why', async ({ phone }) => {
  const { page, network } = phone;
  const { device, ethereum } = network;
  // A device in this state already has a wallet, so pairing it skips the guide and the creation
  // that setUp goes through.
  Object.assign(device.state, { lifeTime: 'life_time_wallet_ready', owner: 'another phone' });
  device.install('TRV', 'Ethereum');
  await recoverIdentity(phone);
  await openWallets(phone);
  await find(phone, 'pairHardWallet').click();
  await find(phone, 'connectDevice').click();
  await findText(phone, 'This Torvi is paired with another phone').waitFor();
  await picture(page, 'hardware of another phone');
  await find(phone, 'bindingCode').fill('ZZZZ2222');
  await findText(phone, 'Wrong pairing code. Please try again.').waitFor();
  await findButton(phone, 'OK').click();
  // A touch on the third cell leaves two characters.
  await find(phone, 'bindingCode').click({ position: { x: 90, y: 20 } });
  await expect.poll(() => find(phone, 'bindingCode').inputValue()).toBe('ZZ');
  // A touch on the first cell comes before the right code is filled in, as the touch on the third
  // had cut the wrong one down to ZZ.
  await find(phone, 'bindingCode').click({ position: { x: 10, y: 20 } });
  await find(phone, 'bindingCode').fill(device.state.bindCode);
  await findButton(phone, 'Close').click();

  // The wallet just added through the device is the last one stored. It gets money so that an
  // empty balance can't be the reason for the refusals below.
  const wallet = Object.values((await readTables(phone)).Wallet.itemsById).at(-1);
  await ethereum.request('anvil_setBalance', [wallet?.address, toQuantity(parseEther('5'))]);
  await ethereum.mine();
  // The owner after pairing is this phone. It is kept because one obstacle overwrites it and the
  // reset has to put it back.
  const owner = device.state.owner;
  // Pairs a changed device state with a part of the notice it causes and with the way to close
  // that notice, which differs from case to case.
  const obstacles: [state: object, text: string, close: () => Promise<void>][] = [
    [{ isInReach: false }, 'not found', () => findButton(phone, 'OK').click()],
    [{ isInMenu: true }, "can't take requests", () => find(phone, 'closeBackToHome').click()],
    [{ owner: 'another phone' }, 'paired with another phone', () => findButton(phone, 'Cancel').click()],
    [{ sdkMode: 'update' }, 'Please update Velmora', () => find(phone, 'cancel').click()],
  ];
  await preparePayment(phone, { symbol: 'ETH', to: RECEIVER, amount: '1' });
  for (const [state, text, close] of obstacles) {
    // Dropping the connection first makes the app connect anew, so that it meets the changed state
    // and not what it learned before.
    device.carry(false);
    device.carry(true);
    Object.assign(device.state, state);
    await findButton(phone, 'Sign with Torvi').click();
    // The text can occur more than once on the page, so the last visible match is taken.
    await page.getByText(text).filter({ visible: true }).last().waitFor();
    await picture(page, `hardware ${text}`);
    await close();
    // Resets all four fields, whichever was changed, so that the obstacles don't add up. The
    // payment form stays open for the next one.
    Object.assign(device.state, { isInReach: true, isInMenu: false, owner, sdkMode: 'none' });
  }
  expect(await readPayments(phone)).toEqual([]);
});
