import { isOmniToken, isUpperCaseEqual } from '@/base/addresses/addresses';
import {
  type ChainType,
  chainTypes,
  findByChain,
  isBitcoinLike,
  isEthereum,
  isFilecoin,
  isNervos,
  type WalletChainType,
} from '@/base/chainTypes';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { chainClients } from '@/chains/chainClients';
import { isERC20TokenTransfer } from '@/chains/ethereum/callData';
import { genSendEventId, genTxId, type TxKey } from '@/store/models/ids';
import { genRecordId } from '@/store/models/txRecords';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import {
  CONFIRM_NUMBER_MAP,
  isNotConfirmed,
  isTxStatus,
  type TxStatusValue,
  txStatus,
} from '@/store/transactions/statuses';
import {
  checkTxIsConfirmed,
  createTx,
  deleteTx,
  isLagerUTXO,
  updateTx,
} from '@/store/transactions/transactions';
import { readServerTx, type Tx, withOwnPayment } from '@/store/transactions/txRecord';
import { selectTxById } from '@/store/transactions/txSelectors';
import { verifyServerTxStatus } from '@/wallet/trackers/evmTracker';

type Height = number | null | undefined;

const toKey = ({ chainType, chainId, txHash, contractAddress, direction }: Tx): TxKey => ({
  chainType,
  chainId,
  txHash,
  contractAddress,
  direction,
});

/** The server calls a transaction done as soon as a block holds it. */
const withDepth = (tx: Tx, chainType: ChainType, latestBlock: Height): Tx =>
  tx.status === txStatus.success && !checkTxIsConfirmed(tx.blockNumber, latestBlock, chainType)
    ? { ...tx, status: txStatus.confirming }
    : tx;

const adjustBitcoinTx = (tx: Tx, address: string): Tx => ({
  ...tx,
  address,
  counterparty: tx.counterparty || 'Coinbase',
  ...(isLagerUTXO(tx) && { vin: null, vout: null }),
});

/** Of a payment that it has signed itself, the app knows these better. */
const pickSigned = ({ counterparty, amount, nonce }: Tx): Partial<Tx> => ({
  ...(counterparty !== undefined && { counterparty }),
  ...(amount !== undefined && { amount }),
  nonce,
});

const isEthereumSend = ({ chainType, direction }: Tx) => isEthereum(chainType) && direction === 'SEND';

const toEventId = (tx: Tx) => genSendEventId({ ...toKey(tx), actionIndex: tx.eventIndex });

/** Which of a transaction's sends of one token the stored record is. */
function findStoredSend(stored: Tx, sends: Tx[]): Tx | undefined {
  if (!is.nil(stored.eventIndex)) {
    return sends.find(({ eventIndex }) => String(eventIndex) === String(stored.eventIndex));
  }
  const isOwn = stored.rawTx !== undefined;
  if (!isOwn) return sends[0];
  const { data } = stored;
  // A plain transfer happens once, though some tokens keep a part of it.
  const isTransfer = isERC20TokenTransfer(data);
  const found = sends.find(
    ({ counterparty, amount }) =>
      isUpperCaseEqual(counterparty, stored.counterparty) &&
      (isTransfer || toBN(amount || 0).eq(toBN(stored.amount || 0))),
  );
  // Whom a contract pays when it is called, the app can't know.
  const isOtherCall = Boolean(data) && data !== '0x' && !isTransfer;
  return found ?? (isOtherCall ? sends[0] : undefined);
}

/**
 * Of several sends of one token in one transaction, one has the plain id, which the app's own record bears too; the
 * others are told apart by their events.
 */
function getSendId(tx: Tx, page: Tx[]): string {
  const id = genTxId(toKey(tx));
  if (is.nil(tx.eventIndex)) return id;
  const sends = page.filter(
    (other) => isEthereumSend(other) && genTxId(toKey(other)) === id && !selectTxById(toEventId(other)),
  );
  const stored = selectTxById(id);
  const plain = stored ? findStoredSend(stored, sends) : sends[0];
  return plain?.eventIndex === tx.eventIndex ? id : toEventId(tx);
}

/** The stored record of what the server tells of: the app's own has no index of its action yet. */
export function findStored(tx: Tx): Tx | null {
  if (isEthereum(tx.chainType)) return selectTxById(tx.id);
  const ids = [genRecordId(tx), genTxId(toKey(tx)), genTxId({ ...toKey(tx), actionIndex: -1 })];
  return ids.map((id) => selectTxById(id)).find(Boolean) ?? null;
}

/** Stores a page of the wallet server's history; what trackers know better than the server stays. */
export function insertTxs(
  txs: Tx[],
  chainType: ChainType,
  network: NetworkRecord,
  address: string,
  latestBlock?: Height,
): void {
  if (txs.length === 0) return;
  const outdated: string[] = [];
  const unverified: { tx: Tx; id: string }[] = [];

  const page = txs.map((tx): Tx => ({ ...readServerTx(tx), chainType, chainId: network.chainId }));

  const adjustEthereumSend = (told: Tx): Tx => {
    const id = getSendId(told, page);
    const tx = { ...told, id };
    const stored = selectTxById(id);
    if (!stored) {
      unverified.push({ tx, id });
      return tx;
    }
    if (is.nil(stored.nonce) && !isNotConfirmed(stored.status) && !stored.hasReceipt) {
      outdated.push(id);
      return tx;
    }
    const { status: _, ...fields } = tx;
    return { ...fields, ...(stored.rawTx ? pickSigned(stored) : {}) };
  };

  const adjust = (tx: Tx): Tx => {
    if (isBitcoinLike(chainType)) return withDepth(adjustBitcoinTx(tx, address), chainType, latestBlock);
    if (isNervos(chainType)) return withDepth({ ...tx, address }, chainType, latestBlock);
    if (isEthereumSend(tx)) return adjustEthereumSend(tx);
    const { status: _, ...fields } = tx;
    return isFilecoin(chainType) && selectTxById(genTxId(toKey(tx)))?.hasReceipt ? fields : tx;
  };

  const adjusted = page.map(adjust).map((tx) => withOwnPayment(tx, findStored(tx)));
  if (outdated.length > 0) dispatch(deleteTx(outdated));
  dispatch(createTx(adjusted));

  for (const { tx, id } of unverified) {
    const lag = Number(latestBlock ?? Number.NaN) - Number(tx.latestBlockNumber ?? Number.NaN);
    if (lag <= CONFIRM_NUMBER_MAP.ETHEREUM) void verifyServerTxStatus(tx, id);
  }

  if (chainType === chainTypes.EOS || chainType === chainTypes.COSMOS) {
    const local = adjusted
      .map((tx) => genTxId({ ...toKey(tx), actionIndex: -1 }))
      .filter((id) => selectTxById(id));
    if (local.length > 0) dispatch(deleteTx(local));
  }
}

/** True: final; a number: confirmations so far; false or nothing: no news. */
export type StatusAnswer = boolean | number | undefined;

type Lookup = (tx: Tx & { id: string }, latestBlock: Height) => Promise<StatusAnswer>;

const store = (id: string, status: TxStatusValue, blockNumber?: number) => {
  dispatch(updateTx({ id, status, ...(blockNumber !== undefined && { blockNumber }) }));
};

interface BitcoinAnswer {
  confirmations?: number;
  /** Of Omni token transactions: whether the token has really moved. */
  valid?: boolean;
}

const lookUpBitcoin =
  (client: { getRawTransaction(hash: string, contractAddress?: string): Promise<unknown> }): Lookup =>
  async ({ id, txHash, contractAddress, chainType }) => {
    const answer = (await client.getRawTransaction(txHash, contractAddress)) as BitcoinAnswer | null;
    if (!answer) return undefined;
    const confirmations = Number(answer.confirmations ?? 0);
    if (confirmations <= 0) return false;
    if (confirmations < Number(findByChain(CONFIRM_NUMBER_MAP, chainType))) {
      store(id, txStatus.confirming);
      return confirmations;
    }
    if (isOmniToken(contractAddress) && !answer.valid) return confirmations;
    store(id, txStatus.success);
    return true;
  };

/** The status of a transaction whose block is known, for chains that count blocks. */
function storeByDepth({ id, chainType }: Tx & { id: string }, blockNumber: number, latestBlock: Height) {
  const depth = Number(latestBlock) - blockNumber;
  if (!(blockNumber > 0 && depth >= 0)) return undefined;
  const isFinal = depth > Number(findByChain(CONFIRM_NUMBER_MAP, chainType));
  store(id, isFinal ? txStatus.success : txStatus.confirming, blockNumber);
  return isFinal || depth;
}

/** Takes over the wallet server's status when it is one that records know. */
const lookUpServer =
  (getStatus: (tx: Tx) => Promise<{ status?: string } | null | undefined>): Lookup =>
  async (tx) => {
    const status = (await getStatus(tx))?.status;
    if (!isTxStatus(status)) return undefined;
    store(tx.id, status as TxStatusValue);
    return !isNotConfirmed(status);
  };

const toSubstrateQuery = ({ address, txHash, eventIndex }: Tx) => ({ address, txHash, eventIndex });

const lookUps: Record<WalletChainType, Lookup | null> = {
  // Followed by its tracker.
  ETHEREUM: null,
  BITCOIN: lookUpBitcoin(chainClients.BITCOIN),
  LITECOIN: lookUpBitcoin(chainClients.LITECOIN),
  BITCOINCASH: lookUpBitcoin(chainClients.BITCOINCASH),
  EOS: async (tx, latestBlock) => {
    const { blockNumber } = await chainClients.EOS.getRawTransaction(tx.txHash);
    return storeByDepth(tx, Number(blockNumber), latestBlock);
  },
  NERVOS: async (tx, latestBlock) => {
    const { txStatus: inclusion } = await chainClients.NERVOS.getRawTransaction(tx.txHash);
    if (!inclusion?.blockHash) return undefined;
    const { header } = await chainClients.NERVOS.getBlock(inclusion.blockHash);
    return storeByDepth(tx, Number(header.number), latestBlock);
  },
  COSMOS: async ({ id, txHash }, latestBlock) => {
    const answer = await chainClients.COSMOS.getRawTransaction(txHash);
    const height = Number(answer?.height);
    if (!(height > 0 && Number(latestBlock) >= height)) return false;
    // A block also holds transactions that the chain refused to carry out.
    store(id, answer.code ? txStatus.failed : txStatus.success, height);
    return true;
  },
  TRON: async ({ id, txHash }) => {
    const result = (await chainClients.TRON.getConfirmedTransaction(txHash))?.ret?.[0];
    if (!result) return false;
    const isSuccess = result.contractRet === 'SUCCESS';
    store(id, isSuccess ? txStatus.success : txStatus.failed, 0);
    return isSuccess;
  },
  KUSAMA: lookUpServer((tx) => chainClients.KUSAMA.getTxByHash(toSubstrateQuery(tx))),
  POLKADOT: lookUpServer((tx) => chainClients.POLKADOT.getTxByHash(toSubstrateQuery(tx))),
  FILECOIN: lookUpServer((tx) => chainClients.FILECOIN.getTxByHash(tx.txHash, tx.address, tx.chainId)),
  TEZOS: lookUpServer((tx) => chainClients.TEZOS.getTxByHash(tx.txHash, tx.address, tx.chainId)),
};

/** Asks a transaction's chain how it stands and stores the answer. */
export async function updateTxStatus(tx: Tx, latestBlock?: Height): Promise<StatusAnswer> {
  const lookUp = findByChain(lookUps, tx.chainType);
  if (!lookUp) throw new Error('chainType not matched');
  return tx.id ? lookUp({ ...tx, id: tx.id }, latestBlock) : undefined;
}
