/*
 * Makes the exchange misbehave through its shared state and checks that the app refuses to open a
 * trade and that no balance changes. The first journey swaps the distort hook for one that alters
 * orders, then silences the exchange, and undoes both before it ends. The second gives a listed
 * token the address of another and follows the sale up to the request for an allowance, where the
 * token's own name has to appear. Nothing is signed in either.
 */
import { expect } from 'vitest';
import { token } from '../../local/ethereum/chains';
import { tradedTokens } from '../../local/services/exchangePrices';
import type { OfferedOrder } from '../../local/services/exchangeRelayer';
import { openExchange, sellQdx } from './exchange';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText } from './steps';

const NO_OFFER = 'There is no offer for this amount right now.';

/** What the app says of a trade that it doesn't open. */
async function readRefusal(phone: Phone, amount: string, input = 'maker-input'): Promise<string> {
  // The input decides which side of the trade is fixed: the amount to sell by default, or the
  // amount to buy with 'taker-input'. OK closes the notice, so that the next call finds the
  // trading screen free.
  await find(phone, input).fill(amount);
  await find(phone, 'confirmTrade').click();
  const alert = phone.page.getByRole('alertdialog');
  const text = await alert.innerText();
  await picture(phone.page, `refusal ${amount}`);
  await findButton(phone, 'OK').click();
  return text;
}

journey('no money moves when the exchange refuses, lies or is silent', async ({ phone }) => {
  const { ethereum, accounts, state } = phone.network;
  const [{ address = '' } = {}] = accounts;
  const { exchange } = state;
  await openExchange(phone);
  await find(phone, 'maker-input').fill('1');
  await find(phone, 'confirmTrade').click();
  await find(phone, 'agreeToTerms').click();
  await find(phone, 'confirmTerms').click();
  // Taken after the terms are accepted and before the first refused trade; the last line compares
  // with it.
  const before = [await ethereum.getBalance(address), await ethereum.getTokenBalance(address)];

  expect(await readRefusal(phone, '0.0001')).toContain(NO_OFFER);

  // Kept to be put back after the altered offers, since the hook lives in state that the rest of
  // the journey uses.
  const { distort } = exchange;
  // The first change names the same token on both sides. The second appends a zero to a decimal
  // string, which makes the amount ten times as large: '250' becomes '2500'.
  const lies: [change: (order: OfferedOrder) => Partial<OfferedOrder>, text: string][] = [
    [
      ({ takerAssetAddress }) => ({ makerAssetAddress: takerAssetAddress }),
      'The offer belongs to other tokens.',
    ],
    [({ takerAssetAmount }) => ({ takerAssetAmount: `${takerAssetAmount}0` }), NO_OFFER],
  ];
  for (const [change, text] of lies) {
    // Quotes that aren't firm stay untouched, so the price shown while typing is honest and the
    // altered order arrives with the firm quote.
    exchange.distort = (quote, isFirm) =>
      isFirm && quote.order ? { ...quote, order: { ...quote.order, ...change(quote.order) } } : quote;
    expect(await readRefusal(phone, '2')).toContain(text);
  }
  // Who types what to buy leaves the price to the exchange.
  exchange.distort = (quote, isFirm) =>
    isFirm && quote.order
      ? { ...quote, order: { ...quote.order, takerAssetAmount: `${quote.order.takerAssetAmount}0` } }
      : quote;
  expect(await readRefusal(phone, '500', 'taker-input')).toContain(NO_OFFER);
  exchange.distort = distort;

  // Offers come again, and then no more.
  await phone.page.waitForTimeout(3000);
  exchange.isSilent = true;
  expect(await readRefusal(phone, '3')).toContain('Quandrel did not answer.');
  await find(phone, 'lamp-userIDLEReason').waitFor();
  await picture(phone.page, 'idle');
  exchange.isSilent = false;
  await findText(phone, 'Rate').click();
  await find(phone, 'lamp-ok').waitFor();

  // No order may have reached the exchange, and the balances must be equal to the last unit, so
  // even a network fee would be noticed.
  expect(state.orders.size).toBe(0);
  expect([await ethereum.getBalance(address), await ethereum.getTokenBalance(address)]).toEqual(before);
});

journey(
  'a token that the exchange lists under the name of another is sold under its own',
  async ({ phone }) => {
    const listed = tradedTokens.find(({ symbol }) => symbol === 'QDX');
    if (!listed) throw new Error('QDX is not traded');
    const { address, decimals } = listed;
    // Changes the listed record in place, because the exchange's price list holds this very
    // object. The old values are saved first and restored in the finally block, or later users of
    // the list would see the wrong token.
    Object.assign(listed, { address: token.address, decimals: token.decimals });
    try {
      await sellQdx(phone);
      await find(phone, 'orderSold').waitFor();
      const sheet = find(phone, 'signSheet');
      // The amount may be written as 1000 or 1 000. The symbol must be that of the token at the
      // address, although QDX was picked from the list.
      expect(await sheet.innerText()).toMatch(/1 ?000\s+TSD/);
      await picture(phone.page, 'another token');
      await findButton(phone, 'Next').click();
      await findText(phone, 'Quandrel requests to spend your TSD').waitFor();
      expect(await sheet.innerText()).not.toContain('QDX');
    } finally {
      Object.assign(listed, { address, decimals });
    }
  },
);
