/*
 * Pays with the main coin of three EVM networks and compares the signing sheet, the chain's
 * balances and the app's record after each payment. A network first has to refuse too large an
 * amount, then takes payments at the form's own fee and at the fees that its entry lists. After
 * that the money vanishes just before signing, which must end in a refusal. Sending everything
 * comes last, because it leaves nothing to pay with.
 */
import { expect } from 'vitest';
import type { EthereumChain } from '../../local/ethereum/chains';
import type { LocalNetwork } from '../../local/network';
import { backHome, toBaseUnits } from './chains';
import { journey, type Phone, picture } from './phone';
import {
  confirmBlocks,
  find,
  findButton,
  findText,
  readPayments,
  recoverIdentity,
  sign,
  switchNetwork,
} from './steps';

interface Network {
  name: string;
  symbol: string;
  /**
   * Picks the chain from a phone's network, so the entries can be declared before there is a
   * phone.
   */
  getChain: (network: LocalNetwork) => EthereumChain;
  /** A level beside the one that the form begins with. */
  level?: string;
  /** The fields of a typed fee. */
  typed?: Record<string, string>;
  /**
   * Whether the journey ends by sending the whole balance, after which pay demands that exactly 0
   * is left.
   */
  canSendAll: boolean;
}

const TO = '0x00000000000000000000000000000000000A11cE';
const DECIMALS = 18;
/** Fees are shown with eight decimals, the last one rounded up. */
const SHOWN_STEP = 10n ** 10n;

const networks: Network[] = [
  {
    name: 'Ethereum',
    symbol: 'ETH',
    getChain: ({ ethereum }) => ethereum,
    level: 'FASTEST',
    typed: { MaxFee: '31', MaxPriorityFee: '2.5', Gas: '30000' },
    canSendAll: true,
  },
  {
    name: 'BNB Smart Chain',
    symbol: 'BNB',
    getChain: ({ bnb }) => bnb,
    typed: { GasPrice: '14.5', Gas: '30000' },
    canSendAll: true,
  },
  {
    name: 'Optimism',
    symbol: 'ETH',
    getChain: ({ optimism }) => optimism,
    canSendAll: false,
  },
];

/**
 * Needs the screen with the Transfer button, so a payment has to end with backHome before the next
 * one starts. Fee and amount are left to the caller.
 */
async function openForm(phone: Phone, symbol: string): Promise<void> {
  await findButton(phone, 'Transfer').click();
  await phone.page.getByTestId('tokenRow').filter({ hasText: symbol, visible: true }).click();
  await find(phone, 'receiver').fill(TO);
}

/**
 * Sets either a level or typed fields. If both are given the level wins, and the typed fields are
 * ignored.
 */
async function chooseFee(phone: Phone, { level, typed = {} }: Pick<Network, 'level' | 'typed'>) {
  await find(phone, 'toFeeSetting').click();
  const introduction = findText(phone, 'Understood');
  // The introduction doesn't have to appear, so either it or the fee page will do; first() settles
  // the case that both are there.
  await introduction.or(find(phone, 'feeDetail')).first().waitFor();
  // Gives an introduction that opens late the time to show up, since isVisible answers at once and
  // doesn't wait.
  await phone.page.waitForTimeout(1000);
  if (await introduction.isVisible()) await introduction.click();
  if (level) await find(phone, `gear${level}`).click();
  // A level holds as soon as it is tapped, so going back is enough, while typed fields need the
  // confirm button below.
  if (level) return find(phone, 'navBack').click();
  await find(phone, 'feeTabcustom').click();
  for (const [field, text] of Object.entries(typed)) await find(phone, field).fill(text);
  await picture(phone.page, `fee-${Object.keys(typed)[0]}`);
  await find(phone, 'confirm').click();
  await find(phone, 'receiver').waitFor();
}

/** Presses Next and answers the most that the sheet says the fee can be. */
async function toSheet(phone: Phone, symbol: string): Promise<bigint> {
  await find(phone, 'next').click();
  const warning = find(phone, 'confirmTransferWarning');
  const sheet = find(phone, 'signSheet');
  await warning.or(sheet).waitFor();
  // A warning may stand before the sheet, and it has to be pressed away for the sheet to follow.
  if (await warning.isVisible()) await warning.click();
  await sheet.getByText('Payment details').waitFor();
  // Of a range such as "0.0001 BNB ~ 0.0002 BNB" the upper end is taken, as the paid fee is later
  // held against it.
  const [, fee = ''] =
    new RegExp(`Miner fee\\s+(?:\\S+ ${symbol} ~ )?(\\S+) ${symbol}`).exec(await sheet.innerText()) ?? [];
  return toBaseUnits(fee, DECIMALS);
}

/**
 * With both left out, everything is sent at the fee that the form begins with.
 */
interface Paying {
  amount?: string;
  fee?: Pick<Network, 'level' | 'typed'>;
}

/** Pays and compares sheet, chain and record; without an amount all is sent. */
async function pay(phone: Phone, { symbol, getChain }: Network, { amount, fee }: Paying): Promise<void> {
  const chain = getChain(phone.network);
  const payer = phone.network.accounts[0]?.address ?? '';
  // The order is payer, then receiver, and the indexes 0 and 1 below depend on it.
  const readBalances = () => Promise.all([payer, TO].map(chain.getBalance)) as Promise<[bigint, bigint]>;
  const before = await readBalances();

  await openForm(phone, symbol);
  if (fee) await chooseFee(phone, fee);
  await find(phone, 'amount').click();
  if (amount) await find(phone, 'amount').fill(amount);
  else await find(phone, 'fillTotal').click();
  const mostFee = await toSheet(phone, symbol);
  await picture(phone.page, `pay-${chain.chainId}-${amount ?? 'all'}`);
  await findButton(phone, 'Next').click();
  await sign(phone);

  // Waits for any gain at all. The exact sum is compared afterwards, so a wrong amount shows up as
  // two numbers and not as a timeout.
  await expect.poll(async () => (await readBalances())[1], { timeout: 30_000 }).toBeGreaterThan(before[1]);
  const after = await readBalances();
  const received = after[1] - before[1];
  // What the payer lost beyond the receiver's gain is the fee: 10 before, 8.4999 after and 1.5
  // received leave 0.0001.
  const paidFee = before[0] - after[0] - received;
  if (amount) expect(received).toBe(toBaseUnits(amount, DECIMALS));
  else expect(after[0]).toBe(0n);
  expect(paidFee).toBeLessThanOrEqual(mostFee);
  // What is typed as gas price is paid, for the gas that is used.
  if (fee?.typed?.GasPrice) expect(paidFee).toBe(21_000n * toBaseUnits(fee.typed.GasPrice, 9));
  // When all is sent, the fee on the sheet has to be the one paid, apart from rounding in the
  // eighth decimal, which is less than 10^10 wei.
  if (!amount && !fee) expect(mostFee - paidFee).toBeLessThan(SHOWN_STEP);
  await confirmBlocks(chain);
  await expect
    .poll(() => readPayments(phone), { timeout: 60_000 })
    .toContainEqual(
      expect.objectContaining({
        counterparty: TO,
        amount: String(received),
        status: 'SUCCESS',
        fee: expect.objectContaining({ total: String(paidFee) }),
      }),
    );
  await backHome(phone);
}

journey.for(networks)('$name', async (network, { phone }) => {
  const { symbol, level, typed, canSendAll } = network;
  await recoverIdentity(phone);
  if (network.name !== 'Ethereum') await switchNetwork(phone, network.name, symbol);

  await openForm(phone, symbol);
  // More than the account holds. The warning may come first here too, and the problem must still
  // follow once it is pressed.
  await find(phone, 'amount').fill('10000.1');
  await find(phone, 'next').click();
  const warning = find(phone, 'confirmTransferWarning');
  const problem = findText(phone, `Not enough ${symbol}.`);
  await warning.or(problem).first().waitFor();
  if (await warning.isVisible()) await warning.click();
  await problem.waitFor();
  await findButton(phone, 'OK').click();
  await backHome(phone);

  await pay(phone, network, { amount: '1.5' });
  if (level) await pay(phone, network, { amount: '0.25', fee: { level } });
  if (typed) await pay(phone, network, { amount: '0.125', fee: { typed } });

  // The money is gone before the node hears of the payment.
  const chain = network.getChain(phone.network);
  const payer = phone.network.accounts[0]?.address ?? '';
  // Kept to be put back after the refusal, since sending everything still needs the money.
  const balance = await chain.getBalance(payer);
  await openForm(phone, symbol);
  await find(phone, 'amount').fill('3');
  await toSheet(phone, symbol);
  await findButton(phone, 'Next').click();
  // Has to wait until the sheet is open: with one wei left any earlier, the form would already
  // refuse the amount and nothing would be signed.
  await chain.request('anvil_setBalance', [payer, '0x1']);
  await sign(phone);
  await phone.page
    .getByText(/not enough|insufficient/i)
    .filter({ visible: true })
    .waitFor();
  await picture(phone.page, `refused-${chain.chainId}`);
  await findButton(phone, 'OK').click();
  // The pages lie on top of each other, so they are closed from the top, and each has to be in
  // view before Escape is pressed.
  for (const page of ['Password', 'Payment details']) {
    await findText(phone, page).waitFor();
    await phone.page.keyboard.press('Escape');
  }
  await find(phone, 'signSheet').waitFor({ state: 'hidden' });
  // toString(16) gives no prefix, so 0x is put in front: 10^18 becomes 0xde0b6b3a7640000.
  await chain.request('anvil_setBalance', [payer, `0x${balance.toString(16)}`]);
  await backHome(phone);

  if (canSendAll) await pay(phone, network, {});
});
