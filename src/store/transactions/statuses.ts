import { byChain, chains } from '@/base/chains';
import { type ChainType, findByChain, isEthereum, isFilecoin } from '@/base/chainTypes';

export const txStatus = {
  /** Signed, but no node has taken it yet. */
  unsubmit: 'UNSUBMIT',
  /** Taken by a node, in no block yet. */
  pending: 'PENDING',
  /** In a block that is not deep enough to be final. */
  confirming: 'CONFIRMING',
  success: 'SUCCESS',
  failed: 'FAILED',
  /** Another transaction took its nonce. */
  replaced: 'REPLACED',
  /** In no block after the chain's time limit. */
  timeout: 'TIMEOUT',
} as const;

export type TxStatusValue = (typeof txStatus)[keyof typeof txStatus];

export const TxStatus = {
  UNSUBMIT: txStatus.unsubmit,
  PENDING: txStatus.pending,
  CONFIRMING: txStatus.confirming,
  SUCCESS: txStatus.success,
  FAILED: txStatus.failed,
  REPLACED: txStatus.replaced,
} as const;

type Status = string | null | undefined;

const isOneOf =
  (...group: TxStatusValue[]) =>
  (status: Status): boolean =>
    group.some((member) => member === status);

export const isNotConfirmed = isOneOf(
  txStatus.unsubmit,
  txStatus.pending,
  txStatus.confirming,
  txStatus.timeout,
);
export const isFailed = isOneOf(txStatus.replaced, txStatus.failed);
export const isTimeout = isOneOf(txStatus.timeout);
export const isTxStatus = isOneOf(...Object.values(txStatus));

/** After how many blocks on top of its own a transaction is final. */
export const CONFIRM_NUMBER_MAP = byChain('confirmations');

/** What a row shows as required on networks that name a safe block. */
export const SAFE_BLOCK_CONFIRM_NUMBER = 48;

/** How often a tracker looks for a receipt after the nonce was taken. */
export const TX_AS_REPLACED_BLOCK_NUM = 10;

const DEFAULT_TIME_LIMIT = 48 * 60 * 60 * 1000;

/** How long, in milliseconds, a transaction may wait for a block. */
export const getTimeLimit = (chainType: ChainType): number =>
  findByChain(chains, chainType)?.timeLimit ?? DEFAULT_TIME_LIMIT;

/** Sends of these chains are numbered, so that a later one can take the place of one that waits. */
export const hasAccountNonce = (chainType: unknown): boolean =>
  isEthereum(chainType) || isFilecoin(chainType);
