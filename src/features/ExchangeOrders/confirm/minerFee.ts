import { ADDRESS_ETH } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type BigNumber, toBN } from '@/base/math';
import {
  calcGasFee,
  getEstimatedGasLimitPerProtocol,
  getTokenValue,
} from '@/features/Exchange/rules/gasLimits';
import { calculateMinerFee } from '@/features/Exchange/rules/orderMath';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { Offer } from './askForOrder';
import type { QuandrelSignFlowParams } from './types';

export interface MinerFee {
  /** In ether; the values are in the user's currency. */
  gasFee?: number;
  gasFeeValue?: number;
  tradeValue?: number;
}

const ETHER_DECIMALS = 18;

/** Whether the miner takes more than half of what the user sells. */
export const isMinerFeeTooHigh = ({ gasFeeValue, tradeValue }: MinerFee): boolean =>
  gasFeeValue !== undefined && toBN(tradeValue).div(2).isLessThan(gasFeeValue);

/** What the wallet pays to send the trade itself, in ether; NaN while no price is known. */
export const getGasFee = ({ order, needApprove, fees }: Offer, { gasLimits }: QuandrelSignFlowParams) =>
  calcGasFee({
    ...fees,
    gasLimit: getEstimatedGasLimitPerProtocol({ gasLimits, protocol: order.protocol }),
    needApprove,
  });

/** What the wallet pays for an approval, in ether; NaN while no price is known. */
export const getApproveFee = ({ approveFees: { gas, gasPrice } }: Offer): BigNumber =>
  fromDecimalToUnit(calculateMinerFee(gas, { gasPrice }), ETHER_DECIMALS);

/** Tells the fee at once, and again with its value when the prices have come. */
export async function readMinerFee(
  offer: Offer,
  params: QuandrelSignFlowParams,
  onChange: (fee: MinerFee) => void,
): Promise<void> {
  const { makerToken, takerToken, makerTokenAmountUnit, takerTokenAmountUnit } = params;
  const gasFee = await getGasFee(offer, params);
  if (Number.isNaN(gasFee)) return;
  onChange({ gasFee });
  const [gasFeeValue, tradeValue] = await Promise.all([
    getTokenValue(ADDRESS_ETH, gasFee),
    getTokenValue(makerToken.contractAddress, makerTokenAmountUnit),
  ]);
  const fee = { gasFee, gasFeeValue, tradeValue };
  onChange(fee);
  track('quandrel_iex_instanttrade$prevalidate', {
    message: '',
    maker_token_symbol: makerToken.symbol,
    taker_token_symbol: takerToken.symbol,
    maker_token_amount: Number(makerTokenAmountUnit),
    taker_token_amount: Number(takerTokenAmountUnit),
    keyword: isMinerFeeTooHigh(fee) ? t('gas_fee_too_high_warning') : '',
    gasFee,
  });
}
