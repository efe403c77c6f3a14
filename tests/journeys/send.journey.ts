import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import {
  find,
  findButton,
  findText,
  findToken,
  type Payment,
  preparePayment,
  readPayments,
  readTables,
  recoverIdentity,
  sign,
} from './steps';

interface Receipt {
  status: string;
  gasUsed: string;
  effectiveGasPrice: string;
}

const ETHER = 10n ** 18n;

/** What the chain holds for payer and receiver, in the smallest units. */
async function readChain({ network }: Phone, payer: string, receiver: string) {
  const { getBalance, getTokenBalance } = network.ethereum;
  const [ether, token, receivedEther, receivedToken] = await Promise.all([
    getBalance(payer),
    getTokenBalance(payer),
    getBalance(receiver),
    getTokenBalance(receiver),
  ]);
  return { ether, token, receivedEther, receivedToken };
}

const readBalance = async (phone: Phone, symbol: string) =>
  Object.values((await readTables(phone)).AssetToken.itemsById).find(
    (token) => token.symbol === symbol && token.chainId === 1,
  )?.balance;

/**
 * Pays and follows the payment until it is final. Resolves with what the chain tells of it, after the app's
 * record, fee and balances have been found to agree.
 */
async function pay(phone: Phone, payment: Payment) {
  const { page, network } = phone;
  const { ethereum } = network;
  const payer = network.accounts[0]?.address ?? '';
  const before = await readChain(phone, payer, payment.to);

  ethereum.holdBlocks(true);
  await preparePayment(phone, payment);
  await picture(page, `send-${payment.symbol}-${payment.amount ?? 'all'}`);
  const fee = await find(phone, 'signSheet')
    .getByText(/^\d\S* ETH ~ \d\S* ETH$/)
    .innerText();
  await findButton(phone, 'Next').click();
  await sign(phone, 'not the password');
  await findText(phone, 'Wrong password. Please try again.').waitFor();
  await sign(phone);

  const history = findButton(phone, /History/);
  await history.filter({ hasText: '1' }).waitFor();
  await picture(page, `send-${payment.symbol}-pending`);
  expect(await readChain(phone, payer, payment.to)).toEqual(before);

  await ethereum.mine();
  ethereum.holdBlocks(false);
  await history.filter({ hasNotText: '1' }).waitFor();
  const after = await readChain(phone, payer, payment.to);
  await expect.poll(() => readBalance(phone, 'ETH'), { timeout: 30_000 }).toBe(String(after.ether));
  await expect.poll(() => readBalance(phone, 'TSD'), { timeout: 30_000 }).toBe(String(after.token));

  const record = (await readPayments(phone)).sort((one, other) => Number(other.nonce) - Number(one.nonce))[0];
  const receipt = await ethereum.request<Receipt>('eth_getTransactionReceipt', [record?.txHash]);
  const paidFee = BigInt(receipt.gasUsed) * BigInt(receipt.effectiveGasPrice);
  expect(receipt.status).toBe('0x1');
  expect(record).toMatchObject({
    status: 'SUCCESS',
    counterparty: payment.to,
    fee: { total: String(paidFee) },
  });
  const [least = 0, most = 0] = fee.match(/\d[\d.]*/g)?.map(Number) ?? [];
  expect(Number(paidFee)).toBeGreaterThanOrEqual(least * 1e18 * 0.999);
  expect(Number(paidFee)).toBeLessThanOrEqual(most * 1e18 * 1.001);
  return { before, after, paidFee, amount: BigInt(record?.amount ?? 0) };
}

journey('money arrives to the last wei, and the app agrees with the chain', async ({ phone }) => {
  const to = '0x00000000000000000000000000000000000a11ce';
  await recoverIdentity(phone);

  const ether = await pay(phone, { symbol: 'ETH', to, amount: '1.5' });
  expect(ether.amount).toBe((ETHER * 3n) / 2n);
  expect(ether.after).toEqual({
    ...ether.before,
    ether: ether.before.ether - ether.amount - ether.paidFee,
    receivedEther: ether.amount,
  });
  await findToken(phone, 'ETH').filter({ hasText: '9,998.4997' }).waitFor();

  const token = await pay(phone, { symbol: 'TSD', to, amount: '1234.567891' });
  expect(token.amount).toBe(1_234_567_891n);
  expect(token.after).toEqual({
    ...token.before,
    ether: token.before.ether - token.paidFee,
    token: token.before.token - token.amount,
    receivedToken: token.amount,
  });

  const allTokens = await pay(phone, { symbol: 'TSD', to });
  expect(allTokens.after).toMatchObject({ token: 0n, receivedToken: 1_000_000_000_000n });

  const all = await pay(phone, { symbol: 'ETH', to });
  expect(all.after.receivedEther).toBe(all.before.receivedEther + all.amount);
  expect(all.after.ether).toBe(all.before.ether - all.amount - all.paidFee);
  // What remains was kept for a higher fee.
  expect(all.after.ether).toBeLessThan(2n * all.paidFee);
});
