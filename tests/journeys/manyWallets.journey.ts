import { expect } from 'vitest';
import type { BrowserPhone } from './browser';
import { browserJourney, picture } from './phone';
import { editTables, find, findText, findToken, recoverIdentity, type StoredTables } from './steps';

const WALLETS = 200;
const TOKENS = 5000;
const ROUNDS = 3;
/** A slow start would take ten times as long and more. */
const MOST = 3;

const makeAddress = (number: number) => `0x${String(number).padStart(40, '0')}`;

/** Watched accounts beside the first wallet; their tokens and its own share the table. */
function fill({ Wallet, AssetToken }: StoredTables): void {
  const wallet = Object.values(Wallet.itemsById).find(({ chainType }) => chainType === 'ETHEREUM');
  const token = Object.values(AssetToken.itemsById).find(
    ({ symbol, chainId }) => symbol === 'TSD' && chainId === 1,
  );
  if (!wallet || !token) throw new Error('The first wallet has not been stored.');
  const owners = [wallet.address];
  while (owners.length < WALLETS) {
    const address = makeAddress(owners.length);
    const id = `ETHEREUM-${address}`;
    Wallet.items.push(id);
    Wallet.itemsById[id] = { ...wallet, id, address, source: 'WATCHING', name: `Wallet ${owners.length}` };
    owners.push(address);
  }
  while (AssetToken.items.length < TOKENS) {
    const number = AssetToken.items.length;
    const [walletAddress = '', address] = [owners[number % WALLETS], makeAddress(number)];
    const id = `ETHEREUM-1-${walletAddress}-${address}`;
    AssetToken.items.push(id);
    AssetToken.itemsById[id] = {
      ...token,
      id,
      address,
      walletAddress,
      walletId: `ETHEREUM-${walletAddress}`,
      symbol: `T${number}`,
    };
  }
}

/** How long the total takes to hide after a tap on it, in milliseconds. */
const timeTap = ({ page }: BrowserPhone) =>
  page.evaluate(async () => {
    const total = document.querySelector<HTMLElement>('[data-testid="walletTotal"]');
    const text = total?.textContent;
    const start = performance.now();
    total?.click();
    while (total?.textContent === text) await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });

/** The best of some rounds: the machine has other work, too. */
async function measure(phone: BrowserPhone) {
  const starts: number[] = [];
  const taps: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const start = performance.now();
    await phone.page.reload();
    await findToken(phone, 'ETH').waitFor();
    starts.push(performance.now() - start);
    taps.push(await timeTap(phone), await timeTap(phone));
  }
  return { start: Math.min(...starts), tap: Math.min(...taps) };
}

browserJourney('200 wallets and 5,000 tokens hardly slow the home page down', async ({ phone }) => {
  await recoverIdentity(phone);
  const few = await measure(phone);
  await editTables(phone, fill);
  const many = await measure(phone);

  await find(phone, 'switchWallet').click();
  await findText(phone, 'Wallet 1').waitFor();
  await picture(phone.page, 'many-wallets');
  expect(many.start / few.start).toBeLessThan(MOST);
  // Faster than a frame of the screen nobody sees.
  expect(many.tap / Math.max(few.tap, 16)).toBeLessThan(MOST);
});
