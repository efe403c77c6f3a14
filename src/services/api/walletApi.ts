import { ADDRESS_ETH } from '@/base/constants';
import { dateLib } from '@/base/date';
import type { ServerToken } from '@/services/api/tokens';
import { jsonrpc } from '@/services/http/client';
import { getWalletJsonrpcV3Host } from '@/services/http/hosts';
import type { TxRecord } from '@/store/models/types';
import { type AddressInfo, type HistoryTx, TxDirection, type TxType } from '@/store/transactions/historyTx';
import { txStatus } from '@/store/transactions/statuses';
import type { Counterparty, HistoryQuery } from '@/store/transactions/transactions';
import { readServerTx } from '@/store/transactions/txRecord';
import { getNetworkConfig } from './networks';

interface Page {
  /** 0 asks for the first page. */
  cursor: number | string;
  limit: number;
  query?: HistoryQuery;
}

interface AccountQuery {
  account: string;
  caip2: string;
}

export interface TxListPage {
  page: { next: boolean; nextCursor: number | string };
  body: HistoryTx[];
}

export interface TxFilterSection<Option> {
  /** Whether the section is offered at all. */
  show: boolean;
  /** The options show, but can't be chosen. */
  forbidden: boolean;
  option: Option[];
}

export interface TxFilterConfig {
  txTypes: TxFilterSection<string>;
  toAddresses: TxFilterSection<Counterparty>;
  status: TxFilterSection<string>;
}

export interface NftOwner {
  accountAddress: string;
  holdBeginTs: number;
  holdDuration: number;
  eventType: string;
}

export interface SubmittedTx extends AccountOfTx {
  rawTx?: unknown;
  memo?: string;
  referral: string;
  feeGear?: string | null;
}

interface AccountOfTx {
  txHash: string;
  from: string;
  caip2: string;
}

const call = <Result>(operation: string, params: unknown[]) =>
  jsonrpc.get<Result>(getWalletJsonrpcV3Host(), `wallet.${operation}`, params);

type Context = Pick<HistoryTx, 'caip2' | 'walletAddress' | 'tokenAddress'>;

export const formatTx = <Record extends object>(tx: Record, context: Context): Record & Context => ({
  ...readServerTx(tx),
  ...context,
});

export async function getTxListByAccount(params: [AccountQuery & Page]): Promise<TxListPage> {
  const { page, body } = await call<TxListPage>('getTxListByAccount', params);
  const [{ account, caip2 }] = params;
  return {
    page,
    body: body.map((tx) => formatTx(tx, { caip2, tokenAddress: null, walletAddress: account })),
  };
}

/** `tokenId` is that of an NFT. */
export async function getTxListByToken(
  params: [AccountQuery & Page & { token: string; tokenId?: string }],
): Promise<Pick<TxListPage, 'page'> & Partial<TxListPage>> {
  const { page, body } = await call<TxListPage>('getTxListByToken', params);
  const [{ account, caip2, token }] = params;
  return {
    page,
    body: body?.map((tx) => formatTx(tx, { caip2, tokenAddress: token, walletAddress: account })),
  };
}

/** The hash is empty when the server doesn't know the transaction. */
export async function getTxByAccount(params: [AccountQuery & { txHash: string }]): Promise<HistoryTx> {
  const [{ account, caip2 }] = params;
  const tx = await call<HistoryTx>('getAccountTx', params);
  return formatTx(tx, { caip2, tokenAddress: null, walletAddress: account });
}

export const getNftHistoryOwners = async (
  params: [{ caip2: string; contractAddress: string; tokenId: string }],
) => (await call<{ nftOwners: NftOwner[] }>('getNftHistoryOwners', params)).nftOwners;

export const getTxFilterConfig = (
  params: [AccountQuery & ({ source: 'account' } | { source: 'token'; token: string })],
) => call<TxFilterConfig>('getFilterConfig', params);

export const submitTx = (params: [SubmittedTx]) => call<{ addressInfo?: AddressInfo[] }>('submitTx', params);

const withLogo = (tokens: ServerToken[] | null) =>
  (tokens ?? []).map((token) => ({ ...token, logo: token.logoUrl }));

export const getAccountTokenList = async (params: [AccountQuery & { getByRiskLevel: number }]) =>
  withLogo(await call<ServerToken[] | null>('getAccountTokenList', params));

export const searchToken = async (params: [{ query: string; caip2: string; getByRiskLevel: number }]) =>
  withLogo(await call<ServerToken[] | null>('searchToken', params));

/** Adds the month that a list is grouped by, and the time that a row shows. */
export const formatTxWithTime = <Record extends Pick<TxRecord, 'timestamp'>>(
  tx: Record,
): { dateStr: string; dateTime: string } & Record => {
  const date = dateLib(Number(tx.timestamp) * 1000);
  return { dateStr: date.format('YYYY-MM'), dateTime: date.format('MM-DD HH:mm'), ...tx };
};

export interface PendingTx {
  txHash: string;
  from: string;
  /** Who really receives. */
  target: string;
  token: string;
  nonce?: number;
  gas?: string | number;
  gasPrice?: string | number;
  /** In seconds. */
  timestamp: number;
  value?: string;
  symbol?: string;
  decimal?: number;
  txType: TxType;
  memo?: string;
  caip2: string;
  status?: string;
  chainType?: TxRecord['chainType'];
  chainId?: TxRecord['chainId'];
  rawSignParams?: TxRecord['rawSignParams'];
  addressInfo?: AddressInfo[];
  /** As text, with its coin. */
  fee?: string;
  direction?: TxRecord['direction'];
  rawTx?: unknown;
}

/** A send of this app in the shape of the wallet server's history, among which it is listed. */
export function formatPendingTx(tx: PendingTx): TxRecord {
  const { txHash, from, target, token, gas, gasPrice, value, symbol, decimal, caip2 } = tx;
  const isCoin = token === ADDRESS_ETH;
  return {
    txHash,
    txType: tx.txType,
    txFrom: from,
    txTo: isCoin ? target : token,
    target,
    value: isCoin ? value : '0',
    status: tx.status ?? txStatus.pending,
    timestamp: tx.timestamp,
    blockNumber: -1,
    fee: { gasLimit: gas, gasUsed: gas, gasPriceBid: gasPrice, gasPricePaid: gasPrice, total: tx.fee },
    nonce: tx.nonce,
    tokenFlow: [{ counterparty: target, direction: TxDirection.OUT, value, amount: value, token }],
    tokenInfo: [{ address: token, symbol, decimal, tokenType: '', logoUrl: '', tokenIdList: [] }],
    addressInfo: tx.addressInfo ?? [{ address: from, type: '', name: '', tags: {}, logoUrl: '' }],
    txEvents: [],
    return: { code: 0, msg: '' },
    memo: tx.memo,
    rowId: -1,
    caip2,
    walletAddress: from,
    tokenAddress: null,
    chainType: tx.chainType,
    chainId: tx.chainId,
    rawSignParams: tx.rawSignParams,
    direction: tx.direction,
    rawTx: tx.rawTx,
    address: from,
    counterparty: target,
    contractAddress: token,
    amount: value,
  };
}

export const formatAddress = (address: string): string =>
  address.length > 10 ? `${address.slice(0, 6)}...${address.slice(-4)}` : address;

export const txApiHub = {
  getTxListByAccount,
  getTxListByToken,
  getTxByAccount,
  getNftHistoryOwners,
  getTxFilterConfig,
  submitTx,
  getAccountTokenList,
  searchToken,
  formatTx,
  formatTxWithTime,
  formatPendingTx,
  formatAddress,
  getNetworkConfig: () => getNetworkConfig(),
};
