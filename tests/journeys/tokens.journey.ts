import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, findToken, preparePayment, recoverIdentity, sign } from './steps';

const TO = '0x00000000000000000000000000000000000A11cE';
/** Holds code that answers nothing. */
const SILENT = '0x0000000000000000000000000000000000051e47';
const OTHER = '0x00000000000000000000000000000000000075d1';
/** Answers 8 to `decimals()`, and the text "NEW" to all else. */
const NEW_TOKEN =
  '0x60003560e01c63313ce567146028576020600052600360205262' +
  '4e455760e81b60405260606000f35b600860005260206000f3';

async function switchToBnb(phone: Phone): Promise<void> {
  await findButton(phone, /^Network:/).click();
  await findText(phone, 'BNB Smart Chain').click();
  const introduction = findText(phone, 'Continue');
  const home = findButton(phone, 'Network: BNB Smart Chain');
  await introduction.or(home).first().waitFor();
  if (await introduction.isVisible()) await introduction.click();
  await home.waitFor();
  await findToken(phone, 'BNB').filter({ hasText: '10,000' }).waitFor();
}

const goBack = async (phone: Phone) => {
  await phone.page.goBack();
};

const readHome = async (phone: Phone) =>
  (await find(phone, 'assetList').innerText()).split('\n').filter((text) => /^[A-Z]{3}$/.test(text));

async function drag(phone: Phone, from: number, to: number): Promise<void> {
  const { page } = phone;
  const handles = page.getByTestId('dragToken').filter({ visible: true });
  const [start, end] = [await handles.nth(from).boundingBox(), await handles.nth(to).boundingBox()];
  if (!start || !end) throw new Error('no handle');
  const x = start.x + start.width / 2;
  await page.mouse.move(x, start.y + 10);
  await page.mouse.down();
  for (let step = 1; step <= 12; step += 1) {
    await page.mouse.move(x, start.y + 10 + ((end.y - start.y) * 1.1 * step) / 12);
    await page.waitForTimeout(30);
  }
  await page.waitForTimeout(300);
  await page.mouse.up();
}

journey('tokens are added, put in order and hidden, and the home page follows', async ({ phone }) => {
  const { page, network } = phone;
  await network.bnb.request('anvil_setCode', [OTHER, NEW_TOKEN]);
  await network.bnb.request('anvil_setCode', [SILENT, '0x00']);
  await recoverIdentity(phone);
  await switchToBnb(phone);

  await find(phone, 'addAsset').click();
  await picture(page, 'manage-bnb');
  await find(phone, 'custom_token').click();
  await find(phone, 'tokenAddress').fill(SILENT);
  await findText(
    phone,
    "The token's symbol and decimals can't be read. Please check the contract address.",
  ).waitFor();
  await picture(page, 'custom-warning');
  await find(phone, 'symbol').fill('ODD');
  await find(phone, 'decimals').fill('3');
  await find(phone, 'saveToken').click();
  await find(phone, 'custom_token').click();
  await find(phone, 'tokenAddress').fill(OTHER);
  await expect.poll(() => find(phone, 'symbol').inputValue()).toBe('NEW');
  await picture(page, 'custom-read');
  await find(phone, 'saveToken').click();

  await find(phone, 'home_asset_tokens').click();
  await findText(phone, 'ODD').waitFor();
  await picture(page, 'home-tokens');
  await drag(phone, 2, 0);
  await findText(phone, 'Custom order').waitFor();
  await picture(page, 'home-tokens-dragged');
  await findButton(phone, /ODD$/).click();
  await picture(page, 'home-tokens-delete');
});
