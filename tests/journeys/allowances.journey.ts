import { Interface, parseEther } from 'ethers';
import { expect } from 'vitest';
import type { Token } from '../../local/ethereum/chains';
import { contracts, giveTokens } from '../../local/ethereum/exchange';
import { openExchange, sellQdx } from './exchange';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, sign } from './steps';

const erc20 = new Interface([
  'function allowance(address owner, address spender) view returns (uint256)',
  'function approve(address spender, uint256 amount)',
]);
const UNLIMITED = 2n ** 256n - 1n;

/** What the chain lets the spender take of the user's tokens, the test dollars for one. */
async function readAllowance(
  { network: { ethereum, accounts, token } }: Phone,
  spender: string,
  { address }: Pick<Token, 'address'> = token,
) {
  const data = erc20.encodeFunctionData('allowance', [accounts[0]?.address, spender]);
  return BigInt(await ethereum.request<string>('eth_call', [{ to: address, data }, 'latest']));
}

/** From the trading screen, which first introduces itself. */
async function openAllowances(phone: Phone): Promise<void> {
  await find(phone, 'marketMore').click();
  await findText(phone, 'Trade from your own wallet').waitFor();
  await phone.page.waitForTimeout(2500);
  await findButton(phone, 'Next').click();
  await findButton(phone, 'Next').click();
  await findButton(phone, 'Start trading').click();
  await find(phone, 'marketMore').click();
  await find(phone, 'more-iex_allowance_manage').click();
}

journey('a user opens an allowance of the exchange on its own page, and closes it', async ({ phone }) => {
  await openExchange(phone);
  await openAllowances(phone);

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

journey('a token that changes no open allowance is sold once its old one is closed', async ({ phone }) => {
  const { ethereum, accounts } = phone.network;
  const [{ address: owner = '' } = {}] = accounts;
  const token = { address: contracts.QDX };
  await giveTokens(ethereum, token.address, owner, parseEther('5000'));
  await ethereum.request('anvil_impersonateAccount', [owner]);
  const data = erc20.encodeFunctionData('approve', [contracts.AllowanceTarget, parseEther('500')]);
  await ethereum.request('eth_sendTransaction', [{ from: owner, to: token.address, data }]);
  await ethereum.mine();

  await sellQdx(phone);
  const alert = phone.page.getByRole('alertdialog');
  expect(await alert.innerText()).toContain('only once the old one has been canceled');
  await picture(phone.page, 'old allowance');
  await findButton(phone, 'OK').click();

  await openAllowances(phone);
  const toggle = find(phone, 'allowance-QDX');
  await toggle.and(phone.page.getByRole('switch', { checked: true })).click();
  await findButton(phone, 'Next').click();
  await sign(phone);
  await toggle.and(phone.page.getByRole('switch', { checked: false })).waitFor();
  expect(await readAllowance(phone, contracts.AllowanceTarget, token)).toBe(0n);
});
