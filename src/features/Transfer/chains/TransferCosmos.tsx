import { useRef } from 'react';
import { View } from 'react-native';
import { isCosmosAddress } from '@/base/addresses/addresses';
import { ADDRESS_ATOM } from '@/base/constants';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { type CosmosAccount, cosmosClient } from '@/chains/cosmos/client';
import { calcFee } from '@/chains/cosmos/format';
import { genMsgSend } from '@/chains/cosmos/transactions';
import { MOST_UATOM } from '@/chains/fees/feeLimit';
import { FormNotice, NonTransferable } from '@/features/Transfer/FormNotice';
import { FeePreviewCosmos } from '@/features/Transfer/fee/gearPreviews';
import type { FeePreviewHandle, GasPriceOptions } from '@/features/Transfer/fee/types';
import { calcCosmosEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { transferFormStyles } from '@/features/Transfer/transferFormStyles';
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
import {
  askDoublePayment,
  findHighRateProblem,
  findLowRateProblem,
  type PaymentRequest,
  showSignFlow,
  useStoredFeeGears,
  voidPrepared,
} from './chainForm';

/** A payment that makes the receiver's account takes about 105,000, and one that runs out loses its fee. */
const DEFAULT_GAS = 200_000;
/** In uatom for a unit of gas. */
const LEAST_PRICE = { least: 0.0025, shown: '0.0000000025 ATOM' };

const getAmount = ({ token, now }: TransferForm) => fromUnitToDecimal(now().amount, token.decimal);

interface Fee {
  gas: string;
  gasPrice: string;
  speed?: string | null;
}

function findProblem(form: TransferForm, { gasPrice }: Fee): string | undefined {
  const { to, amount } = form.now();
  const { decimal } = form.token;
  if (!isCosmosAddress(to)) return t('invalid_address');
  if (!is.numberLike(amount)) return t('invalid_amount');
  if (!validAmountDecimals(amount, decimal)) {
    return t('amount_decimals_cannot_more_than_$max', { max: decimal });
  }
  if (getAmount(form).lt(1)) return t('invalid_amount');
  return Number(gasPrice) > 0 ? findLowRateProblem(gasPrice, LEAST_PRICE) : t('invalid_gasPrice');
}

function getSignFlowParams(
  form: TransferForm,
  { gas, gasPrice, speed }: Fee,
  account: CosmosAccount,
): PaymentRequest {
  const { wallet, token, network, now } = form;
  const { address: denom, decimal, symbol } = token;
  const { to, memo } = now();
  const from = wallet.address;
  const amount = getAmount(form).toFixed();
  const feeDenom = network.network === 'testnet' ? denom : ADDRESS_ATOM;
  return {
    signParams: {
      chainType: 'COSMOS',
      chainId: network.chainId,
      sequence: account.sequence,
      accountNumber: account.account_number,
      msgs: genMsgSend({ from, to, amount: [{ denom, amount }] }),
      memo,
      fee: { amount: [{ denom: feeDenom, amount: calcFee(gas, gasPrice) }], gas },
    },
    previewParams: { from, to, amount, memo, contractAddress: denom, decimal, symbol, speed },
  };
}

/** Sends ATOM or another coin of a Cosmos account. */
function CosmosForm({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { wallet, token, network, now } = form;
  const feeGears = useStoredFeeGears(form);

  const preview = useRef<FeePreviewHandle<GasPriceOptions>>(null);
  const getFee = (): Fee => {
    const { currentGas = DEFAULT_GAS, currentGasPrice = 0, speed } = preview.current?.feeOptions() ?? {};
    return { gas: toBN(currentGas).toFixed(), gasPrice: toBN(currentGasPrice).toFixed(), speed };
  };
  const { onFill, refill } = useFillTotal(form, () => {
    const { gas, gasPrice } = getFee();
    return calcCosmosEstimateTotal(form.getToken(), gas, gasPrice, network);
  });

  const request = useRef<PaymentRequest>(undefined);
  const prepare = async () => {
    if (now().fillTotalMode) await form.refreshBalances();
    const account = await cosmosClient.getAccount(wallet.address);
    refill();
    const fee = getFee();
    const excess = findHighRateProblem(fee.gasPrice, MOST_UATOM);
    if (excess) return form.refuse(excess);
    request.current = getSignFlowParams(form, fee, account);
    return true;
  };

  const onNext = () =>
    form.next({
      loadFee: preview.current?.load,
      findProblem: () => findProblem(form, getFee()),
      ask: () => askDoublePayment(form),
      prepare,
      sign: () => showSignFlow(form, signFlowService.cosmosSignTransaction, request.current),
    });

  return (
    <TransferLayout
      form={form}
      onFill={onFill}
      onNext={onNext}
      fee={
        <>
          <View style={transferFormStyles.section}>
            <FormNotice text={t('memo_required_for_exchange')} />
          </View>
          <FeePreviewCosmos
            ref={preview}
            gas={DEFAULT_GAS}
            selectedAssetToken={token}
            chainId={network.chainId}
            feeGears={feeGears}
            onChangeFee={(choice) => {
              voidPrepared(form, choice);
              refill();
            }}
          />
        </>
      }
    >
      <NonTransferable visible={token.transferable === false} chain="Cosmos" />
    </TransferLayout>
  );
}

export const TransferCosmos = transferScreen('TransferCosmos', CosmosForm);
