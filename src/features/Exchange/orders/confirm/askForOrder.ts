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
import { readToken } from '@/wallet/signer/facts/ethereumTokens';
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

/** In percent; who has chosen a larger slippage expects as much. */
const USUAL_LOSS = 5;

const getExpectedLoss = ({ slippage }: QuandrelSignFlowParams) => BigNumber.max(USUAL_LOSS, toBN(slippage));

/** Whether the order takes more than the user has typed, or clearly more than he was shown for what he buys. */
function isTooMuch({ takerAssetAmount }: QuotedOrder, params: QuandrelSignFlowParams): boolean {
  const { operateInputMode, makerToken, makerTokenAmountUnit } = params;
  const loss = operateInputMode === 'maker' ? toBN(0) : getExpectedLoss(params);
  const most = toBN(makerTokenAmountUnit).times(100).div(toBN(100).minus(loss));
  return !fromDecimalToUnit(takerAssetAmount, makerToken.decimal).isLessThanOrEqualTo(most);
}

/** Whether the price is clearly worse than the one that the user has confirmed on the trading screen. */
function isTooDear(order: QuotedOrder, params: QuandrelSignFlowParams): boolean {
  const { makerTokenAmountUnit, takerTokenAmountUnit } = params;
  const confirmed = toBN(takerTokenAmountUnit).div(toBN(makerTokenAmountUnit));
  const least = confirmed.times(toBN(100).minus(getExpectedLoss(params))).div(100);
  return !calcRate(order, params).gte(least);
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

/** Why there is no order for the user: the key of a text. */
class Refusal extends Error {}

function refuse(key: string | undefined): void {
  if (key) throw new Refusal(key);
}

/** Answers for as long as the sheet is open; then nobody wants to know any more. */
type WhileOpen = <Answer>(answer: Promise<Answer>) => Promise<Answer>;

/** The exchange's order, as far as it is what the user has asked for. */
async function chooseOrder(params: QuandrelSignFlowParams, owner: Owner, whileOpen: WhileOpen) {
  const [lastOrder, blockTime] = await whileOpen(
    Promise.all([getLastOrderAsync({ ...params, currentWallet: owner.wallet }), readBlockTime(owner)]),
  );
  const { order } = lastOrder;
  const fault = order ? findFault(order, params, blockTime) : undefined;
  // The trading screen must not take over what the user never asked for: the next press would confirm it.
  if (!fault) params.handleRateAndOrderUpdate(null, lastOrder);
  refuse(findRefusal(lastOrder) ?? fault);
  return { order, now: blockTime ?? getTimestamp() };
}

type AllowanceArea = NonNullable<QuandrelSignFlowParams['allowanceArea']>;
type Costs = Pick<Offer, 'fees' | 'approveFees' | 'needApprove' | 'lacksEther'>;

async function findCosts(
  order: QuotedOrder,
  allowanceArea: AllowanceArea,
  { makerToken, sendOrderMode }: QuandrelSignFlowParams,
  { wallet, network }: Owner,
  whileOpen: WhileOpen,
): Promise<Costs> {
  const amount = fromDecimalToUnit(order.takerAssetAmount, makerToken.decimal);
  const { needApprove, refuel, isOldOneInTheWay } = await whileOpen(
    allowanceArea.getRefuelAndNeedApproveAsync({ isTorvi: false, amount }),
  );
  if (isOldOneInTheWay) throw new Refusal('close_old_allowance_first');
  const isRelayed = sendOrderMode === SendOrderModes.SendOrderByRelayer;
  const { fees, approveFees } = readFees(wallet.address, makerToken);
  const isPaying = needApprove || !isRelayed;
  if (isPaying && (await isPriceAbsurd({ network, fields: fees }))) throw new Refusal('excessive_feeData');
  return { needApprove, lacksEther: isRelayed && needApprove && refuel, fees, approveFees };
}

/** Everything of the order that can be known before the user signs it. */
async function makeOffer(
  order: QuotedOrder,
  params: QuandrelSignFlowParams,
  { wallet, network }: Owner,
  costs: Costs,
): Promise<Offer> {
  const [makerToken, takerToken] = await Promise.all(
    [params.makerToken, params.takerToken].map((token) => nameToken(token, order, { wallet, network })),
  );
  if (!makerToken || !takerToken) throw new Refusal('token_not_match');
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
 * The firm order for the typed amounts; nothing where the user doesn't want it after all, or has closed the sheet.
 * Fails with the key of why there is none.
 */
export async function askForOrder(
  params: QuandrelSignFlowParams,
  owner: Owner,
  isClosed: () => boolean,
): Promise<Offer | undefined> {
  const { allowanceArea } = params;
  if (!allowanceArea) throw new Refusal('page_not_inited');
  const closed = new Error('user_canceled');
  const whileOpen: WhileOpen = async (answer) => {
    const known = await answer;
    if (isClosed()) throw closed;
    return known;
  };
  try {
    params.setInLastOrderProcessingFn(true);
    const { order, now } = await chooseOrder(params, owner, whileOpen);
    if (!order) return undefined;
    const costs = await findCosts(order, allowanceArea, params, owner, whileOpen);
    const signed = toSignedOrder(order, params.slippage);
    const isHeld = await whileOpen(isHeldAlready(owner.wallet.address, signed, now));
    if (isHeld && !(await askToTradeAgain())) return undefined;
    return await whileOpen(makeOffer(order, params, owner, costs));
  } catch (error) {
    const isExpected = error === closed || error instanceof Refusal;
    if (!isExpected) captureQuandrelException(error);
    if (isClosed()) return undefined;
    throw error instanceof Refusal ? error : new Refusal('quandrel_network_request_failed');
  }
}
