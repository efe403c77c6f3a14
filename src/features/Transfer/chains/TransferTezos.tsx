import { useRef } from 'react';
import { isTezosAddress } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { TezosConstants } from '@/chains/tezos/constants';
import { FormNotice, NonTransferable } from '@/features/Transfer/FormNotice';
import { FeePreviewTezos } from '@/features/Transfer/fee/FeePreviewTezos';
import { calcTezosEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { validAmountDecimals } from '@/features/Transfer/transferRules';
import { transferScreen } from '@/features/Transfer/transferScreen';
import {
  type TransferForm,
  type TransferFormProps,
  useFillTotal,
  useTransferForm,
} from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { askDoublePayment, type PaymentRequest, showSignFlow } from './chainForm';
import { type ForgedOperation, useTezosOperation } from './useTezosOperation';

function getSignFlowParams(
  { wallet, token, network, now }: TransferForm,
  operation: ForgedOperation,
): PaymentRequest {
  const { estimate, ...forged } = operation;
  const { address: contractAddress, decimal, symbol } = token;
  const from = wallet.address;
  const [fee, gasLimit, storageLimit] = [estimate.fee, estimate.gasLimit, estimate.storageLimit].map(String);
  const { to, amount } = now();
  return {
    signParams: {
      chainType: 'TEZOS',
      chainId: network.chainId,
      from,
      to,
      amount: toBN(amount).toFixed(),
      fee,
      gasLimit,
      storageLimit,
      ...forged,
    },
    previewParams: { from, decimal, symbol, contractAddress },
  };
}

/** Sends XTZ. */
function TezosForm({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { token, now } = form;
  const operation = useTezosOperation(form);
  const { burn, fee, isEstimating, hasDelegate } = operation;
  const { onFill, refill } = useFillTotal(form, () =>
    calcTezosEstimateTotal(form.getToken(), operation.getFee(), operation.getBurn() === true),
  );

  const findProblem = () => {
    const { to, amount } = now();
    const { decimal } = token;
    if (!isTezosAddress(to)) return t('invalid_address');
    if (!validAmountDecimals(amount, decimal)) {
      return t('amount_decimals_cannot_more_than_$max', { max: decimal });
    }
    if (!is.numberLike(amount)) return t('invalid_amount');
    if (toBN(amount).lte(0)) return t('amount_must_large_than_zero');
    return operation.isCovered() ? undefined : t('insufficient_funds');
  };

  const request = useRef<PaymentRequest>(undefined);
  const prepare = async () => {
    if (now().fillTotalMode) await form.refreshBalances();
    const forged = await operation.forge(refill);
    request.current = forged && getSignFlowParams(form, forged);
    return forged !== undefined;
  };

  const onNext = () =>
    form.next({
      loadFee: operation.loadFee,
      findProblem,
      ask: () => askDoublePayment(form),
      prepare,
      sign: () => showSignFlow(form, signFlowService.tezosSignTransaction, request.current),
    });

  return (
    <TransferLayout
      form={form}
      hideMemo
      disableFillTotal={hasDelegate || burn !== false}
      onFill={onFill}
      onNext={onNext}
      notice={
        burn ? (
          <FormNotice text={t('tezos_burn_tips_$num', { num: TezosConstants.TEZOS_BURN_FEE.XTZ })} />
        ) : null
      }
      fee={<FeePreviewTezos fee={isEstimating ? '0' : String(fee)} selectedAssetToken={token} />}
    >
      <NonTransferable visible={token.transferable === false} chain="Tezos" />
    </TransferLayout>
  );
}

export const TransferTezos = transferScreen('TransferTezos', TezosForm);
