/*
 * Sends collectibles and asks their contracts who holds them now, then shows items whose pictures
 * are broken. The first journey sends a single piece and then three of a kind, each while blocks
 * are held back so that the history can be seen with the transfer still waiting. The second puts a
 * small server in place of the pictures' address and expects the placeholder to stay and the
 * transfer button to work. The server's list of paths proves what the app really asked for.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { AbiCoder, id } from 'ethers';
import { expect } from 'vitest';
import { boats, type Collection, tools } from '../../local/ethereum/chains';
import { browserJourney, journey, type Phone, picture } from './phone';
import { find, findButton, findText, recoverIdentity, sign } from './steps';

const TO = '0x00000000000000000000000000000000000b0B0b';

/**
 * Builds the call by hand: `0x` and the first four bytes of the signature's hash, 10 characters in
 * all, then the encoded values without their `0x`. The signature needs at least one parameter and
 * no tuples, since its types are split at commas. The answer is read as one number, also where it
 * is an address.
 */
async function askContract(phone: Phone, { address }: Collection, method: string, values: unknown[]) {
  const [, types = ''] = /\((.*)\)/.exec(method) ?? [];
  const data = id(method).slice(0, 10) + AbiCoder.defaultAbiCoder().encode(types.split(','), values).slice(2);
  return BigInt(await phone.network.ethereum.request<string>('eth_call', [{ to: address, data }, 'latest']));
}

async function openCollectible(phone: Phone, name: string): Promise<void> {
  await findText(phone, 'NFT').click();
  // A web page draws the list.
  await phone.frame().getByRole('button', { name }).click();
  await find(phone, 'nftDetail').waitFor();
}

/** From the collectible's page home. The history names what moves also while it waits for a block. */
async function send(phone: Phone, name: string, amount?: string): Promise<void> {
  const { ethereum } = phone.network;
  // Without this the transfer could be in a block before the history is opened.
  ethereum.holdBlocks(true);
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
  // It counts those before, too, until they are final.
  await findButton(phone, /History/)
    .filter({ hasText: /\d/ })
    .click();
  // Without an amount the history is expected to say `-1x Boat at Night #31`; with "3" it says
  // `-3x Watering can #2`.
  await findText(phone, `-${amount ?? 1}x ${name}`).waitFor();
  await find(phone, 'navBack').click();
  await findButton(phone, 'Receive').waitFor();
  // Takes the waiting transfer into a block, then lets blocks come by themselves again for the
  // next one.
  await ethereum.mine();
  ethereum.holdBlocks(false);
}

journey('collectibles change hands', async ({ phone }) => {
  await recoverIdentity(phone);
  await openCollectible(phone, 'Boat at Night');
  await find(phone, 'nftPlaceholder').waitFor({ state: 'hidden' });
  await picture(phone.page, 'boat');
  await send(phone, 'Boat at Night #31');
  // An owner comes back as a number, so the receiver's address is turned into one to compare.
  await expect.poll(() => askContract(phone, boats, 'ownerOf(uint256)', [31])).toBe(BigInt(TO));

  await openCollectible(phone, 'Watering can');
  await send(phone, 'Watering can #2', '3');
  await expect.poll(() => askContract(phone, tools, 'balanceOf(address,uint256)', [TO, 2])).toBe(3n);
});

/**
 * Run as a page of the picture site, this would ask that site for `/stolen`, which would then turn
 * up in `paths`.
 */
const PAGE = '<script>new Image().src = "/stolen"</script>';
/**
 * A few bytes to load, but 60000 by 60000 pixels at four bytes each would take 14.4 billion bytes
 * to draw in full.
 */
const HUGE = '<svg xmlns="http://www.w3.org/2000/svg" width="60000" height="60000"><circle r="9"/></svg>';

/** What stands where an item's picture should be; the last one never comes. */
const badPictures: Record<string, { status: number; type: string; body: string } | null> = {
  'Boat of the North': { status: 404, type: 'text/plain', body: 'Not found' },
  'Boat in the Rain': { status: 200, type: 'image/svg+xml', body: HUGE },
  'Boat at Night': { status: 200, type: 'text/html', body: PAGE },
  'Watering can': null,
};

/** A site that holds the pictures of collectibles, and the paths it was asked for. */
async function startPictureSite() {
  const paths: string[] = [];
  // `/Boat%20at%20Night` is noted as `Boat at Night`. The path is noted before the answer is
  // chosen, so a request that is left waiting is in the list too.
  const server = createServer(({ url = '' }, response) => {
    const name = decodeURIComponent(url.slice(1));
    paths.push(name);
    const answer = badPictures[name];
    if (answer) response.writeHead(answer.status, { 'Content-Type': answer.type }).end(answer.body);
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const { port } = server.address() as AddressInfo;
  // The browser ends the request that waits.
  return { url: `http://127.0.0.1:${port}`, paths, close: () => server.close() };
}

browserJourney('what is no picture leaves the placeholder and holds nothing up', async ({ phone }) => {
  const { context, page, errors, network } = phone;
  const site = await startPictureSite();
  // Set before the identity is recovered, so that the first list of collectibles already names the
  // picture site. Other calls to the same service pass on unchanged.
  await context.route('**/hosts/wallet/jsonrpc**', async (route) => {
    if (!route.request().postData()?.includes('getNftContractList')) return route.fallback();
    const response = await route.fetch();
    // Only the start of the address and the `.svg` at its end go; the name between them stays, as
    // the site looks its answer up by it.
    const body = (await response.text()).replaceAll(
      new RegExp(`${network.url}/images/([^"]*)\\.svg`, 'g'),
      `${site.url}/$1`,
    );
    return route.fulfill({ response, body });
  });
  try {
    await recoverIdentity(phone);
    for (const name of Object.keys(badPictures)) {
      await openCollectible(phone, name);
      // Must hold for "Watering can" too, whose picture is still awaited.
      await expect.poll(() => find(phone, 'nft-transfer').isEnabled()).toBe(true);
      // Gives a picture time to come and be refused; checked at once, the placeholder might stand
      // there merely because nothing had arrived yet.
      await page.waitForTimeout(500);
      expect(await find(phone, 'nftPlaceholder').isVisible()).toBe(true);
      await picture(page, `no picture of ${name}`);
      await find(phone, 'navBack').click();
    }
    // Without this the placeholders would prove little, as the app might never have asked for the
    // pictures.
    expect(site.paths).toEqual(expect.arrayContaining(Object.keys(badPictures)));
    expect(site.paths).not.toContain('stolen');
  } finally {
    site.close();
  }
  // The browser tells of every picture that is missing.
  errors.splice(0, errors.length, ...errors.filter((error) => !error.includes('404')));
});
