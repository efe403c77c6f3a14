import { afterAll, beforeAll, expect, test } from 'vitest';
import { openPhone, type Phone, picture } from './phone';

let phone: Phone;

beforeAll(async () => {
  phone = await openPhone();
});

afterAll(() => phone?.close());

test('a fresh start shows the app and logs no error', async () => {
  await phone.page.getByText('Velmora').first().waitFor({ state: 'visible' });
  await picture(phone.page, 'start');
  expect(phone.errors).toEqual([]);
});

test('a second tab takes the app over, and the first one steps back', async () => {
  const second = await phone.context.newPage();
  await second.goto(phone.network.url);
  await second.getByRole('button', { name: 'Use it here' }).click();
  await second.getByText('Create identity').waitFor();
  await phone.page.getByText('Velmora is already open in another tab.').waitFor();
});
