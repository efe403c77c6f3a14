import { type ChainType, isEos } from '@/base/chainTypes';
import { ErrorReporter } from '@/base/errorReporter';
import { formatNumHelper, fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { messageOf } from '@/base/text';
import { sendFailures } from '@/chains/cosmos/failures';
import { tronErrorMessageFormat } from '@/chains/tron/errors';
import { t, tt } from '@/i18n/translate';
import { genWalletId } from '@/store/models/ids';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { selectAssetTokensByWallet } from '@/store/tokens/tokenSelectors';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';

/** What a failed broadcast means. */
export interface MatchedError {
  /** The failure says nothing about the transaction itself, which may have reached the network. */
  isUnknown: boolean;
  /** A text key, or the failure's own words. */
  message: string;
  /** The node has the transaction already. */
  imported?: true;
}

export type SendErrorMatcher = (failure: unknown) => MatchedError;

/** Matching can take the cube of the length: what a broken node writes would stop the app. */
const MAX_LENGTH = 2000;

export function textOf(failure: unknown): string {
  const { message } = (failure ?? {}) as { message?: unknown };
  return String(message || failure).slice(0, MAX_LENGTH);
}

type Phrases = readonly (readonly [phrase: string, message: string, isUnknown?: boolean])[];

const findPhrase = (failure: unknown, phrases: Phrases) => {
  const text = textOf(failure).toLowerCase();
  return phrases.find(([phrase]) => text.includes(phrase));
};

const FAILED_REQUEST = 'request failed with status code';
const statusText = (code: string) => t('request_failed_with_status_$code', { code });

const connectionFailures: Phrases = [
  ['connection timeout', 'connection_timeout'],
  ['request timed out', 'connection_timeout'],
  ['invalid json rpc response:', 'invalid_response'],
  ['network error', 'transaction_network_error'],
  ['internal server error', '500'],
  ['bad gateway', '502'],
  ['service temporarily unavailable', '503'],
  ['service unavailable', '503'],
  ['gateway timeout', '504'],
  ['gateway time-out', '504'],
  ['timeout of', 'timeout'],
  ['stream timeout', 'timeout'],
  ['请求超时', 'timeout'],
  [FAILED_REQUEST, ''],
  ['upstream', 'transaction_network_error'],
  ['request timeout', 'timeout'],
  ['null response', 'invalid_response'],
  ['result is undefined', 'invalid_response'],
];

/** What gateways answer in the node's place: a line, or a page, which the app's client describes in its own words. */
const GATEWAY_ANSWER = /^(?:error code: )?([45]\d\d)(?:: |$)|<title>[^<]*?\b([45]\d\d)\b/i;

/** The client's codes for a request without an answer, which devices describe in words of their own. */
const NO_ANSWER = ['ERR_NETWORK', 'ECONNABORTED', 'ECONNRESET', 'ETIMEDOUT'];

/** Failures on the way to the node or back. */
export function matchCommonSendMsg(failure: unknown): MatchedError | undefined {
  const unknown = (message: string): MatchedError => ({ isUnknown: true, message });
  const [phrase, message = ''] = findPhrase(failure, connectionFailures) ?? [];
  if (phrase === FAILED_REQUEST) return unknown(statusText(/\d{3}/.exec(textOf(failure))?.[0] ?? ''));
  if (phrase !== undefined) return unknown(/^\d/.test(message) ? statusText(message) : message);

  const [, ofLine, ofPage] = GATEWAY_ANSWER.exec(textOf(failure)) ?? [];
  const status = ofLine ?? ofPage;
  if (status) return unknown(statusText(status));
  // The answer was none that a node gives.
  if (failure instanceof TypeError) return unknown('invalid_response');
  const { code } = (failure ?? {}) as { code?: unknown };
  return NO_ANSWER.some((known) => known === code) ? unknown('transaction_network_error') : undefined;
}

/** The first that fits counts. */
const ethereumFailures: [pattern: RegExp, message: string][] = [
  [/exceeds.+?gas.*?limit|gas.+?beyond.+?limit/i, 'exceeds_block_gas_limit'],
  [
    /replacement.+?transaction.+?underpriced|transaction.+?same.+?nonce|replacement ?not ?allowed|not replace existing/i,
    'replacement_transaction_underpriced',
  ],
  [
    /\bknown.+?transaction|already.*?known|transaction.+?already.+?imported/i,
    'transaction_was_already_imported',
  ],
  [/(nonce|sequence).+?too.+?low|old ?nonce/i, 'nonce_too_low'],
  [
    /underpriced|gas.*?price.+?(too.+?low|below)|less.+?than.+?base.*?fee|fee ?too ?low|fee < minimum/i,
    'gas_price_too_low',
  ],
  [/(insufficient|not enough).+?(funds|balance)|cost exceeds.+?balance/i, 'insufficient_funds'],
  [/gas.+?too.+?low|insufficient.+?gas|below.+?gas|out.+?of.+?gas/i, 'gas_too_low'],
  [/txpool.+?full/i, 'too_many_transactions_in_the_queue'],
  [/invalid.+?chain.+?id/i, 'invalid_chain_id'],
  [/invalid.+?sender|sender.+?not.+?permitted|forbidden.+?sender.+?/i, 'invalid_sender'],
  [
    /transaction.+?reverted|oversized.+?data|missing.+?input|transaction.+?signed|invalid.+?message.+?format|execution.+?reverted|dropped/i,
    'invalid_transaction',
  ],
  [/bad.+?sequence|sequence.+?too.+?high|invalid.+?nonce/i, 'invalid_nonce'],
  [/connection.+?error/i, 'invalid_connection'],
  [/provider.+?invalid/i, 'invalid_provider'],
];

export const matchEthSendMsg: SendErrorMatcher = (failure) => {
  const common = matchCommonSendMsg(failure);
  if (common) return common;
  const text = textOf(failure);
  const message = ethereumFailures.find(([pattern]) => pattern.test(text))?.[1];
  if (!message) return { isUnknown: true, message: text };
  const isImported = message === 'transaction_was_already_imported';
  return { isUnknown: false, message, ...(isImported && { imported: true as const }) };
};

const makeMatcher =
  (phrases: () => Phrases, isOtherUnknown = false): SendErrorMatcher =>
  (failure) => {
    const common = matchCommonSendMsg(failure);
    if (common) return common;
    const [, message, isUnknown = false] = findPhrase(failure, phrases()) ?? [];
    return message === undefined
      ? { isUnknown: isOtherUnknown, message: textOf(failure) }
      : { isUnknown, message };
  };

/** Bitcoin, Litecoin and Bitcoin Cash. */
export const matchBtcSendMsg = makeMatcher(() => [
  ['invalid sender', 'invalid_sender'],
  ['txn-mempool-conflict', 'txn_mempool_conflict'],
  ['transaction already in block chain', 'transaction_already_in_block_chain', true],
]);

export const matchNervosSendMsg = makeMatcher(() => [
  ['transactionpoolfull', 'too_many_transactions_in_the_queue', true],
  ['pooltransactionduplicated', 'transaction_already_in_block_chain', true],
  ['outpoint', 'outpoint_dead'],
]);

const matchSubstratePhrases = makeMatcher(() => [
  ['invalid transaction', 'invalid_transaction'],
  ['contract.counter', 'transactions_are_too_frequently'],
]);

/** Kusama, Polkadot and Tezos. */
export const matchSubstrateSendMsg: SendErrorMatcher = (failure) => {
  const matched = matchSubstratePhrases(failure);
  const { code, data } = (failure ?? {}) as { code?: unknown; data?: unknown };
  return matched.message === 'invalid_transaction' && code && data
    ? { ...matched, message: `(${code})${data}` }
    : matched;
};

export const matchFilecoinSendMsg = makeMatcher(() => [
  ['nonce too low', 'nonce_too_low'],
  ['too low gaspremium', 'gas_premium_too_low'],
  ['already in mpool', 'transaction_was_already_imported'],
  ['too many pending messages', 'too_many_transactions_in_the_queue'],
  ['not enough funds', 'insufficient_funds'],
]);

export const matchTronSendMsg: SendErrorMatcher = (failure) =>
  matchCommonSendMsg(failure) ?? { isUnknown: false, message: tronErrorMessageFormat(failure).message };

export const matchCosmosSendMsg = makeMatcher(() => sendFailures, true);

/** What a failed broadcast means. Of a gateway's answer the status counts, in whatever words it comes. */
export function matchBroadcast(failure: unknown, match: SendErrorMatcher): MatchedError {
  const { status = 0 } = (failure ?? {}) as { status?: number };
  const message = statusText(String(status));
  // A gateway that answers so has passed the payment on and waited in vain. Nodes refuse with 500 at most.
  if (status === 408 || status === 499 || status > 500) return { isUnknown: true, message };
  const matched = match(failure);
  const isRefused = matched.isUnknown && status >= 400 && status < 500;
  return isRefused ? { isUnknown: false, message } : matched;
}

/** How nodes refuse a transaction that they hold already, for instance since an answer was lost. */
const HELD =
  /already (known|imported|exists in cache|in mpool|in mempool|in utxo set)|txn-already|dup_transaction_error|duplicate transaction|DuplicatedTransaction/i;

/** Filecoin's nodes hold another message with the same nonce. */
const OTHER_HELD = /replace by fee/i;

/** The payment is on its way, whatever the failure looks like. */
export const isHeldByNode = (failure: unknown): boolean =>
  HELD.test(textOf(failure)) && !OTHER_HELD.test(textOf(failure));

/** What the user reads when a transaction could not be sent. */
export function handleMsg(failure: unknown, chainType: ChainType): string {
  const message = textOf(failure);
  if (isEos(chainType)) return tt(message);
  if (message === 'outpoint_dead') return t('$symbol_utxo_in_mempool', { symbol: 'CKB' });
  const { scope } = (failure ?? {}) as { scope?: string };
  return scope ? `${scope}: ${tt(message)}` : tt(message);
}

/** The wallet's record holds the hint for its password. */
const SECRETS = ['password', 'derivedKey', 'fileId', 'selectedWallet'];

const toReportText = ({ fileId, ...record }: Record<string, unknown>) =>
  JSON.stringify(record, (name, value) => {
    // The signature of a Cosmos transaction names the key under "id".
    if (SECRETS.includes(name) || (fileId && value === fileId)) return undefined;
    return typeof value === 'bigint' ? String(value) : value;
  });

export function reportTransactionErrorToSentry(
  failure: unknown,
  signedResult: unknown,
  payParams: object,
): void {
  try {
    const params = toReportText({ ...payParams, signedResult });
    const text = failure instanceof Error ? failure : messageOf(failure);
    ErrorReporter.captureMessage(`transaction error: ${text}`, { extras: { params } });
  } catch {
    // The user waits for the outcome of the send, which a report must not change.
  }
}

export function returnWithAlert({ valid, message }: { valid: boolean; message?: string }): boolean {
  if (!valid) showAlert('', message);
  return valid;
}

/** The fee in ether. */
export const formatFeeToUnit = (gasPrice: Numeric, gasLimit: Numeric): number =>
  Number(formatNumHelper(8)(fromDecimalToUnit(toBN(gasPrice).times(toBN(gasLimit)), 18)));

const toWalletId = (address: string) => genWalletId('ETHEREUM', address);

export const getWalletById = (address: string): WalletRecord | null => selectWalletById(toWalletId(address));

export const getAsset = (address: string, tokenAddress: string): AssetTokenRecord | undefined =>
  selectAssetTokensByWallet(toWalletId(address)).find((token) => token.address === tokenAddress);
