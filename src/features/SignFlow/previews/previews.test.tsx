/*
 * Checks the label width, the fee text of the chains that charge one, and what the transfer sheet
 * shows for requests of several chains. Each test starts from a newly started wallet store. Sheet
 * tests go through showTransfer, which reads the facts from the request alone and renders them
 * beside the fields a page supplies. Tokens, wallets and device settings that a sheet should know
 * must be in the store before that call.
 */
import { render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_BTC, ADDRESS_ETH } from '@/base/constants';
import { genMsgSend } from '@/chains/cosmos/transactions';
import { buildTransferData } from '@/chains/ethereum/client';
import { forgeBytesAtLocale } from '@/chains/tezos/forging';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createAssetToken, updateAssetToken } from '@/store/tokens/tokenRecords';
import { selectAllAssetTokens } from '@/store/tokens/tokenSelectors';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { readTestFacts } from '@/wallet/signer/facts/testFacts';
import { describeFee } from './fees';
import { getLabelWidth } from './labelWidth';
import { PreviewTransfer } from './PreviewTransfer';

const network = { ...mainnet, chainName: 'Ethereum' } as NetworkRecord;
/**
 * The given fields are spread last, so a case can replace any default, the chain and the handlers
 * included.
 */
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
  // The function is taken out before it is replaced; a wrapper that called storeAccessor.getState
  // itself would never return. The empty device leaves biometrics unset.
  const { getState } = storeAccessor;
  Object.assign(storeAccessor, { getState: () => ({ ...getState(), device: {} }) });
});

test('the label column follows the longest label within its bounds', () => {
  // Characters above code 255 count double, so the four Chinese ones make 8 and the 13 letters
  // win. Both are below the minimum of 55, and 55 * 1.5 is 82.5. The next two cases give 60 * 1.5
  // and, with 100 cut to 90, 90 * 1.5.
  expect(getLabelWidth(['a'.repeat(13), '矿工费用'])).toBe(82.5);
  expect(getLabelWidth(['a'.repeat(60)])).toBe(90);
  expect(getLabelWidth(['费'.repeat(50)])).toBe(135);
});

const GWEI = 10 ** 9;
/**
 * Shared by the EIP-1559 cases, which differ in base fee or in chain.
 */
const range = { type: 2, gas: 21000, maxFeePerGas: 50 * GWEI, maxPriorityFeePerGas: 2 * GWEI };
// With a base fee of 30 GWEI and a tip of 2, 21000 gas costs 0.000672 ETH now and 0.00105 ETH at
// the cap of 50. A base fee of 49 plus the tip would pass the cap, so both ends meet and one value
// is left. On chain 10 the given fee of 3000000000000 wei replaces the range. The signed 90000000
// of the Bitcoin case is far from 226 * 1, so no formula is expected.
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
  // A row without a fourth entry leaves detail undefined, which makes it also a check that no
  // detail is shown.
  const fee = describeFee(props({ chainType, ...fields }), {});
  expect([fee?.value, fee?.detail]).toEqual([value, detail]);
});

/** With the facts that the flow has read from the sealed request. */
function showTransfer(request: object, shown: object = {}) {
  // The facts come from signed only. Fields in shown override what the page says but never reach
  // the facts, so a test can set the two against each other.
  const signed = { chainType: 'ETHEREUM', address: ALICE, chainId: 1, to: USDC, ...request };
  return render(<PreviewTransfer {...props({ ...signed, ...shown, facts: readTestFacts(signed) })} />);
}

const keepToken = (symbol: string, decimal: number) => {
  // The token is kept under ALICE, the sender that showTransfer signs with by default.
  const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  dispatch(createAssetToken({ ...place, address: USDC, symbol, decimal }));
};

test('coins that a token transfer takes along have their own row, and hidden characters a warning', () => {
  keepToken('USDC', 6);
  const data = buildTransferData(BOB, '5', 6);
  // The value is 10^16 wei, or 0.01 ETH, sent along with 5 USDC. The page's symbol, DAI,
  // contradicts the token that is called, and its address hides a zero-width space.
  showTransfer({ data, value: '0x2386f26fc10000' }, { rawAddress: 'bob\u200b.eth', symbol: 'DAI' });
  // The matcher compares the whole text of an element, since amount and symbol may lie in separate
  // nodes. getByText also throws when more than one element matches.
  expect(screen.getByText((_, element) => element?.textContent === '5 USDC')).toBeTruthy();
  expect(screen.getByText('payment_amount').nextElementSibling?.textContent).toBe('0.01 ETH');
  expect(screen.getByText('zwsp_text')).toBeTruthy();
});

test('a call that moves no coins is called no transfer', () => {
  showTransfer({ data: '0xd0e30db0' });
  expect(screen.getByText('0xd0e30db0')).toBeTruthy();
  // queryByText gives null for a missing row, where getByText would throw.
  expect(screen.queryByText('order_info')).toBeNull();
});

test('a token that a list has given the name of another is told with its contract', () => {
  keepToken('QDX', 6);
  const [token] = selectAllAssetTokens();
  const data = buildTransferData(BOB, '5', 6);
  const { unmount } = showTransfer({ data });
  expect(screen.queryByText(USDC)).toBeNull();
  // Without this the first sheet would stay in the document, and the queries below would search
  // both.
  unmount();
  dispatch(updateAssetToken({ id: token?.id ?? '', isMisnamed: true }));
  showTransfer({ data });
  expect(screen.getByText(USDC)).toBeTruthy();
});

test("blank lines in a token's name don't push the payee out of sight", () => {
  keepToken(`A${'\n\u2800'.repeat(5)}B`, 6);
  showTransfer({ data: buildTransferData(BOB, '5', 6) });
  // The default normalizer collapses white space and would hide leftover line breaks. This one
  // leaves the text alone, so a single space has to be what the sheet really holds.
  expect(screen.getByText('A B', { normalizer: (text) => text })).toBeTruthy();
});

test("foreign writing and hidden characters in a token's name leave amount and payee in their order", () => {
  // The name starts with a right-to-left override, hides a zero-width space and ends in Hebrew
  // letters, each of which could change how the line reads.
  keepToken('\u202eCDSU\u200b \u05d0\u05d1', 1);
  const { container } = showTransfer({ data: buildTransferData(BOB, '5', 1) });
  expect(container.textContent).not.toMatch(/[\u202e\u200b]/);
  // The visible letters remain, enclosed in a first strong isolate and its closing mark, so that
  // their direction can't spread to the amount or the payee.
  expect(container.textContent).toContain('5 \u2068CDSU \u05d0\u05d1\u2069');
});

test("a page's own words stand below the facts, each in two lines at most", () => {
  // 900 blank lines would push the second half far down; it imitates a payee row with another
  // address.
  const orderInfo = `Gift${'\u2800\n'.repeat(900)}To: ${ALICE}`;
  const { container } = showTransfer(
    { to: BOB, value: '1' },
    { isForeign: true, orderInfo, dappName: 'Shop\nfrom: nobody', gas: 21000, gasPrice: 1 },
  );
  const text = container.textContent ?? '';
  const places = [BOB, 'miner_fee', 'Shop from: nobody', `Gift To: ${ALICE}`].map((words) =>
    text.indexOf(words),
  );
  // The positions must already be ascending: payee, fee, page name, page text. A text that is
  // missing gives -1 and could still pass as sorted in first place, hence the second check.
  expect(places).toEqual([...places].sort((one, other) => one - other));
  expect(places).not.toContain(-1);
});

/**
 * The fields that the Bitcoin cases share: no further outputs, no inner amount and a fee of 1.
 */
const coins = { outputs: [], internalUsed: 0, fee: '1' };
test.each<[string, object, string, string]>([
  [
    'data in a Bitcoin transaction, which can move other tokens',
    { chainType: 'BITCOIN', to: 'r', amount: '546', ...coins, extra: { opReturn: '6f6d6e69' } },
    ...(['0.00000546 BTC', '6f6d6e69'] as const),
  ],
  [
    'an Omni token of which the wallet knows nothing by its number, in its own units',
    { chainType: 'BITCOIN', to: 'r', amount: '546', ...coins, protocol: 'OMNI', extra: { propertyId: 31 } },
    ...(['546 OMNI #31', 'r'] as const),
  ],
  [
    'a Cosmos coin of unknown decimals in its own units, and the memo that an exchange books it by',
    {
      ...{ chainType: 'COSMOS', sequence: 1, accountNumber: 1, memo: '88123' },
      fee: { amount: [], gas: '1' },
      msgs: genMsgSend({ from: 's', to: 'r', amount: [{ denom: 'uosmo', amount: '5000' }] }),
    },
    ...(['5000 uosmo', '88123'] as const),
  ],
])('a transfer names %s', (_name, request, amount, row) => {
  // The page claims the symbol CHEAP in each case, yet the expected amount carries the symbol or
  // denom that belongs to the request.
  showTransfer(request, { symbol: 'CHEAP', contractAddress: ADDRESS_BTC });
  expect(screen.getByText((_, element) => element?.textContent === amount)).toBeTruthy();
  expect(screen.getByText(row)).toBeTruthy();
});

test.each([
  ['a page that publishes the key of a Tezos account says so', true],
  ['where the form adds that step itself, there is only the payment', false],
])('%s', (_name, isForeign) => {
  // The same address serves as source and destination; the test is only about which operations get
  // a row.
  const source = 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb';
  const costs = { source, fee: '1420', gas_limit: '1', storage_limit: '0' };
  const public_key = 'edpkuBknW28nW72KG6RoHtYW7p12T6GKc7nAbwYX5m8Wd9sDVC9yav';
  // Both operations are forged into one batch, the reveal first with the lower counter. The amount
  // of 2500000 at 6 decimals is the 2.5 XTZ expected below.
  const operationBytes = forgeBytesAtLocale({
    branch: 'BLzyjjHKEKMULtvkpSHxuZxx6ei6fpntH2BTkYZiLgs8zLVstvX',
    contents: [
      { kind: 'reveal', ...costs, counter: '1', public_key },
      { kind: 'transaction', ...costs, counter: '2', destination: source, amount: '2500000' },
    ],
  });
  showTransfer({ chainType: 'TEZOS', operationBytes }, { isForeign });
  expect(screen.getByText((_, element) => element?.textContent === '2.5 XTZ')).toBeTruthy();
  // queryAllByText returns an empty list when nothing matches, so one assertion serves both cases.
  expect(screen.queryAllByText('tezos_reveal')).toHaveLength(isForeign ? 1 : 0);
});

test.each([true, false])(
  'the way to the password goes with that to confirm (transferable: %s)',
  (transferable) => {
    // This wraps the getter that beforeEach has installed; its device is spread later and so
    // replaces the empty one.
    const { getState } = storeAccessor;
    Object.assign(storeAccessor, {
      getState: () => ({ ...getState(), device: { biometricMode: 'FaceID' } }),
    });
    dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE, enableDK: true }, network }));
    const coin = { address: ADDRESS_ETH, chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
    // Wallet and device are the same in both runs, so the token's transferable flag alone decides
    // whether the password control appears.
    dispatch(createAssetToken({ ...coin, symbol: 'ETH', decimal: 18, transferable }));
    showTransfer({ to: BOB, value: '1' }, { contractAddress: ADDRESS_ETH });
    expect(screen.queryByLabelText('input_password') !== null).toBe(transferable);
  },
);
