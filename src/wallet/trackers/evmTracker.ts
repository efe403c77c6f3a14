import { isUpperCaseEqual, toChecksumAddress } from '@/base/addresses/addresses';
import { isEthereumMainnetOrEthereumGoerli } from '@/base/caip2';
import { chainTypes, isEthereum } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { toBN } from '@/base/math';
import { printInfo } from '@/base/text';
import { isHexString } from '@/chains/ethereum/callData';
import { type EthereumOperations, type EthReceipt, ethereumClient } from '@/chains/ethereum/client';
import { type MatchedError, matchEthSendMsg } from '@/chains/failures/sendErrors';
import type { NetworkRecord } from '@/store/models/types';
import { getTimestamp } from '@/store/serverTime';
import { dispatch } from '@/store/storeAccessor';
import {
  isErrorMatchImported,
  isErrorMatchReplaced,
  isInValidNonce,
  isNonceTaken,
  isOwnSend,
  makeSameNonceTxAsReplaced,
  updateRetryCount,
} from '@/store/transactions/nonce';
import { txStatus } from '@/store/transactions/statuses';
import { updateTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxById } from '@/store/transactions/txSelectors';
import { getNodeOf, isHeldBy } from '@/wallet/senders/ethereumNode';
import { updateChain } from '@/wallet/trackers/chainRecords';
import {
  type BlockUpdate,
  countMissingReceipt,
  finishTx,
  followBlocks,
  markAsConfirming,
  recheckReplacedTxs,
  type StoredTx,
  selectOpenTxs,
  selectRetryableTxs,
  updateOpenTx,
} from '@/wallet/trackers/followedTxs';

const CONFIRMATIONS = 12;
/** In seconds. */
const MAX_POOL_AGE = 1800;
const SAFE_BLOCK_ATTEMPTS = 3;

type Height = number | null;

const isOlderThan = (age: number, { timestamp }: Pick<Tx, 'timestamp'>) =>
  getTimestamp() - Number(timestamp) > age;

const isFinal = (block: number, latest: number, safe: Height) =>
  safe ? block <= safe : latest - block >= CONFIRMATIONS;

export function normalizeTxReceiptStatus(status: string | number | null | undefined): number | null {
  return status === null || status === undefined ? null : Number(status);
}

const getNonceOf = ({ walletAddress, address, ...tx }: Tx) =>
  getNodeOf(tx).getNonce(walletAddress ?? address ?? '');

export async function checkIfNonceTakenAsync(tx: Tx): Promise<boolean> {
  if (isInValidNonce(tx.nonce)) return false;
  try {
    return isNonceTaken(tx.nonce, await getNonceOf(tx));
  } catch {
    return false;
  }
}

export const isTransactionInMempoolAsync = async (hash: string): Promise<boolean> =>
  Boolean(await isHeldBy(ethereumClient, hash));

export const isErrorMatchGasPriceTooLow = ({ message }: Pick<MatchedError, 'message'>): boolean =>
  message === 'replacement_transaction_underpriced' || message === 'gas_price_too_low';

/** What the transaction has cost, in wei; rollups also charge for its place on the first layer. */
function readPaidFee({ fee }: Tx, { gasUsed, effectiveGasPrice, l1Fee }: EthReceipt): Tx['fee'] {
  if (!isHexString(effectiveGasPrice)) return fee;
  const total = toBN(effectiveGasPrice)
    .times(gasUsed)
    .plus(isHexString(l1Fee) ? l1Fee : 0);
  const paid = { gasUsed, gasPricePaid: toBN(effectiveGasPrice).toFixed(), total: total.toFixed() };
  return typeof fee === 'object' ? { ...fee, ...paid } : paid;
}

async function followWithoutReceipt(tx: StoredTx, node: EthereumOperations): Promise<void> {
  if (tx.status === txStatus.replaced || !isOwnSend(tx)) return;
  if (await checkIfNonceTakenAsync(tx)) return countMissingReceipt(tx);
  if (!isOlderThan(MAX_POOL_AGE, tx)) return;
  const isInPool = Boolean(await node.getTransaction(tx.txHash));
  updateOpenTx(tx.id, { status: isInPool ? txStatus.pending : txStatus.unsubmit });
}

/** One step of one transaction towards its final status; a node that doesn't answer changes nothing. */
export async function updateConfirmationsAsync(tx: StoredTx, latest: number, safe: Height): Promise<void> {
  try {
    const node = getNodeOf(tx);
    const receipt = await node.getTransactionReceipt(tx.txHash);
    if (!receipt) return await followWithoutReceipt(tx, node);

    const { blockNumber, gasUsed } = receipt;
    const status = normalizeTxReceiptStatus(receipt.status);
    if (blockNumber <= 0) return;
    if (isFinal(blockNumber, latest, safe) && (status === 0 || status === 1)) {
      const fee = readPaidFee(tx, receipt);
      finishTx(tx, { status: status === 1 ? txStatus.success : txStatus.failed, blockNumber, gasUsed, fee });
    } else if (latest >= blockNumber) {
      markAsConfirming(tx.id, blockNumber);
    }
  } catch {
    // The next block brings the next attempt.
  }
}

export const haveUnfishedTxs = (network: NetworkRecord): boolean => selectOpenTxs(network).length > 0;

export function updateConfirmations(network: NetworkRecord, latest: number, safe: Height): void {
  for (const tx of selectOpenTxs(network)) void updateConfirmationsAsync(tx, latest, safe);
}

export const checkDroppedTxsReceipt = (network: NetworkRecord, latest: number, safe: Height): void =>
  recheckReplacedTxs(network, (tx) => updateConfirmationsAsync(tx, latest, safe));

/**
 * Sends a stored transaction again. True when the node has it now; rejects with the matched error otherwise.
 * Without the latest height the attempt doesn't count.
 */
export async function sendRawTxAsync(tx: StoredTx, latest?: number): Promise<boolean> {
  const node = getNodeOf(tx);
  const setPending = () => updateOpenTx(tx.id, { status: txStatus.pending });
  try {
    const hash = await node.sendRawTransaction(String(tx.rawTx));
    if (hash) setPending();
    else updateRetryCount(tx, latest);
    return Boolean(hash);
  } catch (error) {
    const matched = matchEthSendMsg(error);
    if (isErrorMatchImported(matched) || (await isHeldBy(node, tx.txHash))) {
      setPending();
      return true;
    }
    if (isErrorMatchReplaced(matched)) updateOpenTx(tx.id, { _err_nonce_too_low: true });
    // The pool holds another transaction with this nonce.
    else if (isErrorMatchGasPriceTooLow(matched)) setPending();
    throw matched;
  }
}

const selectUnsentTxs = (network: NetworkRecord, latest: number) =>
  selectRetryableTxs(network, latest).filter((tx) => !tx._err_nonce_too_low);

export function retryUnsubmitTxs(latest: number, network: NetworkRecord): void {
  for (const tx of selectUnsentTxs(network, latest)) sendRawTxAsync(tx, latest).catch(doNothing);
}

/** Gives the account's payments that no node has taken yet a last chance before another one takes their nonce. */
export async function sendUnsubmitTxs(network: NetworkRecord, address: string): Promise<void> {
  const unsent = selectUnsentTxs(network, Number.POSITIVE_INFINITY).filter((tx) =>
    isUpperCaseEqual(tx.walletAddress ?? tx.address, address),
  );
  await Promise.all(unsent.map((tx) => sendRawTxAsync(tx).catch(doNothing)));
}

/** What the node knows of a transaction in a block, by its hash alone; nothing when it has no receipt. */
export async function readMinedTx(tx: Pick<Tx, 'txHash' | 'caip2' | 'chainId'>) {
  const node = getNodeOf(tx);
  const [sent, receipt] = await Promise.all([
    node.getTransaction(tx.txHash),
    node.getTransactionReceipt(tx.txHash),
  ]);
  const status = normalizeTxReceiptStatus(receipt?.status);
  if (!sent || !receipt || (status !== 0 && status !== 1)) return undefined;
  return {
    txFrom: toChecksumAddress(String(sent.from), chainTypes.ETHEREUM),
    nonce: sent.nonce,
    status: status === 1 ? txStatus.success : txStatus.failed,
    blockNumber: receipt.blockNumber,
  };
}

/** Asks the node about a fresh send that only the wallet server knows; false for one that is too old for it. */
export async function verifyServerTxStatus(tx: Tx, id: string): Promise<boolean> {
  if (isOlderThan(MAX_POOL_AGE, tx)) return false;
  const mined = await readMinedTx(tx).catch(() => undefined);
  if (mined) {
    const isOwn = isUpperCaseEqual(mined.txFrom, tx.walletAddress ?? tx.address);
    if (isOwn) makeSameNonceTxAsReplaced({ ...tx, nonce: mined.nonce });
  } else if (selectTxById(id)) dispatch(updateTx({ id, status: txStatus.confirming }));
  return true;
}

const safeBlockFailures = new Map<string, number>();

/** Null where the rule of the twelve blocks counts. Some nodes know no safe block. */
async function readSafeBlock(network: NetworkRecord): Promise<Height> {
  const { caip2 } = network;
  if (!isEthereumMainnetOrEthereumGoerli(caip2) || !haveUnfishedTxs(network)) return null;
  try {
    const block = await getNodeOf(network).getBlockByNumber(['safe', false]);
    safeBlockFailures.delete(caip2);
    return block && Number(block.number);
  } catch (error) {
    const failures = (safeBlockFailures.get(caip2) ?? 0) + 1;
    safeBlockFailures.set(caip2, failures);
    if (failures < SAFE_BLOCK_ATTEMPTS) throw error;
    return null;
  }
}

async function followBlock({ latestBlockNumber: latest, network }: BlockUpdate): Promise<void> {
  if (!isEthereum(network.chainType)) return;
  const safe = await readSafeBlock(network);
  dispatch(
    updateChain({ id: network.chainType, block: { [network.caip2]: { latest, safe: safe ?? undefined } } }),
  );
  updateConfirmations(network, latest, safe);
  checkDroppedTxsReceipt(network, latest, safe);
  setTimeout(() => retryUnsubmitTxs(latest, network), 0);
}

/** The height of a block that can't be followed has not been stored, so it is announced again. */
const tryFollowBlock = (update: BlockUpdate): void => {
  followBlock(update).catch((error) => printInfo('Following a block failed', error));
};

/** Follows the open transactions of the current EVM network until they are final. */
export const EvmTxStateManager = {
  start: () => followBlocks(tryFollowBlock),
  haveUnfishedTxs,
  updateConfirmations,
  updateConfirmationsAsync,
  checkDroppedTxsReceipt,
  retryUnsubmitTxs,
  sendRawTxAsync,
  checkIfNonceTakenAsync,
  isTransactionInMempoolAsync,
  verifyServerTxStatus,
  isErrorMatchGasPriceTooLow,
  normalizeTxReceiptStatus,
};
