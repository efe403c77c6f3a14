import { Interface, parseEther, toQuantity } from 'ethers';
import { expect } from 'vitest';
import { zkSyncContract } from '../../local/ethereum/chains';
import { contracts, giveTokens } from '../../local/ethereum/exchange';
import { journey, type Phone, picture } from './phone';
import {
  enterPassword,
  find,
  findButton,
  findText,
  findToken,
  readTables,
  recoverIdentity,
  sign,
} from './steps';

const RECEIVER = '0x00000000000000000000000000000000000A11cE';

/** From the page of the zkSync account to a form for one of its tokens. */
async function openForm(phone: Phone, action: string, symbol: string): Promise<void> {
  await find(phone, `zksync-${action}`).click();
  if (action === 'deposit') await find(phone, 'preDeposit-deposit').click();
  await phone.page.getByTestId('tokenRow').filter({ hasText: symbol, visible: true }).click();
  await find(phone, 'amount').waitFor();
}

/** From the home page to the account on zkSync, which is off at first. */
async function switchOn(phone: Phone): Promise<void> {
  await find(phone, 'TabProfile').click();
  await find(phone, 'explore').click();
  await find(phone, 'zksyncSwitch').click();
  await picture(phone.page, 'zksync-explore');
  await phone.page.goBack();
  await find(phone, 'TabAssets').click();
  await find(phone, 'zksync-deposit').waitFor();
}

/** Reads the first warning, if there is one, and waits for the sheet. */
async function openSheet(phone: Phone, button: string): Promise<void> {
  await find(phone, button).click();
  const warning = find(phone, 'confirmTransferWarning');
  const sheet = find(phone, 'zksyncPreview');
  await warning.or(sheet).waitFor();
  if (await warning.isVisible()) await warning.click();
  await sheet.waitFor();
}

/** Confirms the payment in the sheet and goes back to the account when it is made. */
async function confirm(phone: Phone, name: string): Promise<void> {
  await find(phone, 'zksyncPreview').waitFor();
  await picture(phone.page, `zksync-${name}`);
  await find(phone, 'zksyncConfirm').click();
  await enterPassword(phone);
  await find(phone, 'zksyncBalance').waitFor();
  await picture(phone.page, `zksync-${name}-history`);
  await phone.page.goBack();
  await find(phone, 'zksync-deposit').waitFor();
}

const getAccount = ({ network }: Phone, address: string) =>
  network.state.zksync.mainnet.accounts.get(address.toLowerCase());

journey('money goes to zkSync, moves there and comes back', async ({ phone }) => {
  const { page, network } = phone;
  const owner = network.accounts[0]?.address ?? '';
  await recoverIdentity(phone);
  await switchOn(phone);
  await findToken(phone, 'ETH').waitFor();
  await picture(page, 'zksync-account');

  await openForm(phone, 'deposit', 'ETH');
  await find(phone, 'amount').fill('2');
  await picture(page, 'zksync-deposit-form');
  await openSheet(phone, 'deposit');
  await confirm(phone, 'deposit-ether');

  await openForm(phone, 'deposit', 'TSD');
  await find(phone, 'approve').click();
  await findButton(phone, /Next|Confirm/).click();
  await sign(phone);
  await findText(phone, 'Approved').waitFor();
  await find(phone, 'amount').fill('100');
  await find(phone, 'deposit').click();
  await confirm(phone, 'deposit-dollars');
  await findToken(phone, 'TSD').filter({ hasText: '100' }).waitFor();
  expect(getAccount(phone, owner)?.balances).toEqual({ ETH: 2n * 10n ** 18n, TSD: 100_000_000n });

  await openForm(phone, 'transfer', 'TSD');
  await find(phone, 'receiver').fill(RECEIVER);
  await find(phone, 'amount').fill('12.5');
  await picture(page, 'zksync-transfer-form');
  await find(phone, 'next').click();
  await confirm(phone, 'transfer');
  expect(getAccount(phone, RECEIVER)?.balances).toEqual({ TSD: 12_500_000n });
  expect(getAccount(phone, owner)).toMatchObject({ nonce: 2 });

  const before = await network.ethereum.getBalance(owner);
  await openForm(phone, 'withdraw', 'ETH');
  await find(phone, 'amount').fill('0.5');
  await find(phone, 'withdraw').click();
  await confirm(phone, 'withdraw-normal');

  await openForm(phone, 'withdraw', 'ETH');
  await find(phone, 'amount').fill('0.25');
  await find(phone, 'toFeeSetting').click();
  await find(phone, 'speed-fast').click();
  await picture(page, 'zksync-speeds');
  await find(phone, 'confirmSpeed').click();
  await find(phone, 'withdraw').click();
  await confirm(phone, 'withdraw-fast');
  await expect
    .poll(() => network.ethereum.getBalance(owner), { timeout: 30_000 })
    .toBe(before + 75n * 10n ** 16n);
});

journey('a token that changes no open allowance is deposited beyond its limited one', async ({ phone }) => {
  const { ethereum, accounts } = phone.network;
  const owner = accounts[0]?.address ?? '';
  await giveTokens(ethereum, contracts.QDX, owner, parseEther('50'));
  await ethereum.request('anvil_impersonateAccount', [owner]);
  const data = new Interface(['function approve(address spender, uint256 amount)']).encodeFunctionData(
    'approve',
    [zkSyncContract.address, parseEther('5')],
  );
  await ethereum.request('eth_sendTransaction', [{ from: owner, to: contracts.QDX, data }]);
  await ethereum.mine();
  await recoverIdentity(phone);
  await switchOn(phone);

  await openForm(phone, 'deposit', 'QDX');
  await find(phone, 'amount').fill('5');
  await expect.poll(() => find(phone, 'deposit').isEnabled()).toBe(true);
  expect(await find(phone, 'approve').isVisible()).toBe(false);
  await find(phone, 'amount').fill('6');
  await find(phone, 'approve').click();
  for (const name of ['closing', 'opening']) {
    await picture(phone.page, `zksync-allowance-${name}`);
    await findButton(phone, /Next|Confirm/).click();
    await sign(phone);
  }
  await findText(phone, 'Approved').waitFor();
  await openSheet(phone, 'deposit');
  await confirm(phone, 'deposit-beyond');
  await expect
    .poll(() => getAccount(phone, owner)?.balances, { timeout: 20_000 })
    .toEqual({ QDX: parseEther('6') });
});

journey('a hardware wallet signs for its account on zkSync', async ({ phone }) => {
  const { page, network } = phone;
  const { device } = network;
  Object.assign(device.state, { lifeTime: 'life_time_wallet_ready', owner: 'another phone' });
  device.install('TRV', 'Ethereum');
  await recoverIdentity(phone);
  await switchOn(phone);
  await findButton(phone, 'Switch wallet').click();
  await findText(phone, 'Manage').click();
  await find(phone, 'pairHardWallet').click();
  await find(phone, 'connectDevice').click();
  await find(phone, 'bindingCode').fill(device.state.bindCode);
  await findButton(phone, 'Close').click();
  const owner = String(Object.values((await readTables(phone)).Wallet.itemsById).at(-1)?.address);
  await network.ethereum.request('anvil_setBalance', [owner, toQuantity(parseEther('5'))]);
  await network.ethereum.mine();

  const signOnDevice = async (payment: string, isConfirmed = true) => {
    const lines = expect.arrayContaining([`Pay: ${payment}`, `From: ${owner}`]);
    await expect.poll(() => device.read(), { timeout: 30_000 }).toEqual(lines);
    device.press(isConfirmed);
  };
  await openForm(phone, 'deposit', 'ETH');
  await find(phone, 'amount').fill('1');
  await openSheet(phone, 'deposit');
  await find(phone, 'zksyncConfirm').click();
  await signOnDevice('1 ETH', false);
  await findButton(phone, 'OK').click();
  await find(phone, 'zksyncConfirm').click();
  await signOnDevice('1 ETH');
  await find(phone, 'zksyncBalance').waitFor();
  await page.goBack();
  await findToken(phone, 'ETH').filter({ hasText: '1' }).waitFor();

  await openForm(phone, 'transfer', 'ETH');
  await find(phone, 'receiver').fill(RECEIVER);
  await find(phone, 'amount').fill('0.25');
  await openSheet(phone, 'next');
  await find(phone, 'zksyncConfirm').click();
  for (const text of ['Access zkSync account.', 'new zkSync key', 'Transfer 0.25 ETH']) {
    await signOnDevice(text);
  }
  await find(phone, 'zksyncBalance').waitFor();
  expect(getAccount(phone, RECEIVER)?.balances).toEqual({ ETH: parseEther('0.25') });
  expect(getAccount(phone, owner)).toMatchObject({ nonce: 2 });
});
