/*
 * Buys bitcoin with ether and has it paid out to a Bitcoin address. The address must appear
 * unchanged on the order sheet before signing, and the promised amount must then turn up as a
 * single coin in the Bitcoin state of the network.
 */
import { parseUnits } from 'ethers';
import { expect } from 'vitest';
import { exchangeTokens } from '../../local/ethereum/exchange';
import { acceptTerms, openExchange, waitForRate } from './exchange';
import { journey, picture } from './phone';
import { enterPassword, find, findButton, findText } from './steps';

const BITCOIN_PAYEE = 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4';
const BTC = exchangeTokens.find(({ symbol }) => symbol === 'BTC')?.address ?? '';

journey('what was bought is delivered on another chain', async ({ phone }) => {
  const { page, network } = phone;
  await openExchange(phone);
  await find(phone, 'taker-token').click();
  await find(phone, 'token-BTC').click();
  await find(phone, 'xChainReceiver').fill(BITCOIN_PAYEE);
  await find(phone, 'maker-input').fill('1');
  await acceptTerms(phone);
  await waitForRate(phone);
  await find(phone, 'confirmTrade').click();
  const promised = await find(phone, 'orderReceived').innerText();
  expect(await find(phone, 'orderReceiver').innerText()).toBe(BITCOIN_PAYEE);
  await picture(page, 'trade-for-bitcoin');
  await findButton(phone, 'Sign').click();
  await enterPassword(phone);
  await findText(phone, 'Completed').waitFor();

  const { coins } = network.state.bitcoin;
  // With 8 decimals a promise of 0.05 becomes 5000000. The array must match in length too, so a
  // second payout would fail here.
  expect(coins).toMatchObject([{ amount: Number(parseUnits(promised, 8)) }]);
  const owner = network.accounts[0]?.address ?? '';
  // The bought token must not stay with the user on Ethereum. The balance is polled because it may
  // settle a little after the app says Completed.
  await expect.poll(() => network.ethereum.getTokenBalance(owner, BTC), { timeout: 10_000 }).toBe(0n);
});
