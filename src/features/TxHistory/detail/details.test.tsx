/*
 * Opens the two detail pages on a test store with mocked services and checks the texts that end up
 * on the screen. Where a page has to load, the test first queues the service's answer, then
 * renders the page with route params and lets the pending promises settle. Several tests give a
 * notice or a server answer that contradicts what the chain or the store knows, and expect the
 * page to keep to the better source. Amounts go in as the smallest units and are expected back in
 * whole coins.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { Provider } from 'react-redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { chainClients } from '@/chains/chainClients';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { createTx } from '@/store/transactions/transactions';
import { mainnet, polygon, startWalletStore } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { TransactionDetail } from './TransactionDetail';
import { TxDetailScreen } from './TxDetailScreen';

/**
 * vi.mock calls are moved above the imports, so the functions they hand out must be created by
 * vi.hoisted; a plain const wouldn't exist yet when the factories run.
 */
const app = vi.hoisted(() => ({
  getTxByAccount: vi.fn(),
  getTxByHash: vi.fn(),
  setString: vi.fn(),
  showAlert: vi.fn(),
}));
// The same object stands in for the clipboard, the alert and both service modules, so a test sets
// answers and reads calls in one place.
vi.mock('@/platform/clipboard', () => app);
vi.mock('@/ui/dialog/showAlert', () => app);
// The other exports of this module stay real, and only the names found in `app` are replaced.
vi.mock('@/services/api/walletApi', async (load) => ({ ...(await load<object>()), ...app }));
vi.mock('@/services/api/txs', () => ({ txsApi: app }));
// An account nonce of 0 equals the nonce of the waiting payment further down, so that payment
// counts as the next one to be mined.
vi.mock('../speedUp/useAccountNonce', () => ({ useAccountNonce: () => 0 }));

// Clearing forgets the recorded calls but not a lasting mockResolvedValue. The check that a
// pending payment asks no service relies on the calls of the test before it being gone.
beforeEach(() => {
  vi.clearAllMocks();
  startWalletStore();
});

/**
 * The async act waits for the loading promises before a test reads the screen. Subscribing does
 * nothing here, so the store must be filled before a page is opened: a later dispatch wouldn't
 * re-render it.
 */
const open = (page: ReactElement) =>
  act(async () =>
    render(<Provider store={{ ...storeAccessor, subscribe: () => () => {} } as never}>{page}</Provider>),
  );
const route = (params: object) => ({ key: 'own', name: 'screen', params });

const ME = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
const ALICE = '0x00000000000000000000000000000000000a11ce';
/**
 * Eight incoming flows of a token with 0 decimals, so their values 0 to 7 are shown as they stand.
 * That is more than the five that the page lists at first.
 */
const tx: HistoryTx = {
  txHash: '0xabc',
  txType: 'TRADE',
  status: 'SUCCESS',
  caip2: 'eip155:1',
  walletAddress: ME,
  tokenAddress: null,
  txFrom: ME,
  txTo: ALICE,
  target: ALICE,
  fee: { total: '21000000000000' },
  tokenFlow: Array.from({ length: 8 }, (_, index) => ({ direction: 'IN', token: '0x1', value: `${index}` })),
  tokenInfo: [{ address: '0x1', symbol: 'ONE', decimal: 0, tokenType: 'ERC20', tokenIdList: [] }],
};
const txParams = { caip2: 'eip155:1', account: ME, txHash: '0xabc' };

// The first answer has an empty hash and brings up the retry button; the second answer is the full
// record.
test('a final transaction is asked of the service, again after a failure', async () => {
  // A service that doesn't know the transaction answers without a hash.
  app.getTxByAccount.mockResolvedValueOnce({ txHash: '' }).mockResolvedValue(tx);
  await open(<TransactionDetail route={route({ tx, txParams })} />);
  await act(async () => fireEvent.click(screen.getByText('tx_detail_retry')));

  // 21000000000000 wei / 10^18 = 0.000021, with a minus because the account paid it.
  expect(screen.getByText(/^-0.000021/)).toBeTruthy();
  // The target is the same address as txTo here, and no row of its own is expected for it.
  expect(screen.queryByText('tx_detail_target')).toBeNull();
  expect(screen.getAllByText(/ONE/)).toHaveLength(5);
  fireEvent.click(screen.getByText('tx_detail_view_more'));
  expect(screen.getAllByText(/ONE/)).toHaveLength(8);
  fireEvent.click(screen.getByText(ME));
  expect(app.setString).toHaveBeenCalledWith(ME);
});

test("the app's own payment shows at once", async () => {
  // A local record holds its fee as finished text with the unit, so it must be shown as it is and
  // not be divided by the coin's decimals.
  const pending = { ...tx, isLocal: true, status: 'PENDING', fee: { total: '0.001 ETH' } };
  await open(<TransactionDetail route={route({ tx: pending, txParams })} />);
  expect(screen.getByText('-0.001 ETH')).toBeTruthy();
  expect(screen.getByText('estimated_miner_fee')).toBeTruthy();
  expect(app.getTxByAccount).not.toHaveBeenCalled();
});

// The notice claims 10000 USDT from TBob, while the history has 25000000 / 10^6 = 25 TRX from
// TAlice. The page has to show the history's version.
test("a notice of Tron opens what the account's own history has of it", async () => {
  const key = {
    chainType: 'TRON',
    chainId: 195,
    address: 'TMe',
    txHash: 'ab12',
    direction: 'RECEIVE',
  } as const;
  const told = {
    ...key,
    counterparty: 'TAlice',
    contractAddress: '',
    amount: '25000000',
    decimal: 6,
    unit: 'trx',
  };
  vi.spyOn(chainClients.TRON, 'getTransactions').mockResolvedValueOnce([{ ...told, status: 'SUCCESS' }]);
  const notice = { ...key, sender: 'TBob', receiver: 'TMe', amount: '10000', symbol: 'USDT' };
  await open(<TxDetailScreen route={route({ txParams: notice })} />);
  for (const text of ['+25 TRX', 'TAlice', 'TMe', 'ab12']) expect(screen.getByText(text)).toBeTruthy();
  expect(screen.queryByText('miner_fee')).toBeNull();
});

test('other chains ask their wallet server', async () => {
  const notice = { chainType: 'BITCOIN', chainId: 0, address: 'bc1me', txHash: 'ab12', direction: 'SEND' };
  // An answer without a status counts as unknown to the server, so loading rejects and the page
  // raises the alert.
  app.getTxByHash.mockResolvedValueOnce({ chainId: 0 });
  await open(<TxDetailScreen route={route({ txParams: notice })} />);
  expect(app.showAlert).toHaveBeenCalledWith('', 'tx_detail_fetch_data_fail');

  const answer = {
    status: 'SUCCESS',
    address: 'bc1me',
    amount: '150000000',
    decimal: 8,
    symbol: 'BTC',
    fee: 2260,
  };
  // The size arrives as JSON text in `ext`. The fee of 2260 satoshis over 226 bytes gives the rate
  // of 10.00, and 150000000 / 10^8 gives 1.5 BTC.
  app.getTxByHash.mockResolvedValueOnce({ ...answer, ext: '{"vsize":226}', timestamp: 1700000000 });
  await open(<TxDetailScreen route={route({ txParams: notice })} />);
  for (const text of ['-1.5 BTC', '0.0000226 BTC', '10.00 sat/b * 226 bytes']) {
    expect(screen.getByText(text)).toBeTruthy();
  }
});

test("no server can put one of the user's waiting payments in the place of the transaction shown", async () => {
  const waiting = { status: 'PENDING', nonce: 0, timestamp: 1, rawSignParams: { to: ALICE, gasPrice: '1' } };
  const own = { chainType: 'ETHEREUM', chainId: 1, address: ME, direction: 'SEND' } as const;
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ME }, network: mainnet }));
  dispatch(switchCurrentWallet(`ETHEREUM-${ME}`));
  dispatch(createTx({ ...own, ...waiting, id: 'own', txHash: '0x11' }));
  // The answer has the hash of the stored payment nowhere, but names its id in speedTo and repeats
  // its nonce. The page must stay with 0x12, the hash it was asked for, and offer no speeding up.
  app.getTxByHash.mockResolvedValueOnce({ ...own, ...waiting, amount: '0', speedTo: 'own' });
  await open(<TxDetailScreen route={route({ txParams: { ...own, txHash: '0x12' } })} />);
  expect(screen.getByText('0x12')).toBeTruthy();
  expect(screen.queryByText('accelerate_tx')).toBeNull();
});

test('what a server leaves out is known of the chain', async () => {
  const notice = {
    chainType: 'NERVOS',
    chainId: 'ckb',
    address: 'ckt1me',
    txHash: '0x12',
    direction: 'SEND',
  };
  // Address, symbol and decimals are missing here. The address comes from the notice, and the
  // chain's own coin gives CKB with 8 decimals: 21150000000 / 10^8 = 211.5.
  const answer = { status: 'SUCCESS', counterparty: 'ckt1bob', amount: '21150000000' };
  app.getTxByHash.mockResolvedValueOnce(answer);
  await open(<TxDetailScreen route={route({ txParams: notice })} />);
  for (const text of ['-211.5 CKB', 'ckt1me', 'ckt1bob']) expect(screen.getByText(text)).toBeTruthy();
});

test('an EOS asset is shown without its unit twice', async () => {
  // The amount already carries its unit, so adding the symbol again would give "1.5001 EOS EOS".
  const tx = { id: 'own', txHash: 'ab', chainType: 'EOS', amount: '1.5001 EOS', symbol: 'EOS', decimal: 0 };
  await open(<TxDetailScreen route={route({ tx: { ...tx, direction: 'SEND', status: 'SUCCESS' } })} />);
  expect(screen.getByText('-1.5001 EOS')).toBeTruthy();
});

test("a fee is told in the coin of the payment's own network", async () => {
  const nativeCurrency = { symbol: 'BNB', decimals: 18 };
  // The store gets a second network whose coin differs from that of mainnet; chainId 56 in the
  // record must lead to it. The fee is 21000 * 1000000000 = 21000000000000, which is 0.000021 with
  // 18 decimals.
  startWalletStore([mainnet, { ...polygon, chainId: 56, caip2: 'eip155:56', nativeCurrency }]);
  const tx = { id: 'own', txHash: '0x12', chainType: 'ETHEREUM', chainId: 56, address: ME, amount: '0' };
  const fee = { fee: '21000000000000', gasUsed: 21_000, gasPrice: '1000000000' };
  await open(<TxDetailScreen route={route({ tx: { ...tx, ...fee, status: 'SUCCESS' } })} />);
  expect(screen.getByText('0.000021 BNB')).toBeTruthy();
});
