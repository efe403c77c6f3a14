import { useEffect, useRef } from 'react';
import { toBN } from '@/base/math';
import { checkCoins } from '@/chains/bitcoin/coins';
import type { BitcoinFamily, UnspentAnswer } from '@/chains/bitcoin/family';
import { getEstimateTxSize, satoshisToBitcoin } from '@/chains/bitcoin/helpers';
import { toFailureText } from '@/chains/failures/failureText';
import { FeePreviewBitcoinLike } from '@/features/Transfer/fee/gearPreviews';
import { calcBitcoinEstimateTotal } from '@/features/Transfer/sendAll';
import { FormLink, TransferLayout } from '@/features/Transfer/TransferLayout';
import { transferScreen } from '@/features/Transfer/transferScreen';
import { useLatestState } from '@/features/Transfer/useLatestState';
import { type TransferFormProps, useFillTotal, useTransferForm } from '@/features/Transfer/useTransferForm';
import { type TextKey, t } from '@/i18n/translate';
import { bitcoinNetwork } from '@/native/keyStore/chains/bitcoinAddress';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { bitcoinForks, chooseFee, findSizeProblem, getFormOutputSize, sumCoins } from './bitcoinFamily';
import {
  askDoublePayment,
  findAmountProblem,
  findBalanceProblem,
  findExcessProblem,
  findRateProblem,
  getAmount,
  getPreviewParams,
  type PaymentRequest,
  showSignFlow,
  useFeeRate,
} from './chainForm';

/** Nodes don't relay much smaller outputs. */
const LEAST_SATOSHIS = 2730;

/** The wallet server's reasons that name the coin. */
const refusals: Record<string, TextKey | undefined> = {
  insufficient_fund: '$symbol_insufficient_balance_and_miner_fee',
  utxo_in_mempool: '$symbol_utxo_in_mempool',
};

/** Sends the coin of a chain whose fee depends on the size of the transaction. */
function BitcoinForm({ payParams, opReturn = '' }: TransferFormProps) {
  const form = useTransferForm(payParams, { data: opReturn });
  const { wallet, network, now, getToken } = form;
  const chainType = wallet.chainType as BitcoinFamily;
  const fork = bitcoinForks[chainType];
  const { symbol, client, findReceiverProblem } = fork;
  const { getFee, loadFee, getPreviewProps } = useFeeRate(form);

  /** In bytes; `total` is that of the transaction which spends the whole balance. */
  const size = useLatestState(() => ({ feeSize: 0, total: 0, reckonedFor: '' }));
  const estimateFeeSize = useRef(async () => {
    const feeSize = await client.getFeeSize(wallet, 'RECOMMENDED');
    if (!size.now().feeSize) size.change({ feeSize });
  });
  // Until a size is known the row reckons without one.
  useEffect(() => void estimateFeeSize.current().catch(() => {}), []);

  /** Further coins make the transaction longer, and so does more to write. */
  const loadTotal = async () => {
    const outputSize = getFormOutputSize(form);
    const reckonedFor = `${getToken().balance} ${outputSize}`;
    if (size.now().total && size.now().reckonedFor === reckonedFor) return;
    const total = await client.getFeeSize(wallet, 'TOTAL', outputSize);
    size.change({ total, reckonedFor, feeSize: total });
  };
  const { onFill, refill } = useFillTotal(form, () =>
    calcBitcoinEstimateTotal(getToken(), size.now().total, getFee().feePrice),
  );
  const estimateTotal = async () => {
    try {
      await form.page.during(t('loading'), loadTotal);
      onFill();
    } catch (error) {
      if (form.page.isOpen()) showAlert(null, toFailureText(error));
    }
  };

  const leastOutput = toBN(bitcoinNetwork(chainType, network.network).dust);
  const findLeastProblem = () => {
    const amount = getAmount(form);
    if (leastOutput.gt(LEAST_SATOSHIS) && amount.lt(leastOutput)) {
      const least = satoshisToBitcoin(leastOutput).toFixed();
      return t('$amount_less_than_minimum', { amount: least, symbol });
    }
    return amount.lt(LEAST_SATOSHIS) ? t('amount_less_than_minimum') : undefined;
  };
  const findProblem = () =>
    findReceiverProblem?.(form) ??
    findAmountProblem(form) ??
    findLeastProblem() ??
    findRateProblem(getFee()) ??
    findBalanceProblem(form, symbol);

  const askUnspent = async (
    amount: string,
    feePrice: string,
    outputSize: number,
  ): Promise<UnspentAnswer | undefined> => {
    try {
      return await client.getUnspend(wallet, amount, feePrice, outputSize);
    } catch (error) {
      const refusal = refusals[(error as Error).message];
      if (!refusal) throw error;
      showAlert(null, t(refusal, { symbol }));
    }
  };

  const request = useRef<PaymentRequest>(undefined);
  const prepare = async () => {
    if (now().fillTotalMode) {
      await form.refreshBalances();
      await loadTotal();
      refill();
    }
    const { fillTotalMode, to, data } = now();
    const amount = getAmount(form).toFixed();
    const fee = getFee();
    const excess = findExcessProblem(form, fee);
    if (excess) return form.refuse(excess);
    const outputSize = getFormOutputSize(form);
    const answer = await askUnspent(amount, fee.feePrice, outputSize);
    if (!answer) return false;
    await checkCoins(answer.unspents, network);

    const left = sumCoins(answer).minus(amount);
    const total = fillTotalMode ? size.now().total : undefined;
    const { feeSize, minerFee } = chooseFee({ left, leastOutput, total, ...fee, feeSize: answer.feeSize });
    const sizeProblem = findSizeProblem(feeSize, getEstimateTxSize(answer.unspents.length) + outputSize);
    if (sizeProblem) return form.refuse(sizeProblem);
    size.change({ feeSize });
    request.current = {
      signParams: fork.toSignParams(form, {
        to,
        amount,
        outputs: answer.unspents,
        fee: minerFee.toFixed(),
        internalUsed: answer.internalUsed,
        ...(data && { extra: { opReturn: data } }),
      }),
      previewParams: getPreviewParams(form, fee, feeSize),
    };
    return true;
  };
  const sign = () => showSignFlow(form, fork.sign, request.current);

  const toAdvance = () => {
    const passProps = {
      opReturn: now().data,
      onOpReturnChange: (data: string) => form.edit({ data }),
      chainType: wallet.chainType,
    };
    NavigationService.navigate({ screen: 'TransferAdvanceSettingBitcoin', passProps });
  };

  return (
    <TransferLayout
      form={form}
      onFill={estimateTotal}
      onNext={() => form.next({ loadFee, findProblem, ask: () => askDoublePayment(form), prepare, sign })}
      fee={<FeePreviewBitcoinLike {...getPreviewProps(refill)} feeSize={size.state.feeSize} />}
    >
      {fork.hasAdvancedMode ? (
        <FormLink testID="toAdvance" title={t('advanced_mode')} onPress={toAdvance} />
      ) : null}
    </TransferLayout>
  );
}

export const TransferBitcoin = transferScreen('TransferBitcoin', BitcoinForm);
export const TransferLitecoin = transferScreen('TransferLitecoin', BitcoinForm);
export const TransferBitcoinCash = transferScreen('TransferBitcoinCash', BitcoinForm);
