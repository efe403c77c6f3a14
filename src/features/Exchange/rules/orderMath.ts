import { formatNumHelper, fromDecimalToUnit } from '@/base/format/numbers';
import { BigNumber, type Numeric, RoundingMode, toBN } from '@/base/math';
import { hasExchangeMoved, selectExchangeAnswer } from '@/services/exchange/quandrelStore';
import type { GasPrices, MakerOrder } from './types';

/** The exchange's key in records and events of allowances. */
export const QUANDREL_PROTOCOL = 'dex';
export const FEE_RATE_DIVIDEND = 10000;
export const TOKEN_AMOUNT_PRECISION = 8;
/** The newest exchange contracts that the app can trade with. */
export const QUANDREL_CONTRACT_VERSION = '5.2.0';

export const formatQuandrelFee = (fee: Numeric): string => formatNumHelper(TOKEN_AMOUNT_PRECISION)(fee);

export const isAMM = (protocol: string | undefined): boolean => protocol === 'AMMV1' || protocol === 'AMMV2';
export const isPMMV5 = (protocol: string | undefined): boolean => protocol === 'PMMV5';

const takeShare = (amount: Numeric, share: Numeric): BigNumber =>
  toBN(amount).times(toBN(share)).div(FEE_RATE_DIVIDEND);

const receivedBeforeRounding = ({ makerAssetAmount, feeFactor }: MakerOrder): BigNumber =>
  toBN(makerAssetAmount).minus(takeShare(makerAssetAmount, feeFactor));

const toBaseUnits = (amount: BigNumber): string => amount.toFixed(0, RoundingMode.ROUND_HALF_UP);

/** In base units of the bought token. */
export const calcReceivedAmount = (order: MakerOrder): string => toBaseUnits(receivedBeforeRounding(order));

/** The least that the user gets, with the slippage in percent; only pools let the price slip. */
export function calcMinimalReceivedAmount(order: MakerOrder, slippage: Numeric): string {
  if (!isAMM(order.protocol)) return calcReceivedAmount(order);
  const share = new BigNumber(100).minus(toBN(slippage)).div(100);
  return toBaseUnits(receivedBeforeRounding(order).times(share));
}

/** A part of the fee that the exchange doesn't name is none. */
const feeInUnits = (order: MakerOrder, fee: Numeric, decimals: number): string =>
  fromDecimalToUnit(takeShare(order.makerAssetAmount, fee ?? 0), decimals).toFixed();

export const calcFeeInTakerToken = (order: MakerOrder, decimals: number): string =>
  feeInUnits(order, order.feeFactor, decimals);

export const calcMinerFeeInTakerToken = (order: MakerOrder, decimals: number): string =>
  feeInUnits(order, order.feeDetail?.gasFee, decimals);

export const calcStdFeeInTakerToken = (order: MakerOrder, decimals: number): string =>
  feeInUnits(order, order.feeDetail?.stdFee, decimals);

/** Not so for what could not be read: no price must make a transaction look free. */
export const isPositive = (number: Numeric): boolean => toBN(number).isGreaterThan(0);

/** In wei; no number while no price is known. */
export const calculateMinerFee = (gas: Numeric, { gasPrice, maxFeePerGas }: GasPrices): BigNumber => {
  const price = [maxFeePerGas, gasPrice].find(isPositive);
  return toBN(gas).times(toBN(price));
};

const readVersion = (version = ''): number[] => version.split('.').map(Number);

/** Whether the app can trade with the deployed contracts; unknown versions are taken for supported. */
export function verifyContractVersion(): boolean {
  if (hasExchangeMoved()) return false;
  const { version } = selectExchangeAnswer().addressBookV5 ?? {};
  const [major = Number.NaN, minor = Number.NaN] = readVersion(version);
  const [maxMajor = 0, maxMinor = 0] = readVersion(QUANDREL_CONTRACT_VERSION);
  return !(major > maxMajor || (major === maxMajor && minor > maxMinor));
}
