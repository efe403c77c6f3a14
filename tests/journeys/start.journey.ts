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
