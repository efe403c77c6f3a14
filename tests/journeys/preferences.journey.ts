import { journey, type Phone, picture } from './phone';
import { find, findText, recoverIdentity } from './steps';

async function choose(phone: Phone, list: 'language' | 'currency', option: string): Promise<void> {
  await find(phone, 'TabProfile').click();
  await find(phone, 'settings').click();
  await find(phone, list).click();
  await find(phone, `pick-${option}`).click();
  await picture(phone.page, `choose ${list}`);
  await find(phone, 'save').click();
  // The app is drawn anew, from its first page.
  await find(phone, 'walletTotal').waitFor();
}

journey('language and currency change everywhere at once, and stay', async ({ phone }) => {
  await recoverIdentity(phone);
  const total = () => find(phone, 'walletTotal');
  await total().filter({ hasText: '$' }).waitFor();

  await choose(phone, 'language', 'de-DE');
  await findText(phone, 'Senden').waitFor();
  await total().filter({ hasText: '€' }).waitFor();
  await picture(phone.page, 'german home');

  await choose(phone, 'currency', 'JPY');
  await total().filter({ hasText: '¥' }).waitFor();
  await phone.reopen();
  await total().filter({ hasText: '¥' }).waitFor();

  await find(phone, 'TabProfile').click();
  await phone.page.setViewportSize({ width: 320, height: 568 });
  await find(phone, 'about').click();
  for (let tap = 0; tap < 8; tap++) await find(phone, 'aboutHeader').click();
  await phone.page.getByText('device language: en-US').waitFor();
  await picture(phone.page, 'about');
});
