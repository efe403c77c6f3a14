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
  symbol: string;
  decimal: number;
  receiver: string;
  /** Gives the wallet its first money; called before the app looks at its balance. */
  give: (state: State, payer: string) => void;
  read: (state: State, payer: string, receiver: string) => Holdings;
  /** In whole units. */
  amount: string;
  /** More than there is. */
  tooMuch: { amount: string; problem: string };
  /** An address of another chain. */
  stranger: { address: string; problem: string };
  /** Has the node refuse what is signed next, and names what the app tells then. */
  spoil: (state: State, payer: string) => string;
  /** The chain takes less than the fee that the sheet has named. */
  isFeeLimit?: boolean;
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

export const backHome = async (phone: Phone) => {
  const home = findButton(phone, 'Transfer');
  while (!(await home.isVisible())) {
    await find(phone, 'navBack').click();
    await phone.page.waitForTimeout(500);
  }
};

/** Makes the chain's wallet the current one, with money in it. */
export async function openWallet(phone: Phone, { chainType, symbol, give }: PaidChain): Promise<string> {
  await recoverWallets(phone, ['ETHEREUM', 'BITCOIN'].includes(chainType) ? [] : [chainType]);
  const { itemsById } = (await readTables(phone)).Wallet;
  const { address = '' } = Object.values(itemsById).find((wallet) => wallet.chainType === chainType) ?? {};
  give(phone.network.state, address);
  await find(phone, 'switchWallet').click();
  await phone.page.getByTestId('walletRow').filter({ hasText: symbol, visible: true }).click();
  await findToken(phone, symbol).filter({ hasText: /[1-9]/ }).waitFor();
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

/** What the sheet says will be paid. */
async function readSheet(phone: Phone, { symbol, decimal }: PaidChain) {
  const sheet = find(phone, 'signSheet');
  await sheet.getByText('Payment details').waitFor();
  const text = await sheet.innerText();
  const [, amount = ''] = new RegExp(`([\\d.,]+)\\s+${symbol}\\b`).exec(text) ?? [];
  const [, fee = '0'] = new RegExp(`Miner fee\\s+([\\d.,]+) ${symbol}`).exec(text) ?? [];
  return { amount: toBaseUnits(amount, decimal), fee: toBaseUnits(fee, decimal) };
}

export async function expectProblem(phone: Phone, problem: string): Promise<void> {
  await findText(phone, problem).waitFor();
  await findButton(phone, 'OK').click();
}

/** Pays and compares form, sheet, chain and record; without an amount all is sent. */
async function pay(phone: Phone, chain: PaidChain, payer: string, amount?: string): Promise<void> {
  const { state } = phone.network;
  const { decimal, symbol, receiver } = chain;
  const before = chain.read(state, payer, receiver);
  await fillForm(phone, chain, receiver, amount);
  await find(phone, 'transferSubmit').click();
  const shown = await readSheet(phone, chain);
  await picture(phone.page, `pay-${symbol}-${amount ?? 'all'}`);
  if (amount) expect(shown.amount).toBe(toBaseUnits(amount, decimal));
  await findButton(phone, 'Next').click();
  await sign(phone);
  await expect
    .poll(() => chain.read(state, payer, receiver).payer, { timeout: PATIENCE })
    .toBeLessThan(before.payer);

  const after = chain.read(state, payer, receiver);
  const fee = before.payer - after.payer - shown.amount;
  expect(after.receiver - before.receiver).toBe(shown.amount);
  if (chain.isFeeLimit) expect(fee).toBeLessThanOrEqual(shown.fee);
  else expect(fee).toBe(shown.fee);
  if (!amount) expect(after.payer).toBe(chain.rest);
  await expect
    .poll(() => readPayments(phone), { timeout: PATIENCE })
    .toContainEqual(expect.objectContaining({ counterparty: receiver, amount: String(shown.amount) }));
  await backHome(phone);
}

/** All that a transfer form of any chain must be able to do. */
export async function payOnChain(phone: Phone, chain: PaidChain): Promise<void> {
  const payer = await openWallet(phone, chain);
  await fillForm(phone, chain, chain.stranger.address, chain.amount);
  await find(phone, 'transferSubmit').click();
  await expectProblem(phone, chain.stranger.problem);
  await find(phone, 'transferReceiver').fill(chain.receiver);
  await find(phone, 'transferAmount').fill(chain.tooMuch.amount);
  await find(phone, 'transferSubmit').click();
  await expectProblem(phone, chain.tooMuch.problem);
  await backHome(phone);

  await pay(phone, chain, payer, chain.amount);
  if (chain.rest !== undefined) await pay(phone, chain, payer);
}
