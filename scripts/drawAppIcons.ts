/** Draws what phones show of the app before it runs, from its sign: `npx tsx scripts/drawAppIcons.ts`. */
import { chromium } from 'playwright-core';
import { SIGN_LETTER, SIGN_SIZE, signGround } from '../src/ui/icon/sign';
import { chromiumPath } from '../tests/journeys/chromium';

/** Android cuts the outer third of a layer away, in a shape that the maker of the phone chooses. */
const layer = (markup: string) =>
  `<g transform="translate(${SIGN_SIZE / 6} ${SIGN_SIZE / 6}) scale(${2 / 3})">${markup}</g>`;

/** As large as the finest screens and the shops need them. */
const pictures = [
  { name: 'icon', size: 1024, markup: signGround(0) + SIGN_LETTER },
  { name: 'iconGround', size: 432, markup: signGround(0) },
  { name: 'iconLetter', size: 432, markup: layer(SIGN_LETTER) },
  { name: 'start', size: 288, markup: signGround(16) + SIGN_LETTER },
];

async function drawAll() {
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  const page = await browser.newPage();
  for (const { name, size, markup } of pictures) {
    await page.setViewportSize({ width: size, height: size });
    await page.setContent(
      `<body style="margin:0"><svg width="${size}" viewBox="0 0 ${SIGN_SIZE} ${SIGN_SIZE}" style="display:block">${markup}</svg>`,
    );
    await page.screenshot({ path: `assets/${name}.png`, omitBackground: true });
  }
  await browser.close();
}

void drawAll();
