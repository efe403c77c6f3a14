import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { isEqualChainId } from '@/base/caip2';
import { toBN } from '@/base/math';
import { createEthereumClient } from '@/chains/ethereum/client';
import type { NetworkRecord } from '@/store/models/types';
import { getNodeUrls } from '@/store/networks/rpcUrls';
import { makeNotes } from '@/store/persistence/notes';
import { isNonceTaken, isOwnSend } from '@/store/transactions/nonce';
import { TxStatus } from '@/store/transactions/statuses';
import { getAge, type Tx } from '@/store/transactions/txRecord';
import { selectTxsByAddress } from '@/store/transactions/txSelectors';
import type { EthereumCall } from '@/wallet/signRequest/signParams';
import { isHeldBy } from './ethereumNode';
import { getExactTimestamp, keepRow, withPaidAt } from './sentRows';

// A node can forward a payment and call it refused all the same. Its row is gone then, but not its hash: once
// another transaction has taken the nonce, it may have been this one.

const notes = makeNotes<Tx>('REFUSED_PAYMENTS', 20);
const KEPT_FOR_S = 24 * 3600;
const IN_BLOCK = [TxStatus.CONFIRMING, TxStatus.SUCCESS, TxStatus.FAILED];

export const keepRefused = (row: Tx): Promise<void> =>
  notes.change((rows) => [...rows.filter(({ txHash }) => txHash !== row.txHash), withPaidAt(row)]);

const isOf = (tx: Tx, { chainId }: NetworkRecord, address: string) =>
  isEqualChainId(tx.chainId, chainId) && isUpperCaseEqual(tx.walletAddress ?? tx.address, address);

/** The node that has refused the payment may hide it: the network's other nodes are asked too. */
async function isMade({ txHash }: Tx, network: NetworkRecord): Promise<boolean> {
  const nodes = getNodeUrls(network).map(createEthereumClient);
  return (await Promise.all(nodes.map((node) => isHeldBy(node, txHash)))).includes(true);
}

/** Whether another of the account's transactions stands in a block with the payment's nonce. */
const isReplaced = ({ txHash, nonce }: Tx, network: NetworkRecord, address: string) =>
  selectTxsByAddress(address, network).some(
    (tx) =>
      isOwnSend(tx) &&
      !isUpperCaseEqual(tx.txHash, txHash) &&
      Number(tx.nonce) === Number(nonce) &&
      IN_BLOCK.some((status) => status === tx.status),
  );

export function forgetRefused(payments: Tx[]): Promise<void> {
  const hashes = new Set(payments.map(({ txHash }) => txHash));
  return notes.change((rows) => rows.filter(({ txHash }) => !hashes.has(txHash)));
}

export interface RefusedPayments {
  /** Have been made nonetheless; they go back into the history. */
  made: Tx[];
  /** No node names them, but nothing else that the wallet knows has taken their nonces. */
  doubtful: Tx[];
}

/**
 * What has become of the account's payments that were called refused. `nonce` is the account's own: below it, nonces
 * are taken.
 */
export async function checkRefusedPayments(
  network: NetworkRecord,
  address: string,
  nonce: number,
): Promise<RefusedPayments> {
  const now = getExactTimestamp();
  const taken = (await notes.read()).filter(
    (tx) => isOf(tx, network, address) && isNonceTaken(tx.nonce, nonce) && getAge(tx, now) < KEPT_FOR_S,
  );
  const answers = await Promise.all(taken.map((tx) => isMade(tx, network)));
  const made = taken.filter((_, index) => answers[index]);
  for (const tx of made) await keepRow({ ...tx, status: TxStatus.PENDING });
  if (made.length > 0) await forgetRefused(made);
  const doubtful = taken.filter((tx) => !made.includes(tx) && !isReplaced(tx, network, address));
  return { made, doubtful };
}

/** Whether the request would do once more what the transaction did. */
export function isSamePayment({ rawSignParams }: Tx, { to, value, data }: EthereumCall): boolean {
  const made = (rawSignParams ?? {}) as EthereumCall;
  return (
    isUpperCaseEqual(made.to, to) &&
    toBN(made.value || 0).eq(toBN(value || 0)) &&
    (made.data || '0x').toLowerCase() === (data || '0x').toLowerCase()
  );
}
