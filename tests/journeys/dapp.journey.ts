import { parseEther } from 'ethers';
import { expect } from 'vitest';
import { journey, phoneJourney, picture } from './phone';
import { openSite, signForSite } from './sites';
import { find, findButton, findText, recoverIdentity } from './steps';

const RECEIVER = '0x90F79bf6EB2c4f870365E785982E1f101E93b906';

journey(
  'a page written with a public library connects, signs, pays and changes the network',
  async ({ phone }) => {
    await recoverIdentity(phone);
    const { press, expectText } = await openSite(phone, 'shop');

    await press('Look for accounts');
    await find(phone, 'deny').click();
    await expectText('[]');
    await press('Look for accounts');
    await expectText('[]');
    await press('Connect');
    await find(phone, 'deny').click();
    await expectText(/^failed/);
    await press('Connect');
    await find(phone, 'confirm').click();
    await expectText(/^0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266 on 1$/);

    await press('Sign in');
    await signForSite(phone, 'dapp-message', 'Welcome to the shop');
    await expectText('signed by 0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266');

    await press('Sign an order');
    await signForSite(phone, 'dapp-typed-data', 'Cup');
    await expectText('ordered by 0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266');

    const before = await phone.network.ethereum.getBalance(RECEIVER);
    phone.network.state.addressInfo.set(RECEIVER.toLowerCase(), { type: 'warning', message: '' });
    await press('Pay 0.01');
    await find(phone, 'signSheet').getByText(RECEIVER).waitFor();
    await picture(phone.page, 'dapp-payee-warning');
    await findButton(phone, 'Confirm').click();
    await signForSite(phone, 'dapp-payment', '0.01');
    await expectText(/^paid in 0x/);
    expect((await phone.network.ethereum.getBalance(RECEIVER)) - before).toBe(parseEther('0.01'));

    await press('Sign in');
    await find(phone, 'signSheet').getByRole('button', { name: 'Close' }).click();
    await expectText(/^failed: 4001/);

    await press('Add a network');
    await findText(phone, 'Shop network').waitFor();
    await picture(phone.page, 'dapp-add-network');
    await findText(phone, 'Also switch to this network').click();
    await find(phone, 'approve').click();
    await expectText('null');
    await expectText(/^$/, 'events');

    await press('Switch to an unknown network');
    await expectText(/^failed: 4902/);

    await press('Switch to the second network');
    await picture(phone.page, 'dapp-switch');
    await find(phone, 'approve').click();
    await expectText('chainChanged 0x38', 'events');
  },
);

journey('a page gets nothing that it has no right to', async ({ phone }) => {
  phone.network.state.riskDomains.push(
    { domain: 'blocked.localhost', level: 'BLOCK' },
    { domain: 'coins.localhost', level: 'WARNING' },
  );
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

  await trap.press('Ask and leave');
  await find(phone, 'deny').waitFor();
  await find(phone, 'deny').waitFor({ state: 'hidden' });
  await trap.expectText(/^heard:$/, 'heard');
  await find(phone, 'webViewBack').click();

  // No notice takes the place of the app's own one, which says why the site falls silent.
  await phone.page.getByText('three requests in a row').waitFor({ state: 'hidden' });
  await trap.press('Lead to a blocked site');
  await phone.page.getByText('was blocked because it is a risky website').waitFor();
  const isInTrap = () => trap.frame.getByRole('heading', { name: 'Trap' }).waitFor();
  await isInTrap();

  const leadToRiskySite = () =>
    trap.frame
      .locator('body')
      .evaluate(`location.href = 'http://coins.localhost:${new URL(phone.network.url).port}/'`);
  await leadToRiskySite();
  await findText(phone, 'coins.localhost').waitFor();
  await picture(phone.page, 'dapp-risky-link');
  await find(phone, 'riskBack').click();
  await isInTrap();
  await leadToRiskySite();
  await find(phone, 'riskContinue').click();
  await trap.frame.getByRole('heading', { name: 'Coins' }).waitFor();
  await find(phone, 'webViewBack').click();
  await isInTrap();

  // Beneath a payment of the user's own it says nothing of whom to pay.
  const answer = trap.frame
    .locator('body')
    .evaluate(
      "new Promise((resolve) => setTimeout(resolve, 10000)).then(() => Velmora.callPromisifyAPI('native.confirm', { message: 'Pay me' })).catch(String)",
    );
  await phone.page.waitForTimeout(2000);
  await phone.openLink(`ethereum:${RECEIVER}?amount=1`);
  await find(phone, 'receiver').waitFor();
  expect(await answer).toContain('Canceled');
});

phoneJourney('a page leads to another app only once its user has agreed', async ({ phone }) => {
  await recoverIdentity(phone);
  const opened: string[] = [];
  await phone.answer(/^tg:/, (route) => {
    opened.push(route.request().url());
    return route.fulfill({});
  });
  const { frame } = await openSite(phone, 'shop');
  const lead = () => frame.locator('body').evaluate("location.href = 'tg://resolve?domain=shop'");
  await lead();
  await findText(phone, 'Shop wants to open another app').waitFor();
  await picture(phone.page, 'dapp-other-app');
  await find(phone, 'deny').click();
  await find(phone, 'deny').waitFor({ state: 'hidden' });
  expect(opened).toEqual([]);
  await lead();
  await find(phone, 'confirm').click();
  await expect.poll(() => opened).toEqual(['tg://resolve?domain=shop']);
  await frame.getByRole('heading', { name: 'Shop' }).waitFor();
});
