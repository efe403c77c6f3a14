/*
 * Buys two validators through the whole staking flow, then compares the order that the network
 * received with the wallet's own records and with the balances on the chain. At the end the app is
 * reopened to show that the order can still be reached. The balance is read before the purchase,
 * so that the total spent can be worked out afterwards.
 */
import { expect } from 'vitest';
import { BEACON_DEPOSIT, VALIDATOR_FEE } from '../../local/ethereum/chains';
import { parsePubKey2WithdrawalCredential } from '../../src/features/Staking/purchase/withdrawalCredential';
import { journey, type Phone, picture } from './phone';
import {
  enterPassword,
  find,
  findButton,
  findText,
  readPayments,
  readTables,
  recoverIdentity,
} from './steps';

const ETHER = 10n ** 18n;

const next = async (phone: Phone) => find(phone, 'nextStep').click();

/** From the home page to the landing page of staking, which shows newcomers around. */
async function openStaking(phone: Phone): Promise<void> {
  await findButton(phone, 'Staking').click();
  await picture(phone.page, 'staking-overview');
  await find(phone, 'stakingCard').click();
}

journey('two validators are bought, and the order is found again', async ({ phone }) => {
  const { page, network } = phone;
  const payer = network.accounts[0]?.address ?? '';
  await recoverIdentity(phone);
  const before = await network.ethereum.getBalance(payer);

  await openStaking(phone);
  await picture(page, 'staking-guide');
  await find(phone, 'closeGuide').click();
  await picture(page, 'staking-landing');
  await find(phone, 'stake').click();
  await find(phone, 'counterPlus').click();
  await find(phone, 'simulation').click();
  // Two validators at 32 ETH each.
  await findText(phone, '64 ETH').waitFor();
  await picture(page, 'staking-count');
  await next(phone);

  await find(phone, 'payingAddress').click();
  await picture(page, 'staking-payer');
  await find(phone, 'walletRow').click();
  // The bill adds 0.24 ETH to the 64 staked, which is 0.12 for each validator.
  await findText(phone, '64.24 ETH').waitFor();
  // The button can be in view before it may be used, so its state is polled.
  await expect.poll(() => find(phone, 'nextStep').isEnabled(), { timeout: 20_000 }).toBe(true);
  await picture(page, 'staking-bill');
  await next(phone);

  for (const risk of [0, 1, 2, 3, 4])
    await find(phone, `risk_term_${risk}`).click({ position: { x: 10, y: 10 } });
  await picture(page, 'staking-risks');
  await next(phone);
  await enterPassword(phone);
  await picture(page, 'staking-stages');

  await findText(phone, 'Order created').waitFor();
  await page.getByText('does not come back by itself').last().waitFor();
  await picture(page, 'staking-order');
  const order = network.state.stakingOrders[0];
  // Recovery named no staking wallet, so this record is looked up by its chain type after the
  // purchase.
  const [wallet] = Object.values((await readTables(phone)).Wallet.itemsById).filter(
    ({ chainType }) => chainType === 'ETHEREUM2',
  );
  // The credential is derived anew from the stored public key, which ties the order to a key of
  // this wallet.
  expect(order).toMatchObject({
    withdrawCredential: parsePubKey2WithdrawalCredential(String(wallet?.publicKey)),
    address: payer,
    validatorsAmount: 2,
  });
  // The full balance is compared, so the deposit contract must hold nothing when the journey
  // starts.
  await expect.poll(() => network.ethereum.getBalance(BEACON_DEPOSIT), { timeout: 20_000 }).toBe(64n * ETHER);
  const spent = before - (await network.ethereum.getBalance(payer));
  const price = 64n * ETHER + 2n * VALIDATOR_FEE;
  // The network fee makes the sum exceed the price; the next line keeps that fee below 0.1 ether.
  expect(spent).toBeGreaterThan(price);
  expect(spent).toBeLessThan(price + ETHER / 10n);
  // One payment covers both validators, and it is the one that the order names as its deposit.
  expect((await readPayments(phone)).map(({ txHash }) => txHash)).toEqual([order?.deposit?.txHash]);

  await phone.reopen();
  await openStaking(phone);
  await find(phone, 'stakingOrders').click();
  await picture(phone.page, 'staking-orders');
  await find(phone, 'stakingOrder').click();
  await findText(phone, order?.orderId ?? '').waitFor();
});
