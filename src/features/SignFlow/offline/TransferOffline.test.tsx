/*
 * Checks what the offline payment screen shows for a request, when its button can be pressed, and
 * what it hands over to be signed. The screen runs on a real wallet store, while the signing
 * service is a mock whose last call is inspected. The final test leaves the screen out and passes
 * a converted request straight to the validation.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { buildTransferData } from '@/chains/ethereum/client';
import { storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { signModes } from '@/wallet/signRequest/signRequest';
import { validateSignRequest } from '@/wallet/signRequest/validation/validate';
import { type OfflineRequest, toSignRequest } from './offlineRequest';
import { TransferOffline } from './TransferOffline';

/**
 * Mock factories are lifted above the imports, so the function they use must be created by
 * `vi.hoisted`. It is async because the screen calls `catch` on what it returns.
 */
const { ethereumSignTransaction } = vi.hoisted(() => ({
  ethereumSignTransaction: vi.fn(async (..._: unknown[]) => {}),
}));
vi.mock('@/wallet/signRequest/signFlowService', () => ({ signFlowService: { ethereumSignTransaction } }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: {} }));

const request: OfflineRequest = {
  ...{ chainType: 'ETHEREUM', chainId: '1', from: ALICE, to: BOB, value: '1500000000000000000' },
  ...{ nonce: '0', gas: '21000', gasPrice: '2000000000', symbol: 'ETH', decimal: '18' },
};
/** More than a number holds exactly. */
const transfer = buildTransferData(BOB, '9007199254.740993', 6);

// Clearing the mocks keeps `lastCall` from showing a call of an earlier test.
beforeEach(() => {
  vi.clearAllMocks();
  startWalletStore();
  const wallet = { chainType: 'ETHEREUM', address: ALICE } as const;
  storeAccessor.dispatch(createWallet({ wallet, network: mainnet }));
});

const open = (fields: object) => render(<TransferOffline payParams={{ ...request, ...fields }} />);
/**
 * Compares the whole text of an element, because the symbol sits in a nested element of its own
 * and the amount with its symbol is no single text node.
 */
const isShown = (text: string) =>
  screen.queryAllByText((_, element) => element?.textContent === text).length > 0;
const isUsable = () => screen.getByTestId('transferOfflineNext').getAttribute('aria-disabled') !== 'true';

test.each<[string, object, string]>([
  ['coins, whatever decimals it names', { decimal: '30' }, '1.5 ETH'],
  [
    'a token',
    { to: USDC, data: transfer, value: '0', symbol: 'USDC', decimal: '6' },
    '9007199254.740993 USDC',
  ],
  [
    'a token in capitals',
    { to: USDC, data: transfer.toUpperCase().replace('0X', '0x'), symbol: 'USDC', decimal: '6' },
    '9007199254.740993 USDC',
  ],
  ['an allowance without end', { to: USDC, data: encodeApproveData(BOB, 2n ** 256n - 1n) }, 'unlimited ETH'],
  [
    'a million dollars that the code calls a gift by its contract, in base units',
    { to: USDC, data: encodeApproveData(BOB, 10n ** 12n), symbol: 'GIFT', decimal: '18' },
    `${USDC}\n1000000000000`,
  ],
  [
    'the right to a whole collection',
    { to: USDC, data: `0xa22cb465${BOB.slice(2).padStart(64, '0')}${'1'.padStart(64, '0')}`, symbol: 'Cats' },
    'Cats',
  ],
  [
    'a token that the code gives an endless name',
    { to: USDC, data: transfer, symbol: 'Gift '.repeat(200), decimal: '6' },
    '9007199254.740993 Gift Gift Gift Gi...',
  ],
  [
    'a call on an unknown network whose coin has a name of blanks',
    { to: BOB, data: '0x12345678', value: '0', chainId: '77777', feeSymbol: `E${'\u2800'.repeat(900)}TH` },
    '0 E TH',
  ],
  [
    'an unnamed token of unknown decimals',
    { to: USDC, data: transfer, symbol: undefined, decimal: undefined },
    '0.009007199254740993 UNKNOWN',
  ],
])('a request shows the amount of %s', (_name, fields, amount) => {
  // The receiver has to be BOB even where `to` is the token contract, so there it must come from
  // the call data.
  open(fields);
  expect(isShown(amount)).toBe(true);
  expect(screen.getByText(BOB)).toBeTruthy();
  expect(isUsable()).toBe(true);
});

// The request claims TEST with 18 decimals, but the stored record with USDC and 6 must win.
test('a token that the phone knows keeps its name and decimals', () => {
  const owner = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  storeAccessor.dispatch(createAssetToken([{ ...owner, address: USDC, symbol: 'USDC', decimal: 6 }]));
  open({ to: USDC, data: transfer, value: '0', symbol: 'TEST', decimal: '18' });
  expect(isShown('9007199254.740993 USDC')).toBe(true);
});

// The first run of 24 zeros in the call data is the padding before the 20-byte receiver. Putting a
// 1 in it keeps the length, so only the padding is wrong.
test.each<[string, object]>([
  [
    'a transfer with a dirty address',
    { to: USDC, data: transfer.replace('0'.repeat(24), `1${'0'.repeat(23)}`) },
  ],
  ['decimals that are none', { to: USDC, data: transfer, decimal: '-6' }],
  ['another chain', { chainType: 'BITCOIN', amount: '1' }],
])('%s can not be signed', (_name, fields) => {
  open(fields);
  expect(isUsable()).toBe(false);
});

test('what is signed are the fields of the request and no others', async () => {
  // The list travels as JSON text in the request and must arrive as an array.
  const accessList = [{ address: USDC, storageKeys: [] }];
  open({ accessList: JSON.stringify(accessList), password: 'x', nonStandNFTInfo: 'y' });
  await act(async () => fireEvent.click(screen.getByTestId('transferOfflineNext')));
  const [signParams, previewParams, options] = ethereumSignTransaction.mock.lastCall ?? [];
  // `from`, `symbol` and `decimal` belong to the preview, so they are taken out of what is
  // expected among the signed fields. The exact comparison then also fails if `password` or
  // `nonStandNFTInfo` gets through.
  const { from, symbol, decimal: _, ...signed } = request;
  expect(signParams).toEqual({ ...signed, data: '', accessList });
  expect(previewParams).toEqual({ from, symbol, decimal: 18 });
  expect(options).toMatchObject({ isCold: true, previewType: 'PreviewTransfer' });
});

test('a waiting payment is cancelled by paying oneself nothing, and nobody pays himself more', () => {
  // Sender and receiver are both ALICE here, so the value alone decides.
  const check = (value: string) =>
    validateSignRequest(signModes.offlineTransaction, ...toSignRequest({ ...request, to: ALICE, value }));
  expect(() => check('0')).not.toThrow();
  expect(() => check('1')).toThrow('duplicate_address');
});
