import { useRef } from 'react';
import { isFilecoinAddress } from '@/base/addresses/addresses';
import { fromDecimalToUnit, fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { BigNumber, toBN } from '@/base/math';
import { getGasLimit, getNonce } from '@/chains/filecoin/client';
import {
  calcFee,
  calcFeeCap,
  FilecoinUnit,
  GASLIMIT_ADDR_AMOUNT_DOES_NOT_ENOUGH,
  GASLIMIT_NOT_FOUND_ACTOR_FALLBACK,
} from '@/chains/filecoin/fees';
import { NonTransferable } from '@/features/Transfer/FormNotice';
import type { FeePreviewHandle, FilecoinFeeOptions } from '@/features/Transfer/fee/types';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { validAmountDecimals } from '@/features/Transfer/transferRules';
import { transferScreen } from '@/features/Transfer/transferScreen';
import { useLatestState } from '@/features/Transfer/useLatestState';
import { type TransferFormProps, useTransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { askDoublePayment, type PaymentRequest, useStoredFeeGears, voidPrepared } from './chainForm';
import { FeePreviewFilecoin } from './FeePreviewFilecoin';

const DEFAULT_GAS_LIMIT = 2_200_000;

/** Sends FIL. */
function FilecoinForm({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { wallet, token, network, now, handleSignComplete } = form;
  const { decimal, symbol } = token;
  const feeGears = useStoredFeeGears(form);
  const preview = useRef<FeePreviewHandle<FilecoinFeeOptions>>(null);

  /** What the node has estimated, for which payment; a negative limit tells why it couldn't. */
  const gas = useLatestState(() => ({ limit: DEFAULT_GAS_LIMIT, payment: '' }));
  const getPayment = () => `${now().to} ${now().amount}`;
  const getLimit = () => (gas.now().payment === getPayment() ? gas.now().limit : DEFAULT_GAS_LIMIT);

  const getFee = () => {
    const { gasFeeRate = 0, currentGasPrice = 0 } = preview.current?.feeOptions() ?? {};
    const feeRate = FilecoinUnit.FIL(gasFeeRate).toAttoFIL();
    return { feeRate, baseFee: toBN(currentGasPrice), fee: calcFee(feeRate, getLimit()) };
  };

  const findProblem = (): string | undefined => {
    const { to, amount } = now();
    if (!isFilecoinAddress(to)) return t('invalid_address');
    if (!validAmountDecimals(amount, decimal)) {
      return t('amount_decimals_cannot_more_than_$max', { max: decimal });
    }
    if (!is.numberLike(amount) || toBN(amount).lt(0)) return t('invalid_amount');
    if (!getFee().feeRate.gt(0)) return t('please_input_valid_fee');
    const balance = fromDecimalToUnit(form.getToken().balance ?? 0, decimal);
    if (balance.lt(toBN(amount).plus(getFee().fee))) return t('insufficient_funds');
    switch (getLimit()) {
      case GASLIMIT_NOT_FOUND_ACTOR_FALLBACK:
        return t('$symbol_insufficient_balance', { symbol: 'FIL' });
      case GASLIMIT_ADDR_AMOUNT_DOES_NOT_ENOUGH:
        return t('amount_less_than_minimum');
      default:
        return undefined;
    }
  };

  const request = useRef<PaymentRequest>(undefined);
  const prepare = async () => {
    const { to, amount } = now();
    const payment = getPayment();
    const from = wallet.address;
    const value = fromUnitToDecimal(amount, decimal).toFixed();
    const [nonce, estimate] = await Promise.all([
      getNonce(from),
      getGasLimit({ to, from, value }).catch(() => undefined),
    ]);
    if (estimate !== undefined) gas.change({ limit: estimate, payment });
    const problem = findProblem();
    if (problem) return form.refuse(problem);

    const { feeRate, baseFee, fee } = getFee();
    const gasLimit = getLimit();
    const available = toBN(form.getToken().balance ?? 0).minus(value);
    request.current = {
      signParams: {
        chainType: 'FILECOIN',
        nonce,
        from,
        to,
        value,
        // The base fee can come from later levels than the rate.
        gasPremium: BigNumber.max(feeRate.minus(baseFee), 0).toFixed(),
        gasLimit,
        gasFeeCap: calcFeeCap({ price: feeRate, baseFee, gasLimit, available }).toFixed(),
        amount: toBN(amount).toFixed(),
        fee: fee.toFixed(),
        baseFee: baseFee.toFixed(),
      },
      previewParams: { from, fee: fee.toFixed(), decimal, symbol, contractAddress: token.address },
    };
    return true;
  };

  const sign = async () => {
    if (!request.current) return;
    const { signParams, previewParams } = request.current;
    await signFlowService.filecoinSignTransaction(signParams, previewParams, {
      previewType: 'PreviewTransfer',
      onSignComplete: handleSignComplete,
    });
  };

  return (
    <TransferLayout
      form={form}
      hideMemo
      disableFillTotal
      onFill={() => {}}
      onNext={() =>
        form.next({
          loadFee: preview.current?.load,
          findProblem,
          ask: () => askDoublePayment(form),
          prepare,
          sign,
        })
      }
      fee={
        <FeePreviewFilecoin
          ref={preview}
          gas={getLimit() > 0 ? getLimit() : DEFAULT_GAS_LIMIT}
          feeGears={feeGears}
          selectedAssetToken={token}
          chainId={network.chainId}
          onChangeFee={(choice) => voidPrepared(form, choice)}
        />
      }
    >
      <NonTransferable visible={token.transferable === false} chain="Filecoin" />
    </TransferLayout>
  );
}

export const TransferFilecoin = transferScreen('TransferFilecoin', FilecoinForm);
