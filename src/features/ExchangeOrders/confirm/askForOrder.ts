import { captureQuandrelException } from '@/base/errorReporter';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { getLastOrderAsync } from '@/features/Exchange/quotes/quotes';
import type { QuoteUpdate } from '@/features/Exchange/quotes/readQuote';
import { getNonceAndGasPrice } from '@/features/Exchange/rules/nonceAndGasPrice';
import { isOrderMatchTokens } from '@/features/Exchange/rules/validateOrder';
import type { OrderFees, QuotedOrder } from '@/features/ExchangeOrders/signing/types';
import type { WalletRecord } from '@/store/models/types';
import type { QuandrelSignFlowParams } from './types';

/** All that the sheet shows and signs: none of it changes while the sheet is open. */
export interface Offer {
  order: QuotedOrder;
  rate: QuoteUpdate['rate'];
  needApprove: boolean;
  fees: OrderFees;
}

function readFees(address: string): OrderFees {
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = getNonceAndGasPrice(address);
  return maxFeePerGas ? { maxFeePerGas, maxPriorityFeePerGas } : { gasPrice };
}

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
  return isTooMuch(order, params) ? 'can_not_solve_current_exchange' : undefined;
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

    const fees = readFees(currentWallet.address);
    params.setInLastOrderProcessingFn(true);
    const lastOrder = await getLastOrderAsync({ ...params, currentWallet });
    if (isClosed()) return undefined;

    params.handleRateAndOrderUpdate(null, lastOrder);
    const { order, rate } = lastOrder;
    const problem = findProblem(lastOrder, params);
    return problem || !order ? problem : { order, rate, needApprove, fees };
  } catch (error) {
    captureQuandrelException(error);
    return isClosed() ? undefined : 'quandrel_network_request_failed';
  }
}
