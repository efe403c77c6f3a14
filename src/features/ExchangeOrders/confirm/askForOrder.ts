import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { captureQuandrelException } from '@/base/errorReporter';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { is } from '@/base/is';
import { BigNumber, type Numeric, toBN } from '@/base/math';
import { ethereumClient } from '@/chains/ethereum/client';
import { getApproveGas } from '@/features/Exchange/allowance/approval';
import { getLastOrderAsync } from '@/features/Exchange/quotes/quotes';
import type { QuoteUpdate } from '@/features/Exchange/quotes/readQuote';
import { getNonceAndGasPrice } from '@/features/Exchange/rules/nonceAndGasPrice';
import { isAMM } from '@/features/Exchange/rules/orderMath';
import { isOrderMatchTokens } from '@/features/Exchange/rules/validateOrder';
import { selectQuandrelStore } from '@/features/ExchangeOrders/service/quandrelStore';
import type { TradableToken } from '@/features/ExchangeOrders/service/types';
import { describeContracts } from '@/features/ExchangeOrders/signing/exchangeContracts';
import { type OrderSeals, sealOffer } from '@/features/ExchangeOrders/signing/sealOffer';
import type { OrderFees, QuotedOrder } from '@/features/ExchangeOrders/signing/types';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { getTimestamp } from '@/store/serverTime';
import { readToken } from '@/wallet/signer/facts/ethereum';
import type { Facts } from '@/wallet/signer/facts/facts';
import { readFacts } from '@/wallet/signer/facts/readFacts';
import { getGasLimit } from './minerFee';
import { calcRate } from './orderAmounts';
import type { QuandrelSignFlowParams } from './types';

/** All that the sheet shows and signs: none of it changes while the sheet is open. */
export interface Offer {
  order: QuotedOrder;
  /** What the user gets for one unit of what he sells, by the order itself. */
  rate: string;
  /** Both tokens as the wallet's own records name them, else the chain. */
  makerToken: TradableToken;
  takerToken: TradableToken;
  needApprove: boolean;
  fees: OrderFees;
  /** The wallet pays an approval also where the exchange sends the trade. */
  approveFees: { gas: number; gasPrice: Numeric };
  seals: OrderSeals;
  /** What the missing allowance gives, and to whom. */
  approval?: Facts;
  /** Those that the order is for. */
  contracts: string;
}

interface Owner {
  wallet: WalletRecord;
  network: NetworkRecord;
}

const isEther = ({ contractAddress }: TradableToken) => isUpperCaseEqual(contractAddress, ADDRESS_ETH);

function readFees(address: string, { contractAddress }: TradableToken): Pick<Offer, 'fees' | 'approveFees'> {
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = getNonceAndGasPrice(address);
  return {
    fees: maxFeePerGas ? { maxFeePerGas, maxPriorityFeePerGas } : { gasPrice },
    // Approvals are of the older kind of transaction.
    approveFees: { gas: getApproveGas(contractAddress), gasPrice: gasPrice || maxFeePerGas },
  };
}

/** Market makers pay wrapped ether out as ether: another token in its place would be shown as ether too. */
const isWrappedEther = async () =>
  (await ethereumClient.getTokenSymbol(selectQuandrelStore().wethContractAddress)) === 'WETH';

/**
 * The token by its own name: the exchange can give one the address of another. Nothing where it has other decimals
 * than the amounts were reckoned with.
 */
async function nameToken(
  token: TradableToken,
  { protocol }: QuotedOrder,
  { wallet, network }: Owner,
): Promise<TradableToken | undefined> {
  const place = { chainId: String(network.chainId), owner: wallet.address };
  const { symbol, decimal } = await readToken(place, token.contractAddress);
  if (is.nil(decimal)) throw new Error('quandrel_network_request_failed');
  if (decimal !== token.decimal) return undefined;
  if (isEther(token) && !isAMM(protocol) && !(await isWrappedEther())) return undefined;
  return { ...token, symbol, logo: symbol === token.symbol ? token.logo : '' };
}

/** Whoever holds a signed order for long can wait until its price has turned against the user. */
const isTooLong = ({ expirationTimeSeconds }: QuotedOrder): boolean =>
  toBN(expirationTimeSeconds).isGreaterThan(
    getTimestamp() + 2 * selectQuandrelStore().orderExpirationSeconds,
  );

/** Whether the order takes more than the user has typed. */
const isTooMuch = (
  { takerAssetAmount }: QuotedOrder,
  { operateInputMode, makerToken, makerTokenAmountUnit }: QuandrelSignFlowParams,
): boolean =>
  operateInputMode === 'maker' &&
  !fromDecimalToUnit(takerAssetAmount, makerToken.decimal).isLessThanOrEqualTo(toBN(makerTokenAmountUnit));

/** In percent; who has chosen a larger slippage expects as much. */
const USUAL_LOSS = 5;

/** Whether the price is clearly worse than the one that the user has confirmed on the trading screen. */
function isTooDear(order: QuotedOrder, params: QuandrelSignFlowParams): boolean {
  const { makerTokenAmountUnit, takerTokenAmountUnit, slippage } = params;
  const confirmed = toBN(takerTokenAmountUnit).div(toBN(makerTokenAmountUnit));
  const loss = BigNumber.max(USUAL_LOSS, toBN(slippage));
  return !calcRate(order, params).gte(confirmed.times(toBN(100).minus(loss)).div(100));
}

/** The key of why the exchange offers nothing. */
function findRefusal({ order, exchangeable, reason }: QuoteUpdate): string | undefined {
  if (!exchangeable) return reason || 'can_not_solve_current_exchange';
  return order ? undefined : reason || 'quandrel_network_request_failed';
}

/** The key of why the order isn't what the user has asked for. */
function findFault(order: QuotedOrder, params: QuandrelSignFlowParams): string | undefined {
  if (!isOrderMatchTokens(order, params.makerToken, params.takerToken)) return 'token_not_match';
  const isBad = isTooMuch(order, params) || isTooLong(order) || isTooDear(order, params);
  return isBad ? 'can_not_solve_current_exchange' : undefined;
}

/** Everything of the order that can be known before the user signs it. */
async function makeOffer(
  order: QuotedOrder,
  params: QuandrelSignFlowParams,
  { wallet, network }: Owner,
  costs: Pick<Offer, 'fees' | 'approveFees' | 'needApprove'>,
): Promise<Offer | 'token_not_match'> {
  const [makerToken, takerToken] = await Promise.all(
    [params.makerToken, params.takerToken].map((token) => nameToken(token, order, { wallet, network })),
  );
  if (!makerToken || !takerToken) return 'token_not_match';
  const { fees, approveFees, needApprove } = costs;
  const { slippage, sendOrderMode, payeeAddress } = params;
  const seals = sealOffer({
    makerOrder: order,
    makerToken,
    slippage,
    wallet,
    network,
    sendOrderMode,
    fees,
    receiver: payeeAddress || wallet.address,
    gas: getGasLimit(order, needApprove, params),
    approveFees: needApprove ? approveFees : undefined,
  });
  return {
    ...costs,
    order,
    makerToken,
    takerToken,
    seals,
    rate: calcRate(order, params).toFixed(),
    approval: seals.approval && (await readFacts(seals.approval)),
    contracts: describeContracts(),
  };
}

/**
 * The firm order for the typed amounts, or the key of why there is none. It ends with nothing, and asks for no more,
 * once the sheet has closed.
 */
export async function askForOrder(
  params: QuandrelSignFlowParams,
  owner: Owner,
  isClosed: () => boolean,
): Promise<Offer | string | undefined> {
  const { allowanceArea } = params;
  const { wallet: currentWallet } = owner;
  if (!allowanceArea) return 'page_not_inited';
  try {
    const { needApprove } = await allowanceArea.getRefuelAndNeedApproveAsync({ isTorvi: false });
    if (isClosed()) return undefined;

    const costs = { needApprove, ...readFees(currentWallet.address, params.makerToken) };
    params.setInLastOrderProcessingFn(true);
    const lastOrder = await getLastOrderAsync({ ...params, currentWallet });
    if (isClosed()) return undefined;

    const { order } = lastOrder;
    const fault = order ? findFault(order, params) : undefined;
    // The trading screen must not take over what the user never asked for: the next press would confirm it.
    if (!fault) params.handleRateAndOrderUpdate(null, lastOrder);
    const problem = findRefusal(lastOrder) ?? fault;
    if (problem || !order) return problem;
    const offer = await makeOffer(order, params, owner, costs);
    return isClosed() ? undefined : offer;
  } catch (error) {
    captureQuandrelException(error);
    return isClosed() ? undefined : 'quandrel_network_request_failed';
  }
}
