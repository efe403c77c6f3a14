import { render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_BTC, ADDRESS_ETH } from '@/base/constants';
import { buildTransferData } from '@/chains/ethereum/client';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { describeFee } from './fees';
import { getLabelWidth } from './labelWidth';
import { PreviewTransfer } from './PreviewTransfer';

vi.mock('@/i18n/translate', () => ({ t: (key: string) => key, tt: (key: string) => key }));

const network = { ...mainnet, chainName: 'Ethereum' } as NetworkRecord;
const props = (fields: object) =>
  ({
    ...{ chainType: 'ETHEREUM', chainId: 1, from: ALICE, to: BOB, currentNetwork: network },
    ...{ handleConfirm: vi.fn(), handleCancel: vi.fn(), jumpTo: vi.fn() },
    ...fields,
  }) as PreviewProps;

beforeEach(() => {
  vi.restoreAllMocks();
  vi.clearAllMocks();
  startWalletStore();
  const { getState } = storeAccessor;
  Object.assign(storeAccessor, { getState: () => ({ ...getState(), device: {} }) });
});

test('the label column follows the longest label within its bounds', () => {
  expect(getLabelWidth(['a'.repeat(13), '矿工费用'])).toBe(82.5);
  expect(getLabelWidth(['a'.repeat(60)])).toBe(90);
  expect(getLabelWidth(['费'.repeat(50)])).toBe(135);
});

const GWEI = 10 ** 9;
const range = { type: 2, gas: 21000, maxFeePerGas: 50 * GWEI, maxPriorityFeePerGas: 2 * GWEI };
test.each<[string, object, string, string?]>([
  ['ETHEREUM', { ...range, baseFeePerGas: 30 * GWEI }, '0.000672 ETH ~ 0.00105 ETH'],
  ['ETHEREUM', { ...range, baseFeePerGas: 49 * GWEI }, '0.00105 ETH'],
  ['ETHEREUM', { gas: 21000, gasPrice: 20 * GWEI }, '0.00042 ETH', '= Gas (21000) * Gas Price (20 GWEI)'],
  ['ETHEREUM', { chainId: 10, ...range, fee: '3000000000000' }, '0.000003 ETH'],
  [
    'LITECOIN',
    { feeSize: 226, feePrice: 10 },
    '0.0000226 LTC',
    '= Size (226 bytes) * Fee per byte (10 sat/b)',
  ],
  ['BITCOIN', { feeSize: 226, feePrice: 1, signParams: { fee: '90000000' } }, '0.9 BTC'],
  [
    'COSMOS',
    { fee: { amount: [{ amount: '5000', denom: 'uatom' }], gas: '200000' } },
    '0.005 ATOM',
    '= Gas (200000) * Gas Price (0.025 uATOM)',
  ],
  [
    'COSMOS',
    { fee: { amount: [{ amount: '5000', denom: 'uosmo' }], gas: '200000' } },
    '5000 uosmo',
    '= Gas (200000) * Gas Price (0.025 uosmo)',
  ],
  ['NERVOS', { feeSize: 1000, feePrice: 1000 }, '0.00001000 CKB'],
  ['KUSAMA', { fee: '1000000000', tip: '2000000000', decimal: 12, symbol: 'KSM' }, '0.003 KSM'],
  ['FILECOIN', { gasFeeCap: '1000000000', gasLimit: 600000, symbol: 'FIL' }, '0.0006 FIL'],
  ['TEZOS', { fee: 1420, decimal: 6, symbol: 'XTZ' }, '0.00142 XTZ'],
])('the fee of %s: %o', (chainType, fields, value, detail) => {
  const fee = describeFee(props({ chainType, ...fields }), {});
  expect([fee?.value, fee?.detail]).toEqual([value, detail]);
});

test('coins that a token transfer takes along have their own row, and hidden characters a warning', () => {
  const data = buildTransferData(BOB, '5', 6);
  const signParams = { chainType: 'ETHEREUM', to: USDC, data, value: '0x2386f26fc10000' };
  const shown = { data, value: '5000000', symbol: 'USDC', decimal: 6, rawAddress: 'bob\u200b.eth' };
  render(<PreviewTransfer {...props({ signParams, ...shown })} />);
  expect(screen.getByText('payment_amount').nextElementSibling?.textContent).toBe('0.01 ETH');
  expect(screen.getByText('zwsp_text')).toBeTruthy();
});

test("blank lines in a token's name don't push the payee out of sight", () => {
  const shown = { data: buildTransferData(BOB, '5', 6), value: '5000000', decimal: 6 };
  render(<PreviewTransfer {...props({ ...shown, symbol: `A${'\n'.repeat(18)}B` })} />);
  expect(screen.getByText('A B', { normalizer: (text) => text })).toBeTruthy();
});

test("foreign writing and hidden characters in a token's name leave amount and payee in their order", () => {
  const shown = { value: '5', decimal: 0, data: buildTransferData(BOB, '5', 0) };
  const name = '\u202eCDSU\u200b \u05d0\u05d1';
  const { container } = render(<PreviewTransfer {...props({ ...shown, symbol: name, orderInfo: name })} />);
  expect(container.textContent).not.toMatch(/[\u202e\u200b]/);
  expect(container.textContent).toContain('5 \u2068CDSU \u05d0\u05d1\u2069');
});

test.each<[string, object, object, string, string]>([
  [
    'data in a Bitcoin transaction, which can move other tokens',
    { chainType: 'BITCOIN', to: 'r', amount: '546', extra: { opReturn: '6f6d6e69' } },
    { symbol: 'CHEAP' },
    ...(['0.00000546 BTC', '6f6d6e69'] as const),
  ],
  [
    'an Omni token of which the wallet knows nothing by its number',
    { chainType: 'BITCOIN', to: 'r', amount: '546', protocol: 'OMNI', extra: { propertyId: 31 } },
    { symbol: 'BTC', contractAddress: ADDRESS_BTC },
    ...(['0.00000546 OMNI #31', 'r'] as const),
  ],
  [
    'a Cosmos coin of unknown decimals in its own units',
    { chainType: 'COSMOS' },
    { to: 'r', amount: '5000', contractAddress: 'uosmo', symbol: 'OSMO' },
    ...(['5000 uosmo', 'r'] as const),
  ],
  [
    'the memo that an exchange books a Cosmos payment by',
    { chainType: 'COSMOS', memo: '88123' },
    { to: 'r', amount: '5000', contractAddress: 'uosmo' },
    ...(['5000 uosmo', '88123'] as const),
  ],
])('a transfer names %s', (_name, signParams, preview, amount, row) => {
  render(<PreviewTransfer {...props({ to: undefined, ...signParams, ...preview, signParams })} />);
  expect(screen.getByText((_, element) => element?.textContent === amount)).toBeTruthy();
  expect(screen.getByText(row)).toBeTruthy();
});

test.each([true, false])(
  'the way to the password goes with that to confirm (transferable: %s)',
  (transferable) => {
    const { getState } = storeAccessor;
    Object.assign(storeAccessor, {
      getState: () => ({ ...getState(), device: { biometricMode: 'FaceID' } }),
    });
    dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE, enableDK: true }, network }));
    const coin = { address: ADDRESS_ETH, chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
    dispatch(createAssetToken({ ...coin, symbol: 'ETH', decimal: 18, transferable }));
    render(<PreviewTransfer {...props({ contractAddress: ADDRESS_ETH, value: '1' })} />);
    expect(screen.queryByLabelText('input_password') !== null).toBe(transferable);
  },
);
