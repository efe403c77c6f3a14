import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { isEqualChainId } from '@/base/caip2';
import { captureException } from '@/base/errorReporter';
import { toBN } from '@/base/math';
import { createEthereumClient } from '@/chains/ethereum/client';
import { keyValueStorage } from '@/platform/keyValueStorage';
import type { NetworkRecord } from '@/store/models/types';
import { getRpcUrls, getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { isNonceTaken } from '@/store/transactions/nonce';
import { TxStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import type { SignParams } from '@/wallet/signRequest/signRequest';
import { isHeldBy } from './ethereumNode';
import { getExactTimestamp, keepRow } from './sentRows';

// A node can forward a payment and call it refused all the same. Its row is gone then, but not its hash: once
// another transaction has taken the nonce, it may have been this one.

/** Lies within the store's own prefix: whatever empties the store removes the notes as well. */
const KEY = 'reduxPersist:REFUSED_PAYMENTS';
const MAX_NOTES = 20;
const KEPT_FOR_S = 24 * 3600;
const MAX_NODES = 4;

async function read(): Promise<Tx[]> {
  try {
    return JSON.parse((await keyValueStorage.getItem(KEY)) ?? '[]');
  } catch (error) {
    captureException(error);
    return [];
  }
}

async function write(change: (rows: Tx[]) => Tx[]): Promise<void> {
  const rows = change(await read()).slice(-MAX_NOTES);
  await keyValueStorage.setItem(KEY, JSON.stringify(rows)).catch(captureException);
}

export const keepRefused = (row: Tx): Promise<void> =>
  write((rows) => [...rows.filter(({ txHash }) => txHash !== row.txHash), row]);

const isOf = (tx: Tx, { chainId }: NetworkRecord, address: string) =>
  isEqualChainId(tx.chainId, chainId) && isUpperCaseEqual(tx.walletAddress ?? tx.address, address);

/** The node that has refused the payment may hide it: the network's other nodes are asked too. */
async function isMade({ txHash }: Tx, network: NetworkRecord): Promise<boolean> {
  const urls = [getSelectedRpcUrl(network) ?? '', ...getRpcUrls(network.rpcUrlObjs)];
  const nodes = [...new Set(urls)].slice(0, MAX_NODES).map(createEthereumClient);
  return (await Promise.all(nodes.map((node) => isHeldBy(node, txHash)))).includes(true);
}

/**
 * The account's payments that were called refused and have been made nonetheless; they go back into the history.
 * `nonce` is the account's own: below it, nonces are taken.
 */
export async function restoreMadePayments(
  network: NetworkRecord,
  address: string,
  nonce: number,
): Promise<Tx[]> {
  const earliest = getExactTimestamp() - KEPT_FOR_S;
  const doubtful = (await read()).filter(
    (tx) => isOf(tx, network, address) && isNonceTaken(tx.nonce, nonce) && Number(tx.timestamp) > earliest,
  );
  const answers = await Promise.all(doubtful.map((tx) => isMade(tx, network)));
  const made = doubtful.filter((_, index) => answers[index]);
  if (made.length === 0) return [];
  for (const tx of made) await keepRow({ ...tx, status: TxStatus.PENDING });
  const hashes = new Set(made.map(({ txHash }) => txHash));
  await write((rows) => rows.filter(({ txHash }) => !hashes.has(txHash)));
  return made;
}

/** Whether the request would do once more what the transaction did. */
export function isSamePayment({ rawSignParams }: Tx, { to, value, data }: SignParams): boolean {
  const made = (rawSignParams ?? {}) as Partial<SignParams>;
  return (
    isUpperCaseEqual(made.to, to) &&
    toBN(made.value || 0).eq(toBN(value || 0)) &&
    (made.data || '0x').toLowerCase() === (data || '0x').toLowerCase()
  );
}
