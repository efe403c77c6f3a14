/*
 * Sells ether twice and has the proceeds sent elsewhere: first dollars to another Ethereum
 * address, then bitcoin to a Bitcoin address. Both trades go through sellEther, whose returned
 * promise is compared with what the receiver holds afterwards.
 */
import { parseUnits } from 'ethers';
import { expect } from 'vitest';
import { exchangeTokens } from '../../local/ethereum/exchange';
import { acceptTerms, openExchange } from './exchange';
import { journey, type Phone, picture } from './phone';
import { enterPassword, find, findButton, findText } from './steps';

const PAYEE = '0x00000000000000000000000000000000000A11cE';
const BITCOIN_PAYEE = 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx';
const BTC = exchangeTokens.find(({ symbol }) => symbol === 'BTC')?.address ?? '';

/** Sells ether; answers what the order sheet has promised. */
async function sellEther(phone: Phone, name: string): Promise<string> {
  // An input stops showing its placeholder once it has a value, so this waits until the amount to
  // receive has been filled in.
  await find(phone, 'taker-input').and(phone.page.locator(':not(:placeholder-shown)')).waitFor();
  await picture(phone.page, name);
  await find(phone, 'confirmTrade').click();
  const promised = await find(phone, 'orderReceived').innerText();
  await picture(phone.page, `${name}-order`);
  await findButton(phone, 'Sign').click();
  await enterPassword(phone);
  await findText(phone, 'Completed').waitFor();
  await findButton(phone, 'Close').click();
  return promised;
}

journey('what was bought reaches another payee, also on another chain', async ({ phone }) => {
  const { network } = phone;
  await openExchange(phone);
  await find(phone, 'maker-input').fill('1');
  await acceptTerms(phone);

  await find(phone, 'tradeSettings').click();
  await find(phone, 'showPayee').click();
  await find(phone, 'payee').fill(PAYEE);
  await find(phone, 'maker-input').fill('1');
  const dollars = await sellEther(phone, 'trade-for-payee');
  // Equality works without an earlier reading because the payee starts with none of this token.
  // With 6 decimals a promise of 2492.5 is 2492500000.
  expect(await network.goerli.getTokenBalance(PAYEE)).toBe(parseUnits(dollars, 6));

  await find(phone, 'tradeSettings').click();
  await find(phone, 'showPayee').click();
  await find(phone, 'taker-token').click();
  await find(phone, 'token-BTC').click();
  await find(phone, 'xChainReceiver').fill(BITCOIN_PAYEE);
  await find(phone, 'maker-input').fill('1');
  const bitcoins = await sellEther(phone, 'trade-for-bitcoin');
  const amount = parseUnits(bitcoins, 8);
  // Exactly one coin is expected, so the earlier trade must have left nothing on the Bitcoin side.
  expect(network.state.bitcoin.coins).toMatchObject([{ amount: Number(amount) }]);
  const owner = network.accounts[0]?.address ?? '';
  // The user must not be left holding the token that stands for the bitcoin on Ethereum.
  await expect.poll(() => network.goerli.getTokenBalance(owner, BTC)).toBe(0n);
});
