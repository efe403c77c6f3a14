import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { genAccountId } from '@/base/caip2';
import { ADDRESS_ETH } from '@/base/constants';
import { captureQuandrelException } from '@/base/errorReporter';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { toSymbol } from '@/base/format/text';
import { is } from '@/base/is';
import { BigNumber, toBN } from '@/base/math';
import { withTimeout } from '@/base/withTimeout';
import { ethereumClient, readQuantity } from '@/chains/ethereum/client';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { getApproveGas } from '@/features/Exchange/allowance/approval';
import { describeContracts } from '@/features/Exchange/orders/signing/exchangeContracts';
import { isHeldAlready } from '@/features/Exchange/orders/signing/heldOrders';
import { type OrderSeals, sealOffer, toSignedOrder } from '@/features/Exchange/orders/signing/sealOffer';
import type { OrderFees, QuotedOrder } from '@/features/Exchange/orders/signing/types';
import { getLastOrderAsync } from '@/features/Exchange/quotes/quotes';
import type { QuoteUpdate } from '@/features/Exchange/quotes/readQuote';
import { getNonceAndGasPrice } from '@/features/Exchange/rules/nonceAndGasPrice';
import { isAMM } from '@/features/Exchange/rules/orderMath';
import { SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import { isOrderMatchTokens } from '@/features/Exchange/rules/validateOrder';
import { isPriceAbsurd } from '@/features/SignFlow/flows/feeCheck';
import { t } from '@/i18n/translate';
import { selectQuandrelStore } from '@/services/exchange/quandrelStore';
import type { TradableToken } from '@/services/exchange/types';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { getTimestamp } from '@/store/serverTime';
import { selectAssetTokensByWallet, selectSourceData } from '@/store/tokens/tokenSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { readToken } from '@/wallet/signer/facts/ethereum';
import type { Facts } from '@/wallet/signer/facts/facts';
import { readFacts } from '@/wallet/signer/facts/readFacts';
import { getGasLimit } from './minerFee';
import { calcRate } from './orderAmounts';
import type { QuandrelSignFlowParams } from './types';

export interface OfferedToken extends TradableToken {
  /** The wallet has another token of that symbol, for which the user could take this one. */
  hasNamesake: boolean;
}

/** All that the sheet shows and signs: none of it changes while the sheet is open. */
export interface Offer {
  order: QuotedOrder;
  /** What the user gets for one unit of what he sells, by the order itself. */
  rate: string;
  /** Both tokens as the wallet's own records name them, else the chain. */
  makerToken: OfferedToken;
  takerToken: OfferedToken;
  needApprove: boolean;
  /** For the approval, where the exchange sends the trade. Whether it advances the ether isn't known. */
  lacksEther: boolean;
  fees: OrderFees;
  /** The wallet pays an approval also where the exchange sends the trade. */
  approveFees: OrderFees & { gas: number };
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
  const fees = maxFeePerGas ? { maxFeePerGas, maxPriorityFeePerGas } : { gasPrice };
  // The trade waits for its approval, which must not be the cheaper one.
  return { fees, approveFees: { gas: getApproveGas(contractAddress, address), ...fees } };
}

/** Market makers pay wrapped ether out as ether: another token in its place would be shown as ether too. */
const isWrappedEther = async () =>
  (await ethereumClient.getTokenSymbol(selectQuandrelStore().wethContractAddress)) === 'WETH';

function hasNamesake(
  { contractAddress }: TradableToken,
  symbol: string,
  { wallet, network }: Owner,
): boolean {
  const tokens = [
    ...selectAssetTokensByWallet(wallet.id),
    ...selectSourceData(genAccountId(network.caip2, wallet.address)),
  ];
  return tokens.some(
    (other) =>
      isUpperCaseEqual(toSymbol(other.symbol ?? ''), symbol) &&
      !isUpperCaseEqual(other.address, contractAddress),
  );
}

/**
 * The token by its own name: the exchange can give one the address of another. Nothing where it has other decimals
 * than the amounts were reckoned with.
 */
async function nameToken(
  token: TradableToken,
  { protocol }: QuotedOrder,
  owner: Owner,
): Promise<OfferedToken | undefined> {
  const { wallet, network } = owner;
  const place = { chainId: String(network.chainId), owner: wallet.address };
  const { symbol, decimal } = await readToken(place, token.contractAddress);
  if (is.nil(decimal)) throw new Error('quandrel_network_request_failed');
  if (decimal !== token.decimal) return undefined;
  if (isEther(token) && !isAMM(protocol) && !(await isWrappedEther())) return undefined;
  return {
    ...token,
    symbol,
    logo: symbol === token.symbol ? token.logo : '',
    hasNamesake: !isEther(token) && hasNamesake(token, symbol, owner),
  };
}

/** In seconds. */
const LONGEST_LIFE = 3600;
const CLOCK_WAIT = 5000;

/** The time of the newest block, which the backend's clock can't shift; nothing without the node's answer. */
const readBlockTime = ({ network }: Owner): Promise<number | undefined> =>
  withTimeout(async () => {
    const block = await createNetworkNode(network).getBlockByNumber(['latest', false]);
    return readQuantity(block?.timestamp).toNumber();
  }, CLOCK_WAIT).catch(() => undefined);

/** Whoever holds a signed order for long can wait until its price has turned against the user. */
function isTooLong({ expirationTimeSeconds }: QuotedOrder, blockTime: number | undefined): boolean {
  const latest =
    blockTime === undefined
      ? getTimestamp() + 2 * selectQuandrelStore().orderExpirationSeconds
      : blockTime + LONGEST_LIFE;
  return toBN(expirationTimeSeconds).isGreaterThan(latest);
}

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
function findFault(
  order: QuotedOrder,
  params: QuandrelSignFlowParams,
  blockTime: number | undefined,
): string | undefined {
  if (!isOrderMatchTokens(order, params.makerToken, params.takerToken)) return 'token_not_match';
  const isBad = isTooMuch(order, params) || isTooLong(order, blockTime) || isTooDear(order, params);
  return isBad ? 'can_not_solve_current_exchange' : undefined;
}

/** Resolves true when the user wants a trade that an earlier order can still bring, too. */
const askToTradeAgain = (): Promise<boolean> =>
  new Promise((resolve) => {
    const buttons = [
      { text: t('cancel'), style: 'cancel' as const, onPress: () => resolve(false) },
      { text: t('confirm'), onPress: () => resolve(true) },
    ];
    showAlert(null, t('earlier_order_may_be_filled'), buttons, { onDismiss: () => resolve(false) });
  });

/** Everything of the order that can be known before the user signs it. */
async function makeOffer(
  order: QuotedOrder,
  params: QuandrelSignFlowParams,
  { wallet, network }: Owner,
  costs: Pick<Offer, 'fees' | 'approveFees' | 'needApprove' | 'lacksEther'>,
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
 * The firm order for the typed amounts, or the key of why there is none. It ends with nothing where the user doesn't
 * want it after all, and asks for no more once the sheet has closed.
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
    params.setInLastOrderProcessingFn(true);
    const [lastOrder, blockTime] = await Promise.all([
      getLastOrderAsync({ ...params, currentWallet }),
      readBlockTime(owner),
    ]);
    if (isClosed()) return undefined;

    const { order } = lastOrder;
    const fault = order ? findFault(order, params, blockTime) : undefined;
    // The trading screen must not take over what the user never asked for: the next press would confirm it.
    if (!fault) params.handleRateAndOrderUpdate(null, lastOrder);
    const problem = findRefusal(lastOrder) ?? fault;
    if (problem || !order) return problem;

    const { needApprove, refuel, isOldOneInTheWay } = await allowanceArea.getRefuelAndNeedApproveAsync({
      isTorvi: false,
      amount: fromDecimalToUnit(order.takerAssetAmount, params.makerToken.decimal),
    });
    if (isClosed()) return undefined;
    if (isOldOneInTheWay) return 'close_old_allowance_first';
    const isRelayed = params.sendOrderMode === SendOrderModes.SendOrderByRelayer;
    const lacksEther = isRelayed && needApprove && refuel;
    const costs = { needApprove, lacksEther, ...readFees(currentWallet.address, params.makerToken) };
    if (
      (needApprove || !isRelayed) &&
      (await isPriceAbsurd({ network: owner.network, fields: costs.fees }))
    ) {
      return 'excessive_feeData';
    }
    const signed = toSignedOrder(order, params.slippage);
    const isHeld = await isHeldAlready(currentWallet.address, signed, blockTime ?? getTimestamp());
    if (isClosed() || (isHeld && !(await askToTradeAgain()))) return undefined;
    const offer = await makeOffer(order, params, owner, costs);
    return isClosed() ? undefined : offer;
  } catch (error) {
    captureQuandrelException(error);
    return isClosed() ? undefined : 'quandrel_network_request_failed';
  }
}
