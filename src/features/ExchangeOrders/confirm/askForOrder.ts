import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { captureQuandrelException } from '@/base/errorReporter';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { ethereumClient } from '@/chains/ethereum/client';
import { getApproveGas } from '@/features/Exchange/allowance/approval';
import { getLastOrderAsync } from '@/features/Exchange/quotes/quotes';
import type { QuoteUpdate } from '@/features/Exchange/quotes/readQuote';
import { getNonceAndGasPrice } from '@/features/Exchange/rules/nonceAndGasPrice';
import { isAMM } from '@/features/Exchange/rules/orderMath';
import { isOrderMatchTokens } from '@/features/Exchange/rules/validateOrder';
import { selectQuandrelStore } from '@/features/ExchangeOrders/service/quandrelStore';
import type { TradableToken } from '@/features/ExchangeOrders/service/types';
import type { OrderFees, QuotedOrder } from '@/features/ExchangeOrders/signing/types';
import type { WalletRecord } from '@/store/models/types';
import { getTimestamp } from '@/store/serverTime';
import type { QuandrelSignFlowParams } from './types';

/** All that the sheet shows and signs: none of it changes while the sheet is open. */
export interface Offer {
  order: QuotedOrder;
  rate: QuoteUpdate['rate'];
  needApprove: boolean;
  fees: OrderFees;
  /** The wallet pays an approval also where the exchange sends the trade. */
  approveFees: { gas: number; gasPrice: Numeric };
  spender: string;
}

const isEther = ({ contractAddress }: TradableToken) => isUpperCaseEqual(contractAddress, ADDRESS_ETH);

/** The contract that takes a sold token by the user's allowance. */
export const readSpender = (token: TradableToken): string =>
  (!isEther(token) && selectQuandrelStore().addressBookV5?.AllowanceTarget) || '';

function readFees(address: string, { contractAddress }: TradableToken): Pick<Offer, 'fees' | 'approveFees'> {
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = getNonceAndGasPrice(address);
  return {
    fees: maxFeePerGas ? { maxFeePerGas, maxPriorityFeePerGas } : { gasPrice },
    // Approvals are of the older kind of transaction.
    approveFees: { gas: getApproveGas(contractAddress), gasPrice: gasPrice || maxFeePerGas },
  };
}

const ETHER_DECIMALS = 18;

/**
 * Whether the chain agrees with what the exchange says of a token: with other decimals, or another token in ether's
 * place, the order would move something else than the sheet shows.
 */
async function isAsShown(token: TradableToken, { protocol }: QuotedOrder): Promise<boolean> {
  const { contractAddress, decimal } = token;
  if (!isEther(token)) return (await ethereumClient.getTokenDecimals(contractAddress)).isEqualTo(decimal);
  if (decimal !== ETHER_DECIMALS || isAMM(protocol)) return decimal === ETHER_DECIMALS;
  return (await ethereumClient.getTokenSymbol(selectQuandrelStore().wethContractAddress)) === 'WETH';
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

/** The key of why the user can't have this order. */
function findProblem({ order, exchangeable, reason }: QuoteUpdate, params: QuandrelSignFlowParams) {
  if (!exchangeable) return reason || 'can_not_solve_current_exchange';
  if (!order) return reason || 'quandrel_network_request_failed';
  if (!isOrderMatchTokens(order, params.makerToken, params.takerToken)) return 'token_not_match';
  return isTooMuch(order, params) || isTooLong(order) ? 'can_not_solve_current_exchange' : undefined;
}

/**
 * The firm order for the typed amounts, or the key of why there is none. It ends with nothing, and asks for no more,
 * once the sheet has closed.
 */
export async function askForOrder(
  params: QuandrelSignFlowParams,
  currentWallet: WalletRecord,
  isClosed: () => boolean,
): Promise<Offer | string | undefined> {
  const { allowanceArea } = params;
  if (!allowanceArea) return 'page_not_inited';
  try {
    const { needApprove } = await allowanceArea.getRefuelAndNeedApproveAsync({ isTorvi: false });
    if (isClosed()) return undefined;

    const fees = readFees(currentWallet.address, params.makerToken);
    const spender = readSpender(params.makerToken);
    params.setInLastOrderProcessingFn(true);
    const lastOrder = await getLastOrderAsync({ ...params, currentWallet });
    if (isClosed()) return undefined;

    params.handleRateAndOrderUpdate(null, lastOrder);
    const { order, rate } = lastOrder;
    const problem = findProblem(lastOrder, params);
    if (problem || !order) return problem;
    const { makerToken, takerToken } = params;
    const areShown = await Promise.all([makerToken, takerToken].map((token) => isAsShown(token, order)));
    if (isClosed()) return undefined;
    return areShown.every(Boolean) ? { order, rate, needApprove, spender, ...fees } : 'token_not_match';
  } catch (error) {
    captureQuandrelException(error);
    return isClosed() ? undefined : 'quandrel_network_request_failed';
  }
}
