import { beforeEach, expect, test, vi } from 'vitest';
import {
  calcBitcoinEstimateTotal,
  calcCosmosEstimateTotal,
  calcEosEstimateTotal,
  calcEthereumEstimateTotal,
  calcKusamaEstimateTotal,
  calcNervosEstimateTotal,
  calcTezosEstimateTotal,
} from '@/features/Transfer/sendAll';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createTx, updateTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { BOB, bitcoin, mainnet, startWalletStore, tron, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import {
  addGasBuffer,
  handleDoublePayment,
  isTxExisted,
  tezosTransferAmountIsAvaiable,
  validAmountDecimals,
} from './transferRules';

interface Button {
  onPress(): void;
}

const { showAlert, updateTxStatus } = vi.hoisted(() => ({ showAlert: vi.fn(), updateTxStatus: vi.fn() }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/wallet/transactions/history', () => ({ updateTxStatus }));
vi.mock('@/wallet/trackers/chainRecords', () => ({ updateBlockHeightChunk: () => async () => 7 }));

const coin = (balance: string, decimal: number) => ({ balance, decimal, isMain: true });
const token = (balance: string, decimal: number) => ({ balance, decimal, isMain: false });
const testnet = { network: 'testnet' } as const;

test.each([
  ['Bitcoin', calcBitcoinEstimateTotal(coin('100000', 8), 250, 20), '0.00095'],
  ['Bitcoin below the fee', calcBitcoinEstimateTotal(coin('4999', 8), 250, 20), '0.00004999'],
  ['Nervos', calcNervosEstimateTotal(coin('10000000000', 8), 500, 2000), '99.99999'],
  [
    'ether, to the last wei',
    calcEthereumEstimateTotal(coin('1000000000000000001', 18), 21000, 7),
    '0.999999999999853001',
  ],
  ['ether below the fee', calcEthereumEstimateTotal(coin('146999', 18), 21000, 7), '0.000000000000146999'],
  ['a token of Ethereum', calcEthereumEstimateTotal(token('5', 6), 21000, 7), '0.000005'],
  ['EOS, never more than there is', calcEosEstimateTotal({ ...coin('1.99999', 0), precision: 4 }), '1.9999'],
  ['Cosmos', calcCosmosEstimateTotal(coin('1000000', 6), 100000, '0.025', mainnet), '0.997500'],
  ['a token of Cosmos', calcCosmosEstimateTotal(token('1000000', 6), 100000, '0.025', mainnet), '1.000000'],
  ['a test token of Cosmos', calcCosmosEstimateTotal(token('1000000', 6), 1e5, '0.025', testnet), '0.997500'],
  [
    'Kusama with a tip',
    calcKusamaEstimateTotal(coin('5000000000000', 12), '1000000000', '5', '400000000'),
    '4.998999999995',
  ],
  [
    'Kusama with a reserve, where the least balance stays',
    calcKusamaEstimateTotal(
      { ...coin('5000000000000', 12), freeBalance: '5000000000000', reservedBalance: '1' },
      ...(['1000000000', '0', '400000000'] as const),
    ),
    '4.9986',
  ],
  [
    'Kusama with a reserve and locked coins, which keep the account by themselves',
    calcKusamaEstimateTotal(
      { ...coin('3000000000000', 12), freeBalance: '5000000000000', reservedBalance: '1' },
      ...(['1000000000', '0', '400000000'] as const),
    ),
    '2.999',
  ],
  ['Tezos to a new receiver', calcTezosEstimateTotal(coin('1000000', 6), '10000', true), '0.92575'],
])('all of %s', (_, total, expected) => expect(total).toBe(expected));

test('gas has a margin unless that would fill a block', () => {
  const buffer = (estimate: number) => addGasBuffer(estimate, 20_000_000).toNumber();
  expect([21_000, 21_001, 18_181_818, 18_181_819].map(buffer)).toEqual([
    23_100, 23_101, 19_999_999, 18_181_819,
  ]);
});

test.each([
  ['1.123', 2, false],
  ['1.12', 2, true],
  ['112', 0, true],
  ['1e-7', 6, false],
  ['1e-7', 7, true],
])('%s with at most %i decimals: %s', (amount, decimals, isValid) =>
  expect(validAmountDecimals(amount, decimals)).toBe(isValid),
);

test('a Tezos payment needs the fee and what a new receiver costs', () => {
  const isAvailable = (amount: string, fee = '10000') =>
    tezosTransferAmountIsAvaiable(coin('1000000', 6), amount, fee, true);
  expect([isAvailable('0.92575'), isAvailable('0.925751'), isAvailable('x'), isAvailable('1', '')]).toEqual([
    true,
    false,
    false,
    false,
  ]);
});

const ALICE = '0x00000000219ab540356cBB839Cbe05303d7705Fa';
const selectedWallet = { id: `ETHEREUM-${ALICE}`, chainType: 'ETHEREUM', address: ALICE } as WalletRecord;
const payment = {
  selectedWallet,
  selectedAssetToken: { address: USDC, decimal: 6 } as AssetTokenRecord,
  to: BOB.toLowerCase(),
  amount: '0.50',
};
const HOUR = 3600;
const makeTx = (fields: Partial<Tx> = {}): Tx => ({
  txHash: '0x1',
  chainType: 'ETHEREUM',
  chainId: 1,
  address: ALICE,
  counterparty: BOB,
  direction: 'SEND',
  contractAddress: USDC,
  amount: '500000',
  decimal: 6,
  status: 'PENDING',
  timestamp: Math.floor(Date.now() / 1000) - 11.9 * HOUR,
  ...fields,
});

beforeEach(() => {
  vi.clearAllMocks();
  startWalletStore();
  dispatch(createWallet([{ wallet: selectedWallet, network: mainnet }]));
});

test.each([
  ['the same payment', {}, true],
  ['the same payment, recorded without decimals', { decimal: undefined }, true],
  ['a final one', { status: 'SUCCESS' }, false],
  ['one that was replaced', { status: 'REPLACED' }, true],
  ['another amount', { amount: '500001' }, false],
  ['another token', { contractAddress: ALICE }, false],
  ['another receiver', { counterparty: USDC }, false],
  ['an old one', { timestamp: Date.now() / 1000 - 12 * HOUR }, false],
  ['a fresh one, old by the servers', { timestamp: 1, paidAt: Date.now() / 1000 }, true],
  ['an old one, fresh by the servers', { paidAt: Date.now() / 1000 - 12 * HOUR }, false],
])('a second payment after %s', (_, fields, isExisting) => {
  dispatch(createTx(makeTx(fields)));
  expect(isTxExisted(payment)).toBe(isExisting);
});

/** Answers the question by its button, or by closing it. */
async function answer(press: (question: unknown[]) => void) {
  showAlert.mockClear();
  const isAllowed = handleDoublePayment(payment);
  await vi.waitFor(() => expect(showAlert).toHaveBeenCalled());
  press(showAlert.mock.lastCall ?? []);
  return isAllowed;
}

test('a second payment is made only when the user confirms it', async () => {
  expect(await handleDoublePayment(payment)).toBe(true);
  expect(showAlert).not.toHaveBeenCalled();
  dispatch(createTx(makeTx()));
  expect(await answer(([, , buttons]) => (buttons as Button[])[0]?.onPress())).toBe(false);
  expect(await answer(([, , buttons]) => (buttons as Button[])[1]?.onPress())).toBe(true);
  expect(await answer(([, , , options]) => (options as { onDismiss(): void }).onDismiss())).toBe(false);
});

test.each([
  ['SUCCESS', 13, false],
  ['CONFIRMING', 13, false],
  ['PENDING', 14 * 24 - 1, true],
  ['TIMEOUT', 14 * 24 - 1, true],
  ['CONFIRMING', 11, true],
  ['PENDING', 14 * 24, false],
])('a Bitcoin payment that is %s after %i hours: the user is asked: %s', async (status, hours, isAsked) => {
  const wallet = { ...selectedWallet, id: `BITCOIN-${ALICE}`, chainType: 'BITCOIN' } as WalletRecord;
  dispatch(createWallet([{ wallet, network: bitcoin }]));
  const timestamp = Date.now() / 1000 - hours * HOUR;
  dispatch(createTx(makeTx({ chainType: 'BITCOIN', chainId: bitcoin.chainId, timestamp })));
  updateTxStatus.mockImplementation(async (tx: Tx) => void dispatch(updateTx({ id: tx.id ?? '', status })));
  showAlert.mockImplementationOnce((_title, _text, [cancel]: Button[]) => cancel?.onPress());
  expect(await handleDoublePayment({ ...payment, selectedWallet: wallet })).toBe(!isAsked);
  showAlert.mockReset();
});

test.each([
  ['FAILED', false],
  ['SUCCESS', true],
  ['', true],
])(
  'a payment whose answer got lost is looked up: with the status %j the user is asked: %s',
  async (status, isAsked) => {
    const id = `TRON-${ALICE}`;
    const wallet = { ...selectedWallet, id, chainType: 'TRON' } as WalletRecord;
    dispatch(createWallet([{ wallet, network: tron }]));
    dispatch(createTx(makeTx({ chainType: 'TRON', chainId: 195 })));
    updateTxStatus.mockImplementation(async (tx: Tx) => {
      if (!status) throw new Error('timeout');
      dispatch(updateTx({ id: tx.id ?? '', status }));
    });
    showAlert.mockImplementationOnce((_title, _text, [cancel]: Button[]) => cancel?.onPress());
    expect(await handleDoublePayment({ ...payment, selectedWallet: wallet })).toBe(!isAsked);
    expect(updateTxStatus).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ txHash: '0x1' }), 7);
  },
);
