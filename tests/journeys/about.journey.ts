import { expect } from 'vitest';
import { TEST_PHRASE } from '../../local/network';
import { journey, type Phone, picture } from './phone';
import { choosePassword, find, findButton, findText, followTour, recoverIdentity } from './steps';

const openAbout = async (phone: Phone) => {
  await find(phone, 'TabProfile').click();
  await find(phone, 'about').click();
};

const confirmAlert = async ({ page }: Phone, text: string) => {
  const alert = page.getByRole('alertdialog');
  await alert.getByText(text).waitFor();
  await picture(page, `about ${text}`);
  await alert.getByRole('button').click();
};

journey(
  'the user asks for a newer version and puts it off, a needed one until the next start',
  async ({ phone }) => {
    const { page, network } = phone;
    const { state } = network;
    await recoverIdentity(phone);
    await openAbout(phone);
    const check = () => find(phone, 'checkVersion').click();

    await check();
    await confirmAlert(phone, 'You have the latest version.');
    const { version } = state.latestVersion;
    state.latestVersion.version = '';
    await check();
    await confirmAlert(phone, 'The network sent an invalid answer.');

    const body = '<h3>New</h3><ul><li>Pay faster</li><li>Find your contacts</li></ul>';
    Object.assign(state.latestVersion, { version: '9.1.0', title: 'Velmora 9.1', body });
    await check();
    await phone.frame().getByText('Pay faster').waitFor();
    await picture(page, 'about new version');
    await findButton(phone, 'Later').click();
    await findButton(phone, 'Later').waitFor({ state: 'detached' });
    await find(phone, 'checkVersion').filter({ hasText: '9.1.0' }).waitFor();
    await picture(page, 'about later');

    // Whoever can't take it still gets at his keys until the next start.
    state.latestVersion.forceUpdate = true;
    await phone.reopen();
    await findText(phone, 'Velmora 9.1').waitFor();
    await picture(phone.page, 'about forced');
    await findButton(phone, 'Later').click();
    await findButton(phone, 'Later').waitFor({ state: 'detached' });
    await find(phone, 'TabProfile').click();
    await phone.reopen();
    await findText(phone, 'Velmora 9.1').waitFor();
    state.latestVersion.version = version;
  },
);

journey('who got the app from the store is asked to rate it', async ({ phone }) => {
  await phone.configure({ CHANNEL: 'googleplay' });
  await phone.reopen();
  await recoverIdentity(phone);
  await openAbout(phone);
  await picture(phone.page, 'rate row');
  await find(phone, 'rate').click();
  await picture(phone.page, 'rate dialog');
  await findButton(phone, 'Rate now').click();
  await picture(phone.page, 'rate done');
  await find(phone, 'rate').click();
  await picture(phone.page, 'rate dialog again');
  await findButton(phone, 'Feedback').click();
  await picture(phone.page, 'rate feedback');
});

journey('the hint to the password is changed for the whole identity', async ({ phone }) => {
  await find(phone, 'recoverIdentity').click();
  await find(phone, 'mnemonic').fill(TEST_PHRASE);
  await choosePassword(phone);
  await find(phone, 'passwordHint').fill('our first horse');
  await find(phone, 'agree').click();
  await find(phone, 'submit').click();
  await findButton(phone, 'Confirm').click();
  await followTour(phone);

  await find(phone, 'TabProfile').click();
  await find(phone, 'wallets').click();
  await findText(phone, 'Manage').click();
  await find(phone, 'passwordHint').click();
  await picture(phone.page, 'hint masked');
  expect(await find(phone, 'hint').isEditable()).toBe(false);
  await find(phone, 'showHint').click();
  await picture(phone.page, 'hint shown');
  await find(phone, 'hint').fill('our second horse');
  await find(phone, 'done').click();
  await picture(phone.page, 'hint saved');
  await find(phone, 'passwordHint').click();
  await find(phone, 'showHint').click();
  expect(await find(phone, 'hint').inputValue()).toBe('our second horse');
  await picture(phone.page, 'hint after');
});
