/*
 * The tests drive the order confirmation sheet in a rendered tree while its chain client, quote
 * source, signer, order placement and alerts are mocked. Wallets and kept orders run on real code
 * above an in-memory storage. The usual path is to set the mocked answers, call open, press the
 * confirm button, confirm the password prompt and then check alerts and callbacks. Mock answers
 * must be set before open, because the quote is read while the sheet opens. Time moves only
 * through fake timers, so a step that waits needs an explicit advance.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import type { Store } from 'redux';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { eventBus } from '@/base/eventBus';
import { toBN } from '@/base/math';
import type { AllowanceAreaHandle } from '@/features/Exchange/allowance/allowanceWatcher';
import { forgetOrders, isHeldAlready, keepOrder } from '@/features/Exchange/orders/signing/heldOrders';
import type { QuotedOrder } from '@/features/Exchange/orders/signing/types';
import type { QuoteUpdate } from '@/features/Exchange/quotes/readQuote';
import type { OrderRecord, TradableToken } from '@/services/exchange/types';
import { quandrelReducer } from '@/store/slices/quandrel';
import type { RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet, updateWallet } from '@/store/wallets/walletActions';
import { ToastContainer } from '@/ui/toast/ToastContainer';
import { QuandrelSignFlow } from './QuandrelSignFlow';
import type { QuandrelSignFlowParams } from './types';

/**
 * Vitest lifts vi.mock calls above the imports, so the mocks they share must be hoisted too. Price
 * is a plain string that the fee mock reads at each call, so a test can change it before opening
 * the sheet.
 */
const app = vi.hoisted(() => ({
  price: '',
  alert: vi.fn(),
  prompt: vi.fn(),
  pop: vi.fn(),
  sign: vi.fn(),
  place: vi.fn(),
  validate: vi.fn(),
  getLastOrder: vi.fn(),
  getOrderState: vi.fn(),
  refreshConfig: vi.fn(),
  getDerivedKey: vi.fn(),
  getDecimals: vi.fn(),
  getSymbol: vi.fn(),
  getBlock: vi.fn(),
  getGasPrice: vi.fn(),
  refreshBalances: vi.fn(),
}));
// The map lives as long as the mocked module and beforeEach does not empty it. A test that keeps
// an order therefore has to let it be forgotten again, or a later test may meet it.
vi.mock('@/platform/keyValueStorage', () => {
  const entries = new Map<string, string>();
  const getItem = async (key: string) => entries.get(key) ?? null;
  return {
    keyValueStorage: { getItem, setItem: async (key: string, value: string) => entries.set(key, value) },
  };
});
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/ui/dialog/showPrompt', () => ({ showPrompt: app.prompt }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { execDelayTaskSoon: () => {}, pop: app.pop, popStack: app.pop },
}));
// toBN is imported inside the factory because the static imports are not ready when the lifted
// factory is set up. The shared client and any client made by createEthereumClient are the same
// node, so one mock answers for both.
vi.mock('@/chains/ethereum/client', async () => {
  const { toBN } = await import('@/base/math');
  const node = {
    getTokenDecimals: app.getDecimals,
    getTokenSymbol: app.getSymbol,
    getBlockByNumber: app.getBlock,
    getGasPrice: app.getGasPrice,
  };
  return { ethereumClient: node, createEthereumClient: () => node, readQuantity: toBN };
});
vi.mock('@/features/Exchange/quotes/quotes', () => ({ getLastOrderAsync: app.getLastOrder }));
vi.mock('@/features/Exchange/rules/nonceAndGasPrice', () => ({
  getNonceAndGasPrice: () => ({
    nonce: '7',
    gasPrice: '30000000000',
    maxFeePerGas: app.price,
    maxPriorityFeePerGas: '3',
  }),
}));
vi.mock('@/features/Exchange/rules/validateTrade', () => ({ validateOrderSendBySelf: app.validate }));
vi.mock('@/features/Exchange/rules/gasLimits', () => ({
  DEFAULT_APPROVAL_GAS_LIMIT: 100_000,
  getEstimatedGasLimitPerProtocol: () => 200_000,
  getTokenValue: async (address: string) => (address === ADDRESS_ETH ? 51 : 100),
}));
vi.mock('@/services/exchange/refreshes', () => ({ updateQuandrelConfig: app.refreshConfig }));
vi.mock('@/services/exchange/usdtWorth', () => ({ getUSDTWorth: async () => 1 }));
vi.mock('@/services/exchange/quandrelApi', () => ({
  quandrelApi: { getOrderState: app.getOrderState },
}));
vi.mock('@/features/Exchange/orders/signing/signHandler', () => ({ signHandlerAsync: app.sign }));
vi.mock('@/features/Exchange/orders/signing/placeOrder', () => ({ placeOrderOrApproveSwapAsync: app.place }));
vi.mock('@/features/SignFlow/steps/derivedKey', () => ({ getDerivedKey: app.getDerivedKey }));
vi.mock('@/features/HardWallet/connectTorvi', () => ({ connectTorvi: async () => true }));
// alertError shares the mock of showAlert but receives the error as its first argument. Such calls
// show up as undefined in alerts(), so they have to be checked on app.alert itself.
vi.mock('@/features/HardWallet/gate', () => ({ alertError: app.alert }));
vi.mock('@/wallet/tokens/refresh', () => ({ updateSourceDataTokenBalance: app.refreshBalances }));

/**
 * The symbol here differs on purpose from the DAI that the node reports by default. That lets
 * tests tell whether a name on the sheet comes from the passed token or from the contract.
 */
const USDT: TradableToken = { symbol: 'USDT', contractAddress: USDC, decimal: 6, precision: 2, logo: '' };
const ETH: TradableToken = {
  symbol: 'ETH',
  contractAddress: ADDRESS_ETH,
  decimal: 18,
  precision: 4,
  logo: '',
};
/**
 * The clock starts at this fixed moment, and expiry times are built from it in seconds, hence the
 * division by 1000.
 */
const START = Date.UTC(2026, 0, 1);

/**
 * After the prefix, 24 zeros and the 40 hex digits of the address fill one 32-byte word. The
 * address is put in lower case, so mixed-case input gives the same data.
 */
const assetData = (address: string) => `0xf47261b0${'0'.repeat(24)}${address.slice(2).toLowerCase()}`;
/**
 * The user is the taker of this order, so takerAsset is what ALICE sells: 100000000 at 6 decimals
 * is 100 tokens, for 50000000000000000 wei, which is 0.05 ETH. The order runs 600 seconds past
 * START.
 */
const order: QuotedOrder = {
  ...{ protocol: 'AMMV2', makerAddress: BOB, takerAddress: ALICE },
  ...{ takerAssetAddress: USDC, makerAssetAddress: ADDRESS_ETH },
  ...{ takerAssetData: assetData(USDC), makerAssetData: assetData(ADDRESS_ETH) },
  ...{ takerAssetAmount: '100000000', makerAssetAmount: '50000000000000000', feeFactor: 30 },
  ...{ salt: '1', expirationTimeSeconds: String(START / 1000 + 600) },
};

/** For 6 % less. */
const DEARER = { ...order, makerAssetAmount: '47000000000000000' };

/**
 * The sides are named the other way round than in the order: makerToken is what the user sells,
 * takerToken what the user receives. Each call builds new mocks, so calls counted in one opened
 * sheet do not leak into the next.
 */
const makeParams = () => ({
  ...{ makerToken: USDT, takerToken: ETH, makerTokenAmountUnit: '100', takerTokenAmountUnit: '0.05' },
  ...({ operateInputMode: 'maker', sendOrderMode: 'SendOrderBySelf', slippage: 1 } as const),
  ...{ rate: '0.00051', needApprove: false, payeeAddress: BOB },
  allowanceArea: {
    getRefuelAndNeedApproveAsync: async () => ({ refuel: false, needApprove: false }),
  } as unknown as AllowanceAreaHandle,
  isNewOrderResponded: vi.fn(async () => true),
  getRefusal: () => undefined,
  handleRateAndOrderUpdate: vi.fn(),
  setInLastOrderProcessingFn: vi.fn(),
  validateForExchangeAsync: vi.fn(async () => true),
  onSignComplete: vi.fn(),
  onSignInterrupted: vi.fn(),
  onSignCancel: vi.fn(),
});

/**
 * Advancing the timers asynchronously also lets pending promises settle between them, and act
 * applies the resulting React updates before the test looks at the screen.
 */
const pass = (milliseconds = 20) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const press = async (id = 'orderConfirm') => {
  act(() => void fireEvent.click(screen.getByTestId(id)));
  await pass();
};
/**
 * Nothing is typed on screen: this calls the onConfirm handed to the latest prompt. Without an
 * earlier prompt it does nothing, and a second call confirms the same prompt again.
 */
const typePassword = async (password = 'secret') => {
  act(() => app.prompt.mock.lastCall?.[0].onConfirm(password));
  await pass();
};
/**
 * The answer stays in force for later quotes until the next offer or reset. Fields passed in
 * replace the defaults, so offer({ order: null }) still says exchangeable.
 */
const offer = (answer: Partial<QuoteUpdate> = {}) =>
  app.getLastOrder.mockResolvedValue({ rate: '0.0005', exchangeable: true, order, ...answer });
/**
 * Keeps the second argument of each alert, the message, and drops the title.
 */
const alerts = () => app.alert.mock.calls.map(([, text]) => text);

/**
 * Fields override the default params for the sheet, but the returned object holds the defaults. A
 * test that overrides a callback has to keep its own reference to it.
 */
async function open(fields: Partial<QuandrelSignFlowParams> = {}) {
  const params = makeParams();
  const { getState, dispatch } = storeAccessor;
  // getState is taken from storeAccessor at this moment, so replacing storeAccessor.getState later
  // does not reach this store. Subscribe does nothing, so a dispatch alone causes no new render
  // through the Provider.
  const store = { getState, dispatch, subscribe: () => () => {} } as unknown as Store;
  const { unmount } = render(
    <Provider store={store}>
      <QuandrelSignFlow {...params} {...fields} />
    </Provider>,
  );
  await pass();
  return { ...params, unmount };
}

beforeEach(() => {
  vi.useFakeTimers({ now: START });
  // mockReset removes answers as well as recorded calls, so the defaults below must come after it.
  // The string price has no such method and is skipped.
  for (const mock of Object.values(app)) if (typeof mock !== 'string') mock.mockReset();
  app.price = '20000000000';
  app.place.mockResolvedValue(undefined);
  // Without a block from the node the sheet still has to open, as most tests rely on this default.
  app.getBlock.mockRejectedValue(new Error('offline'));
  app.validate.mockResolvedValue(true);
  app.sign.mockResolvedValue({ order: { executeTxHash: '0xe' } });
  app.getOrderState.mockRejectedValue(new Error('offline'));
  app.refreshBalances.mockResolvedValue(undefined);
  // Six decimals agree with the token passed to the sheet; a different number leads to
  // token_not_match.
  app.getDecimals.mockResolvedValue(toBN(6));
  app.getSymbol.mockResolvedValue('DAI');
  offer();
  startWalletStore();
  // Both wallets exist so that a test can switch to BOB while a sheet for ALICE is open. ALICE is
  // made current explicitly below.
  for (const address of [BOB, ALICE]) {
    const wallet = { chainType: 'ETHEREUM', address, source: 'MNEMONIC' } as const;
    storeAccessor.dispatch(createWallet({ wallet, network: mainnet }));
  }
  storeAccessor.dispatch(switchCurrentWallet(`ETHEREUM-${ALICE}`));
  const { getState } = storeAccessor;
  const addressBookV5 = { AMMWrapper: BOB, RFQ: BOB, Quandrel: BOB, AllowanceTarget: USDC };
  // An action the reducer does not handle yields its initial state, on which only the addresses
  // are replaced.
  const quandrel = {
    ...quandrelReducer(undefined, { type: 'START' }),
    ...{ addressBookV5, wethContractAddress: BOB },
  };
  const device = { settings: { currency: 'USD' }, biometricMode: 'faceID' };
  // The two fixed slices are spread last and win over the store's own. Wallet and token changes
  // still come through, because the inner getState runs on each call.
  storeAccessor.getState = () => ({ ...getState(), quandrel, device }) as unknown as RootState;
});
afterEach(() => {
  // Unmounting comes first, so that effects clear their timers while the fake clock that issued
  // them is still installed.
  cleanup();
  vi.useRealTimers();
});

test('an order from its preview to the chain', async () => {
  const params = await open();
  const texts = ['orderSold', 'orderReceived', 'orderMinimum', 'orderReceiver'].map(
    (id) => screen.getByTestId(id).textContent,
  );
  // The fee factor of 30 counts in ten-thousandths: 0.05 × 0.997 = 0.04985. The minimum then takes
  // off the 1 % slippage: 0.04985 × 0.99 = 0.0493515.
  expect(texts).toEqual(['100', '0.04985', '≥ 0.0493515', BOB]);
  expect(params.handleRateAndOrderUpdate).toHaveBeenCalledWith(null, expect.objectContaining({ order }));

  // Only the first signing fails. The sheet must stay usable afterwards, since the same confirm
  // button is pressed again below.
  app.sign.mockRejectedValueOnce(new Error('password_incorrect'));
  await press();
  await typePassword('wrong');
  expect(alerts()).toEqual(['password_incorrect']);
  expect(params.onSignInterrupted).toHaveBeenCalled();

  const held = { userAddress: ALICE, order: { ...order, executeTxHash: '0xE' } as never };
  // The mocked placement keeps the order, so that the test can follow it from being held to being
  // released once its result is known.
  app.place.mockImplementation(() => keepOrder(held));
  await press();
  await typePassword();
  const signed = app.sign.mock.lastCall?.[0];
  expect(signed.params).toMatchObject({ makerOrder: order, slippage: 1, payeeAddress: BOB, nonce: '7' });
  expect(signed).toMatchObject({ password: 'secret', sendOrderMode: 'SendOrderBySelf' });
  expect(app.place).toHaveBeenCalledWith(expect.objectContaining({ rate: '0.00051' }));
  expect(params.onSignComplete).toHaveBeenCalledWith('0xe');

  // The first state request went out right after placement and failed by default. A failure must
  // not end the polling, and the order must stay held meanwhile.
  expect(app.getOrderState).toHaveBeenCalledTimes(1);
  expect(await isHeldAlready(ALICE, order, START / 1000)).toBe(true);
  const fromToken = { symbol: 'USDT' };
  const record = { status: 'success', fromToken, actualTokenUnit: '0.0497' } as OrderRecord;
  app.getOrderState.mockResolvedValue({ status: 'success', order: record });
  await pass(3000);
  // The amount really received replaces the estimate of 0.04985.
  expect(screen.getByTestId('orderReceived').textContent).toBe('0.0497');
  await pass(10_000);
  // Ten more seconds bring no third request, because a final status ends the polling. Balances are
  // refreshed once and the order is released.
  expect(app.getOrderState).toHaveBeenCalledTimes(2);
  expect(app.refreshBalances).toHaveBeenCalledTimes(1);
  expect(await isHeldAlready(ALICE, order, START / 1000)).toBe(false);
});

// Each row gives a name, the quote, the expected alert and optional params. The typed amount of
// 99.99 is below the 100 the order sells. The two rows in taker mode differ in price: 1000 for
// 0.05 ETH is ten times dearer, while 1000 for 0.5 ETH keeps the price and only the size gives it
// away. The false decimals are 8 against the node's 6.
test.each<[string, Partial<QuoteUpdate>, string, Partial<QuandrelSignFlowParams>?]>([
  ['no trade', { exchangeable: false, reason: 'too little' }, 'too little'],
  ['no order', { order: null }, 'quandrel_network_request_failed'],
  [
    'another token',
    { order: { ...order, takerAssetAddress: BOB } },
    'token_not_match',
    { sendOrderMode: 'SendOrderByRelayer' },
  ],
  ['more than was typed', {}, 'can_not_solve_current_exchange', { makerTokenAmountUnit: '99.99' }],
  [
    'ten times the price that was shown',
    { order: { ...order, takerAssetAmount: '1000000000' } },
    'can_not_solve_current_exchange',
    { operateInputMode: 'taker' },
  ],
  [
    'ten times the trade that was shown',
    { order: { ...order, takerAssetAmount: '1000000000', makerAssetAmount: '500000000000000000' } },
    'can_not_solve_current_exchange',
    { operateInputMode: 'taker' },
  ],
  ['a worse price', { order: DEARER }, 'can_not_solve_current_exchange'],
  [
    'an order that it can keep until the price has fallen',
    { order: { ...order, expirationTimeSeconds: String(START / 1000 + 86_400) } },
    'can_not_solve_current_exchange',
  ],
  ['a token with false decimals', {}, 'token_not_match', { makerToken: { ...USDT, decimal: 8 } }],
  [
    "another token in ether's place",
    { order: { ...order, protocol: 'RFQV1', makerAssetAddress: BOB, makerAssetData: assetData(BOB) } },
    'token_not_match',
  ],
])('the exchange offers %s', async (_name, answer, text, fields) => {
  offer(answer);
  const { onSignInterrupted, onSignCancel } = await open(fields);
  // The confirm button must be absent even before the alert has appeared, so a refused quote
  // cannot be accepted in between.
  expect(screen.queryByTestId('orderConfirm')).toBeNull();
  await pass(200);
  expect(alerts()).toEqual([text]);
  expect([onSignInterrupted, onSignCancel].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('an order ends an hour after the newest block, whatever the exchange and the clock say', async () => {
  // The block is a day behind the clock, so the order's end, 600 seconds after START, lies 87000
  // seconds after the block, far more than 3600. By the clock alone the same order is accepted in
  // other tests.
  app.getBlock.mockResolvedValue({ timestamp: String(START / 1000 - 86_400) });
  await open();
  await pass(200);
  expect(alerts()).toEqual(['can_not_solve_current_exchange']);
});

test('fees that are far above what the network asks are not paid', async () => {
  // This is one wei more than ten times the 30000000000 wei that the node reports as gas price.
  app.price = '300000000001';
  app.getGasPrice.mockResolvedValue(toBN(30e9));
  await open();
  await pass(200);
  expect(alerts()).toEqual(['excessive_feeData']);
});

test('a trade that an earlier order can still bring is made again only after a question', async () => {
  // The received amount differs from the offered order and the question still comes, so a match
  // does not depend on it.
  const signed = { ...order, makerAssetAmount: '1', executeTxHash: '0xE' };
  await keepOrder({ userAddress: ALICE, order: signed as never });
  // Button 0 turns the trade down and button 1 goes on with it. The message is checked first, so
  // that the press cannot land on some other alert.
  const answer = async (button: number) => {
    const [, text, buttons] = app.alert.mock.lastCall ?? [];
    expect(text).toBe('earlier_order_may_be_filled');
    act(() => buttons[button].onPress());
    await pass(200);
  };
  const { onSignCancel } = await open();
  await answer(0);
  expect(onSignCancel).toHaveBeenCalled();
  expect(screen.queryByTestId('orderSold')).toBeNull();
  cleanup();
  await open();
  await answer(1);
  expect(screen.getByTestId('orderSold')).toBeTruthy();
  cleanup();

  // Earlier questions are cleared because the final check expects none. Selling 99 instead of 100
  // counts as a different trade and raises no question.
  app.alert.mockClear();
  offer({ order: { ...order, takerAssetAmount: '99000000' } });
  await open();
  cleanup();
  offer();
  // The order was kept under 0xE and is forgotten as 0xe, so the hash has to match regardless of
  // letter case.
  await forgetOrders(['0xe']);
  await open();
  expect(app.alert).not.toHaveBeenCalled();
});

test('a token whose symbol another one of the wallet has comes with its address', async () => {
  app.getSymbol.mockResolvedValue('QDX');
  await open();
  expect(screen.queryByText(USDC)).toBeNull();
  cleanup();
  const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  // The other token is spelled Qdx and the sold one QDX: symbols that differ only in case count as
  // the same, and the address then tells them apart.
  storeAccessor.dispatch(createAssetToken({ ...place, address: BOB, symbol: 'Qdx', decimal: 18 }));
  await open();
  expect(screen.getByText(USDC)).toBeTruthy();
});

test('an old allowance that stands in the way of a new one is told before the password', async () => {
  const getRefuelAndNeedApproveAsync = vi.fn(async () => ({
    ...{ refuel: false, needApprove: true, isOldOneInTheWay: true },
  }));
  await open({ allowanceArea: { getRefuelAndNeedApproveAsync } as unknown as AllowanceAreaHandle });
  await pass(200);
  // The allowance is asked for in whole tokens, 100, not in the smallest unit of 100000000. No
  // button has been pressed up to here.
  expect(getRefuelAndNeedApproveAsync).toHaveBeenCalledWith({ isTorvi: false, amount: toBN(100) });
  expect(alerts()).toEqual(['close_old_allowance_first']);
});

test('whoever has no ether for the approval of a first sale is told so, also when it fails for that', async () => {
  const getRefuelAndNeedApproveAsync = async () => ({ refuel: true, needApprove: true });
  const allowanceArea = { getRefuelAndNeedApproveAsync } as unknown as AllowanceAreaHandle;
  await open({ allowanceArea, sendOrderMode: 'SendOrderByRelayer' });
  expect(screen.getByText('first_sale_may_need_eth')).toBeTruthy();
  app.place.mockRejectedValue(new Error('insufficient funds for gas * price + value'));
  // With an approval needed, the first press leads to the allowance step and the second one to the
  // password prompt.
  await press();
  await press();
  await typePassword();
  expect(alerts()).toEqual(['first_sale_needs_eth']);
});

test('a price may slip as far as the user lets it, and the rate is that of the order', async () => {
  // The order gives 0.047 × 0.997 = 0.046859 ETH for 100 tokens, so 0.00046859 each, and not the
  // quoted 0.0005. That is about 6.3 % below the 0.05 shown before, within the allowed 10 %.
  offer({ order: DEARER, rate: '0.0005' });
  await open({ slippage: 10 });
  expect(screen.getByText('1 DAI = 0.00046859 ETH')).toBeTruthy();
});

// The second symbol is a zero-width space, which would leave a blank name on screen, so the
// contract address is expected in its place.
test.each([
  ['TSD', 'TSD'],
  ['\u200b', USDC],
])('a token that calls itself %j is not sold under the name of another', async (symbol, shown) => {
  app.getSymbol.mockResolvedValue(symbol);
  const getRefuelAndNeedApproveAsync = async () => ({ refuel: false, needApprove: true });
  await open({ allowanceArea: { getRefuelAndNeedApproveAsync } as unknown as AllowanceAreaHandle });
  expect(screen.getByText(shown)).toBeTruthy();
  await press();
  // The press has moved on to the allowance step, where the same name must appear and the passed
  // USDT must not.
  expect(screen.getByText(shown)).toBeTruthy();
  expect(screen.queryByText(/USDT/)).toBeNull();
});

test('a sheet that the user closes while it asks stops asking', async () => {
  let answer: (isThere: boolean) => void = () => {};
  // The promise stays open until the test calls answer, which keeps the sheet waiting while it is
  // closed.
  const isNewOrderResponded = () => new Promise<boolean>((resolve) => (answer = resolve));
  const { onSignCancel, setInLastOrderProcessingFn } = await open({ isNewOrderResponded });
  await press('popupHeader-left');
  await press('popupHeader-left');
  await pass(200);
  // The answer arrives after closing and must start nothing: no processing flag, no quote and no
  // alert. The second press on the header must not cancel twice either.
  answer(true);
  await pass(1000);
  expect(onSignCancel).toHaveBeenCalledTimes(1);
  expect([setInLastOrderProcessingFn, app.getLastOrder, app.alert].flatMap(({ mock }) => mock.calls)).toEqual(
    [],
  );
});

describe('nothing is signed', () => {
  // Each event happens between the prompt and the password. Advancing the timers lets the
  // countdown run out by itself, while setSystemTime moves the clock without firing a timer, so
  // the time has to be compared again on confirmation.
  test.each<[string, () => void]>([
    ['when the time runs out', () => vi.advanceTimersByTime(60_000)],
    ['when the clock has passed the end in the background', () => vi.setSystemTime(START + 61_000)],
    ['for another wallet', () => storeAccessor.dispatch(switchCurrentWallet(`ETHEREUM-${BOB}`))],
  ])('%s', async (_name, happen) => {
    await open();
    await press();
    act(happen);
    await typePassword();
    expect(alerts()).toEqual(['order_expired']);
    expect(app.sign).not.toHaveBeenCalled();
  });

  test('when the order ends before the exchange waits that long', async () => {
    // The order ends after 5 seconds, well before the 60 second countdown, so the earlier of the
    // two ends must count. Here the sheet itself shows the message and disables its button.
    offer({ order: { ...order, expirationTimeSeconds: String(START / 1000 + 5) } });
    await open();
    await pass(5000);
    expect(screen.getByText('order_expired')).toBeTruthy();
    expect(screen.getByTestId('orderConfirm').getAttribute('aria-disabled')).toBe('true');
  });

  test('when the trade has become impossible', async () => {
    // The result holds whether the check runs before or after the prompt, since typePassword does
    // nothing if no prompt was raised.
    app.validate.mockResolvedValue(false);
    const { onSignCancel } = await open();
    await press();
    await typePassword();
    await pass(200);
    expect(app.sign).not.toHaveBeenCalled();
    expect(onSignCancel).toHaveBeenCalled();
  });
});

test.each<[string, () => void, string[]]>([
  ['expires', () => vi.setSystemTime(START + 61_000), ['order_expired']],
  ['is closed', () => void eventBus.emit('SignFlow/hide'), []],
])('an order that %s while it is signed is not placed', async (_name, happen, texts) => {
  // Signing is left pending and finish resolves it later, so that the event can fall between the
  // start of signing and its result.
  let finish: (signed: object) => void = () => {};
  app.sign.mockImplementation(() => new Promise((resolve) => (finish = resolve)));
  const { onSignInterrupted, onSignComplete } = await open();
  // The signing notice is a toast, drawn by its own container outside the sheet.
  render(<ToastContainer />);
  await press();
  await typePassword();
  expect(screen.getByText('signing')).toBeTruthy();
  // Confirming the same prompt again while signing is under way must not start a second signature.
  await typePassword('again');
  expect(app.sign).toHaveBeenCalledTimes(1);
  act(happen);
  finish({ order: { executeTxHash: '0xe' } });
  await pass(200);
  expect(app.place).not.toHaveBeenCalled();
  expect(alerts()).toEqual(texts);
  // The notice has to go away even though the signed order is dropped, and the caller hears of one
  // interruption and no completion.
  expect(screen.queryByText('signing')).toBeNull();
  expect([onSignInterrupted, onSignComplete].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
});

test('a trade that needs an allowance asks for it, and for no other than the one it showed', async () => {
  const allowanceArea = {
    getRefuelAndNeedApproveAsync: async () => ({ refuel: false, needApprove: true }),
  } as unknown as AllowanceAreaHandle;
  await open({ allowanceArea });
  await pass(10_000);
  await press();
  await press('popupHeader-left');
  // Going back from the allowance step must not restart the countdown: 60 seconds less the 10 and
  // a few 20 ms steps leave just under 50, shown as 49s.
  expect(screen.getByText('49s')).toBeTruthy();
  await press();
  expect(screen.getByText('request_allowance')).toBeTruthy();
  // 100000 gas at the price of the trade.
  expect(screen.getByText('~0.002 ETH')).toBeTruthy();
  expect(app.prompt).not.toHaveBeenCalled();
  await press();
  await typePassword();
  // toEqual overlooks undefined fields but not false ones, so refuel must be left out or undefined
  // here.
  expect(app.sign.mock.lastCall?.[0].params.refuelAndNeedApprove).toEqual({ needApprove: true });
  cleanup();

  app.sign.mockClear();
  // The refresh swaps the allowance target from USDC to BOB. An approval shown for one address
  // must not be signed for another, so the sheet reports the order as expired.
  app.refreshConfig.mockImplementation(async () => {
    const { getState } = storeAccessor;
    const state = getState();
    const quandrel = { ...state.quandrel, addressBookV5: { AllowanceTarget: BOB } };
    // Only storeAccessor sees this change, because the Provider's store took its getState when the
    // sheet was opened.
    storeAccessor.getState = () => ({ ...state, quandrel }) as RootState;
  });
  await open({ allowanceArea });
  await press();
  await press();
  await typePassword();
  expect(app.sign).not.toHaveBeenCalled();
  expect(alerts()).toEqual(['order_expired']);
});

test('a wallet that signs with a face can sign with its password, too', async () => {
  storeAccessor.dispatch(updateWallet({ id: `ETHEREUM-${ALICE}`, enableDK: true }));
  // The first request for the key fails with the error that asks for the password instead; later
  // requests yield the key.
  app.getDerivedKey.mockRejectedValueOnce(new Error('biometrics_password')).mockResolvedValue('key');
  const { onSignComplete } = await open();
  await press();
  expect(app.prompt).toHaveBeenCalledTimes(1);
  expect(app.sign).not.toHaveBeenCalled();
  await press();
  // The second press signs at once with the derived key, without confirming the prompt left from
  // the first.
  expect(app.sign.mock.lastCall?.[0]).toMatchObject({ password: '', derivedKey: 'key' });
  expect(onSignComplete).toHaveBeenCalled();
});

test('a hardware wallet at work is left only after a question, and what it signs then is not placed', async () => {
  storeAccessor.dispatch(updateWallet({ id: `ETHEREUM-${ALICE}`, source: 'TORVI' }));
  let finish: (signed: object) => void = () => {};
  app.sign.mockRejectedValueOnce(new Error('busy'));
  const { onSignCancel } = await open();
  await press();
  // The signer's error itself goes to alertError, and the sheet stays open for another try.
  expect(app.alert).toHaveBeenLastCalledWith(new Error('busy'));

  app.sign.mockImplementation(() => new Promise((resolve) => (finish = resolve)));
  await press();
  expect(screen.getByTestId('orderConfirm').textContent).toBe('please_confirm_signing_on_torvi');
  await press('popupHeader-left');
  await pass(200);
  expect(onSignCancel).not.toHaveBeenCalled();
  // The message is skipped and the second button taken, the one that confirms leaving.
  const [title, , [, confirm]] = app.alert.mock.lastCall ?? [];
  expect(title).toBe('exit_the_signature');
  act(() => confirm.onPress());
  await pass(200);
  // The device finishes only after the user has left, so its signature arrives at a closed sheet
  // and must not lead to a placement or a second cancel.
  finish({ order: { executeTxHash: '0xe' } });
  await pass();
  expect(onSignCancel).toHaveBeenCalledTimes(1);
  expect(app.place).not.toHaveBeenCalled();
});
