import { ADDRESS_ETH } from '@/base/constants';
import { BigNumber, type Numeric, RoundingMode, toBN } from '@/base/math';
import { genAssetTokenId } from '@/store/models/ids';
import type { Amount, FeeGears, NetworkRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';

/** The provider of levels that were made from what a node says. */
export const NODE = 'Node';

const BASE_FEE_TIMES = 2;
const PRICE_TIMES = 1.1;

/** The base fee may double until the payment is mined; only what the block asks is charged. */
export const getHighestFee = (baseFee: BigNumber, priorityFee: BigNumber): BigNumber =>
  baseFee.times(BASE_FEE_TIMES).plus(priorityFee);

/** A single gas price is charged in full, so that it gets a small reserve alone. */
export const addReserve = (price: BigNumber): BigNumber =>
  price.times(PRICE_TIMES).integerValue(RoundingMode.ROUND_CEIL);

/** What to pay for a unit of gas where all of the price is going to be charged. */
export const getFullPrice = (feeGears: FeeGears | undefined, gearIndex: number): Amount | undefined => {
  const gear = feeGears?.gears[gearIndex];
  return feeGears?.provider === NODE ? gear?.gasPrice : gear?.maxFeePerGas;
};

interface Payment {
  chainId: NetworkRecord['chainId'];
  from: string;
  /** In wei. */
  value: Numeric;
  gas: Numeric;
}

/** In wei for a unit of gas: the most that the sender's coins pay for. */
function getAffordablePrice({ chainId, from, value, gas }: Payment): BigNumber {
  const id = genAssetTokenId({
    chainType: 'ETHEREUM',
    chainId,
    walletAddress: from,
    tokenAddress: ADDRESS_ETH,
  });
  const rest = toBN(selectAssetTokenById(id)?.balance ?? 0).minus(toBN(value));
  return toBN(gas).gt(0) ? rest.div(toBN(gas)) : new BigNumber(0);
}

/** The price that a node asks, with its reserve as far as the sender's balance covers that. */
export function fitReserve(price: Amount, payment: Payment): string {
  const asked = toBN(price);
  const full = addReserve(asked);
  const affordable = getAffordablePrice(payment).integerValue(RoundingMode.ROUND_FLOOR);
  return (affordable.lt(asked) ? full : BigNumber.min(full, affordable)).toFixed();
}

/** Leaves out the reserve for a rising base fee where the sender's balance doesn't cover that. */
export function fitToBalance<Fees extends { maxFeePerGas?: Amount }>(
  fees: Fees,
  gear: { feeGears: FeeGears | undefined; gearIndex: number },
  payment: Payment,
): Fees {
  const { maxFeePerGas } = fees;
  const price = getFullPrice(gear.feeGears, gear.gearIndex);
  if (!maxFeePerGas || !price || !toBN(price).lt(toBN(maxFeePerGas))) return fees;
  const affordable = getAffordablePrice(payment);
  const isShort = affordable.lt(toBN(maxFeePerGas)) && affordable.gte(toBN(price));
  return isShort ? { ...fees, maxFeePerGas: price } : fees;
}
