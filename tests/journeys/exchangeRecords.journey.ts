/*
 * Fills the exchange with past orders, then finds some of them through the history's token filter
 * and opens one with its details. The orders go straight into the network's state before the app
 * loads the exchange, so no trade is carried out. The numbers checked later follow from the rules
 * in fillHistory.
 */
import { ZeroAddress } from 'ethers';
import { expect } from 'vitest';
import { token } from '../../local/ethereum/chains';
import { exchangeTokens } from '../../local/ethereum/exchange';
import type { TakenOrder } from '../../local/services/exchangeRelayer';
import { openExchange } from './exchange';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText } from './steps';

const DAY = 86_400;
const PAYEE = '0x00000000000000000000000000000000000A11cE';
const QDX = exchangeTokens.find(({ symbol }) => symbol === 'QDX')?.address ?? '';

/** Orders of the last months, one every third day; each fifth one bought QDX. */
function fillHistory({ network }: Phone, count: number): void {
  const now = Math.floor(Date.now() / 1000);
  // Counts down so that the oldest order is inserted first: with 25 orders, the first is 75 days
  // old and the last 3 days.
  for (let index = count; index > 0; index--) {
    // The index padded to 64 digits has the form of a transaction hash. It is unique for each
    // order, which matters because it is also the key in the map.
    const executeTxHash = `0x${String(index).padStart(64, '0')}`;
    const timestamp = now - index * 3 * DAY;
    // Indexes 5, 10, 15, 20 and 25 buy QDX, which gives the five rows expected behind the filter.
    const [bought, received] = index % 5 ? [token.address, 2_492_500_000n] : [QDX, 6231n * 10n ** 18n];
    // The order holds the amount before a fee of 30 in 10,000. For 2492.5 received that is 2492.5
    // / 0.997 = 2500, less a fee of 7.5.
    const order = {
      protocol: 'RFQV1',
      executeTxHash,
      takerAssetAddress: ZeroAddress,
      takerAssetAmount: String(10n ** 18n),
      makerAssetAddress: bought,
      makerAssetAmount: String((received * 10_000n) / 9970n),
      feeFactor: 30,
    };
    const placed = { userAddress: network.accounts[0]?.address, receiverAddress: PAYEE, order };
    // Every fourth order has failed. Number 20 is also one of the QDX orders, so the filter must
    // not drop failed trades.
    const status = index % 4 ? 'success' : 'failed';
    const taken = { placed, status, timestamp, finishedTimestamp: timestamp + 15, txHash: executeTxHash };
    network.state.orders.set(executeTxHash, { ...taken, received } as unknown as TakenOrder);
  }
}

journey('trades are found again by their token, with their details', async ({ phone }) => {
  const { page } = phone;
  fillHistory(phone, 25);
  await openExchange(phone);
  await find(phone, 'recentOrder').click();
  const rows = page.getByTestId(/^record-/).filter({ visible: true });
  await rows.first().waitFor();
  await picture(page, 'trade-history');

  await findButton(phone, 'Filter').click();
  // Part of the symbol in lower case has to be enough to find QDX.
  await page.getByPlaceholder('Search tokens').fill('qd');
  await picture(page, 'trade-history-filter');
  await find(phone, 'filter-QDX').click();
  await expect.poll(() => rows.count()).toBe(5);
  await rows.first().click();
  // All QDX orders received the same amount, so it doesn't matter which of them is the first row.
  await findText(phone, '6231 QDX').waitFor();
  await findText(phone, PAYEE).waitFor();
  await picture(page, 'trade-details');
  await find(phone, 'share').click();
  await picture(page, 'trade-details-shared');
  await findButton(phone, 'Cancel').click();
  await findButton(phone, 'Back').click();

  // Finished orders that have been seen here are no news any more.
  await findButton(phone, 'Back').click();
  await find(phone, 'confirmTrade').waitFor();
  await expect.poll(() => find(phone, 'recentOrder').count()).toBe(0);
});
