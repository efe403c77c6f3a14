/*
 * Follows a token through the market: sorting the list, searching, watching, reading its chart,
 * and seeing its price in another currency. The two helpers read only visible rows, as lists of
 * other tabs or closing sheets may still be in the page. Later steps build on earlier ones: the
 * watchlist filled by the search is the one counted near the end.
 */
import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import { choose, find, findButton, findText, recoverIdentity } from './steps';

/** Of the list in front, from its top. */
const listSymbols = async ({ page }: Phone) => {
  // The symbol is the first line of a row's text. This does not wait for rows, so callers first
  // wait for one they expect.
  const rows = await page.getByTestId('marketRow').filter({ visible: true }).allInnerTexts();
  return rows.map((row) => row.split('\n')[0]);
};
/**
 * The text may be any part of a row, so BTC also fits WBTC; the first match from the top is taken.
 */
const findRow = ({ page }: Phone, text: string) =>
  page.getByTestId('marketRow').filter({ hasText: text, visible: true }).first();

journey(
  'the market is sorted, searched, watched and followed on a chart, in any currency',
  async ({ phone }) => {
    const { page } = phone;
    await recoverIdentity(phone);
    await find(phone, 'TabMarket').click();
    await find(phone, 'subTab-markets').click();

    // By market value, by price down and up, and back again.
    await findRow(phone, 'BTC').filter({ hasText: '$60\u202f000' }).waitFor();
    expect((await listSymbols(phone)).slice(0, 3)).toEqual(['BTC', 'ETH', 'USDT']);
    // Three taps go round: highest price first, lowest first, then market value again. BTC is
    // missing from the drawn rows in the second order, so its return shows the third.
    await find(phone, 'sort-price').click();
    expect((await listSymbols(phone)).slice(0, 3)).toEqual(['BTC', 'WBTC', 'YFI']);
    await find(phone, 'sort-price').click();
    expect(await listSymbols(phone)).not.toContain('BTC');
    await find(phone, 'sort-price').click();
    await findRow(phone, 'BTC').waitFor();

    // All 300 are there, of which the phone draws those in view.
    await find(phone, 'marketList-marketcap').hover();
    await page.mouse.wheel(0, 100_000);
    await findRow(phone, '#300').waitFor();
    expect((await listSymbols(phone)).length).toBeLessThan(100);
    await picture(page, 'market end');

    // A found token is watched from then on.
    await find(phone, 'market-watchlist').click();
    await find(phone, 'addToWatchlist').click();
    await find(phone, 'marketKeyword').fill('aav');
    const result = find(phone, 'marketResult').filter({ hasText: 'AAVE' });
    await result.waitFor();
    await find(phone, 'watchlistStar').click();
    await findText(phone, 'Added to favorites').waitFor();
    await picture(page, 'market search');
    await findButton(phone, 'Cancel').click();
    await findRow(phone, 'AAVE').click();

    await find(phone, 'lineChart').waitFor();
    await find(phone, 'interval-7d').click();
    await find(phone, 'figure-last_24h_change').waitFor();
    const chart = await find(phone, 'lineChart').boundingBox();
    if (!chart) throw new Error('no chart');
    // A third of the way across: a chart 300 wide is pressed 100 from its left edge. While the
    // press lasts, the time stands among the figures; after release the daily change returns.
    await page.mouse.move(chart.x + chart.width / 3, chart.y + 60);
    await page.mouse.down();
    await find(phone, 'figure-time').waitFor();
    await picture(page, 'market chart');
    await page.mouse.up();
    await find(phone, 'figure-last_24h_change').waitFor();

    // Another market of the same token takes the place of this one.
    await findRow(phone, 'Kraken').click();
    await findText(phone, 'Kraken').waitFor();
    await find(phone, 'watchlistStar').click();
    await find(phone, 'closeMarketDetail').click();
    await findRow(phone, 'Kraken').waitFor();
    // Those in the closing sheet go last.
    await expect.poll(() => listSymbols(phone)).toHaveLength(2);

    await choose(phone, 'currency', 'EUR');
    await find(phone, 'TabMarket').click();
    await find(phone, 'subTab-markets').click();
    await findRow(phone, 'AAVE').filter({ hasText: '€138' }).click();
    await find(phone, 'detailPrice').filter({ hasText: '€138' }).waitFor();
    await picture(page, 'market euro');
  },
);
