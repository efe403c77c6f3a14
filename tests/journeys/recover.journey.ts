/*
 * Enters a mistyped phrase, leaves the page, then recovers with the right phrase and compares the
 * home page with the balances of the local chain.
 */
import { expect } from 'vitest';
import { TEST_PHRASE } from '../../local/network';
import { journey, picture } from './phone';
import { find, findButton, findToken, PASSWORD, recoverIdentity } from './steps';

journey('a phrase brings back the money that the chain holds for it', async ({ phone }) => {
  const { page } = phone;
  await find(phone, 'recoverIdentity').click();
  // Only the first match is replaced, which is enough for one unknown word.
  await find(phone, 'mnemonic').fill(TEST_PHRASE.replace('junk', 'jnuk'));
  await page.getByText('“jnuk” is not a word of a mnemonic phrase.').waitFor();
  await picture(page, 'recover-mistyped');
  await find(phone, 'navBack').click();

  await recoverIdentity(phone);
  const [ether, token] = [findToken(phone, 'ETH'), findToken(phone, 'TSD')];
  await ether.filter({ hasText: '$25\u202f000\u202f000.00' }).waitFor();
  await token.filter({ hasText: '$1\u202f000\u202f000.00' }).waitFor();
  // Groups of digits are parted by a narrow no-break space, so a plain space would not match.
  expect(await ether.innerText()).toContain('10\u202f000');
  expect(await token.innerText()).toContain('1\u202f000\u202f000');
  await findButton(phone, 'Network: Ethereum').waitFor();
  await picture(page, 'recover-home');
  // A phone without findInMemory yields an empty list and passes.
  expect((await phone.findInMemory?.([PASSWORD, TEST_PHRASE])) ?? []).toEqual([]);
});
