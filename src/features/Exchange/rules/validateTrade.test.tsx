/*
 * Runs the two trade checks over tables of cases, one for trades the wallet sends and one for
 * trades the exchange sends. Each row starts from a trade that passes and overrides a few fields,
 * so its name and expected text point at the one rule it exercises. Balances and the occupied
 * nonce live in shared objects that the mocked selectors read when they are called, and a hook
 * restores the balances before each row. Refusals are judged by the returned boolean together with
 * the toast or the error callback.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { toBN } from '@/base/math';
import type { TradableToken } from '@/services/exchange/types';
import type { WalletRecord } from '@/store/models/types';
import { toastInfo } from './toastInfo';
import {
  type AllowanceWatcher,
  type OwnTrade,
  type QuoteState,
  type RelayedTrade,
  validateOrderSendBySelf,
  validateTradeAsync,
} from './validateTrade';

/**
 * Hoisted because the mock factories are lifted above ordinary declarations. The object must be
 * changed in place, not replaced, since the mocked selectors keep reading this one.
 */
const balances = vi.hoisted(() => ({ ether: '1', dollars: '100' }));
/**
 * A trade with nonce 7 collides with a waiting transaction, while the default of 8 in both tables
 * finds none.
 */
const pending = vi.hoisted(() => ({ nonce: '7' }));
vi.mock('./toastInfo', () => ({ toastInfo: vi.fn() }));
vi.mock('@/features/SignFlow/flows/pendingTransactions', () => ({ goToSpeedTx: vi.fn() }));
vi.mock('@/store/networks/networkSelectors', () => ({ selectNetworksByCaip2: vi.fn() }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: vi.fn() }));
vi.mock('@/store/transactions/nonce', () => ({
  getPendingTxWithSameNonce: ({ nonce }: { nonce: string }) => (nonce === pending.nonce ? {} : undefined),
}));
vi.mock('@/store/tokens/tokenSelectors', () => {
  // Any address other than ether's gets the dollar balance, so a row needs no balance entry for
  // its token.
  const getSourceTokenBalanceBN = (address: string) =>
    toBN(address === ADDRESS_ETH ? balances.ether : balances.dollars);
  // Equality counts as enough: selling 100 of 100 passes, 101 does not.
  const checkSourceDataBalance = ({ address, amount }: { address: string; amount: string }) =>
    getSourceTokenBalanceBN(address).gte(toBN(amount));
  return { getSourceTokenBalanceBN, checkSourceDataBalance };
});

beforeEach(() => {
  // Without this, a row that expects no toast would still see the last one of the row before.
  vi.mocked(toastInfo).mockClear();
  Object.assign(balances, { ether: '1', dollars: '100' });
});

const token = (symbol: string, contractAddress: string): TradableToken => ({
  symbol,
  contractAddress,
  logo: '',
  decimal: 18,
  precision: 6,
});
const ETH = token('ETH', ADDRESS_ETH);
const USDT = token('USDT', '0xda');

/**
 * Defaults to a sufficient allowance. Asking anew gives false here, which makes the validator fall
 * back on the current state.
 */
const makeWatcher = (notice = '', needsApproval = false): AllowanceWatcher => ({
  getAllowanceAndPendingWrapAsync: async () => false,
  getCurrentAllowanceAndPending: () => ({ enough: true, pendingTx: '' }),
  getAllowanceNoticeDesc: () => notice,
  currentNeedApprove: () => needsApproval,
});
const currentWallet = { address: '0x01', chainType: 'ETHEREUM', source: 'NEW_MNEMONIC' } as WalletRecord;

/**
 * Name, trade overrides, balance overrides and the expected notice; a row without a notice must be
 * accepted.
 */
type Own = [string, Partial<OwnTrade>, Partial<typeof balances>, string?];
test.each<Own>([
  ['dollars', {}, {}],
  ['dollars without a known fee', { getMinerFee: async () => Number.NaN }, {}],
  ['dollars without any ether', { getMinerFee: async () => Number.NaN }, { ether: '0' }, 'ETH fee'],
  ['too many dollars', { makerTokenAmountUnit: '100.000001' }, {}, '$symbol_insufficient_balance USDT'],
  ['all ether but the fee', { makerToken: ETH, makerTokenAmountUnit: '0.99' }, {}],
  ['all ether', { makerToken: ETH, makerTokenAmountUnit: '1' }, {}, 'ETH fee'],
  ['dollars that wait for an approval', { allowanceArea: makeWatcher('wait') }, {}, 'wait'],
  ['dollars too early', { allowanceArea: null }, {}, 'page_not_inited'],
  ['dollars beside a waiting send', { nonce: '7' }, {}, 'nonce_invalid_or_nonce_local_pending'],
  ['dollars without a nonce', { nonce: '' }, {}, 'nonce_invalid_or_nonce_local_pending'],
])('the wallet sells %s', async (_name, fields, owned, notice) => {
  // Has to happen before the call, because the validator reads the balances while it runs.
  Object.assign(balances, owned);
  const isValid = await validateOrderSendBySelf({
    allowanceArea: makeWatcher(),
    chainId: 1,
    currentWallet,
    makerToken: USDT,
    makerTokenAmountUnit: '100',
    nonce: '8',
    // With 1 ether owned, selling 0.99 costs exactly 1 and passes, while selling 1 needs 1.01 and
    // is refused.
    getMinerFee: async () => '0.01',
    sendOrderMode: 'SendOrderBySelf',
    ...fields,
  });
  expect(isValid).toBe(!notice);
  // The rows use a short form for the fee notice, which is spelled out here.
  const expected = notice === 'ETH fee' ? '$symbol_insufficient_balance_and_miner_fee ETH' : notice;
  // An accepted trade leaves no last call, so both sides are undefined.
  expect(vi.mocked(toastInfo).mock.lastCall?.[0]).toBe(expected);
});

/** Last seen on its way, it has landed since. */
const landedApproval: AllowanceWatcher = {
  ...makeWatcher(),
  // The fresh answer has no pending transaction, so it yields no notice. Had the validator kept
  // the stale state, the row would be refused with 'pending'.
  getAllowanceAndPendingWrapAsync: async () => ({ enough: true, pendingTx: '' }),
  getCurrentAllowanceAndPending: () => ({ enough: false, pendingTx: '0xf' }),
  getAllowanceNoticeDesc: ({ pendingTx }) => pendingTx && 'pending',
};

/**
 * The second group of overrides goes to the quote instead of the balances.
 */
type Relayed = [string, Partial<RelayedTrade>, Partial<QuoteState>, message?: string];
test.each<Relayed>([
  ['dollars', {}, {}],
  ['dollars after their approval', { allowanceArea: landedApproval }, {}],
  ['for a coin nobody receives', { takerToken: { ...ETH, xChainType: 'BITCOIN' } }, {}, 'input_btc_address'],
  ['without a connection', {}, { isSubscribeErr: true }, 'internet_disconnect_without_rate_updated'],
  ['nothing', { makerTokenAmountUnit: '0' }, {}, 'unvalid_input_amount'],
  ['too much', { makerTokenAmountUnit: '101' }, {}, '$symbol_insufficient_balance USDT'],
  ['what nobody buys', {}, { exchangeable: false }, 'can_not_solve_current_exchange'],
  [
    'beside a waiting send, with an approval',
    { allowanceArea: makeWatcher('', true), nonce: '7' },
    {},
    'approve_nonce_invalid_or_nonce_local_pending',
  ],
  ['without an order', { validateOrder: true }, {}, 'invalid_maker_order'],
  ['anything by itself', { sendOrderMode: 'SendOrderBySelf' }, { isSubscribeErr: true }],
])('the exchange sells %s', async (_name, fields, quote, message) => {
  // Made anew for each row, so the recorded calls belong to a single validation.
  const errorTrackLogCallback = vi.fn();
  const isValid = await validateTradeAsync(
    { isSubscribeErr: false, rate: '0.0005', exchangeable: true, ...quote },
    {
      makerToken: USDT,
      takerToken: ETH,
      makerTokenAmountUnit: '100',
      takerTokenAmountUnit: '0.05',
      operateInputMode: 'maker',
      validateOrder: false,
      nonce: '8',
      // Asked for only when ether is sold and no gas limit is given.
      getEstimatedGasLimit: async () => 500000,
      allowanceArea: makeWatcher(),
      currentWallet,
      chainId: 1,
      sendOrderMode: 'SendOrderByRelayer',
      errorTrackLogCallback,
      ...fields,
    },
  );
  expect(isValid).toBe(!message);
  // A refusal must be reported exactly once and an accepted trade not at all. The last row passes
  // despite the lost connection, because the sending mode is looked at before the quote.
  expect(errorTrackLogCallback.mock.calls).toEqual(message ? [[message]] : []);
});
