/*
 * Lets payments hang by holding back blocks, then replaces them from the history and checks which
 * transaction the chain and the app settle on. Each round runs payAndHang, replace and finish in
 * that order, and finish ends on the home page, where the next round begins. The three rounds
 * cover a speed-up, a cancellation, and an original that beats its replacement.
 */
import { expect } from 'vitest';
import type { Tx } from '../../src/store/transactions/txRecord';
import type { Locator } from './page';
import { journey, type Phone, picture } from './phone';
import {
  editTables,
  find,
  findButton,
  findText,
  preparePayment,
  readPayments,
  recoverIdentity,
  sign,
} from './steps';

const TO = '0x00000000000000000000000000000000000b0B0b';
const ETHER = 10n ** 18n;

/** The app takes a tap on a page that has just opened for the second one of a double tap. */
async function tapOnNewPage({ page }: Phone, target: Locator): Promise<void> {
  await target.waitFor();
  await page.waitForTimeout(1000);
  await target.click();
}

/** What the chain says of payer and receiver. */
async function readChain({ network: { ethereum, accounts } }: Phone) {
  const nonce = await ethereum.request('eth_getTransactionCount', [accounts[0]?.address, 'latest']);
  return { nonce: Number(nonce), received: await ethereum.getBalance(TO) };
}

async function findPayment(phone: Phone, isWanted: (payment: Tx) => boolean): Promise<Tx> {
  // Each call reads the stored tables afresh, so the record handed back is as new as the last
  // read.
  const find = async () => (await readPayments(phone)).find(isWanted);
  await expect.poll(find, { timeout: 30_000 }).toBeTruthy();
  return (await find()) as Tx;
}

/** Pays one ether, waits until the app takes the payment for one that hangs, and opens the history. */
async function payAndHang(phone: Phone): Promise<Tx> {
  await preparePayment(phone, { symbol: 'ETH', to: TO, amount: '1' });
  await findButton(phone, 'Next').click();
  await sign(phone);
  await findButton(phone, /History/)
    .filter({ hasText: '1' })
    .waitFor();
  const payment = await findPayment(phone, ({ status }) => status === 'PENDING');
  // Lowering the stored timestamp by 600 makes the payment look old without waiting. The edit
  // reopens the app, and the payment returned below was read before it, so it still has the
  // earlier timestamp.
  await editTables(phone, ({ Tx }) => {
    for (const tx of Object.values(Tx.itemsById)) tx.timestamp = Number(tx.timestamp) - 600;
  });
  await findButton(phone, /History/)
    .filter({ hasText: '1' })
    .click();
  return payment;
}

/** Signs the replacement that a row's button begins. */
async function replace(phone: Phone, button: string, confirm: string, replaced: Tx): Promise<Tx> {
  await tapOnNewPage(phone, findButton(phone, button));
  await find(phone, confirm).waitFor();
  await picture(phone.page, confirm);
  await find(phone, confirm).click();
  await find(phone, 'signSheet').getByText('Payment details').waitFor();
  await picture(phone.page, `${confirm}-signing`);
  await findButton(phone, 'Next').click();
  await sign(phone);
  // The new record points back to the one it replaces through speedFrom.
  const replacement = await findPayment(phone, ({ speedFrom }) => speedFrom === replaced.id);
  await find(phone, 'historyList').waitFor();
  await find(phone, 'signSheet').waitFor({ state: 'hidden' });
  // An account can use a nonce only once, so sharing it is what lets just one of the two be mined.
  expect(Number(replacement.nonce)).toBe(Number(replaced.nonce));
  return replacement;
}

/** Adds the block and returns to the home page by way of a history that agrees with the chain. */
async function finish(phone: Phone, winner: Tx, sends: number): Promise<void> {
  await phone.network.ethereum.mine();
  // Several pages may lie on top of each other, so it goes back until no button for it is left.
  while (await find(phone, 'navBack').isVisible()) await find(phone, 'navBack').click();
  await findButton(phone, /History/).click();
  const rows = phone.page.getByTestId('txRow').filter({ hasText: 'Send', visible: true });
  await findText(phone, 'Pending').waitFor({ state: 'hidden' });
  // A payment and its replacement share one row: the first round signs twice but expects 1.
  await expect.poll(() => rows.count()).toBe(sends);
  await picture(phone.page, `history-${sends}`);
  await tapOnNewPage(phone, rows.first());
  // The newest payment is on top, and its page must show the hash that was mined.
  await findText(phone, winner.txHash).waitFor();
  await findText(phone, 'Successful').waitFor();
  await picture(phone.page, `detail-${sends}`);
  // The first step leads back to the history, the second to the home page.
  await tapOnNewPage(phone, find(phone, 'navBack'));
  await tapOnNewPage(phone, find(phone, 'navBack'));
}

journey('payments that hang are sped up and cancelled, and one wins the race', async ({ phone }) => {
  const { ethereum } = phone.network;
  await recoverIdentity(phone);
  ethereum.holdBlocks(true);
  const { nonce } = await readChain(phone);

  const slow = await payAndHang(phone);
  await picture(phone.page, 'history-pending');
  // The replacement is awaited as an argument, so it is signed and stored before finish adds the
  // block.
  await finish(phone, await replace(phone, 'Speed up', 'confirmSpeedUp', slow), 1);
  expect(await readChain(phone)).toEqual({ nonce: nonce + 1, received: ETHER });

  const unwanted = await payAndHang(phone);
  await finish(phone, await replace(phone, 'Cancel', 'confirmCancel', unwanted), 2);
  // A cancellation uses up a nonce, hence + 2, but the receiver still has just the first ether.
  expect(await readChain(phone)).toEqual({ nonce: nonce + 2, received: ETHER });

  const winner = await payAndHang(phone);
  const loser = await replace(phone, 'Speed up', 'confirmSpeedUp', winner);
  // The loser has to leave the node's pool first: while it is there, the original with the same
  // nonce would have to outbid it. The original is then sent again from the signed bytes in its
  // record.
  await ethereum.request('anvil_dropTransaction', [loser.txHash]);
  await ethereum.request('eth_sendRawTransaction', [winner.rawTx]);
  await finish(phone, winner, 3);
  expect(await readChain(phone)).toEqual({ nonce: nonce + 3, received: 2n * ETHER });
  // The beaten replacement must be gone from the stored records, not merely hidden in the list.
  expect((await readPayments(phone)).filter(({ txHash }) => txHash === loser.txHash)).toEqual([]);
});
