import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import { readSite } from './sites';
import { find, findButton, findText, recoverWallets } from './steps';

const ACCOUNT = /^0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266/i;

const findDapp = ({ page }: Phone, name: string) =>
  page.getByTestId('dapp').filter({ hasText: name, visible: true }).first();

const waitForShop = (phone: Phone) => readSite(phone).frame.getByRole('heading', { name: 'Shop' }).waitFor();

async function connect(phone: Phone, isAsked: boolean): Promise<void> {
  const { frame, press } = readSite(phone);
  await press('Connect');
  if (isAsked) await find(phone, 'confirm').click();
  await frame.getByText(ACCOUNT).waitFor();
}

interface AskingWindow {
  Velmora: { callPromisifyAPI: (apiName: string, payload: object) => Promise<string> };
  answer?: Promise<string>;
}

/** Has the page ask for a wallet, and answers what it hears. */
async function pickForPage(phone: Phone, chainType: string, symbol: string): Promise<string | undefined> {
  const body = readSite(phone).frame.locator('body');
  await body.evaluate((_, chainType) => {
    const page = window as unknown as AskingWindow;
    page.answer = page.Velmora.callPromisifyAPI('user.showAccountSwitch', { chainType });
  }, chainType);
  await findText(phone, symbol).click();
  return body.evaluate(() => (window as unknown as AskingWindow).answer);
}

const closePage = (phone: Phone) => find(phone, 'webViewClose').click();

async function openSettings(phone: Phone): Promise<void> {
  await phone.openLink('velmorav2://navigate/DAppSetting');
  await find(phone, 'privacyMode').waitFor();
}

journey('a DApp is found, kept and opened again, and sees what the user allows', async ({ phone }) => {
  await recoverWallets(phone, ['TRON']);

  // By its category; the first look at the warning leads back.
  await find(phone, 'TabBrowser').click();
  await find(phone, 'category-1').getByTestId('allDapps').click();
  await findButton(phone, 'Address Book').waitFor();
  await findDapp(phone, 'Corner Shop').click();
  await waitForShop(phone);
  await connect(phone, true);
  await find(phone, 'webViewMenu').click();
  await picture(phone.page, 'discover-menu');
  await findButton(phone, 'Favorites').click();
  await closePage(phone);
  await find(phone, 'navBack').click();

  // By its name, and by its address.
  await find(phone, 'searchDapps').click();
  await find(phone, 'dappKeyword').fill('shop');
  await findDapp(phone, 'Corner Shop').click();
  await waitForShop(phone);
  await closePage(phone);
  const address = `http://shop.localhost:${new URL(phone.network.url).port}/`;
  await find(phone, 'dappKeyword').fill(address);
  await find(phone, 'dappKeyword').press('Enter');
  await waitForShop(phone);
  await closePage(phone);

  // After a restart it is among the favourites, and may still see the account.
  await phone.reopen();
  await find(phone, 'TabBrowser').click();
  await picture(phone.page, 'discover-favourites');
  await findDapp(phone, 'Corner Shop').click();
  await waitForShop(phone);
  await connect(phone, false);
  await closePage(phone);

  await openSettings(phone);
  await find(phone, 'forgetApprovals').click();
  await find(phone, 'promptConfirm').click();
  await find(phone, 'navBack').click();
  await findDapp(phone, 'Corner Shop').click();
  await waitForShop(phone);
  await connect(phone, true);
  await closePage(phone);

  // Without privacy mode every page knows the account from its start.
  await openSettings(phone);
  await find(phone, 'forgetApprovals').click();
  await find(phone, 'promptConfirm').click();
  await find(phone, 'privacyMode').click();
  await find(phone, 'navBack').click();
  await findDapp(phone, 'Corner Shop').click();
  await waitForShop(phone);
  const known = await readSite(phone)
    .frame.locator('body')
    .evaluate(
      () => (window as unknown as { ethereum: { selectedAddress: string } }).ethereum.selectedAddress,
    );
  expect(known).toMatch(ACCOUNT);

  // It may ask for another wallet, and stays open meanwhile.
  expect(await pickForPage(phone, 'TRON', 'TRX')).toMatch(/^T/);
  expect(await pickForPage(phone, 'ETHEREUM', 'ETH')).toMatch(ACCOUNT);
  await closePage(phone);

  // A DApp of another chain takes a wallet of it first.
  await find(phone, 'tab-TRON').click();
  await findDapp(phone, 'Energy Pool').click();
  await picture(phone.page, 'discover-switch');
  await phone.page.getByText('TRX', { exact: true }).filter({ visible: true }).last().click();
  await closePage(phone);
  await find(phone, 'TabAssets').click();
  await findText(phone, 'TRX').waitFor();
});
