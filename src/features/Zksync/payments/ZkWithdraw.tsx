import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ErrorReporter } from '@/base/errorReporter';
import { toBN } from '@/base/math';
import { useTransferForm } from '@/features/Transfer/useTransferForm';
import { isTokenRefused } from '@/features/Zksync/failures';
import { SyncWalletWrapper } from '@/features/Zksync/SyncWalletWrapper';
import { getZkConfig } from '@/features/Zksync/zkConfig';
import type { FormParams } from '@/features/Zksync/zksyncRoutes';
import { addZksyncPendingTx } from '@/features/Zksync/zksyncState';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import { isWatchingWallet } from '@/store/wallets/sources';
import { Button } from '@/ui/buttons/Button';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { readZksyncFacts } from '@/wallet/signer/facts/zksync';
import { sealZksync } from '@/wallet/signer/zksync';
import { AmountForm } from './AmountForm';
import { alertTokenRefused, useQuote } from './useQuote';
import { useSpeed } from './useSpeed';
import { useZksyncPayment } from './useZksyncPayment';
import { describeTime, readWithdrawTimes } from './withdrawTimes';
import type { WithdrawFeeParams } from './ZkWithdrawFee';
import {
  findAmountProblem,
  isFeeCovered,
  makeFormHeader,
  toBaseUnits,
  toFormParams,
  ZKSYNC_PLACE,
  ZksyncFeeRow,
} from './zksyncForm';

/** Moves money from a zkSync account back to Ethereum. */
function WithdrawForm({ payParams }: FormParams) {
  const { selectedWallet: wallet, selectedAssetToken: given } = payParams;
  const { address: tokenAddress, symbol, decimal } = given;
  const { address } = wallet;
  const form = useTransferForm(toFormParams(wallet, given), { to: address, address });
  const { network, now, fields } = form;
  const { symbol: currencySymbol } = useSelector(selectCurrencyWithUnit);
  const payment = useZksyncPayment(wallet, given, network);
  const getAccount = () => SyncWalletWrapper.at(address, network);

  const getFee = async (isFast: boolean) => {
    const client = await (await getAccount()).createSyncWallet();
    return (await client.getFee(isFast ? 'FastWithdraw' : 'Withdraw', address, tokenAddress)).totalFee;
  };
  const { speed, isChanging, change, renew } = useSpeed(getFee, symbol);
  const keyFee = useQuote({
    key: tokenAddress,
    ask: async () => (await getAccount()).getChangePublicKeyFee(tokenAddress),
  });

  const [balance, setBalance] = useState(given.balance ?? '0');
  const [times, setTimes] = useState({ normalTimeSecond: 0, fastTimeSecond: 0 });
  const read = useRef(async () => {
    const client = await (await getAccount()).createSyncWallet();
    setBalance(await client.getBalance(tokenAddress));
  }).current;
  useEffect(() => {
    // The list's own balance stays, and the times are only a hint.
    read().catch(() => {});
    readWithdrawTimes(network.chainId).then(setTimes, () => {});
  }, [read, network.chainId]);

  const time = describeTime(speed.isFast ? times.fastTimeSecond : times.normalTimeSecond);
  const totalFee =
    speed.fee !== undefined && keyFee.value !== undefined
      ? toBN(speed.fee).plus(toBN(keyFee.value)).toFixed(0)
      : undefined;

  const findProblem = () => findAmountProblem(now().amount, balance, given, wallet);

  const quoted = useRef({ isFast: false, fee: '0', setUpFee: '0' });
  const prepare = async () => {
    const quotes = await Promise.all([renew(), keyFee.refresh()]).catch((error) => {
      if (!isTokenRefused(error)) throw error;
      alertTokenRefused(symbol);
    });
    if (!quotes) return false;
    const [{ isFast, fee }, setUpFee] = quotes;
    if (fee === undefined) return false;
    const total = toBN(fee).plus(toBN(setUpFee));
    if (!isFeeCovered(now().amount, total, balance, given)) {
      return form.refuse(t('$symbol_insufficient_balance_and_miner_fee', { symbol }));
    }
    quoted.current = { isFast, fee, setUpFee };
    return true;
  };

  const open = async () => {
    const { amount } = now();
    const { isFast, fee, setUpFee } = quoted.current;
    const { chainId } = getZkConfig(network.chainId);
    const sealed = sealZksync({
      type: 'Withdraw',
      chainId,
      from: address,
      to: address,
      token: given,
      amount: toBaseUnits(amount, given),
      fee,
      keyFee: setUpFee,
    });
    const report = {
      caip2: network.caip2,
      tokenAddress,
      symbol,
      speed: isFast ? 'fast' : 'normal',
      amount: Number(amount),
    };
    payment.show({
      preview: {
        facts: await readZksyncFacts(sealed),
        orderInfo: t('withdraw'),
        hintText: `${t('withdraw_time_depend_on_fee_and_network_congestion')}\n${t('estimated_time')} ${time}`,
      },
      async pay(account) {
        const { txHash } = await account.pay(sealed, isFast);
        const isKept = addZksyncPendingTx({
          chainId: account.chainId,
          hash: txHash,
          amount,
          symbol,
          decimal,
          fee,
          from: address,
          address,
          to: address,
          id: `${account.chainId}-${txHash}`,
          timestamp: Math.floor(Date.now() / 1000),
          contractAddress: tokenAddress,
          feeToken: tokenAddress,
          type: 'Withdraw',
          subType: 'Send',
          status: 'PENDING',
        });
        if (!isKept) ErrorReporter.captureMessage('zkSync withdrawal was not recorded');
      },
      report: (message) =>
        track('wallet_zksync_withdraw', { ...report, is_success: !message, ...(message && { message }) }),
      renewFee: () => {
        void change(isFast);
        void keyFee.refresh().catch(() => {});
      },
    });
  };

  const toFeeSetting = () => {
    if (speed.fee === undefined || isChanging) return;
    const params: WithdrawFeeParams = {
      ...times,
      fee: speed.fee,
      pkFeeValue: keyFee.value ?? '0',
      onChangeSpeed: (isFast) => void change(isFast),
      getFeeFn: getFee,
      feeToken: given,
      isFast: speed.isFast,
      chainId: network.chainId,
    };
    NavigationService.navigate({ screen: 'ZkWithdrawFee', passProps: params });
  };

  return (
    <AmountForm
      form={form}
      token={{ ...form.token, balance }}
      fee={
        <View>
          <ZksyncFeeRow
            fee={totalFee}
            isLoading={isChanging}
            token={given}
            currencySymbol={currencySymbol}
            speed={t(speed.isFast ? 'fast' : 'normal')}
            onPress={toFeeSetting}
          />
          <Text style={styles.time}>{`${t('estimated_time')} ${time}`}</Text>
        </View>
      }
      buttons={
        <Button
          size="large"
          testID="withdraw"
          title={t('withdraw')}
          color={isWatchingWallet(wallet.source) ? color.coldWallet : undefined}
          disabled={!fields.amount || toBN(fields.amount).lt(0) || speed.fee === undefined || isChanging}
          loading={form.isPreparing}
          onPressIn={() => void form.next({ findProblem, ask: async () => true, prepare, open })}
          containerStyle={styles.button}
        />
      }
    />
  );
}

WithdrawForm.navigationOptions = ({ route }: Required<ScreenProps>) =>
  makeFormHeader((route.params as FormParams).title, ZKSYNC_PLACE);

export const ZkWithdraw = withScreenComponent(WithdrawForm);

const styles = StyleSheet.create({
  time: {
    marginTop: 8,
    paddingRight: 10,
    color: color.t13,
    fontSize: 12,
    lineHeight: 18,
    textAlign: 'right',
  },
  button: { paddingHorizontal: 20, paddingVertical: 12 },
});
