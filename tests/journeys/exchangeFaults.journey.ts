import { expect } from 'vitest';
import type { OfferedOrder } from '../../local/services/exchangeRelayer';
import { openExchange } from './exchange';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText } from './steps';

const NO_OFFER = 'There is no offer for this amount right now.';

/** What the app says of a trade that it doesn't open. */
async function readRefusal(phone: Phone, amount: string): Promise<string> {
  await find(phone, 'maker-input').fill(amount);
  await find(phone, 'confirmTrade').click();
  const alert = phone.page.getByRole('alertdialog');
  const text = await alert.innerText();
  await picture(phone.page, `refusal ${amount}`);
  await findButton(phone, 'OK').click();
  return text;
}

journey('no money moves when the exchange refuses, lies or is silent', async ({ phone }) => {
  const { goerli, accounts, state } = phone.network;
  const [{ address = '' } = {}] = accounts;
  const { exchange } = state;
  await openExchange(phone);
  await find(phone, 'maker-input').fill('1');
  await find(phone, 'confirmTrade').click();
  await find(phone, 'agreeToTerms').click();
  await find(phone, 'confirmTerms').click();
  const before = [await goerli.getBalance(address), await goerli.getTokenBalance(address)];

  expect(await readRefusal(phone, '0.0001')).toContain(NO_OFFER);

  const { distort } = exchange;
  const lies: [change: (order: OfferedOrder) => Partial<OfferedOrder>, text: string][] = [
    [
      ({ takerAssetAddress }) => ({ makerAssetAddress: takerAssetAddress }),
      'The offer belongs to other tokens.',
    ],
    [({ takerAssetAmount }) => ({ takerAssetAmount: `${takerAssetAmount}0` }), NO_OFFER],
  ];
  for (const [change, text] of lies) {
    exchange.distort = (quote, isFirm) =>
      isFirm && quote.order ? { ...quote, order: { ...quote.order, ...change(quote.order) } } : quote;
    expect(await readRefusal(phone, '2')).toContain(text);
  }
  exchange.distort = distort;

  exchange.isSilent = true;
  expect(await readRefusal(phone, '3')).toContain('Quandrel did not answer.');
  await find(phone, 'lamp-userIDLEReason').waitFor();
  await picture(phone.page, 'idle');
  exchange.isSilent = false;
  await findText(phone, 'Rate').click();
  await find(phone, 'lamp-ok').waitFor();

  expect(state.orders.size).toBe(0);
  expect([await goerli.getBalance(address), await goerli.getTokenBalance(address)]).toEqual(before);
});
