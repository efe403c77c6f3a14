import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ADDRESS_ETH } from '@/base/constants';
import { doNothing, ErrorReporter } from '@/base/errorReporter';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { useGasEstimate } from '@/features/Transfer/chains/useGas';
import { FeePreviewEthereum } from '@/features/Transfer/fee/gearPreviews';
import type { FeePreviewHandle, GasPriceOptions } from '@/features/Transfer/fee/types';
import { calcEthereumEstimateTotal } from '@/features/Transfer/sendAll';
import { readNonce, takeNonce } from '@/features/Transfer/transactionData';
import { handleDoublePayment } from '@/features/Transfer/transferRules';
import { useFillTotal, useTransferForm } from '@/features/Transfer/useTransferForm';
import { useTransferWarning } from '@/features/Transfer/useTransferWarning';
import { SyncWalletWrapper } from '@/features/Zksync/SyncWalletWrapper';
import type { FormParams } from '@/features/Zksync/zksyncRoutes';
import { addZksyncPendingTx } from '@/features/Zksync/zksyncState';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { RootState } from '@/store/state';
import { isWatchingWallet } from '@/store/wallets/sources';
import { Button } from '@/ui/buttons/Button';
import { Image } from '@/ui/icon/Image';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { readFacts } from '@/wallet/signer/facts/readFacts';
import { AmountForm } from './AmountForm';
import { type ShownStatus, useApproval } from './useApproval';
import { useZksyncPayment } from './useZksyncPayment';
import { ETHEREUM_PLACE, findAmountProblem, makeFormHeader, toBaseUnits, toFormParams } from './zksyncForm';

interface ButtonsProps {
  status: ShownStatus;
  isWatching: boolean;
  isReady: boolean;
  isLoading: boolean;
  onApprove: () => void;
  onDeposit: () => void;
}

function Buttons({ status, isWatching, isReady, isLoading, onApprove, onDeposit }: ButtonsProps) {
  const look = { size: 'large', color: isWatching ? color.coldWallet : undefined } as const;
  const isAllowed = status === 'approved' || status === 'justApproved';
  const isApproving = status === 'approving';
  const approval =
    status === 'justApproved' ? (
      <View style={styles.approved}>
        <Image source={icon.checkBlue} style={styles.check} />
        <Text style={styles.approvedText}>{t('approved')}</Text>
      </View>
    ) : (
      <Button
        {...look}
        testID="approve"
        title={t(isApproving ? 'approving' : 'approve')}
        loading={isApproving}
        onPressIn={onApprove}
      />
    );
  return (
    <View style={styles.buttons}>
      {status === 'approved' || status === 'unchecked' ? null : <View style={styles.button}>{approval}</View>}
      <View style={styles.button}>
        <Button
          {...look}
          testID="deposit"
          title={t('deposit')}
          loading={status === 'unchecked' || isLoading}
          disabled={status !== 'unchecked' && !(isAllowed && isReady)}
          onPressIn={onDeposit}
        />
      </View>
    </View>
  );
}

/** Moves money from Ethereum to the zkSync account of the same address. */
function DepositForm({ payParams }: FormParams) {
  const { selectedWallet: wallet, selectedAssetToken: given } = payParams;
  const { address: tokenAddress, symbol } = given;
  const form = useTransferForm(toFormParams(wallet, given), { to: wallet.address, address: wallet.address });
  const { network, now, fields } = form;
  const isEther = tokenAddress === ADDRESS_ETH;
  const typed = is.numberLike(fields.amount) ? toBN(toBaseUnits(fields.amount, given)) : toBN(0);
  const approval = useApproval(wallet, given, network, typed);
  const payment = useZksyncPayment(wallet, given, network);
  const { warning, checkWarningOnFirstTransaction } = useTransferWarning();
  const feeGears = useSelector((state: RootState) =>
    selectFeeGearsByChain(state, wallet.chainType, network.chainId),
  );
  const getAccount = () => SyncWalletWrapper.at(wallet.address, network);

  const [balance, setBalance] = useState<string>();
  const latestBalance = useRef(balance);
  const readBalance = useRef(async () => {
    latestBalance.current = await (await getAccount()).getEthereumBalance(tokenAddress);
    setBalance(latestBalance.current);
  }).current;
  useEffect(() => {
    // It is read again before the payment.
    readBalance().catch(() => {});
  }, [readBalance]);
  const token = { ...form.token, balance };

  const gas = useGasEstimate({
    getInputs: () => `deposit ${now().amount}`,
    isReady: !fields.amount || is.numberLike(fields.amount),
    async estimate() {
      // The contract takes no empty deposit.
      const value = toBN(toBaseUnits(now().amount || 0, given));
      const units = value.gt(0) ? value.toFixed(0) : '1';
      return (await getAccount()).estimateDepositGas({ tokenAddress, to: wallet.address, value: units });
    },
  });
  const feeRow = useRef<FeePreviewHandle<GasPriceOptions>>(null);
  const getFee = () => {
    const options = feeRow.current?.feeOptions();
    const isOwn = options?.followsEstimate === false;
    const limit = isOwn ? options.currentGas : gas.getEstimate().limit;
    return {
      isOwn,
      gas: toBN(limit).toFixed(0),
      gasPrice: toBN(options?.currentGasPrice ?? 0).toFixed(0),
    };
  };

  const { onFill, refill } = useFillTotal(form, () => {
    const fee = getFee();
    return calcEthereumEstimateTotal({ ...token, balance: latestBalance.current }, fee.gas, fee.gasPrice);
  });

  function findProblem(): string | undefined {
    const { gas: limit, gasPrice } = getFee();
    const { amount } = now();
    const problem = findAmountProblem(amount, latestBalance.current, given, wallet);
    if (problem) return problem;
    if (!toBN(gasPrice).gt(0)) return t('invalid_gasPrice');
    const fee = isEther ? toBN(limit).times(toBN(gasPrice)) : 0;
    const cost = fromUnitToDecimal(amount, given.decimal).plus(fee);
    const isCovered = latestBalance.current === undefined || cost.lte(toBN(latestBalance.current));
    return isCovered ? undefined : t('$symbol_insufficient_balance', { symbol });
  }

  const prepare = async () => {
    await Promise.all([readBalance(), feeRow.current?.refresh()]);
    refill();
    // Rejects with the contract's refusal alone. What the form itself finds explains it better.
    const refusal = await gas.refresh().then(
      () => undefined,
      (error: unknown) => ({ error }),
    );
    refill();
    const problem = findProblem();
    if (problem) return form.refuse(problem);
    if (refusal) throw refusal.error;
    return true;
  };

  const ask = async () =>
    (await checkWarningOnFirstTransaction()) &&
    handleDoublePayment({
      selectedWallet: wallet,
      selectedAssetToken: token,
      to: wallet.address,
      amount: now().amount,
    });

  const open = async () => {
    const { amount } = now();
    const { address } = wallet;
    const { gas: gasLimit, gasPrice } = getFee();
    const fee = toBN(gasLimit).times(toBN(gasPrice)).toFixed(0);
    const prepared = await (await getAccount()).prepareDeposit({
      depositTo: address,
      token: given,
      amount: toBaseUnits(amount, given),
      ethTxOptions: { gasLimit, gasPrice },
    });
    const report = { caip2: network.caip2, symbol, tokenAddress, amount: Number(amount) };
    const facts = await readFacts(prepared.sealed);
    const show = () =>
      payment.show({
        preview: {
          facts,
          orderInfo: t('deposit'),
          hintText: t('zksync_confirm_after_ethereum_10_confirmations'),
        },
        async pay(account) {
          const { hash } = await account.deposit(prepared);
          const isKept = addZksyncPendingTx({
            chainId: account.chainId,
            hash,
            amount,
            symbol,
            fee,
            feeToken: 0,
            from: address,
            address,
            to: address,
            id: `${account.chainId}-${hash}`,
            timestamp: Math.floor(Date.now() / 1000),
            contractAddress: tokenAddress,
            decimal: given.decimal,
            type: 'Deposit',
            subType: 'Send',
            status: 'PENDING',
          });
          if (!isKept) ErrorReporter.captureMessage('zkSync deposit was not recorded');
        },
        report: (message) =>
          track('wallet_zksync_deposit', { ...report, is_success: !message, ...(message && { message }) }),
      });
    // A node can have refused the same deposit before and made it nonetheless.
    await takeNonce(await readNonce(network, address, prepared.signParams, false), show, doNothing);
  };

  return (
    <AmountForm
      form={form}
      token={token}
      onFill={onFill}
      fee={
        <FeePreviewEthereum
          ref={feeRow}
          gas={gas.estimateGas}
          selectedAssetToken={token}
          chainId={network.chainId}
          feeGears={feeGears}
          onChangeFee={refill}
        />
      }
      buttons={
        <Buttons
          status={approval.status}
          isWatching={isWatchingWallet(wallet.source)}
          isReady={Boolean(fields.amount) && !toBN(fields.amount).lt(0)}
          isLoading={form.isPreparing}
          onApprove={() => void approval.approve()}
          onDeposit={() => void form.next({ loadFee: feeRow.current?.load, findProblem, ask, prepare, open })}
        />
      }
    >
      {warning}
    </AmountForm>
  );
}

DepositForm.navigationOptions = ({ route }: Required<ScreenProps>) =>
  makeFormHeader((route.params as FormParams).title, ETHEREUM_PLACE);

export const ZkDeposit = withScreenComponent(DepositForm);

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', paddingHorizontal: 14, paddingVertical: 12 },
  button: { flex: 1, marginHorizontal: 6 },
  approved: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    height: 48,
    borderWidth: 1,
    borderColor: color.main,
    borderRadius: 8,
  },
  check: { width: 18, height: 18, marginRight: 6 },
  approvedText: { color: color.main, fontSize: 16 },
});
