import { expect } from 'vitest';
import { type Phone, picture } from './phone';
import { find, findButton, sign } from './steps';

/** The page that the app's browser shows. Its buttons answer below them. */
export function readSite(phone: Phone) {
  const frame = phone.frame();
  const expectText = (text: string | RegExp, id = 'answer') =>
    expect.poll(() => frame.locator(`#${id}`).innerText(), { timeout: 30_000 }).toMatch(text);
  const press = (name: string) => {
    const button = frame.getByRole('button', { name, exact: true });
    // For a moment the browser still gives a press to the sheet that has gone from above the page.
    const pressOnce = async () => {
      const isHeard = button.evaluate(
        (element) =>
          new Promise<boolean>((resolve) => {
            element.addEventListener('click', () => resolve(true), { once: true });
            setTimeout(() => resolve(false), 3000);
          }),
      );
      await button.click();
      return isHeard;
    };
    return expect.poll(pressOnce, { timeout: 60_000 }).toBe(true);
  };
  return { frame, expectText, press };
}

/** Opens a site of the local network by a link. */
export async function openSite(phone: Phone, site: string) {
  const { page, network } = phone;
  await phone.openLink(`http://${site}.localhost:${new URL(network.url).port}/`);
  await page.getByTestId('loadingCard').waitFor({ state: 'detached' });
  return readSite(phone);
}

/** Signs what a page asks for, once the sheet shows these texts. */
export async function signForSite(phone: Phone, name: string, ...shown: string[]): Promise<void> {
  const sheet = find(phone, 'signSheet');
  for (const text of shown) await sheet.getByText(text).first().waitFor();
  await picture(phone.page, name);
  await findButton(phone, /^(Next|Confirm)$/).click();
  await sign(phone);
}
