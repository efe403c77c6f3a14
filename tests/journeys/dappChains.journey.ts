import { expect } from 'vitest';
import { payBitcoin } from '../../local/services/bitcoin';
import { payTron } from '../../local/services/tron';
import { EOS_RECEIVER, makeEosWallet, passEosTip, readEos } from './eos';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, readTables, recoverWallets, sign } from './steps';

const TRON_RECEIVER = 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL';

async function chooseWallet(phone: Phone, name: string): Promise<void> {
  await find(phone, 'switchWallet').click();
  await phone.page.getByTestId('walletRow').filter({ hasText: name, visible: true }).click();
  await findButton(phone, 'Transfer').waitFor();
}

/** Opens a site of the local network in the app, and presses its buttons. */
async function openSite(phone: Phone, site: string) {
  const { page, network } = phone;
  const url = `http://${site}.localhost:${new URL(network.url).port}/`;
  await page.evaluate(
    (hash) => {
      location.hash = hash;
    },
    `link=${encodeURIComponent(url)}`,
  );
  // The local network's sites have no certificates.
  await findText(phone, 'Continue anyway').click();
  const frame = page.frameLocator('iframe').last();
  const press = (name: string) => frame.getByRole('button', { name, exact: true }).click();
  const readAnswer = () => frame.locator('#answer').innerText();
  const expectAnswer = (answer: RegExp | string) =>
    expect.poll(readAnswer, { timeout: 30_000 }).toMatch(answer);
  return { press, expectAnswer };
}

const approve = (phone: Phone) => find(phone, 'confirm').click();

async function signSheet(phone: Phone, name: string, ...shown: string[]): Promise<void> {
  const sheet = find(phone, 'signSheet');
  for (const text of shown) await sheet.getByText(text).first().waitFor();
  await picture(phone.page, name);
  await findButton(phone, /^(Next|Confirm)$/).click();
  await sign(phone);
}

journey('an EOS page logs its user in and has a payment signed as it is', async ({ phone }) => {
  const { network } = phone;
  await recoverWallets(phone, ['EOS']);
  await makeEosWallet(phone);
  await chooseWallet(phone, 'Alice');
  await passEosTip(phone);
  const { press, expectAnswer } = await openSite(phone, 'eos');

  await press('Connect');
  await approve(phone);
  await expectAnswer('alice1234512');
  await press('Sign in');
  await signSheet(phone, 'dapp-eos-message', 'Welcome to the game');
  await expectAnswer(/^SIG_K1_/);
  await press('Pay 1 EOS');
  await signSheet(phone, 'dapp-eos-payment', '1.0000 EOS', 'a sword');
  await expectAnswer(/^paid in [0-9a-f]{64}$/);
  expect(readEos(network.state, EOS_RECEIVER)).toBe(10_000n);

  await press('Pay a little');
  await find(phone, 'signSheet').getByText('1.0000 EOS').waitFor();
  await find(phone, 'signSheet').getByRole('button', { name: 'Close' }).click();
  await expectAnswer(/^failed: 4001/);

  await press('Leave');
  await find(phone, 'signSheet').waitFor();
  await find(phone, 'signSheet').waitFor({ state: 'hidden' });
  expect(readEos(network.state, EOS_RECEIVER)).toBe(10_000n);
});

journey('a Tron page has a payment signed, but none that it tells otherwise', async ({ phone }) => {
  const { state } = phone.network;
  await recoverWallets(phone, ['TRON']);
  const wallets = Object.values((await readTables(phone)).Wallet.itemsById);
  const payer = wallets.find(({ chainType }) => chainType === 'TRON')?.address ?? '';
  payTron(state, payer, 50_000_000);
  payTron(state, TRON_RECEIVER, 1);
  await chooseWallet(phone, 'TRX');
  const { press, expectAnswer } = await openSite(phone, 'tron');

  await press('Connect');
  await expectAnswer(payer);
  await press('Sign in');
  await approve(phone);
  await signSheet(phone, 'dapp-tron-message', payer);
  await expectAnswer(/^0x[0-9a-f]{130}$/);
  await press('Pay 1 TRX');
  await signSheet(phone, 'dapp-tron-payment', TRON_RECEIVER);
  await expectAnswer(/^paid in [0-9a-f]{64}$/);
  expect(state.tron.accounts.get(TRON_RECEIVER)?.balance).toBe(1_000_001);

  await press('Pay a little');
  await findText(phone, 'The transaction data is not valid. It was not signed.').waitFor();
  await findButton(phone, 'OK').click();
  await expectAnswer('null');
});

journey('a Polkadot page has a call signed', async ({ phone }) => {
  await recoverWallets(phone, ['POLKADOT']);
  await chooseWallet(phone, 'DOT');
  const { press, expectAnswer } = await openSite(phone, 'polkadot');
  await press('Connect');
  await approve(phone);
  await expectAnswer(/^1\w{46,47}$/);
  await press('Pay 1 DOT');
  await signSheet(phone, 'dapp-polkadot', 'balances.transfer(dest, value)');
  await expectAnswer(/^0x[0-9a-f]{128,130}$/);
});

journey('a page pays with Bitcoin, but can not have coins lost as a fee', async ({ phone }) => {
  const { state } = phone.network;
  await recoverWallets(phone);
  const wallets = Object.values((await readTables(phone)).Wallet.itemsById);
  const payer = wallets.find(({ chainType }) => chainType === 'BITCOIN')?.address ?? '';
  payBitcoin(state, 'BITCOIN', payer, 100_000_000);
  await chooseWallet(phone, 'BTC');
  const { press, expectAnswer } = await openSite(phone, 'coins');

  await press('Lose Bitcoin');
  await approve(phone);
  await expectAnswer(/^failed/);
  await press('Pay with Bitcoin');
  await signSheet(phone, 'dapp-bitcoin', '0.05 BTC');
  await expectAnswer(/^[0-9a-f]{64}$/);
  const left = state.bitcoin.coins.filter(({ amount }) => amount < 95_000_000 && amount > 94_990_000);
  expect(left).toHaveLength(1);
});
