import { decodeQR } from 'qr/decode.js';
import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, findToken, recoverIdentity } from './steps';

/** Reads the code in a picture of the screen. */
async function readCode({ page }: Phone, image: Buffer): Promise<string> {
  const picture = await page.evaluate(
    async (address) => {
      const bitmap = await createImageBitmap(await (await fetch(address)).blob());
      const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
      const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
      context.drawImage(bitmap, 0, 0);
      const { data, width, height } = context.getImageData(0, 0, bitmap.width, bitmap.height);
      // One letter a pixel: the code is black on white.
      const shades = Array.from({ length: width * height }, (_, pixel) =>
        Number(data[pixel * 4]) < 128 ? '0' : '1',
      );
      return { shades: shades.join(''), width, height };
    },
    `data:image/png;base64,${image.toString('base64')}`,
  );
  const data = Uint8Array.from([...picture.shades].flatMap((shade) => Array(3).fill(255 * Number(shade))));
  return decodeQR({ ...picture, data });
}

journey('the code on the screen asks for the amount that was set', async ({ phone }) => {
  const { page, network } = phone;
  const address = network.accounts[0]?.address ?? '';
  await recoverIdentity(phone);

  await findButton(phone, 'Receive').click();
  await findText(phone, address).waitFor();
  expect(await readCode(phone, await page.screenshot())).toBe(address);

  await find(phone, 'showMore').click();
  await findText(phone, 'Set token and amount').click();
  await findToken(phone, 'ETH').click();
  await page.getByPlaceholder('Enter an amount').fill('1.5');
  await findButton(phone, 'Confirm').click();
  await findText(phone, 'Receive 1.5 ETH').waitFor();
  await page.getByTestId('tokenRow').first().waitFor({ state: 'detached' });
  await picture(page, 'receive-amount');
  const code = await page.screenshot();
  const request = `ethereum:${address}@1?decimal=18&value=1500000000000000000`;
  expect(await readCode(phone, code)).toBe(request);

  await find(phone, 'navBack').click();
  await find(phone, 'scan').click();
  await find(phone, 'codeReaderFile').setInputFiles({
    name: 'code.png',
    mimeType: 'image/png',
    buffer: code,
  });
  await picture(page, 'receive-scanned');
  await expect.poll(() => find(phone, 'amount').inputValue()).toBe('1.5');
  expect(await find(phone, 'receiver').inputValue()).toBe(address);
});
