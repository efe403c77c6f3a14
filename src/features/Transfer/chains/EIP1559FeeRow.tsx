import { useSelector } from 'react-redux';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { FeePreviewEIP1559 } from '@/features/Transfer/fee/FeePreviewEIP1559';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { tt } from '@/i18n/translate';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import { getSpeed } from './ethereumRequest';
import type { useEIP1559Fee } from './useEIP1559Fee';

interface Props {
  form: TransferForm;
  fee: ReturnType<typeof useEIP1559Fee>;
}

/** The fee of a transfer on a network with priority fees, and the way to change it. */
export function EIP1559FeeRow({ form, fee }: Props) {
  const fiatSymbol = useSelector(selectCurrencyWithUnit).symbol;
  const { feeGears } = fee;
  return (
    <FeePreviewEIP1559
      isLoading={!feeGears?.baseFeePerGas}
      gas={fee.gas}
      baseFeePerGas={feeGears?.baseFeePerGas}
      maxFeePerGas={fee.maxFeePerGas}
      maxPriorityFeePerGas={fee.maxPriorityFeePerGas}
      feeToken={form.mainToken ?? DEFAULT_TOKEN_LIST.ETHEREUM}
      fiatSymbol={fiatSymbol}
      speed={tt(getSpeed(feeGears, fee.gearIndex).toLowerCase())}
      paused={!form.isFocused}
      onPress={fee.toFeeSetting}
      onRefresh={fee.refresh}
    />
  );
}
