import { useSelector } from 'react-redux';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import { FeePreviewEIP1559 } from '@/features/Transfer/fee/FeePreviewEIP1559';
import { calcEthereumEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { type TransferFormProps, useFillTotal, useTransferForm } from '@/features/Transfer/useTransferForm';
import { useTransferWarning } from '@/features/Transfer/useTransferWarning';
import { t } from '@/i18n/translate';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import { AdvancedLink, checkGas, findBalanceProblem, findEthereumProblem } from './ethereumForm';
import { getSpeed, showSignFlow } from './ethereumRequest';
import { GasStationTip } from './GasStationTip';
import { useEIP1559Fee } from './useEIP1559Fee';
import { useGas } from './useGas';

/** Sends the coin or a token of an EVM network with priority fees. */
export function TransferEthereumEIP1559({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { token, mainToken, now } = form;
  const gas = useGas(form);
  const fee = useEIP1559Fee(form, gas);
  const { warning, checkWarningOnFirstTransaction } = useTransferWarning();
  const fiatSymbol = useSelector(selectCurrencyWithUnit).symbol;

  const { onFill, refill } = useFillTotal(form, () => {
    if (token.isMain) fee.fix();
    return calcEthereumEstimateTotal(form.getToken(), fee.getGas(), fee.getRates().maxFeePerGas);
  });

  const prepare = async () => {
    const isFeeKnown = fee.hasCustomGas() && !now().fillTotalMode;
    const getQuestions = () => [
      !fee.hasCustomGas() && gas.refresh(),
      !fee.getRates().maxFeePerGas && fee.load(),
    ];
    return isFeeKnown || checkGas(form, { refill, getQuestions });
  };

  const sign = () => {
    const { gearIndex, ...rates } = fee.getRates();
    return showSignFlow(form, {
      signParams: { type: TX_ENVELOPE_TYPES.EIP1559, gas: fee.getGas(), ...rates },
      previewParams: { speed: getSpeed(fee.feeGears, gearIndex), gearIndex, rawAddress: now().address },
    });
  };

  const handleShowConfirm = () =>
    form.next({
      findProblem: () => findEthereumProblem(form) ?? findBalanceProblem(form),
      ask: checkWarningOnFirstTransaction,
      prepare,
      sign,
    });

  return (
    <TransferLayout
      form={form}
      onFill={onFill}
      onNext={handleShowConfirm}
      fee={
        <FeePreviewEIP1559
          isLoading={!fee.feeGears?.baseFeePerGas}
          gas={fee.gas}
          baseFeePerGas={fee.feeGears?.baseFeePerGas}
          maxFeePerGas={fee.maxFeePerGas}
          maxPriorityFeePerGas={fee.maxPriorityFeePerGas}
          feeToken={mainToken ?? DEFAULT_TOKEN_LIST.ETHEREUM}
          fiatSymbol={fiatSymbol}
          speed={t(getSpeed(fee.feeGears, fee.gearIndex).toLowerCase())}
          paused={!form.isFocused}
          onPress={fee.toFeeSetting}
          onRefresh={fee.refresh}
        />
      }
    >
      <GasStationTip form={form} gas={fee.gas} maxFeePerGas={fee.maxFeePerGas} />
      <AdvancedLink form={form} />
      {warning}
    </TransferLayout>
  );
}
