/*
 * Buys dollars on the exchange for another address and replaces that address shortly before the
 * order is made. The balances of the own account, the first payee and the second are read from the
 * token contract before and after. Only the second may have grown, by about as much as the order
 * promised.
 */
import { Interface } from 'ethers';
import { expect } from 'vitest';
import { openExchange } from './exchange';
import { journey, type Phone, picture } from './phone';
import { enterPassword, find, findText } from './steps';

const ALICE = '0x15d34AAf54267DB7D7c367839AAf71A00a2C6A65';
const BOB = '0x90F79bf6EB2c4f870365E785982E1f101E93b906';

const erc20 = new Interface(['function balanceOf(address owner) view returns (uint256)']);

/**
 * Asks the contract itself, so what the app believes about balances plays no part.
 */
async function readDollars({ network: { ethereum, token } }: Phone, owner: string): Promise<bigint> {
  const data = erc20.encodeFunctionData('balanceOf', [owner]);
  return BigInt(await ethereum.request<string>('eth_call', [{ to: token.address, data }, 'latest']));
}

journey('what is bought goes to the payee who was typed last', async ({ phone }) => {
  const own = phone.network.accounts[0]?.address ?? '';
  await openExchange(phone);
  const readAll = () => Promise.all([own, ALICE, BOB].map((owner) => readDollars(phone, owner)));
  const before = await readAll();

  await find(phone, 'tradeSettings').click();
  await phone.page.getByRole('switch', { name: 'Send to another address' }).click();
  await find(phone, 'maker-input').fill('1');
  const payee = find(phone, 'payee');
  await payee.fill(ALICE);
  await payee.blur();
  // Lets the app act on the first address, so that anything it still holds of it would show in the
  // order.
  await phone.page.waitForTimeout(1500);

  await payee.fill(BOB);
  // Pressed right after typing, without the blur and the pause that the first address got.
  await find(phone, 'confirmTrade').click();
  await find(phone, 'agreeToTerms').click();
  await find(phone, 'confirmTerms').click();
  await phone.page.waitForTimeout(1000);
  await find(phone, 'confirmTrade').click();
  const promised = Number(await find(phone, 'orderReceived').innerText());
  expect(await find(phone, 'orderReceiver').innerText()).toBe(BOB);
  await picture(phone.page, 'payee-order');
  await find(phone, 'orderConfirm').click();
  await enterPassword(phone);
  await findText(phone, 'Completed').waitFor();

  const [mine = 0n, alice = 0n, bob = 0n] = (await readAll()).map(
    (now, index) => now - (before[index] ?? 0n),
  );
  expect([mine, alice]).toEqual([0n, 0n]);
  // Without this a promise of 0 would pass the next check even if nothing had arrived.
  expect(promised).toBeGreaterThan(1000);
  // Only pools let the price slip, by half a percent at most.
  expect(Number(bob) / 10 ** phone.network.token.decimals).toBeGreaterThanOrEqual(promised * 0.995);
});
