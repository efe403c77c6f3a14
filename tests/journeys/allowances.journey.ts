import { Interface } from 'ethers';
import { expect } from 'vitest';
import { openExchange } from './exchange';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, sign } from './steps';

const erc20 = new Interface(['function allowance(address owner, address spender) view returns (uint256)']);
const UNLIMITED = 2n ** 256n - 1n;

/** What the chain lets the spender take of the user's test dollars. */
async function readAllowance({ network: { ethereum, accounts, token } }: Phone, spender: string) {
  const data = erc20.encodeFunctionData('allowance', [accounts[0]?.address, spender]);
  return BigInt(await ethereum.request<string>('eth_call', [{ to: token.address, data }, 'latest']));
}

journey('a user opens an allowance of the exchange on its own page, and closes it', async ({ phone }) => {
  await openExchange(phone);
  await find(phone, 'marketMore').click();
  await findText(phone, 'Trade from your own wallet').waitFor();
  await phone.page.waitForTimeout(2500);
  await findButton(phone, 'Next').click();
  await findButton(phone, 'Next').click();
  await findButton(phone, 'Start trading').click();
  await find(phone, 'marketMore').click();
  await find(phone, 'more-iex_allowance_manage').click();

  const toggle = find(phone, 'allowance-TSD');
  await toggle.click();
  await findText(phone, 'Allowed address').waitFor();
  const spender = (await find(phone, 'signSheet').innerText()).match(/0x[0-9a-f]{40}/i)?.[0] ?? '';
  expect(await readAllowance(phone, spender)).toBe(0n);
  await picture(phone.page, 'allowance-open');
  // The app knows that the change is on its way before the chain has it: until then the switch can't be pressed.
  phone.network.ethereum.holdBlocks(true);
  await findButton(phone, 'Next').click();
  await sign(phone);
  await find(phone, 'signSheet').waitFor({ state: 'hidden' });
  phone.network.ethereum.holdBlocks(false);
  await toggle.and(phone.page.getByRole('switch', { checked: true })).waitFor();
  expect(await readAllowance(phone, spender)).toBe(UNLIMITED);

  await toggle.click();
  await findButton(phone, 'Next').click();
  await sign(phone);
  await toggle.and(phone.page.getByRole('switch', { checked: false })).waitFor();
  expect(await readAllowance(phone, spender)).toBe(0n);
});
