import { expect } from 'vitest';
import { payBitcoin } from '../../local/services/bitcoin';
import { payCosmos } from '../../local/services/cosmos';
import { payNervos } from '../../local/services/nervos';
import { payTezos } from '../../local/services/tezos';
import { payTron } from '../../local/services/tron';
import { EOS_RECEIVER, makeEosWallet, passEosTip, readEos } from './eos';
import { journey, type Phone } from './phone';
import { openSite, signForSite } from './sites';
import { find, findButton, findText, readTables, recoverWallets } from './steps';

const TRON_RECEIVER = 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL';

async function chooseWallet(phone: Phone, name: string): Promise<void> {
  await find(phone, 'switchWallet').click();
  await phone.page.getByTestId('walletRow').filter({ hasText: name, visible: true }).click();
  await findButton(phone, 'Transfer').waitFor();
}

const approve = (phone: Phone) => find(phone, 'confirm').click();

journey('an EOS page has a payment signed, but none that it tells otherwise', async ({ phone }) => {
  const { network } = phone;
  await recoverWallets(phone, ['EOS']);
  await makeEosWallet(phone);
  await chooseWallet(phone, 'Alice');
  await passEosTip(phone);
  const { press, expectText } = await openSite(phone, 'eos');

  await press('Connect');
  await approve(phone);
  await expectText('alice1234512');
  await press('Sign in');
  await signForSite(phone, 'dapp-eos-message', 'Welcome to the game', 'eos.localhost');
  await expectText(/^SIG_K1_/);
  await press('Pay 1 EOS');
  await signForSite(phone, 'dapp-eos-payment', 'eos.localhost', '1.0000 EOS', 'a sword');
  await expectText(/^paid in [0-9a-f]{64}$/);
  expect(readEos(network.state, EOS_RECEIVER)).toBe(10_000n);

  await press('Pay a little');
  await expectText(/^failed: .*The transaction data is not valid\. It was not signed\.$/);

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
  payTron(state, payer, 50_000_000, 5_000_000n);
  payTron(state, TRON_RECEIVER, 1);
  await chooseWallet(phone, 'TRX');
  const { press, expectText } = await openSite(phone, 'tron');

  await press('Connect');
  await expectText(payer);
  await press('Sign in');
  await approve(phone);
  await signForSite(phone, 'dapp-tron-message', payer, 'tron.localhost');
  await expectText(/^0x[0-9a-f]{130}$/);
  await press('Pay 1 TRX');
  await signForSite(phone, 'dapp-tron-payment', TRON_RECEIVER);
  await expectText(/^paid in [0-9a-f]{64}$/);
  await press('Pay 2 USDT');
  await signForSite(phone, 'dapp-tron-contract', TRON_RECEIVER);
  await expectText(/^2000000 after [0-9a-f]{64}$/);
  await press('Pay with a memo');
  await signForSite(phone, 'dapp-tron-memo', TRON_RECEIVER, 'Order 7');
  await expectText(/^paid in [0-9a-f]{64}$/);
  expect(state.tron.accounts.get(TRON_RECEIVER)?.balance).toBe(2_000_001);

  await press('Pay a little');
  await findText(phone, 'The transaction data is not valid. It was not signed.').waitFor();
  await findButton(phone, 'OK').click();
  await expectText('null');
});

journey('a Polkadot page has a call signed', async ({ phone }) => {
  await recoverWallets(phone, ['POLKADOT']);
  await chooseWallet(phone, 'DOT');
  const { press, expectText } = await openSite(phone, 'polkadot');
  await press('Connect');
  await approve(phone);
  await expectText(/^1\w{46,47}$/);
  await press('Pay 1 DOT');
  await signForSite(phone, 'dapp-polkadot', 'balances.transferAllowDeath(dest, value)');
  await expectText(/^0x[0-9a-f]{128,130}$/);
});

journey('a page pays with Bitcoin, but can not have coins lost as a fee', async ({ phone }) => {
  const { state } = phone.network;
  await recoverWallets(phone);
  const wallets = Object.values((await readTables(phone)).Wallet.itemsById);
  const payer = wallets.find(({ chainType }) => chainType === 'BITCOIN')?.address ?? '';
  payBitcoin(state, 'BITCOIN', payer, 100_000_000);
  await chooseWallet(phone, 'BTC');
  const { press, expectText } = await openSite(phone, 'coins');

  await press('Lose Bitcoin');
  await approve(phone);
  await expectText(/^failed/);
  await press('Pay with Bitcoin');
  await signForSite(phone, 'dapp-bitcoin', '0.05 BTC');
  await expectText(/^[0-9a-f]{64}$/);
  const left = state.bitcoin.coins.filter(({ amount }) => amount < 95_000_000 && amount > 94_990_000);
  expect(left).toHaveLength(1);
});

const findWallet = async (phone: Phone, chainType: string) => {
  const wallets = Object.values((await readTables(phone)).Wallet.itemsById);
  return wallets.find((wallet) => wallet.chainType === chainType)?.address ?? '';
};

journey('pages pay on Cosmos and Nervos and delegate on Tezos', async ({ phone }) => {
  const { state } = phone.network;
  await recoverWallets(phone, ['COSMOS', 'TEZOS', 'NERVOS']);
  const [cosmos, tezos, nervos] = await Promise.all(
    ['COSMOS', 'TEZOS', 'NERVOS'].map((chainType) => findWallet(phone, chainType)),
  );
  payCosmos(state, cosmos ?? '', 5_000_000n, 'umuon');
  payTezos(state, tezos ?? '', 5_000_000);
  payNervos(state, nervos ?? '', 150);

  const cases = [
    ['ATOM', 'Pay with Cosmos', 'a cup', /^[0-9A-F]{64}$/],
    ['XTZ', 'Delegate Tezos', 'tz1WCd2jm4uSt4vntk4vSuUWoZQGhLcDuR9q', /^o\w{50}$/],
    ['CKB', 'Pay with Nervos', '149.9999', /^0x[0-9a-f]{64}$/],
  ] as const;
  for (const [wallet, button, shown, answer] of cases) {
    await chooseWallet(phone, wallet);
    const { press, expectText } = await openSite(phone, 'coins');
    await press(button);
    if (wallet === 'ATOM') await approve(phone);
    await signForSite(phone, `dapp ${wallet}`, shown, 'coins.localhost');
    await expectText(answer);
    await find(phone, 'webViewClose').click();
  }
  expect(state.tezos.accounts.get(tezos ?? '')?.delegate).toBeTruthy();
  expect(state.nervos.sent).toHaveLength(1);
});
