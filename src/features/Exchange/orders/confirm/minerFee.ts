import { ADDRESS_ETH } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type BigNumber, toBN } from '@/base/math';
import type { QuotedOrder } from '@/features/Exchange/orders/signing/types';
import {
  DEFAULT_APPROVAL_GAS_LIMIT,
  getEstimatedGasLimitPerProtocol,
  getTokenValue,
} from '@/features/Exchange/rules/gasLimits';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { Facts } from '@/wallet/signer/facts/facts';
import { readFactsOffline } from '@/wallet/signer/facts/readFacts';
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

/** What the trade takes, together with the approval before it. */
export const getGasLimit = (
  { protocol }: QuotedOrder,
  needApprove: boolean,
  { gasLimits }: Pick<QuandrelSignFlowParams, 'gasLimits'>,
): number =>
  Math.ceil(getEstimatedGasLimitPerProtocol({ gasLimits, protocol })) +
  (needApprove ? DEFAULT_APPROVAL_GAS_LIMIT : 0);

/** In ether; NaN while no price is known. */
export const getFee = ({ fee }: Partial<Facts> = {}): BigNumber =>
  fromDecimalToUnit(fee?.amount, ETHER_DECIMALS);

/** What the wallet pays to send the trade itself, in ether; NaN while no price is known. */
export const getGasFee = ({ seals: { trade } }: Offer): number =>
  getFee(trade && readFactsOffline(trade)).toNumber();

/** Tells the fee at once, and again with its value when the prices have come. */
export async function readMinerFee(
  offer: Offer,
  params: QuandrelSignFlowParams,
  onChange: (fee: MinerFee) => void,
): Promise<void> {
  const { makerToken, takerToken, makerTokenAmountUnit, takerTokenAmountUnit } = params;
  const gasFee = getGasFee(offer);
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
