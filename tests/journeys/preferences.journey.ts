/*
 * Changes language and currency and watches the home screen follow. German brings the euro along
 * as long as no currency was chosen by hand; once the yen is chosen, it stays through another
 * language and a restart. The about page is then opened on a small screen.
 */
import { journey, picture } from './phone';
import { choose, find, findText, recoverIdentity } from './steps';

journey('language and currency change everywhere at once, and stay', async ({ phone }) => {
  await recoverIdentity(phone);
  // A function, so that the total is looked up anew each time, also after the restart.
  const total = () => find(phone, 'walletTotal');
  await total().filter({ hasText: '$' }).waitFor();

  await choose(phone, 'language', 'de-DE');
  await findText(phone, 'Senden').waitFor();
  await total().filter({ hasText: '€' }).waitFor();
  await picture(phone.page, 'german home');

  await choose(phone, 'currency', 'JPY');
  await total().filter({ hasText: '¥' }).waitFor();
  // The user's own choice outlives the next language.
  await choose(phone, 'language', 'fr-FR');
  await findText(phone, 'Envoyer').waitFor();
  await total().filter({ hasText: '¥' }).waitFor();
  await phone.reopen();
  await total().filter({ hasText: '¥' }).waitFor();
  // Chosen by the user, it stays with the next language.
  await choose(phone, 'language', 'fr-FR');
  await findText(phone, 'Envoyer').waitFor();
  await total().filter({ hasText: '¥' }).waitFor();

  await find(phone, 'TabProfile').filter({ hasText: 'Profil' }).click();
  await phone.resize?.({ width: 320, height: 568 });
  await find(phone, 'about').click();
  // Repeated taps on the header bring up the device language, which is still en-US although the
  // app speaks French.
  for (let tap = 0; tap < 8; tap++) await find(phone, 'aboutHeader').click();
  await phone.page.getByText('device language: en-US').waitFor();
  await picture(phone.page, 'about');
});
