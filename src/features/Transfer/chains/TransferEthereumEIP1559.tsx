import { TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import { calcEthereumEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { type TransferFormProps, useFillTotal, useTransferForm } from '@/features/Transfer/useTransferForm';
import { EIP1559FeeRow } from './EIP1559FeeRow';
import {
  AdvancedLink,
  checkGas,
  findBalanceProblem,
  findEthereumProblem,
  useQuestions,
} from './ethereumForm';
import { getSpeed, showSignFlow } from './ethereumRequest';
import { GasStationTip } from './GasStationTip';
import { useEIP1559Fee } from './useEIP1559Fee';
import { useGas } from './useGas';

/** Sends the coin or a token of an EVM network with priority fees. */
export function TransferEthereumEIP1559({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { now } = form;
  const gas = useGas(form);
  const fee = useEIP1559Fee(form, gas);
  const { warning, ask } = useQuestions(form);

  const { onFill, refill } = useFillTotal(form, () =>
    calcEthereumEstimateTotal(form.getToken(), fee.getGas(), fee.getRates().maxFeePerGas),
  );

  const prepare = async () => {
    const isFeeKnown = fee.hasCustomGas() && !now().fillTotalMode;
    const getQuestions = () => [!fee.hasCustomGas() && gas.refresh(), fee.load()];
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
      ask,
      prepare,
      sign,
    });

  return (
    <TransferLayout
      form={form}
      onFill={onFill}
      onNext={handleShowConfirm}
      fee={<EIP1559FeeRow form={form} fee={fee} />}
    >
      <GasStationTip form={form} gas={fee.gas} maxFeePerGas={fee.maxFeePerGas} />
      <AdvancedLink form={form} />
      {warning}
    </TransferLayout>
  );
}
