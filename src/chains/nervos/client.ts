import { chainTypes } from '@/base/chainTypes';
import type { Cell } from '@/chains/nervos/builder';
import { fromNodeForm, toNodeForm } from '@/chains/nervos/nodeForm';
import type { OutPoint, Script } from '@/chains/nervos/scripts';
import { type NodeTransaction, type Transaction, toSdkTxWithoutHash } from '@/chains/nervos/transaction';
import { providerRegistry } from '@/chains/providers/providers';
import { jsonrpc } from '@/services/http/client';
import { getBlockchainHost } from '@/services/http/hosts';
import { genWalletId } from '@/store/models/ids';
import type { Amount, WalletRecord } from '@/store/models/types';
import { selectWalletById } from '@/store/wallets/walletSelectors';

/** An account as the wallet server knows it: by its extended public key. */
type ServedWallet = Pick<WalletRecord, 'address' | 'encXPub'>;

/** In shannons. */
export interface NervosBalance {
  available: Amount;
  /** What can't be spent now. */
  locked: Amount;
}

export interface TransactionAnswer {
  transaction: (NodeTransaction & { hash: string }) | null;
  txStatus: { status: string; blockHash: string | null };
}

export interface LiveCell {
  cell: { output: { capacity: string; lock: Script; type?: Script | null }; data?: unknown } | null;
  status: string;
}

const askNode = async <Result>(method: string, params: unknown[], url = providerRegistry.ckb.rpcUrl) =>
  fromNodeForm<Result>(await jsonrpc.get(url, method, params));

const askServer = <Result>(method: string, query: object) =>
  jsonrpc.get<Result>(getBlockchainHost(chainTypes.NERVOS), `wallet.${method}`, [query]);

const toAccount = ({ address, encXPub }: ServedWallet) => ({ addresses: [address], encXPub });

export const getBlock = (hash: string) => askNode<{ header: { number: string } }>('get_block', [hash]);

/** Asks the given node, else the selected one. */
export const getBlockNumber = async (url?: string): Promise<number> =>
  Number(await askNode<string>('get_tip_block_number', [], url));

/** Answers with the hash. Nodes refuse fields that they don't know. */
export const sendRawTransaction = (transaction: Transaction) =>
  askNode<string>('send_transaction', [toNodeForm(toSdkTxWithoutHash(transaction))]);

export async function getRawTransaction(hash: string, url?: string): Promise<TransactionAnswer> {
  const answer = await askNode<TransactionAnswer | null>('get_transaction', [hash], url);
  // Older nodes have no answer at all for a transaction that they don't know.
  return answer ?? { transaction: null, txStatus: { status: 'unknown', blockHash: null } };
}

export const getLiveCell = (outPoint: OutPoint, withData = false, url?: string) =>
  askNode<LiveCell>('get_live_cell', [toNodeForm(outPoint), withData], url);

export async function getBalance(address: string): Promise<NervosBalance> {
  const wallet = selectWalletById(genWalletId(chainTypes.NERVOS, address));
  if (!wallet) throw new Error('can_not_find_wallet');
  return askServer('getBalance', toAccount(wallet));
}

/** The live cells of the account. */
export const getUnspend = async (wallet: ServedWallet): Promise<Cell[]> =>
  (await askServer<{ unspents: Cell[] }>('getAllUnspent', toAccount(wallet))).unspents;

/** The likely size in bytes of a transaction that sends so many shannons. */
export const getFeeSize = (wallet: ServedWallet, amount: Amount) =>
  askServer<number>('getFeeSize', { ...toAccount(wallet), amount });

export const getTxListByAddress = (address: string) =>
  askServer<Record<string, unknown>[] | null>('getTxListByAddress', { addresses: [address] });

export const getTxByHash = ({ address, txHash }: { address: string; txHash: string }) =>
  askServer<Record<string, unknown> | null>('getTxByHash', { addresses: [address], txHash });
