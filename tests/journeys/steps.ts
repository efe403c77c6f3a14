import type { EthereumChain } from '../../local/ethereum/chains';
import { TEST_PHRASE } from '../../local/network';
import type { AssetTokenRecord, WalletRecord } from '../../src/store/models/types';
import type { Tx } from '../../src/store/transactions/txRecord';
import type { Locator } from './page';
import { type Phone, picture } from './phone';

export const PASSWORD = 'Correct-horse-9';

const inFront = (locator: Locator) => locator.filter({ visible: true }).last();

/** The pages below stay in the tree, so only what is in front counts. */
export const find = ({ page }: Phone, testId: string): Locator => inFront(page.getByTestId(testId));
export const findText = ({ page }: Phone, text: string): Locator =>
  inFront(page.getByText(text, { exact: true }));
export const findButton = ({ page }: Phone, name: string | RegExp): Locator =>
  inFront(page.getByRole('button', { name, exact: true }));

const TIPS = [
  'Tap here to switch your wallet.',
  'Tap here to switch the network of this wallet.',
  'Reach the functions you use most here.',
];

/** The home page shows new users around. */
export async function followTour(phone: Phone): Promise<void> {
  for (const tip of TIPS) {
    await findText(phone, tip).waitFor();
    await find(phone, 'modalBackdrop').click({ position: { x: 10, y: 500 } });
  }
  await findButton(phone, "Let's go").click();
}

export async function choosePassword(phone: Phone, password = PASSWORD): Promise<void> {
  await find(phone, 'password').fill(password);
  await find(phone, 'passwordConfirm').fill(password);
}

/** Answers the question for a password. */
export async function enterPassword(phone: Phone, password = PASSWORD): Promise<void> {
  await find(phone, 'promptInput').fill(password);
  await find(phone, 'promptConfirm').click();
}

/** From the guide to a phrase to the end of its confirmation. */
export async function writePhraseDown(phone: Phone): Promise<void> {
  await find(phone, 'backUp').click();
  await findButton(phone, 'OK').click();
  const cells = (await find(phone, 'phrase').innerText()).split('\n');
  await find(phone, 'confirmBackedUp').click();
  for (const word of cells.filter((text) => /^[a-z]+$/.test(text))) {
    const options = find(phone, 'options').getByRole('button', { name: word, exact: true, disabled: false });
    await options.first().click();
  }
  await find(phone, 'next').click();
}

/** From the landing page to the home page, with wallets of Ethereum, Bitcoin and the chains named. */
export async function recoverWallets(
  phone: Phone,
  chainTypes: string[] = [],
  phrase = TEST_PHRASE,
): Promise<void> {
  await find(phone, 'recoverIdentity').click();
  await find(phone, 'mnemonic').fill(phrase);
  await choosePassword(phone);
  await find(phone, 'agree').click();
  await find(phone, 'submit').click();
  for (const chainType of chainTypes) await find(phone, `chain-${chainType}`).click();
  await findButton(phone, 'Confirm').click();
  await followTour(phone);
}

/** As above, until the money of the local chain shows. */
export async function recoverIdentity(phone: Phone): Promise<void> {
  await recoverWallets(phone);
  await findToken(phone, 'ETH').waitFor();
}

/** A row of the home page or of a list to choose from. */
export const findToken = (phone: Phone, symbol: string): Locator =>
  inFront(phone.page.getByRole('button').filter({ has: phone.page.getByText(symbol, { exact: true }) }));

/** On the home page, to another network of the same wallet. */
export async function switchNetwork(phone: Phone, name: string, symbol: string): Promise<void> {
  await findButton(phone, /^Network:/).click();
  await findText(phone, name).click();
  // Networks above another one are explained first.
  if (name === 'Optimism') await findText(phone, 'Continue').click();
  await findButton(phone, `Network: ${name}`).waitFor();
  await findToken(phone, symbol).filter({ hasText: '10\u202f000' }).waitFor();
}

const CONFIRMATIONS = 12;

/** Adds as many blocks as make a payment final. */
export async function confirmBlocks({ mine }: EthereumChain): Promise<void> {
  for (let block = 0; block < CONFIRMATIONS; block += 1) await mine();
}

export interface Payment {
  symbol: string;
  to: string;
  /** In whole units; without it all is sent. */
  amount?: string;
}

/** From the home page to the signing sheet, which shows what is going to be signed. */
export async function preparePayment(phone: Phone, { symbol, to, amount }: Payment): Promise<void> {
  await findButton(phone, 'Transfer').click();
  await phone.page.getByTestId('tokenRow').filter({ hasText: symbol, visible: true }).click();
  await find(phone, 'receiver').fill(to);
  await find(phone, 'amount').click();
  if (amount) await find(phone, 'amount').fill(amount);
  else await find(phone, 'fillTotal').click();
  await find(phone, 'next').click();
  const warning = find(phone, 'confirmTransferWarning');
  const sheet = find(phone, 'signSheet');
  await warning.or(sheet).waitFor();
  if (await warning.isVisible()) await warning.click();
  await sheet.getByText('Payment details').waitFor();
}

export async function sign(phone: Phone, password = PASSWORD): Promise<void> {
  await find(phone, 'transferPassword').fill(password);
  await find(phone, 'transferConfirmPassword').click();
}

/** Sends from the home page and returns to it. */
export async function sendCoins(phone: Phone, payment: Payment): Promise<void> {
  await preparePayment(phone, payment);
  await findButton(phone, 'Next').click();
  await sign(phone);
  await findButton(phone, 'Receive').waitFor();
}

/** Sets the language or the currency of the app. */
export async function choose(phone: Phone, list: 'language' | 'currency', option: string): Promise<void> {
  await find(phone, 'TabProfile').click();
  await find(phone, 'settings').click();
  await find(phone, list).click();
  await find(phone, `pick-${option}`).click();
  await picture(phone.page, `choose ${list}`);
  await find(phone, 'save').click();
  // The app is drawn anew, from its first page.
  await find(phone, 'walletTotal').waitFor();
}

interface StoredTable<Row> {
  items: string[];
  itemsById: Record<string, Row>;
}

export interface StoredTables {
  Wallet: StoredTable<WalletRecord>;
  AssetToken: StoredTable<AssetTokenRecord>;
  Tx: StoredTable<Tx>;
}

/** The entry in which the app keeps a part of its state. */
const entryOf = (slice: string) => `reduxPersist:${slice}`;

export const readSlice = async <Slice>({ storage }: Phone, slice: string): Promise<Slice> =>
  JSON.parse(await storage.read(entryOf(slice)));

/** The tables of the app as it has stored them. */
export const readTables = (phone: Phone): Promise<StoredTables> => readSlice(phone, 'db');

/** Changes the stored tables while the app is closed. */
export const editTables = (phone: Phone, edit: (tables: StoredTables) => void): Promise<void> =>
  phone.reopen(async () => {
    const tables = await readTables(phone);
    edit(tables);
    await phone.storage.write(entryOf('db'), JSON.stringify(tables));
  });

export const readPayments = async (phone: Phone): Promise<Tx[]> =>
  Object.values((await readTables(phone)).Tx.itemsById);
