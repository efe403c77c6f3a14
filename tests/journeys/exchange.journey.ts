/*
 * Plays whole trades on the exchange screen and checks them against balances on the chain, not
 * against what the app displays. The first journey sells ether, then dollars with the settings as
 * they are, then dollars again through the relayer; the second walks through offers that must come
 * to nothing. Balances are read before and after, and the user's fees in the blocks between are
 * added back, so exact amounts can be compared. The trades build on one another: the last one
 * presses Sign without the allowance step that the one before it went through.
 */
import { parseEther, parseUnits, toQuantity } from 'ethers';
import { expect } from 'vitest';
import { exchangeContracts } from '../../local/services/exchangeRelayer';
import { acceptTerms, openExchange, waitForRate } from './exchange';
import { journey, type Phone, picture } from './phone';
import { enterPassword, find, findButton, findText } from './steps';

const SOLD_ETHER = '1.5';
const SOLD_DOLLARS = '1000.25';

interface Block {
  number: string;
  transactions: { hash: string; from: string }[];
}

interface Receipt {
  gasUsed: string;
  effectiveGasPrice: string;
}

async function readChain({ network: { ethereum, accounts } }: Phone) {
  // Balances belong to the first account, the same one whose transactions readPaidFees counts. The
  // block number marks where its search for fees begins or ends.
  const owner = accounts[0]?.address ?? '';
  const [block, ether, dollars] = await Promise.all([
    ethereum.request<string>('eth_blockNumber'),
    ethereum.getBalance(owner),
    ethereum.getTokenBalance(owner),
  ]);
  return { block: Number(block), ether, dollars };
}

/** What the user has paid for transactions after one block and up to another. */
async function readPaidFees({ network: { ethereum, accounts } }: Phone, after: number, last: number) {
  let fees = 0n;
  // The first block is left out, since its fees are already in the earlier balance, and the last
  // one is included: after 10 and up to 12, blocks 11 and 12 are read.
  for (let number = after + 1; number <= last; number += 1) {
    const { transactions } = await ethereum.request<Block>('eth_getBlockByNumber', [
      toQuantity(number),
      true,
    ]);
    for (const { hash, from } of transactions) {
      // Both sides are lowercased because the same address can be written with or without checksum
      // capitals.
      if (from.toLowerCase() !== accounts[0]?.address.toLowerCase()) continue;
      const receipt = await ethereum.request<Receipt>('eth_getTransactionReceipt', [hash]);
      // Gas and price arrive as hex strings, which BigInt reads directly. The sum covers whatever
      // the user sent in these blocks, so an allowance transaction counts as well as the trade.
      fees += BigInt(receipt.gasUsed) * BigInt(receipt.effectiveGasPrice);
    }
  }
  return fees;
}

/** From an amount to the finished trade; answers what the order sheet has promised, and what came of it. */
async function trade(phone: Phone, amount: string, { needsAllowance = false } = {}) {
  // Has to come before the amount is typed, so that the block range covers all that the trade
  // sends.
  const before = await readChain(phone);
  await find(phone, 'maker-input').fill(amount);
  await waitForRate(phone);
  await find(phone, 'confirmTrade').click();
  const promised = await find(phone, 'orderReceived').innerText();
  await picture(phone.page, `offer for ${amount}`);
  if (needsAllowance) {
    await findButton(phone, 'Next').click();
    await findText(phone, 'Quandrel requests to spend your TSD').waitFor();
  }
  await findButton(phone, 'Sign').click();
  await enterPassword(phone);
  await findText(phone, 'Completed').waitFor();
  await picture(phone.page, `traded ${amount}`);
  await findButton(phone, 'Close').click();
  await find(phone, 'recentOrder').waitFor();

  const after = await readChain(phone);
  // Fees are added back to the change in ether. Selling 1.5 ether with a fee of 0.01 changes the
  // balance by -1.51, and the result is -1.5 again.
  const paidFees = await readPaidFees(phone, before.block, after.block);
  return {
    promised,
    paidFees,
    ether: after.ether - before.ether + paidFees,
    dollars: after.dollars - before.dollars,
  };
}

journey('ether is traded for dollars, and back in both ways of sending a trade', async ({ phone }) => {
  await openExchange(phone);
  await find(phone, 'maker-input').fill(SOLD_ETHER);
  await acceptTerms(phone);

  const bought = await trade(phone, SOLD_ETHER);
  // The promise is a lower bound, as the trade may yield more; what is sold must match to the last
  // unit. Dollars have 6 decimals here, so 1000.25 becomes 1000250000.
  expect(bought.dollars).toBeGreaterThanOrEqual(parseUnits(bought.promised, 6));
  expect(bought.ether).toBe(-parseEther(SOLD_ETHER));

  await find(phone, 'changeDirection').click();
  const own = await trade(phone, SOLD_DOLLARS, { needsAllowance: true });
  expect(own.dollars).toBe(-parseUnits(SOLD_DOLLARS, 6));
  expect(own.ether).toBeGreaterThanOrEqual(parseEther(own.promised));

  await find(phone, 'tradeSettings').click();
  await find(phone, 'sendByRelayer').click();
  const relayed = await trade(phone, SOLD_DOLLARS);
  expect(relayed.dollars).toBe(-parseUnits(SOLD_DOLLARS, 6));
  expect(relayed.ether).toBeGreaterThanOrEqual(parseEther(relayed.promised));
  // Zero means that the user's account sent no paying transaction at all, so someone else has
  // brought this trade onto the chain.
  expect(relayed.paidFees).toBe(0n);
});

journey('an exchange that refuses, lies, falls silent or is too late costs nothing', async ({ phone }) => {
  const { exchange } = phone.network.state;
  exchange.orderSeconds = 12;
  await phone.reopen();
  await openExchange(phone);
  await find(phone, 'changeDirection').click();
  await find(phone, 'maker-input').fill(SOLD_DOLLARS);
  await acceptTerms(phone);
  const before = await readChain(phone);
  // An amount without an offer may never get a price, and waitForRate would then fail after 60
  // seconds. A fixed pause gives the quote time to arrive or fail.
  const confirm = async (amount: string) => {
    await find(phone, 'maker-input').fill(amount);
    await phone.page.waitForTimeout(2000);
    await find(phone, 'confirmTrade').click();
  };
  const expectNotice = async (notice: string) => {
    await findText(phone, notice).waitFor();
    await picture(phone.page, notice);
    await findButton(phone, 'OK').click();
    await find(phone, 'confirmTrade').waitFor();
  };

  await confirm('0.5');
  await expectNotice('There is no offer for this amount right now. Please try another amount.');

  const { wethContractAddress: otherToken } = exchangeContracts();
  // Swaps one token address in the order and leaves the rest of the quote alone. A quote without
  // an order passes through as it is.
  exchange.distort = (quote) => ({
    ...quote,
    order: quote.order && { ...quote.order, takerAssetAddress: otherToken },
  });
  await confirm(SOLD_DOLLARS);
  await expectNotice('Quandrel did not answer. Please try again.');
  exchange.distort = (quote) => quote;

  await confirm('2000');
  await findButton(phone, 'Next').click();
  const sign = findButton(phone, 'Sign');
  await sign.waitFor();
  // Sign is never pressed: the button has to become disabled by itself, and 30 seconds leave ample
  // room beyond the 12 set in orderSeconds.
  await expect.poll(() => sign.isDisabled(), { timeout: 30_000 }).toBe(true);
  await findButton(phone, 'Back').click();
  await picture(phone.page, 'too late');
  await findButton(phone, 'Close').click();

  // New offers come again.
  await phone.page.waitForTimeout(3000);
  exchange.isSilent = true;
  await find(phone, 'lamp-userIDLEReason').waitFor();
  await find(phone, 'confirmTrade').click();
  await expectNotice('Quandrel did not answer. Please try again.');

  const after = await readChain(phone);
  // The chain may have moved on in the meantime, so the block number is taken from the later
  // reading and just the two balances are compared.
  expect(after).toEqual({ ...before, block: after.block });
  expect(await readPaidFees(phone, before.block, after.block)).toBe(0n);
});
