import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, recoverIdentity } from './steps';

const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);

const findPost = (phone: Phone, name: string) =>
  phone.page.getByTestId('post').filter({ hasText: name, visible: true }).first();

journey('notices come in, and open what they speak of', async ({ phone }) => {
  await recoverIdentity(phone);
  const { state, accounts } = phone.network;
  const timestamp = Math.floor(Date.now() / 1000) + 60;
  const { address: receiver = '' } = accounts[0] ?? {};
  const { address: sender = '' } = accounts[1] ?? {};
  const event = { mode: 'receive_success', txid: `0x${'1'.repeat(64)}`, sender, receiver, symbol: 'ETH' };
  const metaInfo = { ...event, amount: '1.5', chainType: 'ETHEREUM', caip2: 'eip155:1', account: receiver };
  const news = { title: 'New version', content: 'Read https://velmora.example/news, it is short.' };
  state.notifications.push(
    { id: 'a', category: 'transfer', displayGroup: 'wallet', timestamp, metaInfo },
    { id: 'b', category: 'normal', displayGroup: 'system', timestamp, ...news },
  );

  await find(phone, 'TabProfile').click();
  await find(phone, 'notifications').click();
  await findText(phone, 'ETH: 1.5 Received successfully').waitFor();
  await picture(phone.page, 'notices');
  await find(phone, 'notices-system').click();
  await findText(phone, 'New version').click();
  await findText(phone, 'https://velmora.example/news').waitFor();
  await picture(phone.page, 'notice');
  await findButton(phone, 'Back').click();
  await expect.poll(() => phone.page.getByTestId('unread-system').count()).toBe(0);
  expect(await phone.page.getByTestId('unread-wallet').count()).toBe(1);
  await find(phone, 'readAll').click();
  await expect.poll(() => phone.page.getByTestId('unread-wallet').count()).toBe(0);
});

journey('the help centre answers, and the help desk takes a question with a picture', async ({ phone }) => {
  await recoverIdentity(phone);
  await find(phone, 'TabProfile').click();
  await find(phone, 'help').click();
  await findPost(phone, 'Payments').waitFor();
  await picture(phone.page, 'help centre');
  await findPost(phone, 'Back up your wallet').click();
  const text = phone.frame().getByText('Write the phrase on paper.');
  await text.waitFor();
  await find(phone, 'useful').click();
  await expect.poll(() => phone.network.state.votes).toMatchObject([{ article: 101, value: 1 }]);
  await picture(phone.page, 'article');
  await phone.frame().getByText('how to choose a password').click();
  await findText(phone, 'Choose a strong password').waitFor();
  await findButton(phone, 'Back').click();
  await findButton(phone, 'Back').click();

  await findPost(phone, 'Payments').click();
  await findText(phone, 'Sending').waitFor();
  await picture(phone.page, 'category');
  await findButton(phone, 'Back').click();

  await find(phone, 'searchHelp').click();
  await find(phone, 'cancelSearch').waitFor();
  await find(phone, 'searchHelp').fill('payment');
  await find(phone, 'searchHelp').press('Enter');
  await findPost(phone, 'Fee hint').waitFor();
  await picture(phone.page, 'search');
  await find(phone, 'cancelSearch').click();

  await phone.openLink('velmorav2://navigate/Feedback?term=Lost my backup');
  await find(phone, 'feedbackSubject').fill('My backup');
  await find(phone, 'feedbackComment').fill('I cannot find it.');
  await find(phone, 'feedbackEmail').fill('anna@example.com');
  await phone.pickPicture({ name: 'screen.png', mimeType: 'image/png', buffer: PICTURE }, () =>
    find(phone, 'addAttachment').click(),
  );
  await find(phone, 'attachment').waitFor();
  await picture(phone.page, 'feedback');
  await find(phone, 'submitFeedback').click();
  await find(phone, 'submitFeedback').waitFor({ state: 'detached' });

  const { tickets, uploads } = phone.network.state;
  expect(tickets).toMatchObject([
    { subject: 'My backup', requester: { email: 'anna@example.com' }, comment: { uploads: ['upload-1'] } },
  ]);
  expect(tickets[0]?.tags).toContain('Lost_my_backup');
  expect(uploads.get('upload-1')).toEqual({ fileName: 'screen.png', bytes: PICTURE });
});
