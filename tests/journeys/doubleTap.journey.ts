import { expect } from 'vitest';
import { journey } from './phone';
import { find, findButton, findText, recoverIdentity } from './steps';

journey('a double tap on "back" leaves one page, and a filled form stays', async ({ phone }) => {
  const { page } = phone;
  await recoverIdentity(phone);
  await findButton(phone, 'Transfer').click();
  await page.getByTestId('tokenRow').filter({ hasText: 'ETH', visible: true }).click();
  await find(phone, 'amount').fill('1.5');
  await findText(phone, 'Advanced').click();
  await findButton(phone, 'Save').waitFor();

  const back = find(phone, 'navBack');
  await back.hover({ trial: true });
  const place = await back.boundingBox();
  if (!place) throw new Error('The page has no way back.');
  const tap = () => page.touchscreen.tap(place.x + place.width / 2, place.y + place.height / 2);
  await Promise.all([tap(), tap()]);

  await findText(phone, 'Transfer ETH').waitFor();
  await page.waitForTimeout(1000);
  expect(await find(phone, 'amount').inputValue()).toBe('1.5');
});
