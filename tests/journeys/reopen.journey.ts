/*
 * Closes the app at awkward moments and checks what it makes of its stored records afterwards. The
 * first journey reopens it while a payment is still pending, the second empties whole tables while
 * it is closed. Both judge by what the home page shows, and the first also by the chain.
 */
import { parseEther } from 'ethers';
import { expect } from 'vitest';
import { journey, picture } from './phone';
import {
  editTables,
  find,
  findButton,
  findToken,
  preparePayment,
  readPayments,
  recoverIdentity,
  sign,
} from './steps';

journey('a payment outlives the tab that sent it, and is paid once', async ({ phone }) => {
  const { ethereum, accounts } = phone.network;
  const payer = accounts[0]?.address ?? '';
  const to = '0x00000000000000000000000000000000000A11cE';
  const countPayments = async (block: string) =>
    Number(await ethereum.request('eth_getTransactionCount', [payer, block]));

  await recoverIdentity(phone);
  // Blocks must be held before the payment is sent, or it could be final before the app is
  // reopened.
  ethereum.holdBlocks(true);
  await preparePayment(phone, { symbol: 'ETH', to, amount: '1.5' });
  await findButton(phone, 'Next').click();
  await sign(phone);
  // The pending count includes transactions that no block holds yet, so 1 means that the node has
  // the payment. The short interval lets the reopening follow closely.
  await expect.poll(() => countPayments('pending'), { interval: 20, timeout: 60_000 }).toBe(1);
  await phone.reopen();

  const history = findButton(phone, /History/);
  await history.filter({ hasText: '1' }).waitFor();
  await picture(phone.page, 'reopen-pending');
  expect(await readPayments(phone)).toMatchObject([{ status: 'PENDING', amount: String(parseEther('1.5')) }]);

  await ethereum.mine();
  ethereum.holdBlocks(false);
  await history.filter({ hasNotText: '1' }).waitFor();
  // 10 000 − 1.5 leaves 9 998.5, and the fee takes about 0.0003 more.
  await findToken(phone, 'ETH').filter({ hasText: '9\u202f998.4997' }).waitFor();
  expect(await find(phone, 'assetList').innerText()).toContain('1\u202f000\u202f000');
  // A second payment, waiting or mined, would raise one of the two counts to 2.
  expect([await countPayments('pending'), await countPayments('latest')]).toEqual([1, 1]);
  expect(await ethereum.getBalance(to)).toBe(parseEther('1.5'));
});

journey('records that were lost come back with the money at the next start', async ({ phone }) => {
  await recoverIdentity(phone);
  for (const lost of [['AssetToken'], ['Wallet', 'AssetToken']]) {
    // In the second round this also proves that the first loss was made good before more is taken
    // away.
    await findToken(phone, 'TSD').waitFor();
    await editTables(phone, (tables) => {
      for (const name of lost) Object.assign(tables, { [name]: { items: [], itemsById: {} } });
    });
    await findToken(phone, 'ETH').filter({ hasText: '10\u202f000' }).waitFor();
  }
  await findToken(phone, 'TSD').waitFor();
});
