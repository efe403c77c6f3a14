/*
 * Drives the sheet for an approval and its order from the service call to the signatures, with the
 * node, navigation and alerts mocked. The service passes its request to the mocked navigation,
 * which keeps it in app.sheet. From there open renders it, and sign clicks through to the password
 * and checks what comes back. The wallet is imported once, while beforeEach sets up the store, the
 * node's answers and an empty app.sheet for each test.
 */
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Transaction, verifyMessage } from 'ethers';
import { Provider } from 'react-redux';
import type { Store } from 'redux';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { toBN } from '@/base/math';
import { encodeApproveData } from '@/chains/ethereum/callData';
import type { SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import { storeAccessor } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import { BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import type { ApproveAndSwap } from '@/wallet/signRequest/approveAndSwap';
import { signApproveAndSwapFlowService } from '@/wallet/signRequest/signFlowService';
import { shortenAmount } from './PreviewApproveAndSwap';
import { SignApproveAndSwapFlow } from './SignApproveAndSwapFlow';

/**
 * The mock factories below are lifted above the imports, so whatever they share with the tests has
 * to be lifted with them.
 */
const { app, node, showAlert, NavigationService } = vi.hoisted(() => {
  const app = { sheet: undefined as SignFlowRequest<ApproveAndSwap> | undefined };
  return {
    app,
    node: {
      ...{ getNonce: vi.fn(), getGasPrice: vi.fn(), getEstimateGas: vi.fn() },
      getTokenSymbol: async () => 'USDC',
      // With 6 decimals, the 5e6 units of APPROVAL are the 5.0000 USDC that the first test looks
      // for.
      getTokenDecimals: async () => ({ toNumber: () => 6 }),
    },
    showAlert: vi.fn(),
    NavigationService: {
      navigate: vi.fn(),
      // Opens nothing: it keeps the request, so that open can render it, or a test can see that
      // none came.
      navigateWithoutThrottle: ({ passProps }: { passProps: SignFlowRequest<ApproveAndSwap> }) => {
        app.sheet = passProps;
      },
      getCurrentScreenName: () => 'SignApproveAndSwapFlow',
      pop: vi.fn(),
      popToTop: vi.fn(),
    },
  };
});
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/native', () => import('@/native/keyStore/testNative'));
vi.mock('@/chains/ethereum/client', async (load) => ({
  ...(await load<object>()),
  createEthereumClient: () => node,
}));
vi.mock('@/features/Wallet/manage/biometryAuth', () => ({ getHeaderRightBtnForBiometryAuth: () => null }));
vi.mock('@/wallet/trackers/evmTracker', () => ({ sendUnsubmitTxs: async () => {} }));
// Runs each task at once instead of queueing it behind others.
vi.mock('@/wallet/signRequest/TransactionQueueService', () => ({
  TransactionQueueService: { getInstance: () => ({ execTask: (task: () => unknown) => task() }) },
}));

let address = '';
let fileId = '';

beforeAll(async () => {
  const { id, ...wallet } = await legacyKeyStore.importWalletFromMnemonic({
    ...{ name: 'me', passwordHint: '', source: 'MNEMONIC', overwrite: true },
    ...{ mnemonic: PHRASE, password: PASSWORD, path: "m/44'/60'/0'/0/0" },
    ...{ chainType: 'ETHEREUM', network: 'MAINNET', segWit: '' },
  });
  address = wallet.address;
  fileId = id;
});

/**
 * beforeEach has already called this with the default source; the test of the watch wallet calls
 * it again to put one of another source in its place.
 */
function startPhone(source = 'MNEMONIC') {
  startWalletStore();
  const wallet = { chainType: 'ETHEREUM', address, fileId, source } as const;
  storeAccessor.dispatch(createWallet({ wallet, network: mainnet }));
  storeAccessor.dispatch(switchCurrentWallet(`ETHEREUM-${address}`));
}

beforeEach(() => {
  // This only forgets the recorded calls. A rejection that one test gave the node would last into
  // the next, hence the answers set anew below.
  vi.clearAllMocks();
  app.sheet = undefined;
  node.getNonce.mockResolvedValue(7);
  // The sheet adds a reserve to this price and a margin of 10_000 to the gas below: 2_200_000_000
  // and 60_000 get signed.
  node.getGasPrice.mockResolvedValue(toBN(2e9));
  node.getEstimateGas.mockResolvedValue(50_000);
  startPhone();
});
afterEach(cleanup);

const ORDER = 'order 42';
const APPROVAL = {
  chainType: 'ETHEREUM',
  to: USDC,
  value: '0',
  data: encodeApproveData(BOB, toBN(5e6)),
} as const;
/**
 * GOLD differs from the USDC that the node reports, which lets a test tell whose word the sheet
 * shows.
 */
const WORDS = {
  approveTokenSymbol: 'GOLD',
  inputTokenSymbol: 'GOLD',
  inputTokenAmount: '5',
  outputTokenSymbol: 'DAI',
  outputTokenAmount: '4.98765432101',
};

/**
 * Returns the answer while it is still pending; a test first works the sheet and then awaits it.
 */
function open(approveTx: object | null, data = ORDER) {
  const order = { approveTx, orderTx: { chainType: 'ETHEREUM', data } };
  const answer = signApproveAndSwapFlowService.ethereumSignApproveAndSwap(
    order as never,
    { ...WORDS, from: address },
    { previewType: 'PreviewApproveAndSwap' },
  );
  const { getState, dispatch } = storeAccessor;
  // Nothing is ever notified through this store, so a selector sees a changed state only when its
  // component renders for another reason.
  const store = { getState, dispatch, subscribe: () => () => {} } as unknown as Store;
  // A request that the service refuses never reaches navigation, and then there is nothing to
  // render.
  if (app.sheet) {
    render(
      <Provider store={store}>
        <SignApproveAndSwapFlow {...app.sheet} />
      </Provider>,
    );
  }
  return answer;
}

const press = async (text: string) => {
  const element = await screen.findByText(text);
  await act(async () => fireEvent.click(element));
};

/**
 * Gives back the parsed approval, or null for an order alone. The order's signature is checked
 * here, so every test that comes through covers it.
 */
async function sign(answer: ReturnType<typeof open>) {
  await press('next');
  fireEvent.change(await screen.findByTestId('transferPassword'), { target: { value: PASSWORD } });
  await act(async () => fireEvent.click(screen.getByTestId('transferConfirmPassword')));
  // A request closed without a signature answers undefined, and the destructuring below then fails
  // the test.
  const { signResult } = (await answer) ?? {};
  const { approveTx, orderTx } = signResult as {
    approveTx: { sign: string } | null;
    orderTx: { sign: string };
  };
  expect(verifyMessage(ORDER, orderTx.sign)).toBe(address);
  return approveTx && Transaction.from(approveTx.sign);
}

test('the sheet says what the approval allows, and signs it with the order', async () => {
  const answer = open(APPROVAL);
  expect(await screen.findByText('5.0000 USDC')).toBeTruthy();
  expect(screen.getByText(BOB)).toBeTruthy();
  // The site calls it something else, and its words stand last.
  expect(screen.getByText(/approve_\$symbol_to_quandrel_swap/).textContent).not.toContain('GOLD');
  // The result tells where the argument stands relative to the spender: the site's own amount
  // comes after it.
  expect(screen.getByText(BOB).compareDocumentPosition(screen.getByText('5 GOLD'))).toBe(
    Node.DOCUMENT_POSITION_FOLLOWING,
  );
  expect(await sign(answer)).toMatchObject({
    ...{ from: address, to: USDC, data: APPROVAL.data, chainId: 1n },
    ...{ nonce: 7, gasLimit: 60_000n, gasPrice: 2_200_000_000n },
  });
});

// The first row keeps the page's values as they are: 0 is a nonce, not a missing one, and
// 0x77359401 is 2_000_000_001 with no reserve added. The second has no gas of its own and falls
// back to the default.
test.each<[string, object, object]>([
  [
    'its own fields, a first nonce too',
    { nonce: 0, gas: '70000', gasPrice: '0x77359401' },
    { nonce: 0, gasLimit: 70_000n, gasPrice: 2_000_000_001n },
  ],
  ['the usual gas where none can be estimated', {}, { gasLimit: 1_000_000n }],
])('an approval is signed with %s', async (_name, fields, signed) => {
  node.getEstimateGas.mockRejectedValue(new Error('execution reverted'));
  expect(await sign(open({ ...APPROVAL, ...fields }))).toMatchObject(signed);
});

test('an order alone needs nothing of the node', async () => {
  // This nonce never arrives. Without an approval the sheet counts as complete all the same, so
  // the order can be signed.
  node.getNonce.mockReturnValue(new Promise(() => {}));
  expect(await sign(open(null))).toBeNull();
});

// The node suggests 7, which the pending payment already holds. After continue_send the approval's
// own 7 gives way to the next free nonce, 8.
test('an approval with a nonce of its own goes behind the payment in its way', async () => {
  const pending = { id: 'waiting', txHash: '0x1', nonce: 7, status: 'PENDING', direction: 'SEND' };
  const owner = { chainType: 'ETHEREUM', chainId: 1, address, walletAddress: address };
  storeAccessor.dispatch(createTx({ ...pending, ...owner } as never));
  const answer = open({ ...APPROVAL, nonce: 7 });
  await press('continue_send');
  await press('next');
  expect(await sign(answer)).toMatchObject({ nonce: 8 });
});

test('without the price of gas nothing can be signed', async () => {
  // With neither a price from the page nor one from the node the approval stays incomplete and is
  // never sealed.
  node.getGasPrice.mockRejectedValue(new Error('no price'));
  void open(APPROVAL);
  await waitFor(() => expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, 'no price'));
  expect(screen.queryByText('next')).toBeNull();
});

// 10_000e9 is 5000 times the 2e9 that the node asks. The refusal comes only after the password has
// been confirmed.
test('a fee far beyond what the network asks is not signed', async () => {
  void open({ ...APPROVAL, gasPrice: String(10_000e9) });
  await press('next');
  fireEvent.change(await screen.findByTestId('transferPassword'), { target: { value: PASSWORD } });
  await act(async () => fireEvent.click(screen.getByTestId('transferConfirmPassword')));
  await waitFor(() => expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, 'excessive_feeData'));
});

// Only a plain allowance on the sheet's own chain gets through. The second row has the method id
// of an ERC-20 transfer, the third sends coins along.
test.each<[string, object, string]>([
  ['for another chain', { chainId: 137 }, 'network_not_match'],
  ['that is a transfer', { data: `0xa9059cbb${'0'.repeat(128)}` }, 'invalid_data'],
  ['that also pays', { value: '0x1' }, 'invalid_data'],
])('an approval %s is refused', async (_name, fields, text) => {
  void open({ ...APPROVAL, ...fields });
  // Nothing is awaited before this, so the refusal has to come within the call itself, before any
  // sheet opens.
  expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, text, expect.anything());
  expect(app.sheet).toBeUndefined();
});

const toHex = (text: string) => `0x${Buffer.from(text).toString('hex')}`;

// A run of f0 bytes is not valid UTF-8, so it can't be shown as text and appears as hex.
test.each([
  ['text', toHex('I give it all away.'), /^I give it all away\.$/],
  ['bytes', `0x${'f0'.repeat(32)}`, /^0xf0f0.*f0$/],
])('an order is shown as the %s that it is', async (_name, data, shown) => {
  void open(null, data);
  expect(await screen.findByText(shown)).toBeTruthy();
});

test.each([
  ['opens the account', 'Access zkSync account.\n\nOnly sign this message for a trusted client!'],
  ['pays', `Transfer 1.0 ETH to: ${BOB.toLowerCase()}\nFee: 0.1 ETH\nNonce: 1`],
])('what %s on zkSync is no order', async (_name, text) => {
  // Unlike a refused approval, this one does open a sheet, but one that shows an error, offers no
  // way on and answers undefined.
  const answer = open(null, toHex(text));
  expect(await screen.findByText('invalid_tx')).toBeTruthy();
  expect(await answer).toBeUndefined();
  expect(screen.queryByText('next')).toBeNull();
});

test('a watch wallet signs nothing', async () => {
  startPhone('WATCHING');
  void open(null);
  await press('next');
  expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, 'quandrel_not_support_watching_wallet');
  expect(screen.queryByTestId('transferPassword')).toBeNull();
});

// In these rows nine digits are kept in all, as in 4.98765432. A whole part of nine digits or more
// stands in full and loses its fraction.
test.each([
  ['4.98765432101', '4.98765432'],
  ['123456789012.5', '123456789012'],
  ['123456789.5', '123456789'],
  ['0.5', '0.5'],
])('%s is shortened to %s', (amount, shown) => expect(shortenAmount(amount)).toBe(shown));
