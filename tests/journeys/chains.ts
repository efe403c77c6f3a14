import { expect } from 'vitest';
import type { State } from '../../local/services/state';
import type { ChainType } from '../../src/base/chainTypes';
import { type Phone, picture } from './phone';
import {
  find,
  findButton,
  findText,
  findToken,
  readPayments,
  readTables,
  recoverWallets,
  sign,
} from './steps';

/** In the smallest units. */
export interface Holdings {
  payer: bigint;
  receiver: bigint;
}

/** What a chain's journey pays with. The wallets stand on the chain's test network. */
export interface PaidChain {
  chainType: ChainType;
  /** Of the wallet's coin, or of a token on its chain. */
  symbol: string;
  decimal: number;
  receiver: string;
  /** How the list of wallets names this one, where the symbol doesn't tell. */
  wallet?: string;
  /** Makes the wallet, where the identity's key alone is none. */
  makeWallet?: (phone: Phone) => Promise<void>;
  /** What the home page tells once of such a wallet. */
  tip?: string;
  /** Gives the wallet its first money; called before the app looks at its balance. */
  give: (state: State, payer: string) => void;
  read: (state: State, payer: string, receiver: string) => Holdings;
  /** The coin that pays the fee, where that is another one, and all that is there of it. */
  feeCoin?: { symbol: string; decimal: number; sum: (state: State) => bigint };
  /** In whole units. */
  amount: string;
  /** Another one, since the same amount again would be asked about; "1" as a rule. */
  secondAmount?: string;
  /** More than there is. */
  tooMuch: { amount: string; problem: string };
  /** An address of another chain. */
  stranger: { address: string; problem: string };
  /** The level to choose, and what to type into the field with that label. */
  fee?: { level?: string; field: string; typed: string };
  /** Has the node refuse what is signed next, and names what the app tells then. Made anew, the payment is taken. */
  spoil: (state: State, payer: string) => string;
  /** The app's record of a payment holds whole units. */
  isRecordWhole?: boolean;
  /** The chain may take less than the fee that the sheet has named. */
  isFeeLimit?: boolean;
  /** The sheet names no fee, and the chain takes one only now and then. */
  isFeeUnnamed?: boolean;
  /** What must stay when all is sent, in the smallest units; without it the form can't send all. */
  rest?: bigint;
}

const PATIENCE = 30_000;
const NOBODY = '0x00000000000000000000000000000000000A11cE';
/** For chains on which an Ethereum address means nothing. */
export const stranger = { address: NOBODY, problem: 'The address is not valid.' };

export const toBaseUnits = (amount: string, decimal: number): bigint => {
  const [whole = '0', fraction = ''] = amount.replaceAll(',', '').split('.');
  return BigInt(whole + fraction.padEnd(decimal, '0'));
};

/** Leaves all pages above the home page, also one that is still sliding in or out. */
export async function backHome(phone: Phone): Promise<void> {
  const back = find(phone, 'navBack');
  const isHome = async () => (await find(phone, 'assetList').isVisible()) && !(await back.isVisible());
  while (!(await isHome())) {
    await back.click({ timeout: 2000 }).catch(() => {});
    await phone.page.waitForTimeout(500);
  }
}

/** Makes the chain's wallet the current one, with money in it. */
export async function openWallet(phone: Phone, chain: PaidChain): Promise<string> {
  const { chainType, symbol, give, feeCoin } = chain;
  await recoverWallets(phone, ['ETHEREUM', 'BITCOIN'].includes(chainType) ? [] : [chainType]);
  await chain.makeWallet?.(phone);
  const { itemsById } = (await readTables(phone)).Wallet;
  const { address = '' } = Object.values(itemsById).find((wallet) => wallet.chainType === chainType) ?? {};
  give(phone.network.state, address);
  await find(phone, 'switchWallet').click();
  const wallet = chain.wallet ?? feeCoin?.symbol ?? symbol;
  await phone.page.getByTestId('walletRow').filter({ hasText: wallet, visible: true }).click();
  await findToken(phone, symbol).filter({ hasText: /[1-9]/ }).waitFor();
  if (chain.tip) {
    await findText(phone, chain.tip).waitFor();
    await find(phone, 'modalBackdrop').click({ position: { x: 10, y: 500 } });
  }
  return address;
}

async function fillForm(phone: Phone, { symbol }: PaidChain, to: string, amount?: string): Promise<void> {
  await findButton(phone, 'Transfer').click();
  await phone.page.getByTestId('tokenRow').filter({ hasText: symbol, visible: true }).click();
  await find(phone, 'transferReceiver').fill(to);
  await find(phone, 'transferAmount').click();
  if (amount) await find(phone, 'transferAmount').fill(amount);
  else await find(phone, 'fillTotal').click();
}

const readSum = (text: string, { symbol, decimal }: Pick<PaidChain, 'symbol' | 'decimal'>): bigint => {
  const [, amount = ''] = new RegExp(`([\\d.,]+)\\s+${symbol}\\b`).exec(text) ?? [];
  return toBaseUnits(amount, decimal);
};

/** What the sheet says will be paid. */
async function readSheet(phone: Phone, chain: PaidChain) {
  const sheet = find(phone, 'signSheet');
  await sheet.getByText('Payment details').waitFor();
  const [payment = '', fee = ''] = (await sheet.innerText()).split('Miner fee');
  return { amount: readSum(payment, chain), fee: fee && readSum(fee, chain.feeCoin ?? chain) };
}

/** From whichever of its steps it shows. */
async function closeSheet(phone: Phone): Promise<void> {
  const sheet = find(phone, 'signSheet');
  while (await sheet.isVisible()) {
    await sheet
      .getByRole('button', { name: /^(Back|Close)$/ })
      .first()
      .click();
    await phone.page.waitForTimeout(1000);
  }
}

export async function expectProblem(phone: Phone, problem: string): Promise<void> {
  await findText(phone, problem).waitFor();
  await findButton(phone, 'OK').click();
}

const chooseLevel = async (phone: Phone, level: string) => {
  await find(phone, 'toFeeSetting').click();
  await find(phone, `gear${level}`).click();
  await find(phone, 'navBack').click();
};

const typeFee = async (phone: Phone, { field, typed }: NonNullable<PaidChain['fee']>) => {
  await find(phone, 'toFeeSetting').click();
  const custom = findText(phone, 'Custom');
  if (await custom.isVisible()) await custom.click();
  await find(phone, field).fill(typed);
  await find(phone, 'confirm').click();
};

/** Signs what the sheet shows and compares it with the form, the chain and the app's record. */
async function signAndCompare(phone: Phone, chain: PaidChain, payer: string, isAll = false): Promise<void> {
  const { state } = phone.network;
  const { receiver, read, isFeeLimit, isFeeUnnamed, feeCoin } = chain;
  const sumFeeCoins = () => {
    const held = read(state, payer, receiver);
    return feeCoin ? feeCoin.sum(state) : held.payer + held.receiver;
  };
  const before = { ...read(state, payer, receiver), coins: sumFeeCoins() };
  const shown = await readSheet(phone, chain);
  await picture(phone.page, `pay-${chain.symbol}-${shown.amount}`);
  if (shown.fee !== '' && chain.fee) {
    const previewed = readSum(await find(phone, 'toFeeSetting').innerText(), feeCoin ?? chain);
    // Forms round fees of many decimals up.
    if (chain.decimal > 8) expect(previewed - shown.fee).toBeLessThan(shown.fee / 10n);
    else expect(previewed).toBe(shown.fee);
  }
  await findButton(phone, 'Next').click();
  await sign(phone);
  await expect
    .poll(() => read(state, payer, receiver).payer, { timeout: PATIENCE })
    .toBeLessThan(before.payer);

  const after = read(state, payer, receiver);
  const fee = before.coins - sumFeeCoins();
  expect(after.receiver - before.receiver).toBe(shown.amount);
  expect(before.payer - after.payer).toBe(shown.amount + (feeCoin ? 0n : fee));
  if (isFeeLimit) expect(fee).toBeLessThanOrEqual(BigInt(shown.fee));
  else if (!isFeeUnnamed) expect(fee).toBe(BigInt(shown.fee));
  if (isAll) expect(after.payer).toBe(chain.rest);
  const recordDecimal = chain.isRecordWhole ? chain.decimal : 0;
  const readRecords = async () =>
    (await readPayments(phone)).map(({ counterparty, amount }) => [
      counterparty,
      toBaseUnits(String(amount), recordDecimal),
    ]);
  await expect.poll(readRecords, { timeout: PATIENCE }).toContainEqual([receiver, shown.amount]);
  await backHome(phone);
}

/** All that a transfer form of any chain must be able to do. */
export async function payOnChain(phone: Phone, chain: PaidChain): Promise<void> {
  const { fee, receiver, amount, tooMuch } = chain;
  const next = () => find(phone, 'transferSubmit').click();
  const payer = await openWallet(phone, chain);

  await fillForm(phone, chain, chain.stranger.address, amount);
  await next();
  await expectProblem(phone, chain.stranger.problem);
  await find(phone, 'transferReceiver').fill(receiver);
  await find(phone, 'transferAmount').fill(tooMuch.amount);
  await next();
  await expectProblem(phone, tooMuch.problem);

  await find(phone, 'transferAmount').fill(amount);
  if (fee?.level) await chooseLevel(phone, fee.level);
  await next();
  await signAndCompare(phone, chain, payer);

  await fillForm(phone, chain, receiver, chain.secondAmount ?? '1');
  if (fee) await typeFee(phone, fee);
  await next();
  await readSheet(phone, chain);
  const refusal = chain.spoil(phone.network.state, payer);
  if (refusal) {
    await findButton(phone, 'Next').click();
    await sign(phone);
    await expectProblem(phone, refusal);
    await closeSheet(phone);
    await next();
  }
  await signAndCompare(phone, chain, payer);

  // Some nodes refuse with HTTP 500, which the browser notes.
  const others = phone.errors.filter((error) => !error.includes('status of 500'));
  phone.errors.splice(0, phone.errors.length, ...others);

  if (chain.rest === undefined) return;
  await fillForm(phone, chain, receiver);
  await next();
  await signAndCompare(phone, chain, payer, true);
}
