import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { chainTypes } from '@/base/chainTypes';
import { toBN } from '@/base/math';
import { type ServerTx, txsApi } from '@/services/api/txs';
import type { TxRecord } from '@/store/models/types';
import { getNode, readQuantity } from './node';

/** The node's record of a transaction, with its block and the latest final one. */
export async function getRawTransaction(id: string) {
  const record = await getNode().history_get_transaction(id);
  return { ...record, blockNumber: record.block_num, successBlock: record.last_irreversible_block };
}

interface ServerAction extends ServerTx {
  actionName?: string;
  actionId?: number;
  blockNumber?: number;
  timestamp?: string;
  txId?: string;
  sender?: string;
  receiver?: string;
  memo?: string;
  quantity?: string;
}

/** Of a time of the chain, which is in UTC but doesn't say so. */
const toSeconds = (time = '') => Date.parse(time.endsWith('Z') ? time : `${time}Z`) / 1000;

/** An entry of the history gets the same number on every read. */
const hashToNumber = (entry: object): number =>
  Number.parseInt(bytesToHex(sha256(utf8ToBytes(JSON.stringify(entry)))).slice(0, 12), 16);

const toCommonFields = (tokenAddress: string, symbol: string) => ({
  chainType: chainTypes.EOS,
  status: 'SUCCESS',
  contractAddress: tokenAddress,
  decimal: DEFAULT_TOKEN_LIST.EOS.decimal,
  symbol: symbol.toUpperCase(),
  unit: symbol.toLowerCase(),
});

function toRecord(entry: ServerAction, account: string, tokenAddress: string, symbol: string): TxRecord {
  const { sender, receiver } = entry;
  // Resources are also bought for the own account.
  const isReceived = receiver === account && sender !== account;
  return {
    ...toCommonFields(tokenAddress, symbol),
    actionName: entry.actionName || 'transfer',
    actionNumber: entry.actionId || hashToNumber(entry),
    blockNumber: entry.blockNumber,
    timestamp: toSeconds(entry.timestamp),
    txHash: entry.txId ?? '',
    address: isReceived ? receiver : sender,
    counterparty: isReceived ? sender : receiver,
    direction: isReceived ? 'RECEIVE' : 'SEND',
    memo: entry.memo,
    amount: entry.quantity,
    rowId: entry.rowId,
  };
}

type RowId = number | string | null | undefined;

interface EosHistoryPage {
  txs: TxRecord[];
  /** Of all entries, those of failed actions included, which have no record. */
  count: number;
  rowId: RowId;
  isEnd: boolean;
}

/** One page of an account's history of a token; a page that cannot be read counts as the last. */
export async function getSymbolTransaction(
  account: string,
  rowId: RowId,
  tokenAddress: string,
  symbol: string,
): Promise<EosHistoryPage> {
  const [, code = tokenAddress, ...more] = tokenAddress.split('@');
  const query = { account, rowId, symbol, code: more.length > 0 ? tokenAddress : code };
  const page: ServerAction[] = await txsApi.getTxListByAccount(chainTypes.EOS, query).catch(() => []);
  return {
    txs: page
      .filter(({ status }) => status === 'executed')
      .map((entry) => toRecord(entry, account, tokenAddress, symbol)),
    count: page.length,
    rowId: page.at(-1)?.rowId ?? rowId,
    isEnd: page.length === 0,
  };
}

type ActionData = Record<string, string | number | undefined>;

export interface EosNodeAction {
  action_trace: {
    trx_id: string;
    receipt?: { receiver?: string };
    act: { name?: string; account?: string; data?: ActionData };
  };
  block_time: string;
  block_num: number;
  global_action_seq?: number | string;
  account_action_seq?: number | string;
}

interface Reading {
  /** Whether the account itself acted. */
  isOwn: boolean;
  from?: string | number;
  to?: string | number;
  amount?: string;
  unit?: string;
}

const addStakes = ({ stake_cpu_quantity, stake_net_quantity }: ActionData) =>
  toBN(readQuantity(stake_cpu_quantity) ?? 0)
    .plus(toBN(readQuantity(stake_net_quantity) ?? 0))
    .toFixed(4);

/** How to read the actions of the system's contract. */
const systemActions: Record<string, (data: ActionData, account: string) => Reading> = {
  delegatebw: (data, account) => ({
    isOwn: data.from === account,
    from: data.from,
    to: data.receiver,
    amount: addStakes(data),
  }),
  undelegatebw: ({ from, receiver }) => ({ isOwn: true, from, to: receiver, amount: '0' }),
  buyram: ({ payer, receiver, quant }, account) => ({
    isOwn: payer === account,
    from: payer,
    to: receiver,
    amount: readQuantity(quant),
  }),
  sellram: ({ account, bytes }) => ({
    isOwn: true,
    from: account,
    to: 'eosio',
    amount: String(bytes),
    unit: 'bytes',
  }),
  voteproducer: ({ voter, proxy }, account) => ({
    isOwn: true,
    from: voter,
    to: proxy || account,
    amount: '0',
  }),
  newaccount: ({ creator, name }) => ({ isOwn: true, from: creator, to: name, amount: '0' }),
};

function readAction({ receipt, act }: EosNodeAction['action_trace'], account: string): Reading {
  const { name = '', data = {} } = act;
  if (receipt?.receiver === account) {
    return {
      isOwn: data.from === account,
      from: data.from,
      to: data.to,
      amount: readQuantity(data.quantity),
    };
  }
  const isSystemAction = receipt?.receiver === 'eosio' && Object.hasOwn(systemActions, name);
  return (isSystemAction && systemActions[name]?.(data, account)) || { isOwn: false };
}

const toText = (value?: string | number) => (value === undefined ? undefined : String(value));

/** The record of an action that a node's history holds. */
export function normalizeEosTx(
  action: EosNodeAction,
  account: string,
  tokenAddress: string,
  symbol: string,
  chainId?: number | string,
): TxRecord {
  const { action_trace, block_time, block_num, global_action_seq, account_action_seq } = action;
  const { name, data = {} } = action_trace.act;
  const { isOwn, from, to, amount, unit } = readAction(action_trace, account);
  const common = toCommonFields(tokenAddress, symbol);
  return {
    ...common,
    actionName: name,
    actionNumber: global_action_seq,
    actionData: data,
    blockNumber: block_num,
    timestamp: toSeconds(block_time),
    rowId: account_action_seq,
    txHash: action_trace.trx_id,
    address: toText(isOwn ? from : to),
    counterparty: toText(isOwn ? to : from),
    direction: isOwn ? 'SEND' : 'RECEIVE',
    memo: toText(data.memo),
    amount,
    unit: unit ?? common.unit,
    chainId,
  };
}
