import { useRef, useState } from 'react';
import { isTronAddress } from '@/base/addresses/addresses';
import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { fromDecimalToUnit, fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import {
  buildTransferTxAsync,
  EXTRA_BANDWIDTH_SIZE,
  estimateTransferEnergy,
  getAccount,
  getResourcePrices,
  MAX_RESULT_SIZE_IN_TX,
  type ResourcePrices,
} from '@/chains/tron/client';
import { useLoader } from '@/features/Common/useLoader';
import { FormNotice } from '@/features/Transfer/FormNotice';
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
import type { TronAccountInfo } from '@/store/models/types';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { askDoublePayment, type PaymentRequest, showSignFlow } from './chainForm';

/** In TRX: what it costs to make the receiver's account, unless frozen bandwidth pays for it. */
const ACTIVATION_COST = 1;
const ACTIVATION_SUN = 1_000_000;
const ACTIVATION_BANDWIDTH = 250;

/** What the wallet knows of its account. */
const getResources = ({ wallet: { accountInfo } }: TransferForm) =>
  accountInfo && 'totalEnergy' in accountInfo ? accountInfo : undefined;
const getBandwidth = (resources: TronAccountInfo) =>
  resources.totalBandwidthPoints - resources.totalBandwidthPointsUsed;
const getEnergy = (resources: TronAccountInfo) => resources.totalEnergy - resources.totalEnergyUsed;

function findResourceProblem(form: TransferForm, activates: boolean): string | undefined {
  const resources = getResources(form);
  if (!resources) return undefined;
  const { balance = 0 } = resources;
  const token = form.getToken();
  const type = getAssetType(token.address);
  if (!balance && getBandwidth(resources) <= 0) return t('no_bandwidth_or_trx_for_transfer');
  if (type === AssetType.TRC20 && !balance && getEnergy(resources) <= 0) {
    return t('no_energy_or_trx_for_transfer');
  }
  if (!activates) return undefined;
  const cost = fromUnitToDecimal(toBN(form.now().amount).plus(ACTIVATION_COST), token.decimal);
  const isShort =
    type === AssetType.TRX ? cost.gt(toBN(token.balance ?? 0)) : toBN(balance).lt(ACTIVATION_SUN);
  return isShort ? t('$symbol_insufficient_balance', { symbol: 'TRX' }) : undefined;
}

function findProblem(form: TransferForm, activates: boolean): string | undefined {
  const { to, amount } = form.now();
  const { decimal, balance, symbol } = form.getToken();
  if (!isTronAddress(to)) return t('invalid_address');
  if (!is.numberLike(amount)) return t('invalid_amount');
  if (!validAmountDecimals(amount, decimal)) {
    return t('amount_decimals_cannot_more_than_$max', { max: decimal });
  }
  if (fromUnitToDecimal(amount, decimal).gt(toBN(balance ?? 0))) {
    return t('$symbol_insufficient_balance', { symbol });
  }
  return findResourceProblem(form, activates);
}

/** Whether energy, bandwidth and TRX pay for the call of a token's contract. */
function isFeeCovered(
  resources: TronAccountInfo,
  energy: Numeric,
  { raw_data_hex }: TronTransaction,
  prices: ResourcePrices,
): boolean {
  const size = raw_data_hex.length / 2 + MAX_RESULT_SIZE_IN_TX + EXTRA_BANDWIDTH_SIZE;
  const energyCost = toBN(energy).times(prices.energy);
  const totalCost = energyCost.plus(size * prices.bandwidth);
  const coinsAndEnergy = toBN(resources.balance ?? 0).plus(getEnergy(resources) * prices.energy);
  const credit = coinsAndEnergy.plus(getBandwidth(resources) * prices.bandwidth);
  return credit.gte(totalCost) && coinsAndEnergy.gte(energyCost);
}

/** Sends TRX and TRC-10 or TRC-20 tokens. */
function TronForm({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { wallet, token, network, fields, now } = form;
  const { address: contractAddress, decimal, symbol } = token;
  const from = wallet.address;
  const type = getAssetType(contractAddress);
  const { onFill, refill } = useFillTotal(form, () =>
    fromDecimalToUnit(form.getToken().balance ?? 0, decimal).toFixed(),
  );

  /** The receiver without an account that was last asked about. */
  const [inactive, setInactive] = useState('');
  const isAsked = isTronAddress(fields.to) && type !== AssetType.TRC20;
  useLoader(isAsked ? fields.to : '', {
    load: () => getAccount(fields.to),
    apply: (account) => setInactive(account.address ? '' : fields.to),
  });
  const { frozeBandwidthPoints = Number.POSITIVE_INFINITY } = getResources(form) ?? {};
  const activates = isAsked && inactive === fields.to && frozeBandwidthPoints < ACTIVATION_BANDWIDTH;

  const request = useRef<PaymentRequest>(undefined);
  const prepare = async () => {
    if (now().fillTotalMode) {
      await form.refreshBalances();
      refill();
    }
    const { to, amount } = now();
    const transfer = { from, to, amount, tokenAddress: contractAddress, decimal };
    const rawTx = await buildTransferTxAsync(transfer);
    if (!rawTx) throw new Error('invalid_tx');
    request.current = {
      signParams: { address: from, chainType: 'TRON', chainId: network.chainId, rawTx },
      previewParams: { from, to, amount: toBN(amount).toFixed(), contractAddress, decimal, symbol },
    };
    const resources = getResources(form);
    if (type !== AssetType.TRC20 || !resources) return true;
    const [energy, prices] = await Promise.all([
      estimateTransferEnergy({
        contractAddress,
        amount,
        decimal,
        receiveAddress: to,
        walletAddress: from,
      }),
      getResourcePrices(),
    ]);
    if (isFeeCovered(resources, energy, rawTx, prices)) return true;
    throw new Error(t('$symbol_insufficient_miner_fee', { symbol: 'TRX' }));
  };

  const onNext = () =>
    form.next({
      findProblem: () => findProblem(form, activates),
      ask: () => askDoublePayment(form),
      prepare,
      sign: () => showSignFlow(form, signFlowService.tronSignTransaction, request.current),
    });

  return (
    <TransferLayout
      form={form}
      hideMemo
      isLoading={form.isPreparing}
      onFill={onFill}
      onNext={onNext}
      notice={
        activates ? (
          <FormNotice text={t('inactive_tron_address_need_$num_trx_to_activate', { num: ACTIVATION_COST })} />
        ) : null
      }
    />
  );
}

export const TransferTron = transferScreen('TransferTron', TronForm);
