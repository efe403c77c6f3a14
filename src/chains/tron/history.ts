import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { chainTypes } from '@/base/chainTypes';
import { genAssetTokenId } from '@/store/models/ids';
import type { TxRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { getFromExplorer } from './assets';

export interface TronTxQuery {
  contractAddress: string;
  address: string;
  /** The number of the page, from 0. */
  start: number;
  limit: number;
  /** Where the last page of a TRC-20 token ended. */
  fingerprint?: string;
  chainId?: number | string;
}

export interface Trc20Page {
  /** None after the last page. */
  fingerprint?: string;
  txs: TxRecord[];
}

interface Transfer {
  txHash: string;
  from: string;
  to: string;
  amount: string | number;
  /** In milliseconds. */
  time: number;
  tokenAddress: string;
  symbol?: string;
  decimal?: number;
}

function toRecord(transfer: Transfer, { address, chainId }: TronTxQuery): TxRecord {
  const { txHash, from, to, amount, time, tokenAddress, symbol, decimal } = transfer;
  const token = selectAssetTokenById(
    genAssetTokenId({ chainId, chainType: chainTypes.TRON, walletAddress: address, tokenAddress }),
  );
  const isOwn = from === address;
  return {
    chainType: chainTypes.TRON,
    chainId,
    address,
    txHash,
    contractAddress: tokenAddress,
    counterparty: isOwn ? to : from,
    direction: isOwn ? 'SEND' : 'RECEIVE',
    unit: token?.unit ?? symbol,
    decimal: decimal ?? token?.decimal,
    amount: String(amount),
    timestamp: time / 1000,
    status: 'SUCCESS',
  };
}

/** A list that cannot be read counts as empty. */
async function getEntries<Entry>(path: string, query: object): Promise<Entry[]> {
  try {
    return (await getFromExplorer<{ data?: Entry[] }>(path, query)).data ?? [];
  } catch {
    return [];
  }
}

interface TrxEntry {
  hash: string;
  tokenId?: string;
  tokenAbbr?: string;
  ownerAddress: string;
  toAddress: string;
  amount: string | number;
  timestamp: number;
}

interface InternalEntry {
  hash: string;
  token_id?: string;
  tokenAbbr?: string;
  from: string;
  to: string;
  call_value: string | number;
  timestamp: number;
}

/** Contracts pay TRX by internal transfers, which have a list of their own. */
async function getTrxTransactions(query: TronTxQuery): Promise<TxRecord[]> {
  const { contractAddress, address, start, limit } = query;
  const params = { start: start * limit, sort: '-timestamp', limit, only_confirmed: true, address };
  const [transfers, internal] = await Promise.all([
    getEntries<TrxEntry>('/api/transaction', params),
    getEntries<InternalEntry>('/api/internal-transaction', params),
  ]);
  const all: Transfer[] = [
    ...transfers.map((entry) => ({
      txHash: entry.hash,
      from: entry.ownerAddress,
      to: entry.toAddress,
      amount: entry.amount,
      time: entry.timestamp,
      tokenAddress: entry.tokenId ?? contractAddress,
      symbol: entry.tokenAbbr,
    })),
    ...internal.map((entry) => ({
      txHash: entry.hash,
      from: entry.from,
      to: entry.to,
      amount: entry.call_value,
      time: entry.timestamp,
      tokenAddress: entry.token_id ?? contractAddress,
      symbol: entry.tokenAbbr,
    })),
  ];
  return all.sort((one, other) => other.time - one.time).map((transfer) => toRecord(transfer, query));
}

interface Trc10Entry {
  transactionHash: string;
  transferFromAddress: string;
  transferToAddress: string;
  amount: string | number;
  decimal?: number;
  timestamp: number;
}

async function getTrc10Transactions(query: TronTxQuery): Promise<TxRecord[]> {
  const { contractAddress, address, start, limit } = query;
  const entries = await getEntries<Trc10Entry>('/api/simple-transfer', {
    start: start * limit,
    token_id: contractAddress,
    limit,
    only_confirmed: true,
    address,
  });
  return entries.map((entry) =>
    toRecord(
      {
        txHash: entry.transactionHash,
        from: entry.transferFromAddress,
        to: entry.transferToAddress,
        amount: entry.amount,
        time: entry.timestamp,
        tokenAddress: contractAddress,
        decimal: entry.decimal,
      },
      query,
    ),
  );
}

interface Trc20Answer {
  data?: {
    transaction_id: string;
    type: string;
    from: string;
    to: string;
    value: string;
    block_timestamp: number;
    token_info?: { decimals?: number };
  }[];
  meta?: { fingerprint?: string };
}

async function getTrc20Transactions(query: TronTxQuery): Promise<Trc20Page> {
  const { contractAddress, address, limit, fingerprint } = query;
  const path = `/v1/accounts/${encodeURIComponent(address)}/transactions/trc20`;
  const params = {
    contract_address: contractAddress,
    limit,
    only_confirmed: true,
    ...(fingerprint && { fingerprint }),
  };
  const answer: Trc20Answer = await getFromExplorer<Trc20Answer>(path, params).catch(() => ({}));
  const transfers = (answer.data ?? []).filter(({ type }) => type === 'Transfer');
  return {
    fingerprint: answer.meta?.fingerprint,
    txs: transfers.map((entry) =>
      toRecord(
        {
          txHash: entry.transaction_id,
          from: entry.from,
          to: entry.to,
          amount: entry.value,
          time: entry.block_timestamp,
          tokenAddress: contractAddress,
          decimal: entry.token_info?.decimals,
        },
        query,
      ),
    ),
  };
}

/** One page of an account's history of a token; a page that cannot be read is empty. */
export function getTransactions(query: TronTxQuery): Promise<Trc20Page | TxRecord[]> {
  const type = getAssetType(query.contractAddress);
  if (type === AssetType.TRC20) return getTrc20Transactions(query);
  return type === AssetType.TRX ? getTrxTransactions(query) : getTrc10Transactions(query);
}
