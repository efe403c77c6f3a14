import { isETHAddress, isToken } from '@/base/addresses/addresses';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { FormLink } from '@/features/Transfer/TransferLayout';
import { handleEstimateGasError, validAmountDecimals } from '@/features/Transfer/transferRules';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { useTransferWarning } from '@/features/Transfer/useTransferWarning';
import { t } from '@/i18n/translate';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { askDoublePayment } from './chainForm';

/** What the user has to know before a payment can be signed. */
export const useQuestions = (form: TransferForm) => {
  const { warning, checkWarningOnFirstTransaction } = useTransferWarning();
  return {
    warning,
    ask: async () => (await checkWarningOnFirstTransaction()) && askDoublePayment(form),
  };
};

/** The checks that the forms of all EVM networks begin with. */
export function findEthereumProblem({ now, token }: TransferForm): string | undefined {
  const { amount, to, data } = now();
  const { decimal, address } = token;
  if (!validAmountDecimals(amount, decimal)) {
    return t('amount_decimals_cannot_more_than_$max', { max: decimal });
  }
  if (!isETHAddress(to)) return t('invalid_address');
  if (!is.numberLike(amount)) return t('invalid_amount');
  // A call may go without coins.
  const isCall = !isToken(address) && Boolean(data);
  if (!isCall && toBN(amount).isZero()) return t('invalid_amount');
  return undefined;
}

export function findBalanceProblem({ now, getToken }: TransferForm): string | undefined {
  const { balance, decimal, symbol } = getToken();
  const isCovered = fromUnitToDecimal(now().amount, decimal).lte(toBN(balance ?? 0));
  return isCovered ? undefined : t('$symbol_insufficient_balance', { symbol });
}

interface LastLook {
  refill: () => void;
  /** What has to be known of gas and fee before the transfer can be signed. */
  getQuestions: () => unknown[];
}

/** Asks the chain once more, behind a loading notice; false when it has refused the transfer. */
export async function checkGas(
  { now, page, refreshBalances }: TransferForm,
  { refill, getQuestions }: LastLook,
): Promise<boolean> {
  try {
    await page.during(t('loading'), async () => {
      // The whole balance has to be known before its transfer can be tried.
      if (now().fillTotalMode) await refreshBalances();
      refill();
      await Promise.all(getQuestions());
    });
    refill();
    return true;
  } catch (error) {
    if (page.isOpen()) handleEstimateGasError(error);
    return false;
  }
}

/** Leads to the call data, which only a transfer of coins can have. */
export function AdvancedLink({ form }: { form: TransferForm }) {
  if (isToken(form.token.address)) return null;
  const passProps = {
    data: form.fields.data,
    onChangeData: (data: string) => form.edit({ data }),
  };
  return (
    <FormLink
      title={t('advanced_mode')}
      onPress={() => NavigationService.navigate({ screen: 'TransferAdvanceSettingEthereum', passProps })}
    />
  );
}
