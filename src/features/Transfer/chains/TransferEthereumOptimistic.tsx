import { useSelector } from 'react-redux';
import { isToken } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { FeePreviewOptimistic } from '@/features/Transfer/fee/FeePreviewOptimistic';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { type TransferFormProps, useTransferForm } from '@/features/Transfer/useTransferForm';
import { useTransferWarning } from '@/features/Transfer/useTransferWarning';
import { t } from '@/i18n/translate';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import { AdvancedLink, checkGas, findBalanceProblem, findEthereumProblem } from './ethereumForm';
import { getSpeed, showSignFlow } from './ethereumRequest';
import { useGas } from './useGas';
import { useLayer2Fee } from './useLayer2Fee';

const ignore = () => {};

/** Sends the coin or a token of a layer-2 network, whose fee also pays for layer 1. */
export function TransferEthereumOptimistic({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { mainToken, now, getToken } = form;
  const gas = useGas(form);
  const layer2 = useLayer2Fee(form, gas);
  const { warning, checkWarningOnFirstTransaction } = useTransferWarning();
  const fiatSymbol = useSelector(selectCurrencyWithUnit).symbol;

  const findFeeProblem = () => {
    const { address, balance, decimal, symbol } = getToken();
    if (isToken(address)) return undefined;
    const total = fromUnitToDecimal(now().amount, decimal).plus(layer2.getFee().fee);
    return total.lte(toBN(balance ?? 0)) ? undefined : t('$symbol_insufficient_balance', { symbol });
  };

  const prepare = async () => {
    if (!(await checkGas(form, { refill: ignore, getQuestions: () => [layer2.refresh()] }))) return false;
    const problem = findFeeProblem();
    if (problem) form.refuse(problem);
    return !problem;
  };

  const sign = () => {
    const { gas: limit, gasPrice, gearIndex, fee } = layer2.getFee();
    return showSignFlow(form, {
      signParams: { gas: limit, gasPrice },
      previewParams: { speed: getSpeed(layer2.feeGears, gearIndex), gearIndex, fee },
    });
  };

  const { fee, l1Fee } = layer2.getFee();
  return (
    <TransferLayout
      form={form}
      disableFillTotal
      ignoresTokenRisk
      onFill={ignore}
      onNext={() =>
        form.next({
          findProblem: () => findEthereumProblem(form) ?? findBalanceProblem(form) ?? findFeeProblem(),
          ask: checkWarningOnFirstTransaction,
          prepare,
          sign,
        })
      }
      fee={
        <FeePreviewOptimistic
          isLoading={!layer2.feeGears}
          fee={fee}
          l1Fee={l1Fee}
          l2Fee={toBN(fee).minus(l1Fee)}
          feeToken={mainToken ?? DEFAULT_TOKEN_LIST.ETHEREUM}
          fiatSymbol={fiatSymbol}
        />
      }
    >
      <AdvancedLink form={form} />
      {warning}
    </TransferLayout>
  );
}
