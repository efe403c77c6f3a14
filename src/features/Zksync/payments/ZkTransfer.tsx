import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { isETHAddress } from '@/base/addresses/addresses';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { messageOf } from '@/base/text';
import { isTransferable } from '@/chains/zksync/encoding';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { useTransferForm } from '@/features/Transfer/useTransferForm';
import { isTokenRefused, REJECTED, UnknownOutcome } from '@/features/Zksync/failures';
import { SyncWalletWrapper } from '@/features/Zksync/SyncWalletWrapper';
import { getCacheKey, getZkConfig } from '@/features/Zksync/zkConfig';
import { selectZksyncTokens } from '@/features/Zksync/zksyncState';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { icon } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { readZksyncFacts } from '@/wallet/signer/facts/zksync';
import { sealZksync } from '@/wallet/signer/zksync';
import { alertTokenRefused, useQuote } from './useQuote';
import { useZksyncPayment } from './useZksyncPayment';
import {
  findAmountProblem,
  isFeeCovered,
  makeFormHeader,
  toBaseUnits,
  toFormParams,
  ZKSYNC_PLACE,
  ZksyncFeeRow,
} from './zksyncForm';

interface Props {
  /** The header has its own. */
  title?: string;
  token: ZksyncToken;
  wallet: WalletRecord;
}

/** Sends a token to another account on zkSync. */
function TransferForm({ token: given, wallet }: Props) {
  const form = useTransferForm(toFormParams(wallet, given));
  const { now, network } = form;
  const tokens = useSelector((state: RootState) =>
    selectZksyncTokens(state, getCacheKey(wallet.address, network.chainId)),
  );
  const { symbol: currencySymbol } = useSelector(selectCurrencyWithUnit);
  const found = tokens.find(({ address }) => address === given.address);
  const { symbol, address: tokenAddress } = given;
  const token: ZksyncToken = { ...given, price: found?.price ?? given.price, balance: found?.balance ?? '0' };
  const payment = useZksyncPayment(wallet, token, network);

  const getAccount = () => SyncWalletWrapper.at(wallet.address, network);
  /** Until there is a receiver, the fee is that of a transfer to the account itself. */
  const getPayee = () => (isETHAddress(now().to) ? now().to : wallet.address);
  const fee = useQuote({
    key: getPayee(),
    symbol,
    ask: async () => {
      const client = await (await getAccount()).createSyncWallet();
      return (await client.getFee('Transfer', getPayee(), symbol)).totalFee;
    },
  });
  const keyFee = useQuote({
    key: tokenAddress,
    ask: async () => (await getAccount()).getChangePublicKeyFee(tokenAddress),
  });
  const totalFee =
    fee.value !== undefined && keyFee.value !== undefined
      ? toBN(fee.value).plus(toBN(keyFee.value)).toFixed(0)
      : undefined;

  const findProblem = () => {
    if (!isETHAddress(now().to)) return t('invalid_address');
    const { amount } = now();
    const problem = findAmountProblem(amount, token.balance, token, wallet);
    // Told before the first payment has paid for a signing key.
    return problem ?? (isTransferable(toBaseUnits(amount, token)) ? undefined : t('zksync_amount_too_long'));
  };

  const quoted = useRef({ fee: '0', keyFee: '0' });
  const prepare = async () => {
    const quotes = await Promise.all([fee.refresh(), keyFee.refresh()]).catch((error) => {
      if (!isTokenRefused(error)) throw error;
      alertTokenRefused(symbol);
    });
    if (!quotes) return false;
    const [transferFee, setUpFee] = quotes;
    const total = toBN(transferFee).plus(toBN(setUpFee)).toFixed(0);
    if (!isFeeCovered(now().amount, total, token.balance ?? 0, token)) {
      return form.refuse(t('$symbol_insufficient_balance_and_miner_fee', { symbol }));
    }
    quoted.current = { fee: transferFee, keyFee: setUpFee };
    return true;
  };

  const open = async () => {
    const { to, amount } = now();
    const { fee: transferFee, keyFee: setUpFee } = quoted.current;
    const report = {
      chainType: 'ZKSYNC',
      symbol,
      amount,
      gasfee: fromDecimalToUnit(transferFee, token.decimal).toFixed(),
      contractAddress: tokenAddress,
      caip2: network.caip2,
    };
    const { chainId } = getZkConfig(network.chainId);
    const sealed = sealZksync({
      type: 'Transfer',
      chainId,
      from: wallet.address,
      to,
      token,
      amount: toBaseUnits(amount, token),
      fee: transferFee,
      keyFee: setUpFee,
    });
    payment.show({
      preview: {
        facts: await readZksyncFacts(sealed),
        orderInfo: t('transfer'),
        hintText: t('please_confirm_receive_address_supports_zksync'),
      },
      async pay(account) {
        const sent = await account.pay(sealed);
        Toast.loading(t('sending'));
        await sent.awaitReceipt().catch((error) => {
          throw messageOf(error).startsWith(REJECTED) ? error : new UnknownOutcome(error);
        });
      },
      report: (message) =>
        message
          ? track('transfer_send_fail', { ...report, message })
          : track('transfer_send_success', report),
      renewFee: () => {
        for (const quote of [fee, keyFee]) void quote.refresh().catch(() => {});
      },
    });
  };

  const shown = {
    ...form,
    token: { ...form.token, balance: token.balance, price: token.price },
    receiverProps: { ...form.receiverProps, chainName: 'zkSync' },
    amountProps: {
      ...form.amountProps,
      selectedAssetToken: { ...form.token, balance: token.balance, price: token.price },
    },
  };
  return (
    <TransferLayout
      form={shown}
      hideMemo
      isOnlineOnly
      disableFillTotal
      onFill={() => {}}
      disabled={fee.value === undefined}
      onNext={() => form.next({ findProblem, ask: async () => true, prepare, open })}
      fee={
        <ZksyncFeeRow
          fee={totalFee}
          isLoading={fee.isLoading && fee.value === undefined}
          token={token}
          currencySymbol={currencySymbol}
        />
      }
    />
  );
}

TransferForm.navigationOptions = ({ route }: Required<ScreenProps>) => {
  const { token } = route.params as Props;
  return {
    ...makeFormHeader(t('transfer_$symbol', { symbol: token.symbol }), ZKSYNC_PLACE),
    headerRight: () =>
      renderHeaderButtons(route, { id: 'toScannerScreen', icon: icon.scan, label: t('scan') }),
  };
};

export const ZkTransfer = withScreenComponent(TransferForm);
