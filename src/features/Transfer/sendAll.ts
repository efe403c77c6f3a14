import { fromDecimalToUnit } from '@/base/format/numbers';
import { BigNumber, type Numeric, RoundingMode, toBN } from '@/base/math';
import { satoshisToBitcoin } from '@/chains/bitcoin/helpers';
import { atoms, calcFee as calcCosmosFee } from '@/chains/cosmos/format';
import { formatFee as formatNervosFee } from '@/chains/nervos/builder';
import { TezosConstants } from '@/chains/tezos/constants';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';

type Token = Pick<AssetTokenRecord, 'balance' | 'decimal' | 'isMain' | 'precision'>;

const DEFAULT_EOS_PRECISION = 4;

const toUnits = ({ balance, decimal }: Token) => fromDecimalToUnit(balance ?? 0, decimal);

/** The balance without the fee, in whole units; all of it where the fee is higher. */
function subtractFee(token: Token, fee: Numeric): BigNumber {
  const balance = toUnits(token);
  const rest = balance.minus(toBN(fee));
  return rest.gte(0) ? rest : balance;
}

/** The size is that of a transaction which spends the whole balance, the rate in satoshi per byte. */
export const calcBitcoinEstimateTotal = (token: Token, size: Numeric, rate: Numeric): string =>
  subtractFee(token, satoshisToBitcoin(toBN(size).times(toBN(rate)))).toFixed();

/** The rate is in shannon per 1000 bytes. */
export const calcNervosEstimateTotal = (token: Token, size: Numeric, rate: Numeric): string =>
  subtractFee(token, formatNervosFee(rate, size)).toFixed();

/** Tokens pay their fee in the chain's coin. */
export const calcEthereumEstimateTotal = (token: Token, gas: Numeric, feePerGas: Numeric): string => {
  if (!token.isMain) return toUnits(token).toFixed();
  const fee = toBN(gas).times(toBN(feePerGas)).integerValue(RoundingMode.ROUND_UP);
  return subtractFee(token, fromDecimalToUnit(fee, token.decimal)).toFixed();
};

/** The fee is in sun. */
export const calcTronEstimateTotal = (token: Token, fee: number): string =>
  (token.isMain ? subtractFee(token, fromDecimalToUnit(fee, token.decimal)) : toUnits(token)).toFixed();

export const calcEosEstimateTotal = (token: Token): string =>
  toUnits(token).toFixed(token.precision ?? DEFAULT_EOS_PRECISION, RoundingMode.ROUND_DOWN);

export function calcCosmosEstimateTotal(
  token: Token,
  gas: Numeric,
  gasPrice: Numeric,
  { network }: Pick<NetworkRecord, 'network'>,
): string {
  const paysFee = token.isMain || network === 'testnet';
  const total = paysFee ? subtractFee(token, atoms(calcCosmosFee(gas, gasPrice))) : toUnits(token);
  return total.toFixed(token.decimal, RoundingMode.ROUND_DOWN);
}

type SubstrateToken = Token & Pick<AssetTokenRecord, 'freeBalance' | 'reservedBalance'>;

/** Where a part of the account is reserved, the free one alone has to keep the least balance. */
export function calcKusamaEstimateTotal(
  token: SubstrateToken,
  fee: Numeric,
  tip: Numeric,
  leastBalance: Numeric,
): string {
  const { balance = 0, freeBalance = balance, reservedBalance = 0, decimal } = token;
  const kept = toBN(reservedBalance).gt(0) ? toBN(leastBalance) : 0;
  const spendable = BigNumber.min(toBN(balance), toBN(freeBalance).minus(kept));
  const rest = spendable.minus(toBN(fee)).minus(toBN(tip));
  return fromDecimalToUnit(rest.gte(0) ? rest : balance, decimal).toFixed();
}

/** `isBurning`: the receiver is new to the chain, which costs extra. */
export const calcTezosEstimateTotal = (token: Token, fee: Numeric, isBurning: boolean): string =>
  subtractFee(
    token,
    fromDecimalToUnit(fee, token.decimal).plus(isBurning ? TezosConstants.TEZOS_BURN_FEE.XTZ : 0),
  ).toFixed();
