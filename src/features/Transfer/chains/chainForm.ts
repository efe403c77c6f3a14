import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { isBeyondLevels, MOST_SATOSHIS } from '@/chains/fees/feeLimit';
import type { FeeChoice, FeePreviewHandle, FeeRateOptions } from '@/features/Transfer/fee/types';
import { handleDoublePayment, logSignFlow, validAmountDecimals } from '@/features/Transfer/transferRules';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { RootState } from '@/store/state';
import type { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';

export const useStoredFeeGears = ({ wallet, network }: TransferForm) =>
  useSelector((state: RootState) => selectFeeGearsByChain(state, wallet.chainType, network.chainId));

/** What Next prepares with a fee that the user then changes is void; levels that only arrive leave it be. */
export const voidPrepared = ({ edit }: TransferForm, { feeGears }: FeeChoice): void => {
  if (!feeGears) edit({});
};

export interface FeeRate {
  feePrice: string;
  speed: string | null;
}

/** The fee row of chains that charge by size; `refill` adapts the form to another fee. */
export function useFeeRate(form: TransferForm) {
  const { token, network } = form;
  const preview = useRef<FeePreviewHandle<FeeRateOptions>>(null);
  const feeGears = useStoredFeeGears(form);
  const getFee = (): FeeRate => {
    const { currentFeePrice = 0, speed = null } = preview.current?.feeOptions() ?? {};
    return { feePrice: toBN(currentFeePrice).toFixed(), speed };
  };
  return {
    getFee,
    loadFee: async () => preview.current?.load(),
    getPreviewProps: (onChangeFee: () => void) => ({
      ref: preview,
      feeGears,
      selectedAssetToken: token,
      chainId: network.chainId,
      onChangeFee: (choice: FeeChoice) => {
        voidPrepared(form, choice);
        onChangeFee();
      },
    }),
  };
}

/** In the token's smallest unit. */
export const getAmount = ({ now, token }: TransferForm): BigNumber =>
  fromUnitToDecimal(now().amount, token.decimal);

export function findAmountProblem(form: TransferForm, least = 1): string | undefined {
  const { amount } = form.now();
  const { decimal } = form.token;
  if (!validAmountDecimals(amount, decimal)) {
    return t('amount_decimals_cannot_more_than_$max', { max: decimal });
  }
  return is.numberLike(amount) && getAmount(form).gte(least) ? undefined : t('invalid_amount');
}

export const findRateProblem = ({ feePrice }: FeeRate): string | undefined => {
  const rate = toBN(feePrice);
  return rate.isInteger() && rate.gt(0) ? undefined : t('please_input_valid_fee');
};

/** What nodes ask at least, for the rate as the chain counts it; `shown` is the same for people. */
export const findLowRateProblem = (rate: Numeric, { least, shown }: { least: number; shown: string }) =>
  toBN(rate).lt(least) ? t('invalid_fee_price_lt_$min', { min: shown }) : undefined;

/** Far above the busiest times: whoever names more, a level or the user, it isn't meant. */
export const findHighRateProblem = (rate: Numeric, most: number): string | undefined =>
  toBN(rate).gt(most) ? t('excessive_feeData') : undefined;

/** A typed rate of a coin of the Bitcoin family that is far beyond all known levels is a slip. */
export function findExcessProblem(
  { wallet, network }: TransferForm,
  { feePrice, speed }: FeeRate,
): string | undefined {
  return speed === 'CUSTOM' && isBeyondLevels(wallet.chainType, network.chainId, feePrice)
    ? t('excessive_feeData')
    : findHighRateProblem(feePrice, MOST_SATOSHIS);
}

export function findBalanceProblem(form: TransferForm, symbol: string): string | undefined {
  const { balance } = form.getToken();
  return getAmount(form).gt(toBN(balance ?? 0)) ? t('$symbol_insufficient_balance', { symbol }) : undefined;
}

export const askDoublePayment = ({ wallet, token, now }: TransferForm) =>
  handleDoublePayment({ selectedWallet: wallet, selectedAssetToken: token, ...now() });

/** What the signing sheet shows of the form, beside what is signed. */
export function getPreviewParams(
  { wallet, token, now }: TransferForm,
  { feePrice, speed }: FeeRate,
  feeSize: number,
): PreviewParams {
  const { address: contractAddress, decimal, symbol } = token;
  const { memo } = now();
  return {
    from: wallet.address,
    contractAddress,
    decimal,
    symbol,
    memo,
    feeSize: String(feeSize),
    feePrice,
    speed,
  };
}

/** What Next has made of the form: nothing that changes afterwards gets into it. */
export interface PaymentRequest {
  signParams: TransactionParams;
  previewParams: PreviewParams;
}

export async function showSignFlow(
  { handleSignComplete }: TransferForm,
  sign: typeof signFlowService.bitcoinSignTransaction,
  request: PaymentRequest | undefined,
): Promise<void> {
  if (!request) return;
  logSignFlow(request);
  await sign(request.signParams, request.previewParams, {
    previewType: 'PreviewTransfer',
    onSignComplete: handleSignComplete,
  });
}
