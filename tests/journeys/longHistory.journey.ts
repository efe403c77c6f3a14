/*
 * Serves an invented transaction history and walks through it: a failed load, a retry, paging up
 * to the app's limit, the full list, one transaction and back, then the filters. The journey
 * changes the shared server object between steps, and the route handler reads it at each history
 * request, so a change counts from the next request on. Records are computed from their index and
 * account, so a page or a single transaction can be made without storing anything.
 */
import { expect } from 'vitest';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, recoverIdentity } from './steps';

const OTHER = '0x00000000000000000000000000000000000b0B0b';
const ETH = '0x0000000000000000000000000000000000000000';
const TOTAL = 10_000;
/**
 * Months count from zero, so 10 is November; the division turns milliseconds into seconds.
 */
const NEWEST = Date.UTC(2026, 10, 20) / 1000;

/**
 * Index 0 is the newest, and each further one is two hours older, twelve to a day. The index is
 * also the hash, in hexadecimal, and the amount in whole ether: index 16 has a hash ending in 10
 * and sends 16 ETH.
 */
const makeRecord = (index: number, account: string) => ({
  txHash: `0x${index.toString(16).padStart(64, '0')}`,
  txType: 'SEND',
  txFrom: account,
  txTo: OTHER,
  target: OTHER,
  status: 'SUCCESS',
  timestamp: NEWEST - index * 7200,
  nonce: TOTAL - index,
  fee: { total: '21000000000000' },
  tokenFlow: [{ counterparty: OTHER, direction: 'OUT', value: `${index}${'0'.repeat(18)}`, token: ETH }],
  tokenInfo: [{ address: ETH, symbol: 'ETH', decimal: 18, tokenType: '', logoUrl: '', tokenIdList: [] }],
});

/** Stands in for the wallet server of an account with very many transactions. */
async function serveLongHistory(phone: Phone) {
  const server = { isDown: true, pageSize: 15 };
  await phone.answer('**/hosts/wallet/jsonrpc**', (route) => {
    const { id, method, params } = JSON.parse(route.request().postData() ?? '{}');
    // Other calls go on to whatever would have answered them without this handler.
    if (!/getTxListByAccount|getAccountTx/.test(method)) return route.fallback();
    if (server.isDown) return route.abort();
    const [{ account, cursor, txHash, query }] = params;
    const answer = (result: unknown) => route.fulfill({ json: { jsonrpc: '2.0', id, result } });
    // Number reads the hash as hexadecimal and so gets back the index it was made from: a hash
    // ending in 10 gives 16.
    if (txHash) return answer(makeRecord(Number(txHash), account));
    const count = query?.tsStart ? 1 : server.pageSize;
    const body = Array.from({ length: count }, (_, index) => makeRecord(cursor + index, account));
    // Without a start time there is always a next page, so it is the app that must stop and offer
    // viewAll. With one, a single record is the whole answer.
    return answer({ page: { next: !query?.tsStart, nextCursor: cursor + count }, body });
  });
  return server;
}

async function scrollList(phone: Phone, distance: number): Promise<void> {
  await find(phone, 'historyList').hover();
  await phone.page.mouse.wheel(0, distance);
}

journey('a long history loads page by page and keeps its place', async ({ phone }) => {
  const { page, errors } = phone;
  await recoverIdentity(phone);
  const server = await serveLongHistory(phone);

  await findButton(phone, /History/).click();
  await findText(phone, 'Try again').waitFor();
  await picture(page, 'history-failed');
  server.isDown = false;
  await findText(phone, 'Try again').click();
  await findText(phone, '0 ETH').waitFor();
  // Every poll scrolls once more before it looks, as each new page moves the end further down.
  const reachEnd = async () => {
    await scrollList(phone, 5000);
    return find(phone, 'viewAll').isVisible();
  };
  await expect.poll(reachEnd, { timeout: 60_000, interval: 300 }).toBe(true);
  await picture(page, 'history-capped');

  // From here on a single answer holds 10,000 records, which reach back more than two years.
  server.pageSize = TOTAL;
  await find(phone, 'viewAll').click();
  await findText(phone, '2026-11').waitFor();
  await scrollList(phone, 60_000);
  const monthChip = find(phone, 'monthFilter');
  await monthChip.filter({ hasNotText: '2026-11' }).waitFor();
  const month = await monthChip.innerText();
  await picture(page, 'history-scrolled');

  const rows = page.getByTestId('txRow').filter({ visible: true });
  // The fourth visible row is recognised by its time, since its position among the rows changes as
  // the list is drawn anew.
  const [time = ''] = /\d\d-\d\d \d\d:\d\d/.exec(await rows.nth(3).innerText()) ?? [];
  const row = rows.filter({ hasText: time });
  await row.scrollIntoViewIfNeeded();
  const place = await row.boundingBox();
  await row.click();
  await findText(phone, 'Miner fee').waitFor();
  // Hidden pages must not draw all their rows.
  expect(await page.getByTestId('txRow').count()).toBeLessThan(100);
  await find(phone, 'share').click();
  await find(phone, 'shareCard').waitFor();
  await picture(page, 'detail-shared');
  await findButton(phone, 'Cancel').click();
  await find(phone, 'shareCard').waitFor({ state: 'hidden' });
  await find(phone, 'navBack').click();
  // The row must return to the very same spot, once the list has settled.
  await expect.poll(() => row.boundingBox()).toEqual(place);
  expect(await monthChip.innerText()).toBe(month);

  await monthChip.click();
  await find(phone, 'confirmMonth').click();
  // The server answers a chosen month with one record, so one row proves that the filter reached
  // it.
  await expect.poll(() => rows.count()).toBe(1);
  await find(phone, 'bizFilter').click();
  await findText(phone, 'Allowance').click();
  await picture(page, 'history-filters');
  // The browser tells of every request that was cut off.
  errors.splice(0, errors.length, ...errors.filter((error) => !error.includes('ERR_FAILED')));
});
