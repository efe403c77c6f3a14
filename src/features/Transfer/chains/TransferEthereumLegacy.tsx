import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { isArbitrum } from '@/base/caip2';
import { toBN } from '@/base/math';
import { FeePreviewEthereum } from '@/features/Transfer/fee/gearPreviews';
import type { FeePreviewHandle, GasPriceOptions } from '@/features/Transfer/fee/types';
import { calcEthereumEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { type TransferFormProps, useFillTotal, useTransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { RootState } from '@/store/state';
import {
  AdvancedLink,
  checkGas,
  findBalanceProblem,
  findEthereumProblem,
  useQuestions,
} from './ethereumForm';
import { showSignFlow } from './ethereumRequest';
import { useGas } from './useGas';

/** Sends the coin or a token of an EVM network with one gas price. */
export function TransferEthereumLegacy({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { token, network, wallet, now } = form;
  const gas = useGas(form);
  const { warning, ask } = useQuestions(form);
  const feeGears = useSelector((state: RootState) =>
    selectFeeGearsByChain(state, wallet.chainType, network.chainId),
  );

  const preview = useRef<FeePreviewHandle<GasPriceOptions>>(null);
  const getFee = () => {
    const fee = preview.current?.feeOptions();
    return {
      // The preview hears of a new estimate with the next rendering.
      gas: !fee || fee.followsEstimate ? gas.getEstimate().limit : fee.currentGas.toFixed(),
      gasPrice: toBN(fee?.currentGasPrice ?? 0).toFixed(),
      speed: fee?.speed,
    };
  };

  const { onFill, refill } = useFillTotal(form, () => {
    const fee = getFee();
    return calcEthereumEstimateTotal(form.getToken(), fee.gas, fee.gasPrice);
  });

  const findProblem = () =>
    findEthereumProblem(form) ??
    findBalanceProblem(form) ??
    (Number(getFee().gasPrice) > 0 ? undefined : t('invalid_gasPrice'));

  const prepare = async () => {
    const hasOwnGas = preview.current?.feeOptions().followsEstimate === false;
    const getQuestions = () => [!hasOwnGas && gas.refresh(), preview.current?.refresh()];
    return (hasOwnGas && !now().fillTotalMode) || checkGas(form, { refill, getQuestions });
  };

  const sign = () => {
    const { speed, gasPrice, gas: limit } = getFee();
    return showSignFlow(form, { signParams: { gas: limit, gasPrice }, previewParams: { speed } });
  };

  return (
    <TransferLayout
      form={form}
      disableFillTotal={token.isMain && isArbitrum(network.caip2)}
      onFill={onFill}
      onNext={() => form.next({ loadFee: preview.current?.load, findProblem, ask, prepare, sign })}
      fee={
        <FeePreviewEthereum
          ref={preview}
          gas={gas.estimateGas}
          selectedAssetToken={token}
          chainId={network.chainId}
          feeGears={feeGears}
          onChangeFee={refill}
        />
      }
    >
      <AdvancedLink form={form} />
      {warning}
    </TransferLayout>
  );
}
