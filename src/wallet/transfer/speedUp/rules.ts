import { type ChainType, chainTypes, isEthereum, isFilecoin } from '@/base/chainTypes';
import { is } from '@/base/is';
import { chainClients } from '@/chains/chainClients';
import { getTimestamp } from '@/store/serverTime';
import { TxStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';

export const SPEED_ABLE_CHAIN_TYPES: readonly ChainType[] = [chainTypes.ETHEREUM, chainTypes.FILECOIN];
export const CANCEL_ABLE_CHAIN_TYPES: readonly ChainType[] = [chainTypes.ETHEREUM];

/** In seconds. */
const PENDING_LONG = 120;

type AccountNonce = number | string | null | undefined;

const isOneOf = (list: readonly ChainType[]) => (chainType: unknown) => list.includes(chainType as ChainType);
export const isChainSpeedAble = isOneOf(SPEED_ABLE_CHAIN_TYPES);
export const isChainCancelAble = isOneOf(CANCEL_ABLE_CHAIN_TYPES);

export const isTxPendingLongTime = (tx: Tx | null | undefined): boolean =>
  tx?.status === TxStatus.PENDING &&
  tx.direction === 'SEND' &&
  getTimestamp() - Number(tx.timestamp) > PENDING_LONG;

/** Only the account's next transaction can be replaced with effect: later ones wait for it. */
const isNext = ({ nonce }: Tx, accountNonce: AccountNonce) =>
  !is.nil(nonce) && !is.nil(accountNonce) && Number(nonce) === Number(accountNonce);

export const isTxSpeedAble = (tx: Tx | null | undefined, accountNonce: AccountNonce): boolean =>
  Boolean(tx?.rawSignParams) &&
  isChainSpeedAble(tx?.chainType) &&
  isTxPendingLongTime(tx) &&
  isNext(tx as Tx, accountNonce);

export const isTxCancelAble = (tx: Tx | null | undefined, accountNonce: AccountNonce): boolean =>
  isChainCancelAble(tx?.chainType) &&
  isTxSpeedAble(tx, accountNonce) &&
  !tx?.speedTo &&
  tx?.address !== tx?.counterparty;

export function genGetNonceFunc(chainType: ChainType): ((address: string) => Promise<number>) | undefined {
  if (isEthereum(chainType)) return (address) => chainClients.ETHEREUM.getNonce(address);
  return isFilecoin(chainType) ? (address) => chainClients.FILECOIN.getNonce(address) : undefined;
}
