import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { type ChainType, chainTypes, isBitcoinLike } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { fromDecimalToUnit, fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { type BigNumber, type Numeric, RoundingMode, toBN } from '@/base/math';
import { withTimeout } from '@/base/withTimeout';
import { compareAddress } from '@/chains/ethereum/callData';
import { toFailureText } from '@/chains/failures/failureText';
import { TezosConstants } from '@/chains/tezos/constants';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { dispatch } from '@/store/storeAccessor';
import { getTimeLimit, TxStatus } from '@/store/transactions/statuses';
import { getAge, type Tx } from '@/store/transactions/txRecord';
import { selectTxById, selectTxsByWalletId } from '@/store/transactions/txSelectors';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { updateBlockHeightChunk } from '@/wallet/trackers/chainRecords';
import { updateTxStatus } from '@/wallet/transactions/history';

const GAS_FACTOR = 1.1;

/** Leaves a margin above the estimate, unless that would come near what fits into a block. */
export function addGasBuffer(estimate: Numeric, limit: Numeric, factor: Numeric = GAS_FACTOR): BigNumber {
  const buffered = toBN(estimate).times(toBN(factor));
  return buffered.lt(toBN(limit)) ? buffered.integerValue(RoundingMode.ROUND_DOWN) : toBN(estimate);
}

/** What is no number passes: that is for another check to tell. */
export function validAmountDecimals(amount: string | number, decimals: number): boolean {
  const text = String(amount);
  const plain = /e/i.test(text) && is.numberLike(text) ? toBN(text.trim()).toFixed() : text.trim();
  return (plain.split('.')[1] ?? '').length <= decimals;
}

/** Whether the balance covers the amount, the fee (in mutez) and what a new receiver costs. */
export function tezosTransferAmountIsAvaiable(
  { balance, decimal }: Pick<AssetTokenRecord, 'balance' | 'decimal'>,
  amount: string,
  fee: string | number,
  isBurning: boolean,
): boolean {
  if (!is.numberLike(amount) || !is.numberLike(fee)) return false;
  const burnFee = isBurning ? TezosConstants.TEZOS_BURN_FEE.MUTEZ : 0;
  return fromUnitToDecimal(amount, decimal)
    .plus(toBN(fee))
    .plus(burnFee)
    .lte(toBN(balance ?? 0));
}

export interface Payment {
  selectedWallet: WalletRecord;
  selectedAssetToken: AssetTokenRecord;
  to: string;
  /** In whole units. */
  amount: Numeric;
}

const HALF_DAY = 12 * 3600;

const isUnfinished = ({ status }: Tx) => status !== TxStatus.SUCCESS && status !== TxStatus.FAILED;

const isOlderThan = (tx: Tx, seconds: number) => getAge(tx, Date.now() / 1000) >= seconds;

/**
 * What the wallet has paid just so in the last 12 hours, and isn't final yet. Nodes of the Bitcoin family keep payments
 * for longer.
 */
function findSamePayments({ selectedWallet, selectedAssetToken, to, amount }: Payment): Tx[] {
  const { chainType } = selectedWallet;
  const patience = isBitcoinLike(chainType) ? getTimeLimit(chainType) / 1000 : HALF_DAY;
  return selectTxsByWalletId(selectedWallet.id).filter(
    (tx) =>
      isUnfinished(tx) &&
      compareAddress(tx.direction === 'SEND' ? tx.counterparty : tx.address, to) &&
      isUpperCaseEqual(tx.contractAddress, selectedAssetToken.address) &&
      // Records of Ethereum itself name the decimals beside the token alone.
      fromDecimalToUnit(tx.amount, tx.decimal ?? selectedAssetToken.decimal).eq(toBN(amount)) &&
      !isOlderThan(tx, patience),
  );
}

export const isTxExisted = (payment: Payment): boolean => findSamePayments(payment).length > 0;

/** Nothing follows the payments of these chains, and their answers can get lost. */
const UNFOLLOWED: unknown[] = [chainTypes.EOS, chainTypes.COSMOS, chainTypes.TRON, chainTypes.TEZOS];
const LOOKUP_LIMIT = 10_000;

/**
 * Looks for payments on their chain and drops those that have failed. One that has just been found done stays while it
 * is young: the user may not know of it yet.
 */
async function dropSettled(payments: Tx[], { chainType, id }: WalletRecord): Promise<Tx[]> {
  const isOld = (tx: Tx) => isOlderThan(tx, HALF_DAY);
  const unsure = UNFOLLOWED.includes(chainType) ? payments : payments.filter(isOld);
  if (unsure.length === 0) return payments;
  const network = selectNetworkByWallet(selectWalletById(id));
  const lookUp = async () => {
    const height = await dispatch(updateBlockHeightChunk(chainType, network));
    await Promise.allSettled(unsure.map((tx) => updateTxStatus(tx, height)));
  };
  await withTimeout(lookUp, LOOKUP_LIMIT).catch(doNothing);
  const isSettled = (tx: Tx) => {
    const status = selectTxById(tx.id)?.status;
    const isInBlock = status === TxStatus.CONFIRMING || status === TxStatus.SUCCESS;
    return status === TxStatus.FAILED || (isInBlock && isOld(tx));
  };
  return payments.filter((tx) => !isSettled(tx));
}

/** Resolves true when the user wants to make a payment that may have been made before. */
export const askToPayAgain = (): Promise<boolean> =>
  new Promise((resolve) => {
    const buttons = [
      { text: t('cancel'), style: 'cancel' as const, onPress: () => resolve(false) },
      { text: t('confirm'), onPress: () => resolve(true) },
    ];
    showAlert(null, t('exist_the_same_transaction'), buttons, { onDismiss: () => resolve(false) });
  });

/** Asks before a payment that looks like a second press; resolves true when it may be made. */
export async function handleDoublePayment(payment: Payment): Promise<boolean> {
  const earlier = await dropSettled(findSamePayments(payment), payment.selectedWallet);
  return earlier.length === 0 || askToPayAgain();
}

export function handleEstimateGasError(error: unknown, resolve?: (goesOn: false) => void): void {
  resolve?.(false);
  showAlert(null, `${t('estimate_gas_failed')}\n\n${toFailureText(error)}`);
}

export function logSignFlow({
  signParams,
  previewParams,
}: {
  signParams: { chainType: ChainType };
  previewParams: { symbol?: string };
}): void {
  track('transfer_send_next$success', { chainType: signParams.chainType, symbol: previewParams.symbol });
}
