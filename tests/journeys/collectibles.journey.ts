import { AbiCoder, id } from 'ethers';
import type { Locator } from 'playwright-core';
import { expect } from 'vitest';
import { boats, type Collection, tools } from '../../local/ethereum/chains';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, recoverIdentity, sign } from './steps';

const TO = '0x00000000000000000000000000000000000b0B0b';

async function askContract(phone: Phone, { address }: Collection, method: string, values: unknown[]) {
  const [, types = ''] = /\((.*)\)/.exec(method) ?? [];
  const data = id(method).slice(0, 10) + AbiCoder.defaultAbiCoder().encode(types.split(','), values).slice(2);
  return BigInt(await phone.network.ethereum.request<string>('eth_call', [{ to: address, data }, 'latest']));
}

/** An element of a page that draws a piece of the screen. */
const inFragment = ({ page }: Phone, selector: string): Locator =>
  page.locator('iframe').filter({ visible: true }).last().contentFrame().locator(selector);

async function openCollectible(phone: Phone, name: string): Promise<void> {
  await findText(phone, 'NFT').click();
  await inFragment(phone, `button:has-text("${name}")`).click();
  await find(phone, 'nftDetail').waitFor();
}

/** From the collectible's page to the history, where the transfer stands first. */
async function send(phone: Phone, name: string, amount?: string): Promise<void> {
  await find(phone, 'nft-transfer').click();
  await find(phone, 'receiver').fill(TO);
  if (amount) await find(phone, 'amount').fill(amount);
  await picture(phone.page, `send ${name}`);
  await find(phone, 'next').click();
  await find(phone, 'signSheet').getByText('Payment details').waitFor();
  await find(phone, 'signSheet').getByText(name).waitFor();
  await picture(phone.page, `sign ${name}`);
  await findButton(phone, 'Next').click();
  await sign(phone);
  await findButton(phone, 'Receive').waitFor();
}

journey('collectibles change hands', async ({ phone }) => {
  await recoverIdentity(phone);
  await openCollectible(phone, 'Boat at Night');
  await find(phone, 'nftPlaceholder').waitFor({ state: 'hidden' });
  await picture(phone.page, 'boat');
  await send(phone, 'Boat at Night #31');
  await expect.poll(() => askContract(phone, boats, 'ownerOf(uint256)', [31])).toBe(BigInt(TO));

  await openCollectible(phone, 'Watering can');
  await send(phone, 'Watering can #2', '3');
  await expect.poll(() => askContract(phone, tools, 'balanceOf(address,uint256)', [TO, 2])).toBe(3n);
});
