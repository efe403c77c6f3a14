/*
 * Plays a payment whose key stays on a phone without a connection. The watching phone knows only
 * the address, which the cold phone first proves with a signature; then the watching phone
 * prepares a payment, has it signed and sends it. `exchange` serves both rounds: a request goes
 * one way as a code on the screen, and the signature comes back the same way.
 */
import { parseEther } from 'ethers';
import { expect, test } from 'vitest';
import { openPhone, type Phone, picture } from './phone';
import {
  find,
  findButton,
  findText,
  findToken,
  preparePayment,
  recoverIdentity,
  recoverWallets,
  sign,
} from './steps';

/**
 * Gives the watching phone an identity of its own, so that it doesn't hold the key of the address
 * it watches.
 */
const OTHER_PHRASE =
  'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about';
/** As a page of the app's makers links to the form. */
const WATCH_IMPORT = 'velmorav2://navigate/WalletImport?chainType=ETHEREUM&mode=WATCHING';
/**
 * Must own nothing at the start, as the test compares its whole balance with the payment.
 */
const TO = '0x00000000000000000000000000000000000A11cE';

/** Holds the code on one phone's sheet before the open scanner of the other. */
async function scan(scanner: Phone, shown: Phone): Promise<void> {
  const sheet = find(shown, 'signSheet');
  await sheet.getByRole('img', { name: 'QR Code' }).waitFor();
  await scanner.scan(await sheet.screenshot());
}

/** The cold phone signs what it has scanned, and the watching one takes the signature over. */
async function exchange(watching: Phone, cold: Phone, name: string): Promise<void> {
  // Needs the request open on the watching phone and the scan button in reach on the cold one.
  // "Done" at the end clears the cold phone's sheet for the next round.
  await picture(watching.page, `${name}-request`);
  await find(cold, 'scan').click();
  await scan(cold, watching);
  await findButton(cold, 'Next').waitFor();
  await picture(cold.page, `${name}-shown`);
  await findButton(cold, 'Next').click();
  await picture(cold.page, `${name}-password`);
  await sign(cold);

  await findButton(watching, 'Next').click();
  await findButton(watching, 'Scan').click();
  await scan(watching, cold);
  await picture(cold.page, `${name}-signature`);
  await findText(cold, 'Done').click();
  await picture(watching.page, `${name}-scanned`);
}

test('an offline phone proves its address and signs for the phone that watches it', async () => {
  const cold = await openPhone();
  const { network } = cold;
  const { address = '' } = network.accounts[0] ?? {};
  const watching = await openPhone({
    network,
    settings: { BUILD_ENV: 'PRODUCTION', PRODUCTION_NETWORK: network.url },
  });
  try {
    await Promise.all([recoverIdentity(cold), recoverWallets(watching, [], OTHER_PHRASE)]);
    // Cuts the phone off only now, because recovering the identity above may still need the
    // services.
    await cold.answer(/\/hosts\//, (route) => route.abort());

    await watching.openLink(WATCH_IMPORT);
    // Typed in lower case, and so without the checksum that capital letters carry in an Ethereum
    // address.
    await find(watching, 'watchAddress').fill(address.toLowerCase());
    await picture(watching.page, 'watch-import');
    await find(watching, 'watchSubmit').click();
    await exchange(watching, cold, 'watch-proof');
    await findButton(watching, 'Confirm').click();
    await findToken(watching, 'ETH').waitFor();

    await preparePayment(watching, { symbol: 'ETH', to: TO, amount: '1.5' });
    await findButton(watching, 'Next').click();
    await exchange(watching, cold, 'watch-payment');
    await findButton(watching, 'Send transaction').click();
    await expect.poll(() => network.ethereum.getBalance(TO), { timeout: 30_000 }).toBe(parseEther('1.5'));

    // One phone is offline, and some services of a release have no stand-in.
    const isUnreachable = (error: string) => /ERR_(FAILED|NAME_NOT_RESOLVED)/.test(error);
    expect([...watching.errors, ...cold.errors].filter((error) => !isUnreachable(error))).toEqual([]);
  } finally {
    await picture(watching.page, 'watch-end');
    await picture(cold.page, 'watch-cold-end');
    // The network belongs to the cold phone, which opened it, so the phone that borrowed it closes
    // first.
    await watching.close();
    await cold.close();
  }
});
