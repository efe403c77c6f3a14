/*
 * Runs handleConfirmBtn on real trades and looks at two lists: the notices shown and the screens
 * opened. A refused trade leaves one notice and no screen, an accepted one opens a single sheet.
 * Wallet, balances, gas prices and the gas estimate come from one mutable object that the mocks
 * read when they are called, and it is reset before each test. The estimate is awaited in the
 * middle of a confirm, so replacing it lets a test act while the confirm is under way.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { ADDRESS_ETH } from '@/base/constants';
import { toBN } from '@/base/math';
import type { QuandrelSignFlowParams } from '@/features/Exchange/orders/confirm/types';
import type { TradableToken } from '@/services/exchange/types';
import { globalIsOfflineDb, globalQuandrelTermsDb } from '@/store/localData/globalStates';
import { showLocalData } from '@/store/testStore';
import { handleConfirmBtn } from './confirmTrade';
import { createTrade, type Trade, type TradeState } from './trade';

/**
 * Hoisted so that the mock factories can refer to it. Tests change its fields instead of mocking
 * the modules again.
 */
const app = vi.hoisted(() => ({
  active: undefined as unknown,
  balances: {} as Record<string, string>,
  notices: [] as string[],
  opened: [] as object[],
  estimate: async (): Promise<object> => ({ pmm: 400_000 }),
  prices: {},
  updateTokens: vi.fn(),
}));
vi.mock('./trader', () => ({
  getTrader: () => ({
    currentWallet: { address: '0xme', chainType: 'ETHEREUM', source: 'NEW_MNEMONIC' },
    chainId: 5,
    isSupportedNetwork: true,
  }),
}));
// Read at call time, so setting app.active to undefined looks like leaving the screen.
vi.mock('./activeTrade', () => ({ getActiveTrade: () => app.active }));
vi.mock('./amountInput', () => ({ dismissKeyboardForValidation: vi.fn() }));
vi.mock('./liveQuote', () => ({ updateRateAndPriceDebounce: vi.fn() }));
vi.mock('@/features/Exchange/quotes/quoteClient', () => ({ getStompClient: vi.fn() }));
vi.mock('@/features/Exchange/rules/toastInfo', () => ({
  toastInfo: (text: string) => app.notices.push(text),
}));
vi.mock('@/features/Exchange/rules/nonceAndGasPrice', () => ({
  getNonceAndGasPrice: () => app.prices,
  updateNonceAsync: vi.fn(),
}));
vi.mock('@/services/exchange/quandrelApi', () => ({
  getEstimatedGasLimitRequest: () => app.estimate(),
}));
vi.mock('@/services/exchange/refreshes', () => ({ updateQuandrelTokens: app.updateTokens }));
// The rest of the store stays real, and only the slippage is fixed.
vi.mock('@/services/exchange/quandrelStore', async (load) => ({
  ...(await load<object>()),
  selectQuandrelLatestOrUserUpdatedSlippageConfig: () => ({ default: 0.5 }),
}));
vi.mock('@/features/sheets/walletSelector/walletSwitcher', () => ({
  currentWalletNotMatchForQuandrel: () => false,
}));
vi.mock('@/features/SignFlow/flows/pendingTransactions', () => ({ goToSpeedTx: vi.fn() }));
vi.mock('@/store/tokens/tokenSelectors', () => ({
  getSourceTokenBalanceBN: (address: string) => toBN(app.balances[address]),
}));
vi.mock('@/ui', () => ({ Toast: {} }));
vi.mock('@/ui/toast/Toast', () => ({ Toast: {} }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: vi.fn() }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigate: (target: object) => app.opened.push(target) },
}));

const token = (symbol: string, contractAddress: string, xChainType?: string): TradableToken => {
  return { symbol, contractAddress, xChainType, decimal: 18, precision: 4, logo: '' };
};
const ETH = token('ETH', ADDRESS_ETH);
const USDT = token('USDT', '0xa');
const BTC = token('BTC', '0xb', 'BITCOIN');
/**
 * Selling 0.45 with a fee of 0.06 needs 0.51 ether, which the default balance of 0.6 covers and
 * 0.5 doesn't.
 */
const SELLS_ETH = {
  makerToken: ETH,
  takerToken: USDT,
  makerTokenAmountUnit: '0.45',
  takerTokenAmountUnit: '9',
};
const SELLS_USDT = { ...SELLS_ETH, makerToken: USDT, takerToken: ETH };

/**
 * Also makes the trade the active one, since a confirm opens nothing for any other trade.
 */
function prepare(state: Partial<TradeState> = {}): Trade {
  const trade = createTrade({ ...SELLS_ETH, ...state });
  app.active = trade;
  return trade;
}

beforeEach(() => {
  startStore();
  // Without the agreed terms each confirm would end at the terms dialog, before the checks tested
  // here.
  showLocalData(globalQuandrelTermsDb, { ...globalQuandrelTermsDb.default, agree: true });
  app.notices.length = 0;
  app.opened.length = 0;
  app.estimate = async () => ({ pmm: 400_000 });
  // 400000 gas at 1.5 times this price cost 0.06 ether.
  app.prices = { baseFeePerGas: '1e11' };
  app.balances = { [ADDRESS_ETH]: '0.6', '0xa': '1' };
});

const TOO_LITTLE_ETHER = '$symbol_insufficient_balance_and_miner_fee ETH';
type Refusal = [name: string, state: Partial<TradeState>, ether: string, notice: string, prices?: object];
test.each<Refusal>([
  ['more than the wallet has', { makerTokenAmountUnit: '0.7' }, '0.6', '$symbol_insufficient_balance ETH'],
  ['the fee on top', {}, '0.5', TOO_LITTLE_ETHER],
  ['the fee of a legacy price', {}, '0.5', TOO_LITTLE_ETHER, { gasPrice: '2e11' }],
  ['no ether for the fee', SELLS_USDT, '0', TOO_LITTLE_ETHER, {}],
  ['nothing', { makerTokenAmountUnit: '0' }, '0.6', 'unvalid_input_amount'],
  ['nobody to receive it', { takerToken: BTC, xChainReceiver: ' 1mistyped ' }, '0.6', 'input_btc_address'],
])('refuses to trade with %s', async (_name, state, ether, notice, prices) => {
  if (prices) app.prices = prices;
  app.balances[ADDRESS_ETH] = ether;
  const trade = prepare(state);
  await handleConfirmBtn(trade);
  expect([app.notices, app.opened]).toEqual([[notice], []]);
  // The popover is expected only when a token other than ether is sold. The check compares the
  // state object itself, so the row has to pass SELLS_USDT and not a copy.
  const isHinted = notice === TOO_LITTLE_ETHER && state === SELLS_USDT;
  expect(trade.getState().showPopover).toBe(isHinted ? 'send_order_insufficient_eth' : '');
});

test('opens one sheet, however often the button is pressed', async () => {
  const trade = prepare({ sendOrderMode: 'SendOrderByRelayer' });
  // Both calls start before either has finished. The first sets isConfirming before its first
  // await, so the second returns at once.
  await Promise.all([handleConfirmBtn(trade), handleConfirmBtn(trade)]);
  expect(app.opened).toHaveLength(1);
  const { passProps } = app.opened[0] as { passProps: QuandrelSignFlowParams };
  // The relayer was chosen, but for this sale of ether the effective mode is to send it oneself.
  // With no payee entered, the wallet's own address is used.
  expect(passProps).toMatchObject({ payeeAddress: '0xme', sendOrderMode: 'SendOrderBySelf', source: 'tab' });

  // Turned on first, so that the false expected below shows that a completed signature resets it.
  passProps.setInLastOrderProcessingFn(true);
  passProps.onSignComplete('0xhash');
  expect(trade.getState()).toMatchObject({
    makerTokenAmountUnit: '',
    takerTokenAmountUnit: '',
    executeTxHash: '0xhash',
    inLastOrderProcessing: false,
  });
});

// Each action falls between the two readings of the user's choice. The first three change the
// choice itself, the last one only the active trade.
test.each([
  ['types on', (trade: Trade) => trade.setState({ makerTokenAmountUnit: '0.1' })],
  ['names another receiver', (trade: Trade) => trade.setState({ xChainReceiver: '1other' })],
  ['asks for a payee', (trade: Trade) => trade.setState({ payeeInputVisible: true })],
  ['leaves', () => void Object.assign(app, { active: undefined })],
])('opens nothing for who %s meanwhile', async (_name, act) => {
  const trade = prepare();
  app.estimate = async () => {
    act(trade);
    return {};
  };
  await handleConfirmBtn(trade);
  // isConfirming has to be false again although the confirm was given up, or the button would stay
  // dead.
  expect([app.notices, app.opened, trade.getState().isConfirming]).toEqual([[], [], false]);
});

test('tells at once that there is no connection', async () => {
  // The offline check comes before the gas estimate, so the notice doesn't wait for any request.
  showLocalData(globalIsOfflineDb, true);
  await handleConfirmBtn(prepare());
  expect([app.notices, app.opened]).toEqual([['internet_disconnect_without_rate_updated'], []]);
});

test('asks for the tokens of the exchange where they are missing', async () => {
  await handleConfirmBtn(prepare({ makerToken: undefined, takerToken: undefined }));
  expect(app.updateTokens).toHaveBeenCalledOnce();
  expect([app.notices, app.opened]).toEqual([[], []]);
});

test('delivers to the receiver that the field shows', async () => {
  const receiver = '1BoatSLRHtKNngkdXEeobR76b53LETtpyT';
  const trade = prepare({ takerToken: BTC, xChainReceiver: '1mistyped' });
  // Settling replaces the mistyped receiver in the state, with spaces around the new one. The
  // sheet must get it trimmed, which shows that the confirm waits for the field and then reads the
  // state again.
  trade.parts.receiverInput.current = {
    settle: async () => {
      trade.setState({ xChainReceiver: ` ${receiver} ` });
      return receiver;
    },
  };
  await handleConfirmBtn(trade);
  expect(app.opened).toMatchObject([{ passProps: { xChainReceiver: receiver } }]);
});
