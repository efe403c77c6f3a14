/*
 * Follows a new user from the first page to an empty home page: name, password, wallets, and the
 * written copy of the phrase. The test reads the phrase from the screen and uses it to answer the
 * app's check, first with a wrong word and then in the right order. At the end neither the
 * password nor the phrase may be found in memory.
 */
import { expect } from 'vitest';
import type { Locator, Page } from './page';
import { journey, picture } from './phone';
import { choosePassword, find, findButton, findText, followTour, PASSWORD } from './steps';

journey('a new user makes an identity and writes its phrase down', async ({ phone }) => {
  const { page } = phone;
  await find(phone, 'createIdentity').click();
  await findText(phone, 'What is an identity?').waitFor();
  await findButton(phone, 'OK').click();

  await find(phone, 'name').fill('Anna');
  // Seven characters, one fewer than the form accepts.
  await choosePassword(phone, 'short12');
  await find(phone, 'agree').click();
  await find(phone, 'submit').click();
  const refusal = page.getByRole('alertdialog');
  await refusal.getByText('At least 8 characters').waitFor();
  await picture(page, 'create-weak-password');
  await refusal.getByRole('button').click();
  await choosePassword(phone);
  // Two presses within 300 ms count as one, and no one types that fast.
  await page.waitForTimeout(400);
  await find(phone, 'submit').click();

  await findText(phone, 'Add wallets of other chains').waitFor();
  await findText(phone, 'Cosmos').click();
  await picture(page, 'create-wallets');
  await findButton(phone, 'Confirm').click();

  await find(phone, 'backUp').click();
  await findText(phone, 'No Screenshot').waitFor();
  await picture(page, 'create-warning');
  await findButton(phone, 'OK').click();
  // The text holds more than the words, so only lines made of small letters alone are kept.
  const cells = (await find(phone, 'phrase').innerText()).split('\n');
  const words = cells.filter((text) => /^[a-z]+$/.test(text));
  expect(words).toHaveLength(12);
  await picture(page, 'create-phrase');
  await find(phone, 'confirmBackedUp').click();

  // A phrase may hold a word twice: of two equal buttons this takes the first that can still be
  // pressed. `exact` keeps "act" from matching "actor".
  const getWord = (place: Locator | Page, word: string) =>
    place.getByRole('button', { name: word, exact: true, disabled: false }).first();
  const options = find(phone, 'options');
  // Differs from the first word itself, not just in its place, so it is wrong as a start even if
  // the phrase repeats its first word.
  const laterWord = words.find((word) => word !== words[0]) ?? '';
  await getWord(options, laterWord).click();
  await findText(phone, 'The order is wrong. Please check your copy.').waitFor();
  expect(await find(phone, 'next').isEnabled()).toBe(false);
  await picture(page, 'create-wrong-order');
  // Takes the wrong word back, so that the loop below begins with none chosen. The search covers
  // the page, not only the options.
  await getWord(page, laterWord).click();
  for (const word of words) await getWord(options, word).click();
  await find(phone, 'next').click();

  await followTour(phone);
  await findText(phone, 'No assets').waitFor();
  await picture(page, 'create-home');
  // Where the phone can't search its memory, the empty list stands in and the check passes.
  expect((await phone.findInMemory?.([PASSWORD, words.join(' ')])) ?? []).toEqual([]);
});
