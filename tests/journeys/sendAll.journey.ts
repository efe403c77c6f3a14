/*
 * Empties an account in two payments that name no amount. The token has to go first, since its fee
 * is paid in ether.
 */
import { expect } from 'vitest';
import { pay } from './pay';
import { journey } from './phone';
import { recoverIdentity } from './steps';

const TO = '0x00000000000000000000000000000000000A11cE';

journey('all of a token, then all ether is sent, and nothing remains', async ({ phone }) => {
  await recoverIdentity(phone);

  const token = await pay(phone, { symbol: 'TSD', to: TO });
  expect(token.after).toEqual({
    ether: token.before.ether - token.paidFee,
    token: 0n,
    receivedEther: 0n,
    receivedToken: token.before.token,
  });

  // Here the fee comes out of the sum itself, so the receiver gets the balance less the fee.
  const ether = await pay(phone, { symbol: 'ETH', to: TO });
  expect(ether.after).toEqual({
    ...ether.before,
    ether: 0n,
    receivedEther: ether.before.ether - ether.paidFee,
  });
});
