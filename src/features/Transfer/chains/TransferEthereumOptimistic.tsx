import { useSelector } from 'react-redux';
import { isToken } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { FeePreviewOptimistic } from '@/features/Transfer/fee/FeePreviewOptimistic';
import { calcEthereumEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { type TransferFormProps, useFillTotal, useTransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import {
  AdvancedLink,
  checkGas,
  findBalanceProblem,
  findEthereumProblem,
  useQuestions,
} from './ethereumForm';
import { getSpeed, showSignFlow } from './ethereumRequest';
import { useGas } from './useGas';
import { useLayer2Fee } from './useLayer2Fee';

/** Sends the coin or a token of a layer-2 network, whose fee also pays for layer 1. */
export function TransferEthereumOptimistic({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { token, mainToken, now, getToken, getMainToken } = form;
  const gas = useGas(form);
  const layer2 = useLayer2Fee(form, gas);
  const { warning, ask } = useQuestions(form);
  const fiatSymbol = useSelector(selectCurrencyWithUnit).symbol;

  const findFeeProblem = () => {
    const { address, balance, decimal, symbol } = getToken();
    const { fee } = layer2.getFee();
    if (isToken(address)) {
      const coin = getMainToken();
      const isCovered = !coin || toBN(fee).lte(toBN(coin.balance ?? 0));
      return isCovered ? undefined : t('$symbol_insufficient_miner_fee', { symbol: coin.symbol });
    }
    const total = fromUnitToDecimal(now().amount, decimal).plus(fee);
    return total.lte(toBN(balance ?? 0)) ? undefined : t('$symbol_insufficient_balance', { symbol });
  };

  // What a payment of the coin costs isn't known for certain before it is published.
  const { onFill, refill } = useFillTotal(form, () => calcEthereumEstimateTotal(getToken(), 0, 0));

  const prepare = async () => {
    if (!(await checkGas(form, { refill, getQuestions: () => [layer2.refresh()] }))) return false;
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
      disableFillTotal={token.isMain}
      ignoresTokenRisk
      onFill={onFill}
      onNext={() =>
        form.next({
          findProblem: () => findEthereumProblem(form) ?? findBalanceProblem(form) ?? findFeeProblem(),
          ask,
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
