import { isEos } from '@/base/chainTypes';
import { formatAssetBalance, PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { isContractTx } from '@/base/validators';
import { type TextKey, t, tt } from '@/i18n/translate';
import type { TxRecord } from '@/store/models/types';
import { TxType } from '@/store/transactions/historyTx';
import { txStatus } from '@/store/transactions/statuses';
import type { icon } from '@/ui/style';
import { color } from '@/ui/style';

/** The server names no type where it knows of none. */
export const translateTxType = (txType?: string | null): string => {
  const shown = !txType || txType === TxType.CHANGED ? TxType.CONTRACT_CALL : txType;
  return tt(`semantic_tx_type_${shown.toLowerCase()}`);
};

export const translateErrorMsg = (message?: string | null): string =>
  message ? `${t('tx_fail_error_msg')}${message}` : t('tx_failed');

const TYPE_ICONS = {
  SEND: 'txSend',
  RECEIVE: 'txReceive',
  CONTRACT_CALL: 'txContract',
  APPROVAL: 'txApprove',
  DEPOSIT: 'txDeposit',
  WITHDRAW: 'txWithdraw',
  ADD_LIQUIDITY: 'txAddLiquidity',
  REMOVE_LIQUIDITY: 'txRemoveLiquidity',
  TRADE: 'txTrade',
  CLAIM: 'txClaim',
  STAKE: 'txStake',
  UNSTAKE: 'txUnStake',
  MINT: 'txMint',
} as const;

type IconKey = keyof typeof icon;

export function deriveTxTypeIcon(txType: unknown, status: unknown): IconKey {
  if (txType === TxType.ETHER_GAS_USED) return status === txStatus.success ? 'txFee' : 'txFeeFail';
  // The sign of an allowance holds a tick.
  if (txType === TxType.APPROVAL && status === txStatus.failed) return 'txContract';
  const isKnown = typeof txType === 'string' && Object.hasOwn(TYPE_ICONS, txType);
  return isKnown ? TYPE_ICONS[txType as keyof typeof TYPE_ICONS] : 'contractFee';
}

interface StatusLook {
  key: TextKey;
  contractKey?: TextKey;
  color: string;
  source: IconKey;
}

const FAILED = {
  contractKey: 'contract_failed',
  key: 'failed',
  color: color.riskToken,
  source: 'txFailedNew',
} as const;
const SUCCESS = {
  contractKey: 'contract_success',
  key: 'success',
  color: '#53C884',
  source: 'txSuccessNew',
} as const;

const STATUS_LOOKS = new Map<string | undefined, StatusLook>([
  [txStatus.unsubmit, { key: 'unsubmit', color: color.label, source: 'txUnsubmitNew' }],
  [txStatus.pending, { key: 'pending', color: color.info, source: 'txPendingNew' }],
  [txStatus.confirming, { key: 'confirming', color: color.info, source: 'txPendingNew' }],
  [txStatus.failed, FAILED],
  [txStatus.replaced, FAILED],
  [
    txStatus.timeout,
    { contractKey: 'contract_timeout', key: 'timeout', color: color.t12, source: 'txFailedNew' },
  ],
]);

const EOS_ACTIONS = new Map<string, TextKey>([
  ['delegatebw', 'staked'],
  ['undelegatebw', 'undelegatebw'],
  ['voteproducer', 'vote_producer'],
  ['buyram', 'buy_ram'],
  ['sellram', 'sell_ram'],
  ['newaccount', 'new_account'],
  ['refund', 'refund'],
]);

function getSuccessText({ chainType, actionName }: Partial<TxRecord>): string {
  const success = t('success');
  if (!isEos(chainType) || typeof actionName !== 'string' || !actionName || actionName === 'transfer') {
    return success;
  }
  return `${tt(EOS_ACTIONS.get(actionName) ?? actionName)} ${success}`;
}

/** A stake that is taken back moves nothing yet: it arrives when it is claimed. */
export const movesNothing = ({ actionName }: Partial<TxRecord>): boolean => actionName === 'undelegatebw';

export function getAmountSign(tx: Partial<TxRecord>, amount: Numeric): string {
  if (toBN(amount).isZero() || movesNothing(tx)) return '';
  return tx.direction === 'SEND' ? '-' : '+';
}

/** How the status of a transaction is shown. */
export function getTxStatus(tx: Partial<TxRecord>) {
  const look = STATUS_LOOKS.get(tx.status) ?? SUCCESS;
  const { contractKey, key, color, source } = look;
  const contractText = contractKey && isContractTx(tx) ? t(contractKey) : undefined;
  return {
    text: contractText ?? (look === SUCCESS ? getSuccessText(tx) : t(key)),
    textStyle: { color },
    source,
  };
}

/** The service tells a fee in base units; of its own payments the app keeps a text that names the coin. */
export function formatFeeTotal(total: string | null | undefined, symbol?: string): string {
  if (!total) return PLACEHOLDER_VALUE;
  if (!toBN(total).isFinite()) return total;
  return [formatAssetBalance(total, 18), symbol].filter(Boolean).join(' ');
}

/** The same as a loss, which nothing isn't. */
export const formatPaidFee = (...fee: Parameters<typeof formatFeeTotal>): string =>
  `${toBN(fee[0]).isZero() ? '' : '-'}${formatFeeTotal(...fee)}`;
