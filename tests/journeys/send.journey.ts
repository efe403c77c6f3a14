/*
 * Sends ether and then a token, and compares the balances of both sides before and after each
 * payment in exact units. The rounded figure on the home page is checked after that.
 */
import { parseEther } from 'ethers';
import { expect } from 'vitest';
import { pay } from './pay';
import { journey } from './phone';
import { findToken, recoverIdentity } from './steps';

const TO = '0x00000000000000000000000000000000000A11cE';

journey('a payment arrives to the last wei, and the app agrees with the chain', async ({ phone }) => {
  await recoverIdentity(phone);

  const ether = await pay(phone, { symbol: 'ETH', to: TO, amount: '1.5' });
  expect(ether.amount).toBe(parseEther('1.5'));
  // Fields that are not named keep their earlier value, so a change in the token balances would
  // fail here too.
  expect(ether.after).toEqual({
    ...ether.before,
    ether: ether.before.ether - ether.amount - ether.paidFee,
    receivedEther: ether.amount,
  });
  await findToken(phone, 'ETH').filter({ hasText: '9\u202f998.4997' }).waitFor();

  const token = await pay(phone, { symbol: 'TSD', to: TO, amount: '1234.567891' });
  // The token has six decimals: 1234.567891 becomes 1 234 567 891 units.
  expect(token.amount).toBe(1_234_567_891n);
  expect(token.after).toEqual({
    ...token.before,
    ether: token.before.ether - token.paidFee,
    token: token.before.token - token.amount,
    receivedToken: token.amount,
  });
  // 1 000 000 − 1 234.567891 is 998 765.432109, shown to four decimals.
  await findToken(phone, 'TSD').filter({ hasText: '998\u202f765.4321' }).waitFor();
});
