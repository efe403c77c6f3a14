import { parseEther } from 'ethers';
import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, recoverIdentity, sign } from './steps';

const RECEIVER = '0x90F79bf6EB2c4f870365E785982E1f101E93b906';

const addressOf = ({ network }: Phone, site: string) =>
  `http://${site}.localhost:${new URL(network.url).port}/`;

async function openSite(phone: Phone, site: string) {
  const { page } = phone;
  const hash = `link=${encodeURIComponent(addressOf(phone, site))}`;
  await page.evaluate((link) => {
    location.hash = link;
  }, hash);
  // The local network's sites have no certificates.
  await find(phone, 'riskContinue').click();
  await page.getByTestId('loadingCard').waitFor({ state: 'detached' });
  return readSite(phone);
}

function readSite({ page }: Phone) {
  const frame = page.frameLocator('iframe').last();
  const read = (id: string) => frame.locator(`#${id}`).innerText();
  const expectText = (text: string | RegExp, id = 'answer') =>
    expect.poll(() => read(id), { timeout: 30_000 }).toMatch(text);
  const press = async (name: string) => {
    // A sheet that is leaving still takes the touch.
    await page.waitForTimeout(600);
    await frame.getByRole('button', { name, exact: true }).click();
  };
  return {
    frame,
    expectText,
    press,
  };
}

async function signRequest(phone: Phone, name: string, shown: string): Promise<void> {
  const sheet = find(phone, 'signSheet');
  await sheet.getByText(shown).first().waitFor();
  await picture(phone.page, name);
  await findButton(phone, /^(Next|Confirm)$/).click();
  await sign(phone);
}

journey(
  'a page written with a public library connects, signs, pays and changes the network',
  async ({ phone }) => {
    await recoverIdentity(phone);
    const { press, expectText } = await openSite(phone, 'shop');

    await press('Connect');
    await find(phone, 'confirm').click();
    await expectText(/^0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266 on 1$/);

    await press('Sign in');
    await signRequest(phone, 'dapp-message', 'Welcome to the shop');
    await expectText('signed by 0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266');

    await press('Sign an order');
    await signRequest(phone, 'dapp-typed-data', 'Cup');
    await expectText('ordered by 0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266');

    const before = await phone.network.ethereum.getBalance(RECEIVER);
    await press('Pay 0.01');
    await signRequest(phone, 'dapp-payment', '0.01');
    await expectText(/^paid in 0x/);
    expect((await phone.network.ethereum.getBalance(RECEIVER)) - before).toBe(parseEther('0.01'));

    await press('Sign in');
    await find(phone, 'signSheet').getByRole('button', { name: 'Close' }).click();
    await expectText(/^failed: 4001/);

    await press('Switch to an unknown network');
    await expectText(/^failed: 4902/);

    await press('Switch to the second network');
    await picture(phone.page, 'dapp-switch');
    await find(phone, 'approve').click();
    await expectText('chainChanged 0x38', 'events');
  },
);

journey('a page gets nothing that it has no right to', async ({ phone }) => {
  phone.network.state.riskDomains.push({ domain: 'blocked.localhost', level: 'BLOCK' });
  await phone.reopen();
  await recoverIdentity(phone);
  const shop = await openSite(phone, 'shop');
  await shop.press('Connect');
  await find(phone, 'confirm').click();
  await shop.expectText(/ on 1$/);
  await find(phone, 'webViewClose').click();

  const trap = await openSite(phone, 'trap');
  await expect.poll(() => trap.frame.frameLocator('#frame').locator('#found').innerText()).toBe('found:');

  await trap.press('Ask for the login');
  await trap.expectText('not found');

  await trap.press('Pretend to be the shop');
  await findText(phone, 'trap.localhost').waitFor();
  await picture(phone.page, 'dapp-pretend');
  await find(phone, 'deny').click();
  await trap.expectText('failed');

  await trap.press('Ask twenty times');
  await find(phone, 'deny').click();
  await trap.expectText(/^\["rejected"(,"rejected"){19}\]$/);

  await trap.press('Lead to a blocked site');
  await phone.page.getByText('was blocked because it is a risky website').waitFor();
  await trap.frame.getByRole('heading', { name: 'Trap' }).waitFor();
});
