import { MAINNET_CHAIN_ID } from '@/base/caip2';
import { chainTypes } from '@/base/chainTypes';
import { toHex } from '@/chains/ethereum/callData';
import { readQuantity } from '@/chains/ethereum/client';
import { track } from '@/services/analytics/analytics';
import { selectDefaultNetworkByChain } from '@/store/networks/networkSelectors';
import { getTimestamp } from '@/store/serverTime';
import type { CreatingEosAccount } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { isOwnSend } from '@/store/transactions/nonce';
import { selectTxsByAddress } from '@/store/transactions/txSelectors';
import { deleteEosPendingAccountCreatingName } from '@/store/wallets/walletActions';
import { getNodeOf } from '@/wallet/senders/ethereumNode';
import type { FoundAccounts } from './eosAccounts';

/** In seconds: a paid registration that takes longer has failed. */
const LONGEST_REGISTRATION = 1200;

type Registration = Pick<CreatingEosAccount, 'timestamp' | 'txHash' | 'payer' | 'nonce'>;

/** The payment and what has been sent in its place since: the chain takes one of them. */
function listHashes({ txHash, payer, nonce }: Registration): string[] {
  const mainnet = selectDefaultNetworkByChain(chainTypes.ETHEREUM, 'mainnet');
  const sends = payer && mainnet ? selectTxsByAddress(payer, mainnet) : [];
  const rivals = sends.filter((tx) => isOwnSend(tx) && String(tx.nonce) === String(nonce));
  return [...new Set([...(txHash ? [txHash] : []), ...rivals.map((tx) => tx.txHash)])];
}

/** When a block took the payment, in seconds: infinity while it waits, nothing when the node doesn't know it. */
async function findPaymentTime(registration: Registration): Promise<number | undefined> {
  const node = getNodeOf({ chainId: MAINNET_CHAIN_ID });
  const answers = await Promise.all(listHashes(registration).map((hash) => node.getTransaction(hash)));
  const known = answers.filter((tx) => tx !== null);
  const height = known.find(({ blockNumber }) => blockNumber !== null)?.blockNumber;
  if (!height) return known.length > 0 ? Number.POSITIVE_INFINITY : undefined;
  const block = await node.getBlockByNumber([toHex(height), false]);
  return readQuantity(block?.timestamp).toNumber();
}

/** Whether no account can be expected any more; never as long as Ethereum's node doesn't answer. */
export async function hasTimedOut(registration: Registration): Promise<boolean> {
  const isOver = (start: number) => start + LONGEST_REGISTRATION < getTimestamp();
  const { timestamp, txHash } = registration;
  if (!isOver(timestamp) || !txHash) return isOver(timestamp);
  try {
    return isOver((await findPaymentTime(registration)) ?? timestamp);
  } catch {
    return false;
  }
}

/** Strikes the names off the list whose registration has come to its end. */
export async function updateCreatingNames(
  entries: CreatingEosAccount[],
  { items, isComplete }: FoundAccounts,
): Promise<void> {
  const registered = items.map((item) => item.accountName.toLowerCase());
  for (const entry of entries) {
    const { accountName, fileId, payment } = entry;
    const isRegistered = registered.includes(accountName);
    if (!isRegistered && !(isComplete && (await hasTimedOut(entry)))) continue;
    dispatch(deleteEosPendingAccountCreatingName(accountName, fileId));
    track('eos_register_new_wallet$click', {
      paytype: payment,
      is_result: isRegistered,
      ...(!isRegistered && { message: 'time out' }),
    });
  }
}
