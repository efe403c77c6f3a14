import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { isTronAddress } from '@/base/addresses/addresses';
import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { fromDecimalToUnit, fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import { calcBandwidthFee, countBytes, countTransferBytes } from '@/chains/tron/bandwidth';
import {
  buildTransferTxAsync,
  estimateTransferEnergy,
  getAccount,
  getResourcePrices,
  type ResourcePrices,
  usualPrices,
} from '@/chains/tron/client';
import { useLoader } from '@/features/Common/useLoader';
import { FormNotice } from '@/features/Transfer/FormNotice';
import { calcTronEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { validAmountDecimals } from '@/features/Transfer/transferRules';
import { transferScreen } from '@/features/Transfer/transferScreen';
import { useLatestState } from '@/features/Transfer/useLatestState';
import {
  type TransferForm,
  type TransferFormProps,
  useFillTotal,
  useTransferForm,
} from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import type { TronAccountInfo } from '@/store/models/types';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { askDoublePayment, type PaymentRequest, showSignFlow } from './chainForm';

const TRX_DECIMALS = 6;

/** What the wallet knows of its account by now. */
const getResources = ({ wallet }: TransferForm) => {
  const { accountInfo } = selectWalletById(wallet.id) ?? wallet;
  return accountInfo && 'totalEnergy' in accountInfo ? accountInfo : undefined;
};
const getBandwidth = (resources: TronAccountInfo) =>
  resources.totalBandwidthPoints - resources.totalBandwidthPointsUsed;
const getEnergy = (resources: TronAccountInfo) => resources.totalEnergy - resources.totalEnergyUsed;

interface Terms {
  /** The payment makes the receiver's account. */
  isActivating: boolean;
  prices: ResourcePrices;
}

/** In sun, for TRX and tokens without a contract; the amount is in base units. */
function calcFee(form: TransferForm, amount: Numeric, { isActivating, prices }: Terms): number {
  const bytes = countTransferBytes(form.getToken().address, toBN(amount).toNumber());
  return calcBandwidthFee(getResources(form), { bytes, price: prices.bandwidth, isActivating });
}

function findResourceProblem(form: TransferForm, terms: Terms): string | undefined {
  const resources = getResources(form);
  const token = form.getToken();
  const type = getAssetType(token.address);
  if (type === AssetType.TRC20) {
    if (!resources || resources.balance) return undefined;
    if (getBandwidth(resources) <= 0) return t('no_bandwidth_or_trx_for_transfer');
    return getEnergy(resources) <= 0 ? t('no_energy_or_trx_for_transfer') : undefined;
  }
  const amount = fromUnitToDecimal(form.now().amount, token.decimal);
  const fee = calcFee(form, amount, terms);
  const rest =
    type === AssetType.TRX ? toBN(token.balance ?? 0).minus(amount) : toBN(resources?.balance ?? fee);
  if (rest.gte(fee)) return undefined;
  return terms.isActivating
    ? t('$symbol_insufficient_balance', { symbol: 'TRX' })
    : t('no_bandwidth_or_trx_for_transfer');
}

function findProblem(form: TransferForm, terms: Terms): string | undefined {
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
  return findResourceProblem(form, terms);
}

/** Whether energy, bandwidth and TRX pay for the call of a token's contract. */
function isFeeCovered(
  resources: TronAccountInfo,
  energy: Numeric,
  rawTx: TronTransaction,
  prices: ResourcePrices,
): boolean {
  const missingEnergy = Math.max(toBN(energy).toNumber() - getEnergy(resources), 0);
  const bandwidth = calcBandwidthFee(resources, { bytes: countBytes(rawTx), price: prices.bandwidth });
  return (resources.balance ?? 0) >= missingEnergy * prices.energy + bandwidth;
}

/** Sends TRX and TRC-10 or TRC-20 tokens. */
function TronForm({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { wallet, token, network, fields, now } = form;
  const { address: contractAddress, decimal, symbol } = token;
  const from = wallet.address;
  const type = getAssetType(contractAddress);

  /** `inactive` is the receiver without an account that was last asked about. */
  const { now: latest, change } = useLatestState(() => ({ prices: usualPrices, inactive: '' }));
  useLoader('prices', { load: getResourcePrices, apply: (prices) => change({ prices }) });

  const findInactive = async (to: string) => {
    if (!isTronAddress(to) || type === AssetType.TRC20) return '';
    return (await getAccount(to)).address ? '' : to;
  };
  useLoader(fields.to, {
    load: () => findInactive(fields.to),
    apply: (inactive) => change({ inactive }),
  });
  // What a payment costs is reckoned anew when they change.
  useSelector(() => getResources(form));
  const getTerms = (): Terms => {
    const { prices, inactive } = latest();
    return { isActivating: Boolean(inactive) && inactive === now().to, prices };
  };

  const { onFill, refill } = useFillTotal(form, () => {
    const current = form.getToken();
    return calcTronEstimateTotal(current, calcFee(form, current.balance ?? 0, getTerms()));
  });

  const getActivationCost = () => fromDecimalToUnit(calcFee(form, 0, getTerms()), TRX_DECIMALS).toFixed();

  const request = useRef<PaymentRequest>(undefined);
  const prepare = async () => {
    if (now().fillTotalMode) {
      const [inactive] = await Promise.all([findInactive(now().to), form.refreshBalances()]);
      change({ inactive });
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
    const [energy, latestPrices] = await Promise.all([
      estimateTransferEnergy({
        contractAddress,
        amount,
        decimal,
        receiveAddress: to,
        walletAddress: from,
      }),
      getResourcePrices(),
    ]);
    if (isFeeCovered(resources, energy, rawTx, latestPrices)) return true;
    throw new Error(t('$symbol_insufficient_miner_fee', { symbol: 'TRX' }));
  };

  const onNext = () =>
    form.next({
      findProblem: () => findProblem(form, getTerms()),
      ask: () => askDoublePayment(form),
      prepare,
      sign: () => showSignFlow(form, signFlowService.tronSignTransaction, request.current),
    });

  return (
    <TransferLayout
      form={form}
      hideMemo
      onFill={onFill}
      onNext={onNext}
      notice={
        getTerms().isActivating ? (
          <FormNotice
            text={t('inactive_tron_address_need_$num_trx_to_activate', { num: getActivationCost() })}
          />
        ) : null
      }
    />
  );
}

export const TransferTron = transferScreen('TransferTron', TronForm);
