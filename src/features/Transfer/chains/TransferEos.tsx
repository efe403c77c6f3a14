import { toBN } from '@/base/math';
import { eosService } from '@/chains/eos/accounts';
import { isValidEosAmount } from '@/chains/eos/amounts';
import { matchCommonSendMsg } from '@/chains/failures/sendErrors';
import { FormNotice } from '@/features/Transfer/FormNotice';
import { calcEosEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { logSignFlow } from '@/features/Transfer/transferRules';
import { transferScreen } from '@/features/Transfer/transferScreen';
import {
  type TransferForm,
  type TransferFormProps,
  useFillTotal,
  useTransferForm,
} from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { handleTransaction } from '@/wallet/eos/transactions';
import { askDoublePayment } from './chainForm';

const DEFAULT_PRECISION = 4;
const getPrecision = ({ token }: TransferForm) => token.precision ?? DEFAULT_PRECISION;

function findProblem(form: TransferForm): string | undefined {
  if (form.now().to === form.wallet.address) return t('duplicate_address');
  if (toBN(form.now().amount).isZero()) return t('invalid_amount');
  try {
    isValidEosAmount(form.now().amount, getPrecision(form));
    return undefined;
  } catch (error) {
    return (error as Error).message;
  }
}

/** Whether the receiver has an account; rejects when no node could say. */
async function checkReceiver({ now, refuse }: TransferForm): Promise<boolean> {
  try {
    await eosService.getAccount(now().to);
    return true;
  } catch (error) {
    if (matchCommonSendMsg(error)) throw error;
    refuse(`${t('receiver')}: ${t('account_name_is_not_exist')}`);
    return false;
  }
}

/** One transfer by the contract of the token, with all the digits that it counts. */
function getTransactionParams(form: TransferForm) {
  const { wallet, token, network, now } = form;
  const { to, memo } = now();
  const from = wallet.address;
  const amount = toBN(now().amount).toFixed(getPrecision(form));
  const data = { from, to, quantity: `${amount} ${token.symbol}`, memo };
  return {
    payinfo: { from, to, amount, memo, contractAddress: token.address, chainId: network.chainId },
    actions: [{ name: 'transfer', account: eosService.addressToAccount(token.address), data }],
  };
}

/** Sends EOS or a token of an EOS account, which pays with the resources that it holds. */
function EosForm({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { wallet, token, network, now, handleSignComplete } = form;
  const { onFill, refill } = useFillTotal(form, () => calcEosEstimateTotal(form.getToken()));

  const prepare = async () => {
    if (now().fillTotalMode) {
      await form.refreshBalances();
      refill();
    }
    return checkReceiver(form);
  };

  const open = async () => {
    const request = getTransactionParams(form);
    const options = { onSignComplete: handleSignComplete, isWanted: form.page.isOpen };
    await handleTransaction(request, options, network.chainId);
    logSignFlow({ signParams: wallet, previewParams: token });
  };

  const onNext = () =>
    form.next({
      findProblem: () => findProblem(form),
      ask: () => askDoublePayment(form),
      prepare,
      open,
    });

  return (
    <TransferLayout
      form={form}
      fee={<FormNotice text={t('memo_required_for_exchange')} />}
      onFill={onFill}
      onNext={onNext}
    />
  );
}

export const TransferEos = transferScreen('TransferEos', EosForm);
