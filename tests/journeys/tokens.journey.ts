import { expect } from 'vitest';
import { token } from '../../local/ethereum/chains';
import { payBitcoin } from '../../local/services/bitcoin';
import { journey, type Phone, picture } from './phone';
import {
  confirmBlocks,
  find,
  findButton,
  findText,
  findToken,
  preparePayment,
  readTables,
  recoverIdentity,
  sign,
  switchNetwork,
} from './steps';

const TO = '0x00000000000000000000000000000000000A11cE';
/** Holds code that answers nothing. */
const SILENT = '0x0000000000000000000000000000000000051e47';
const OTHER = '0x00000000000000000000000000000000000075d1';
/** Answers 8 to `decimals()`, and the text "NEW" to all else. */
const NEW_TOKEN =
  '0x60003560e01c63313ce567146028576020600052600360205262' +
  '4e455760e81b60405260606000f35b600860005260206000f3';

async function goHome(phone: Phone): Promise<void> {
  for (let page = 0; page < 2; page += 1) {
    await findButton(phone, 'Back').click();
    await phone.page.waitForTimeout(700);
  }
}

const readHome = async (phone: Phone) =>
  (await find(phone, 'assetList').innerText()).split('\n').filter((text) => /^[A-Z]{3}$/.test(text));

async function drag(phone: Phone, from: number, to: number): Promise<void> {
  const { page } = phone;
  const handles = page.getByTestId('dragToken').filter({ visible: true });
  const [start, end] = [await handles.nth(from).boundingBox(), await handles.nth(to).boundingBox()];
  if (!start || !end) throw new Error('no handle');
  const x = start.x + start.width / 2;
  await page.mouse.move(x, start.y + 10);
  await page.mouse.down();
  for (let step = 1; step <= 12; step += 1) {
    await page.mouse.move(x, start.y + 10 + ((end.y - start.y) * 1.1 * step) / 12);
    await page.waitForTimeout(30);
  }
  await page.waitForTimeout(300);
  await page.mouse.up();
}

journey('tokens are added, put in order and hidden, and the home page follows', async ({ phone }) => {
  const { page, network } = phone;
  await network.bnb.request('anvil_setCode', [OTHER, NEW_TOKEN]);
  await network.bnb.request('anvil_setCode', [SILENT, '0x00']);
  await recoverIdentity(phone);
  await switchNetwork(phone, 'BNB Smart Chain', 'BNB');

  await find(phone, 'addAsset').click();
  await picture(page, 'manage-bnb');
  await find(phone, 'custom_token').click();
  await find(phone, 'tokenAddress').fill(SILENT);
  await findText(
    phone,
    "The token's symbol and decimals can't be read. Please check the contract address.",
  ).waitFor();
  await picture(page, 'custom-warning');
  await find(phone, 'symbol').fill('ODD');
  await find(phone, 'decimals').fill('3');
  await find(phone, 'saveToken').click();
  await find(phone, 'custom_token').click();
  await find(phone, 'tokenAddress').fill(OTHER);
  await expect.poll(() => find(phone, 'symbol').inputValue()).toBe('NEW');
  await picture(page, 'custom-read');
  await find(phone, 'saveToken').click();

  await find(phone, 'home_asset_tokens').click();
  await findText(phone, 'ODD').waitFor();
  await picture(page, 'home-tokens');
  await drag(phone, 2, 0);
  await findText(phone, 'Custom order').waitFor();
  await picture(page, 'home-tokens-dragged');
  await findButton(phone, /ODD$/).click();
  await picture(page, 'home-tokens-delete');
  await find(phone, 'confirmDelete').click();
  await findText(phone, 'ODD').waitFor({ state: 'detached' });
  await goHome(phone);
  await expect.poll(() => readHome(phone)).toEqual(['BNB', 'NEW', 'TSD']);
  await picture(page, 'home-ordered');
  await phone.reopen();
  await findToken(phone, 'NEW').waitFor();
  await expect.poll(() => readHome(phone)).toEqual(['BNB', 'NEW', 'TSD']);
});

journey('a token is found by its name and by its contract', async ({ phone }) => {
  const { page } = phone;
  await recoverIdentity(phone);
  await findToken(phone, 'TSD').waitFor();
  await find(phone, 'addAsset').click();
  await picture(page, 'manage-ethereum');
  await find(phone, 'home_asset_tokens').click();
  await findButton(phone, /TSD$/).click();
  await find(phone, 'confirmDelete').click();
  await findButton(phone, 'Back').click();
  await find(phone, 'all_asset_tokens').click();
  await findText(phone, 'TSD').waitFor();
  await picture(page, 'all-tokens');
  await findButton(phone, 'Back').click();

  await find(phone, 'searchToken').click();
  await find(phone, 'searchToken').fill('nothing like it');
  await findText(phone, 'No results').waitFor();
  await picture(page, 'search-nothing');
  for (const query of ['dollar', token.address]) {
    await find(phone, 'searchToken').fill(query);
    await findButton(phone, 'Add TSD').waitFor();
  }
  await findButton(phone, 'Add TSD').click();
  await findText(phone, 'Token added').waitFor();
  await picture(page, 'search-added');
  await findButton(phone, 'Cancel').click();
  await findButton(phone, 'Back').click();
  await findToken(phone, 'TSD').waitFor();
});

journey('a finger on the chart tells what was held on its day', async ({ phone }) => {
  const { page, network } = phone;
  await recoverIdentity(phone);
  const wallets = Object.values((await readTables(phone)).Wallet.itemsById);
  const { address = '' } = wallets.find(({ chainType }) => chainType === 'BITCOIN') ?? {};
  const { bitcoin } = network.state;
  payBitcoin(network.state, 'BITCOIN', address, 75_000_000);
  const timestamp = Math.floor(Date.now() / 1000) - 60;
  bitcoin.txs.push({
    txHash: 'ab',
    inputs: [],
    outputs: [...bitcoin.coins],
    timestamp,
    blockNumber: 800_000,
  });
  await find(phone, 'switchWallet').click();
  await page.getByTestId('walletRow').filter({ hasText: 'BTC', visible: true }).click();
  await findToken(phone, 'BTC').filter({ hasText: '0.75' }).click();
  const balance = find(phone, 'chartBalance');
  await expect.poll(() => balance.innerText()).toBe('0.75');
  // The tip that comes over a new page goes before the finger comes.
  const tip = findText(phone, 'Tap here to learn more about this token.');
  await expect.poll(() => tip.isVisible()).toBe(true);
  await find(phone, 'lineChart').hover();
  const chart = await find(phone, 'lineChart').boundingBox();
  if (!chart) throw new Error('no chart');
  await page.mouse.move(chart.x + chart.width / 3, chart.y + 60);
  await page.mouse.down();
  await page.mouse.move(chart.x + chart.width / 2, chart.y + 60, { steps: 5 });
  await expect.poll(() => balance.innerText()).toBe('0');
  await picture(page, 'chart-touched');
  await page.mouse.up();
  await expect.poll(() => balance.innerText()).toBe('0.75');
});

journey('a payment shows on the page of its coin until it is final', async ({ phone }) => {
  const { page, network } = phone;
  await recoverIdentity(phone);
  await switchNetwork(phone, 'BNB Smart Chain', 'BNB');
  await findToken(phone, 'BNB').click();
  await find(phone, 'chartBalance').filter({ hasText: '10\u202f000' }).waitFor();
  await picture(page, 'coin');
  await findButton(phone, 'Back').click();

  network.bnb.holdBlocks(true);
  await preparePayment(phone, { symbol: 'BNB', to: TO, amount: '1.5' });
  await findButton(phone, 'Next').click();
  await sign(phone);
  const payment = find(phone, 'txListItem0');
  await payment.filter({ hasText: 'Pending' }).filter({ hasText: '-1.5' }).waitFor();
  await picture(page, 'coin-pending');
  network.bnb.holdBlocks(false);
  await payment.filter({ hasText: 'Confirming' }).waitFor();
  await picture(page, 'coin-confirming');
  await confirmBlocks(network.bnb);
  await payment.filter({ hasNotText: /Pending|Confirming/ }).waitFor();
  await findText(phone, 'In').click();
  await picture(page, 'coin-received');
});
