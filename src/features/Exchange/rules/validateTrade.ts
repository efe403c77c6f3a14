/*
 * Decides whether a trade may go ahead, with one entry point for trades the exchange relays and
 * one for trades the wallet sends. Each entry point returns true at once for a mode that is not
 * its own, so a true result means "no objection from here", not that everything was checked.
 * Otherwise the checks run in a fixed order and stop at the first problem, which keeps the user to
 * one reason at a time. Both paths share the allowance lookup and the fee arithmetic, and both
 * read balances from the store at the moment of the call.
 */
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import type { ChainId } from '@/base/caip2';
import { ADDRESS_ETH } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { TradableToken } from '@/services/exchange/types';
import type { WalletRecord } from '@/store/models/types';
import { checkSourceDataBalance, getSourceTokenBalanceBN } from '@/store/tokens/tokenSelectors';
import { isTorviWallet } from '@/store/wallets/sources';
import { calculateMinerFee } from './orderMath';
import { type SendOrderMode, SendOrderModes } from './sendOrderModes';
import { toastInfo } from './toastInfo';
import type { GasPrices, MakerOrder, OperateInputMode, TradeAmounts } from './types';
import { validateAmount } from './validateAmounts';
import { validateNonce } from './validateNonce';
import { findReceiverProblem, validateMakerOrderAsync } from './validateOrder';

/**
 * The miner fee is computed in the smallest unit and compared in ether: 10000000000000000 becomes
 * 0.01.
 */
const ETH_DECIMALS = 18;

interface AllowanceAndPending {
  enough: boolean;
  /**
   * Empty when no transaction is waiting; callers test it for truth.
   */
  pendingTx: string;
}

/** What watches the allowance of the sold token. */
export interface AllowanceWatcher {
  /** Asks anew; false when that fails. */
  getAllowanceAndPendingWrapAsync: (query: {
    token: TradableToken;
    address: string;
  }) => Promise<AllowanceAndPending | false>;
  /**
   * Answers at once from what is already known, so it may lag behind the chain.
   */
  getCurrentAllowanceAndPending: () => AllowanceAndPending;
  /** In the user's language; empty when nothing is in the way. */
  getAllowanceNoticeDesc: (state: AllowanceAndPending & { isTorvi: boolean }) => string;
  /**
   * When true, the relayed path also demands a free nonce, since an approval has to be sent first.
   */
  currentNeedApprove: (wallet: { isTorvi: boolean }) => boolean;
}

/**
 * Goes by contract address, so a token that merely carries the symbol ETH is not treated as ether.
 */
const isEther = ({ contractAddress }: TradableToken) => isUpperCaseEqual(contractAddress, ADDRESS_ETH);

/** While no fee is known, only an empty wallet surely can't pay it. */
export function canPay(balance: BigNumber, amount: Numeric, fee: BigNumber): boolean {
  // A sum with NaN is NaN and every comparison with it is false, so an unknown fee has to be left
  // out or nobody could pay. With a fee of 0.01 and an amount of 0.99 the total is 1, which a
  // balance of 1 just covers.
  const total = fee.isNaN() ? toBN(amount) : fee.plus(toBN(amount));
  // The first test matters when the total is 0, as for a token sale with an unknown fee: an empty
  // wallet would otherwise pass with 0 >= 0.
  return balance.isGreaterThan(0) && balance.isGreaterThanOrEqualTo(total);
}

/**
 * Returns false so that callers can hand the refusal straight on. It names ETH whatever token is
 * sold, because the fee is paid in ether.
 */
const refuseFee = () => {
  toastInfo(t('$symbol_insufficient_balance_and_miner_fee', { symbol: 'ETH' }));
  return false;
};

/** Whether the wallet's ether covers the amount and the miner fee. */
export function validateMinerFee(
  amount: Numeric,
  wallet: WalletRecord,
  chainId: ChainId,
  { gas, ...prices }: GasPrices & { gas: Numeric },
): boolean {
  // The gas is split from the prices above, so the remaining fields go to the fee calculation as
  // they are.
  const fee = fromDecimalToUnit(calculateMinerFee(gas, prices), ETH_DECIMALS);
  // The toast appears only when payment fails, as the right side is then evaluated. Callers must
  // not show a second one.
  return canPay(getSourceTokenBalanceBN(ADDRESS_ETH, wallet, chainId), amount, fee) || refuseFee();
}

async function findAllowanceNotice(
  watcher: AllowanceWatcher,
  token: TradableToken,
  { address, source }: WalletRecord,
  isAskedAnew: boolean,
): Promise<string> {
  // Read before any request, so there is a state to fall back on if the request fails.
  const known = watcher.getCurrentAllowanceAndPending();
  // A change that was pending a while ago may have landed.
  const latest =
    (isAskedAnew || known.pendingTx) && (await watcher.getAllowanceAndPendingWrapAsync({ token, address }));
  // The left side is falsy both when nothing was asked and when asking failed; either way the
  // known state is used.
  const state = latest || known;
  return watcher.getAllowanceNoticeDesc({ ...state, isTorvi: isTorviWallet(source) });
}

export interface QuoteState {
  isSubscribeErr: boolean;
  rate: Numeric;
  minAmountFromMM?: Numeric;
  maxAmountFromMM?: Numeric;
  /** Why the last quote offers no trade. */
  nontradableMsg?: string;
  /**
   * Only an explicit false blocks the trade; undefined lets it through.
   */
  exchangeable?: boolean;
}

export interface RelayedTrade extends TradeAmounts, GasPrices {
  makerToken: TradableToken;
  takerToken: TradableToken;
  operateInputMode: OperateInputMode;
  makerOrder?: MakerOrder | null;
  /** Whether there is an order already, which is checked too. */
  validateOrder: boolean;
  nonce?: string;
  gasLimit?: Numeric;
  /** Asked where no gas limit is given. */
  getEstimatedGasLimit: (pair: { makerToken: TradableToken; takerToken: TradableToken }) => Promise<Numeric>;
  xChainReceiver?: string;
  allowanceArea?: AllowanceWatcher | null;
  errorTrackLogCallback?: (message: string) => void;
  currentWallet: WalletRecord;
  chainId: ChainId;
  sendOrderMode: SendOrderMode;
}

/** A notice is still to be shown; of a message alone the user has been told. */
type Problem = { notice: string } | { message: string };

/**
 * Ether needs no allowance, so its branch checks the fee and the nonce. Other tokens are checked
 * for their allowance, and for a nonce only when an approval must be sent. No miner fee is checked
 * for them here.
 */
async function findFundingProblem(trade: RelayedTrade): Promise<Problem | undefined> {
  const { makerToken, allowanceArea, currentWallet, chainId, nonce } = trade;
  if (isEther(makerToken)) {
    // A missing, empty or numeric zero limit leads to an estimate, which may take a request.
    const gas = trade.gasLimit || (await trade.getEstimatedGasLimit(trade));
    const { gasPrice, maxFeePerGas } = trade;
    const fee = { gas, gasPrice, maxFeePerGas };
    if (!validateMinerFee(trade.makerTokenAmountUnit, currentWallet, chainId, fee)) {
      // Only a message, because the fee check has already shown its toast.
      return { message: 'minner_fee_not_enough' };
    }
    const isFree = validateNonce(currentWallet, nonce, chainId);
    return isFree ? undefined : { message: 'nonce_invalid_or_nonce_local_pending' };
  }
  if (!allowanceArea) return { notice: t('page_not_inited') };
  // With an order at hand the allowance is always asked anew; before that, only if a transaction
  // is pending.
  const notice = await findAllowanceNotice(allowanceArea, makerToken, currentWallet, trade.validateOrder);
  if (notice) return { notice };
  // Without an approval to send, a waiting transaction with the same nonce does not hold up the
  // trade.
  if (!allowanceArea.currentNeedApprove({ isTorvi: isTorviWallet(currentWallet.source) })) return undefined;
  const isFree = validateNonce(currentWallet, nonce, chainId, t('quandrel_found_pending_tx_for_approve'));
  return isFree ? undefined : { message: 'approve_nonce_invalid_or_nonce_local_pending' };
}

async function findProblem(quote: QuoteState, trade: RelayedTrade): Promise<Problem | undefined> {
  const { makerToken, takerToken, makerTokenAmountUnit: amount, currentWallet, chainId } = trade;
  const receiverProblem = findReceiverProblem(takerToken, trade.xChainReceiver);
  if (receiverProblem) return { notice: tt(receiverProblem) };
  // Comes before the amount check, which relies on the rate of this same quote.
  if (quote.isSubscribeErr) return { notice: t('internet_disconnect_without_rate_updated') };

  const { rate, minAmountFromMM, maxAmountFromMM } = quote;
  const { valid, message } = validateAmount({ ...trade, rate, minAmountFromMM, maxAmountFromMM });
  if (!valid) return { message };
  // Compares the amount alone. Selling 1 ether out of 1 passes here and is refused later, when the
  // fee is added.
  if (!checkSourceDataBalance({ address: makerToken.contractAddress, amount, currentWallet, chainId })) {
    return { notice: t('$symbol_insufficient_balance', { symbol: makerToken.symbol }) };
  }
  // A specific reason from the quote takes precedence over the general one below.
  if (quote.nontradableMsg) return { notice: tt(quote.nontradableMsg) };
  if (quote.exchangeable === false) return { notice: t('can_not_solve_current_exchange') };

  const fundingProblem = await findFundingProblem(trade);
  // Either passes on the funding problem or ends the check when there is no order. The order
  // itself is validated last, once funds and allowance are settled.
  if (fundingProblem || !trade.validateOrder) return fundingProblem;
  return (await validateMakerOrderAsync(trade)) ? undefined : { message: 'invalid_maker_order' };
}

/** Whether the exchange can send this trade for the user, who is told why not. */
export async function validateTradeAsync(quote: QuoteState, trade: RelayedTrade): Promise<boolean> {
  if (trade.sendOrderMode !== SendOrderModes.SendOrderByRelayer) return true;
  const problem = await findProblem(quote, trade);
  if (!problem) return true;

  const message = 'notice' in problem ? problem.notice : problem.message;
  // Problems that carry only a message skip the toast, so the user is not told twice.
  if ('notice' in problem) toastInfo(message);
  // An empty message still refuses the trade but is not reported to the callback.
  if (message) trade.errorTrackLogCallback?.(message);
  // Refusals are tracked only for checks made before an order exists.
  if (!trade.validateOrder) {
    track('quandrel_iex_instanttrade$prevalidate', {
      message,
      maker_token_symbol: trade.makerToken.symbol,
      taker_token_symbol: trade.takerToken.symbol,
      maker_token_amount: Number(trade.makerTokenAmountUnit),
      taker_token_amount: Number(trade.takerTokenAmountUnit),
    });
  }
  return false;
}

export interface OwnTrade {
  allowanceArea?: AllowanceWatcher | null;
  chainId: ChainId;
  currentWallet: WalletRecord;
  makerToken: TradableToken;
  makerTokenAmountUnit: string;
  nonce?: string;
  /** What the trade costs with the approval that it may need, in ether; no number while no price is known. */
  getMinerFee: () => Promise<Numeric>;
  sendOrderMode: SendOrderMode;
}

/** Whether the wallet can send this trade itself; the user is told why not. */
export async function validateOrderSendBySelf(trade: OwnTrade): Promise<boolean> {
  const { allowanceArea, chainId, currentWallet, makerToken, makerTokenAmountUnit: amount } = trade;
  if (trade.sendOrderMode === SendOrderModes.SendOrderByRelayer) return true;
  // Shows the notice and yields false, so each check below can return it directly.
  const refuse = (notice: string) => {
    toastInfo(notice);
    return false;
  };

  // An unknown price becomes NaN here, which the fee check below tolerates.
  const fee = toBN(await trade.getMinerFee());
  const ether = getSourceTokenBalanceBN(ADDRESS_ETH, currentWallet, chainId);
  const balance = getSourceTokenBalanceBN(makerToken.contractAddress, currentWallet, chainId);
  // Written as negated comparisons so that an amount that is not a number is refused too. A zero
  // balance is refused even for a zero amount.
  if (!balance.isGreaterThan(0) || !balance.isGreaterThanOrEqualTo(toBN(amount))) {
    return refuse(t('$symbol_insufficient_balance', { symbol: makerToken.symbol }));
  }
  // Ether sold and ether for the fee come from the same balance, so they are added; for another
  // token only the fee counts.
  if (!canPay(ether, isEther(makerToken) ? amount : 0, fee)) return refuseFee();

  if (!isEther(makerToken)) {
    if (!allowanceArea) return refuse(t('page_not_inited'));
    // Unlike the relayed path, this one always asks anew, whether or not a transaction is pending.
    const notice = await findAllowanceNotice(allowanceArea, makerToken, currentWallet, true);
    if (notice) return refuse(notice);
  }
  return (
    validateNonce(currentWallet, trade.nonce, chainId) || refuse(t('nonce_invalid_or_nonce_local_pending'))
  );
}
