import { ATOM_TESTNET } from '@/base/chains';
import { chainTypes } from '@/base/chainTypes';
import { withoutEndSlash } from '@/chains/providers/nodeRequest';
import { providerRegistry } from '@/chains/providers/providers';
import type { ServerToken } from '@/services/api/tokens';
import { get, jsonrpc, post } from '@/services/http/client';
import { getBlockchainHost } from '@/services/http/hosts';
import type { NetworkRecord } from '@/store/models/types';

export interface Coin {
  denom: string;
  amount: string;
}

export interface CosmosAccount {
  sequence: string;
  account_number: string;
}

export interface Delegation {
  balance: Coin;
}

export interface UnbondingDelegation {
  entries: { balance: string }[];
}

export interface CosmosTxResponse {
  txhash: string;
  height?: string;
  /** 0 for a transaction that the chain carried out. */
  code?: number;
  /** Whose code that is. */
  codespace?: string;
  raw_log?: string;
}

/** A message as the wallet server's history tells it. */
export interface CosmosHistoryEntry {
  /** Its type URL or its name in the older encoding. */
  msgType: string;
  value: Record<string, unknown>;
  txHash: string;
  rowId?: number | string;
  status?: string;
  fee?: string;
  memo?: string;
  blockNumber?: number;
  timestamp?: number;
}

export interface CosmosTxListQuery {
  address: string;
  rowId?: number | string | null;
  symbols: string[];
  direction?: string;
  status?: string;
}

export interface CosmosTxQuery {
  address?: string;
  txHash: string;
  rowId?: number | string;
}

const toUrl = (path: string, baseUrl = providerRegistry.cosmos.rpcUrl) => withoutEndSlash(baseUrl) + path;
const getFromNode = <Answer>(path: string, query: object = {}) => get<Answer>(toUrl(path), query);
const getWalletServer = () => getBlockchainHost(chainTypes.COSMOS);

type Page<Field extends string, Item> = { [Name in Field]?: Item[] | null } & {
  pagination?: { next_key?: string | null } | null;
};

const PAGE_LIMIT = 100;

/** Nodes give long lists in pages. */
async function getWholeList<Item, Field extends string>(path: string, field: Field): Promise<Item[]> {
  const items: Item[] = [];
  const seen = new Set<string>();
  let query = {};
  while (seen.size < PAGE_LIMIT) {
    const page = await getFromNode<Page<Field, Item>>(path, query);
    items.push(...(page[field] ?? []));
    const key = page.pagination?.next_key;
    if (!key || seen.has(key)) break;
    seen.add(key);
    query = { 'pagination.key': key };
  }
  return items;
}

interface NodeAccount extends Partial<CosmosAccount> {
  base_account?: Partial<CosmosAccount>;
  base_vesting_account?: { base_account?: Partial<CosmosAccount> };
}

/** Vesting and module accounts hold the plain account inside. */
async function getAccount(address: string): Promise<CosmosAccount> {
  const { account } = await getFromNode<{ account?: NodeAccount }>(
    `/cosmos/auth/v1beta1/accounts/${encodeURIComponent(address)}`,
  );
  const inner = account?.base_vesting_account?.base_account ?? account?.base_account;
  return {
    sequence: inner?.sequence ?? '0',
    account_number: inner?.account_number ?? '0',
    ...account,
  };
}

const getBalance = (address: string) =>
  getWholeList<Coin, 'balances'>(`/cosmos/bank/v1beta1/balances/${encodeURIComponent(address)}`, 'balances');

interface DenomMetadata {
  base?: string;
  /** The unit that people count in. */
  display?: string;
  symbol?: string;
  denom_units?: { denom: string; exponent?: number }[];
}

/** What the given node knows of a coin; most that come from other chains have no such record. */
export async function describeDenom(baseUrl: string, denom: string) {
  const path = `/cosmos/bank/v1beta1/denoms_metadata/${encodeURIComponent(denom)}`;
  const { metadata } = await get<{ metadata?: DenomMetadata }>(toUrl(path, baseUrl), {});
  const unit = metadata?.denom_units?.find((one) => one.denom === metadata.display);
  if (!unit || metadata?.base !== denom) throw new Error('invalid_response');
  return { decimal: unit.exponent ?? 0, symbol: metadata.symbol };
}

/** Asks the given node, else the selected one. */
async function getBlockNumber(baseUrl?: string): Promise<number> {
  const { block } = await get<{ block?: { header?: { height?: string } } }>(
    toUrl('/cosmos/base/tendermint/v1beta1/blocks/latest', baseUrl),
    {},
  );
  return Number(block?.header?.height);
}

const getDelegations = (address: string) =>
  getWholeList<Delegation, 'delegation_responses'>(
    `/cosmos/staking/v1beta1/delegations/${encodeURIComponent(address)}`,
    'delegation_responses',
  );

const getUnbondingDelegations = (address: string) =>
  getWholeList<UnbondingDelegation, 'unbonding_responses'>(
    `/cosmos/staking/v1beta1/delegators/${encodeURIComponent(address)}/unbonding_delegations`,
    'unbonding_responses',
  );

async function getRewards(address: string): Promise<Coin[]> {
  const { total } = await getFromNode<{ total?: Coin[] | null }>(
    `/cosmos/distribution/v1beta1/delegators/${encodeURIComponent(address)}/rewards`,
  );
  return total ?? [];
}

/** Takes the signed transaction in base64. In this mode the node answers once it has checked the transaction. */
async function sendRawTransaction(txBytes: string, mode = 'BROADCAST_MODE_SYNC'): Promise<CosmosTxResponse> {
  const body = { tx_bytes: txBytes, mode };
  return (await post<{ tx_response: CosmosTxResponse }>(toUrl('/cosmos/tx/v1beta1/txs'), body)).tx_response;
}

async function getRawTransaction(hash: string): Promise<CosmosTxResponse> {
  const path = `/cosmos/tx/v1beta1/txs/${encodeURIComponent(hash)}`;
  return (await getFromNode<{ tx_response: CosmosTxResponse }>(path)).tx_response;
}

async function getTokenListByAddress(
  address: string,
  { network }: Pick<NetworkRecord, 'network'>,
): Promise<ServerToken[]> {
  if (network === 'testnet') return [ATOM_TESTNET];
  const method = 'wallet.getTokenListByAddress';
  return (await jsonrpc.get<ServerToken[] | null>(getWalletServer(), method, [address])) ?? [];
}

const getTxListByAddress = async (query: CosmosTxListQuery) =>
  (await jsonrpc.get<CosmosHistoryEntry[] | null>(getWalletServer(), 'wallet.getMsgListByAddress', [
    query,
  ])) ?? [];

const getTxByHash = (query: CosmosTxQuery) =>
  jsonrpc.get<CosmosHistoryEntry>(getWalletServer(), 'wallet.getMsgByHash', [query]);

export const cosmosClient = {
  getAccount,
  getBalance,
  getBlockNumber,
  getDelegations,
  getRewards,
  getUnbondingDelegations,
  sendRawTransaction,
  getRawTransaction,
  getTokenListByAddress,
  getTxListByAddress,
  getTxByHash,
};
