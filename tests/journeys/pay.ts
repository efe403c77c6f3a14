/*
 * Sends one payment through the app's form and compares the signing sheet, the chain's balances
 * and the app's own record. Blocks are held while the payment is pending, so the state before
 * mining can be checked apart from the state after it. The caller gets both chain readings, the
 * paid fee and the recorded amount, to do its own sums with.
 */
import { parseEther } from 'ethers';
import { expect } from 'vitest';
import { type Phone, picture } from './phone';
import {
  find,
  findButton,
  findText,
  type Payment,
  preparePayment,
  readPayments,
  readTables,
  sign,
} from './steps';

interface Receipt {
  status: string;
  gasUsed: string;
  effectiveGasPrice: string;
}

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

/**
 * Undefined until the app has stored a record for the symbol on chain 1, which is why the callers
 * poll.
 */
const readBalance = async (phone: Phone, symbol: string) =>
  Object.values((await readTables(phone)).AssetToken.itemsById).find(
    (token) => token.symbol === symbol && token.chainId === 1,
  )?.balance;

/**
 * Pays and follows the payment until it is final. Resolves with what the chain tells of it, after the app's
 * record, fee and balances have been found to agree.
 */
export async function pay(phone: Phone, payment: Payment) {
  const { page, network } = phone;
  const { ethereum } = network;
  const payer = network.accounts[0]?.address ?? '';
  const before = await readChain(phone, payer, payment.to);

  // Has to come before the payment is sent, as an early block would end the pending state that is
  // checked below.
  ethereum.holdBlocks(true);
  await preparePayment(phone, payment);
  await picture(page, `send-${payment.symbol}-${payment.amount ?? 'all'}`);
  // For a range such as "0.001 ETH ~ 0.002 ETH" the optional group skips the lower end, so 0.002
  // is captured.
  const [, mostFee = ''] =
    /Miner fee\s+(?:\S+ ETH ~ )?(\S+) ETH/.exec(await find(phone, 'signSheet').innerText()) ?? [];
  await findButton(phone, 'Next').click();
  // The payment must outlive a refused password: the second sign follows without Next being
  // pressed again.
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

  // The highest nonce marks the newest payment, whatever order the records come in.
  const readLatest = async () =>
    (await readPayments(phone)).sort((one, other) => Number(other.nonce) - Number(one.nonce))[0];
  await expect.poll(async () => (await readLatest())?.status, { timeout: 60_000 }).toBe('SUCCESS');
  const record = await readLatest();
  const receipt = await ethereum.request<Receipt>('eth_getTransactionReceipt', [record?.txHash]);
  // BigInt reads the hex texts as they are: 0x5208 gas at 0x3b9aca00 wei is 21000 * 10^9 =
  // 21000000000000 wei.
  const paidFee = BigInt(receipt.gasUsed) * BigInt(receipt.effectiveGasPrice);
  expect(receipt.status).toBe('0x1');
  expect(record).toMatchObject({
    counterparty: payment.to,
    fee: { total: String(paidFee) },
  });
  expect(paidFee).toBeLessThanOrEqual(parseEther(mostFee));
  return { before, after, paidFee, amount: BigInt(record?.amount ?? 0) };
}
