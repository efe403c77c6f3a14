import { isOmniToken } from '@/base/addresses/addresses';
import { replaceAddrPrefix } from '@/base/addresses/cashAddress';
import type { ChainId } from '@/base/caip2';
import {
  type ChainType,
  isBitcoinLike,
  isEthereum,
  isFilecoin,
  isNervos,
  isSubstrate,
} from '@/base/chainTypes';
import type { Numeric } from '@/base/math';
import { jsonrpc } from '@/services/http/client';
import { getBlockchainHost } from '@/services/http/hosts';

/** What a sender reports of a transaction it sent; the fields differ by chain. */
export interface NewTx {
  txHash: string;
  contractAddress?: string;
  from?: string;
  to?: string;
  memo?: string;
  /** In base units. */
  amount?: Numeric;
  chainId?: string;
  nonce?: number;
  type?: number | string | null;
  gas?: number;
  gasPrice?: number;
  maxFeePerGas?: number;
  maxPriorityFeePerGas?: number;
  speed?: string | null;
  referrer?: string;
}

export interface TxQuery {
  address?: string;
  txHash: string;
  eventIndex?: number;
  encXPub?: string | null;
  segWit?: string | null;
  contractAddress?: string;
  chainId?: ChainId;
}

export interface TxListQuery {
  addresses: string[];
  address?: string;
  contractAddress?: string;
  propertyId?: number | string;
  encXPub?: string;
  segWit?: string;
  rowId?: number | string | null;
  direction?: string;
  status?: string;
  chainId?: ChainId;
}

/** A transaction as the wallet servers tell it, with the chain that was asked for. */
export interface ServerTx {
  rowId?: number | string;
  txHash?: string;
  status?: string;
  chainId?: ChainId;
  contractAddress?: string;
  [field: string]: unknown;
}

const withoutPrefix = (address: string | undefined) => address && replaceAddrPrefix(address);

export const createOmniTx = (record: NewTx) =>
  jsonrpc.get(getBlockchainHost('OMNI'), 'wallet.createTx', [record]);

export const getOmniTxByHash = ({ address, txHash }: TxQuery) =>
  jsonrpc.get<ServerTx | null>(getBlockchainHost('OMNI'), 'wallet.getTxByHash', [
    { addresses: [address], txHash },
  ]);

export const getOmniTxListByAddress = ({
  addresses,
  direction = '',
  rowId = 0,
  status = '',
  propertyId,
}: TxListQuery) =>
  jsonrpc.get<ServerTx[] | null>(getBlockchainHost('OMNI'), 'wallet.getTxListByAddress', [
    { addresses, direction, rowId, status, propertyId },
  ]);

async function createTx(chainType: ChainType, record: NewTx): Promise<unknown> {
  if (isOmniToken(record.contractAddress)) return createOmniTx(record);
  if (isBitcoinLike(chainType)) delete record.contractAddress;
  return jsonrpc.get(getBlockchainHost(chainType), 'wallet.createTx', [record]);
}

function toTxParams(chainType: ChainType, query: TxQuery): unknown {
  const { address, txHash, eventIndex, encXPub, segWit } = query;
  if (isBitcoinLike(chainType) && encXPub) return [{ encXPub, txHash, segWit }];
  if (isBitcoinLike(chainType) || isNervos(chainType) || isSubstrate(chainType)) {
    return [{ addresses: [address], txHash }];
  }
  return { address: withoutPrefix(address), txHash, eventIndex };
}

async function getTxByHash(chainType: ChainType, query: TxQuery): Promise<ServerTx> {
  const tx = isOmniToken(query.contractAddress)
    ? await getOmniTxByHash(query)
    : await jsonrpc.get<ServerTx | null>(
        getBlockchainHost(chainType),
        'wallet.getTxByHash',
        toTxParams(chainType, query),
      );
  return { ...tx, chainId: query.chainId };
}

function toListParams(chainType: ChainType, query: TxListQuery): object {
  const { contractAddress, propertyId, ...common } = query;
  if (isEthereum(chainType)) {
    const { encXPub, segWit, addresses, ...rest } = common;
    return { ...rest, contractAddress, address: addresses[0], chainId: String(query.chainId) };
  }
  if (isBitcoinLike(chainType)) {
    const [first, ...others] = common.addresses;
    const addresses = first === undefined ? [] : [replaceAddrPrefix(first), ...others];
    return { ...common, addresses, address: withoutPrefix(common.address) };
  }
  if (isNervos(chainType) || isSubstrate(chainType)) return { ...common, propertyId };
  return isFilecoin(chainType) ? common : query;
}

async function getTxListByAddress(chainType: ChainType, query: TxListQuery): Promise<ServerTx[]> {
  const list = isOmniToken(query.contractAddress)
    ? await getOmniTxListByAddress(query)
    : await jsonrpc.get<ServerTx[] | null>(getBlockchainHost(chainType), 'wallet.getTxListByAddress', [
        toListParams(chainType, query),
      ]);
  const { chainId, contractAddress } = query;
  return (list ?? []).map((tx) => ({ ...tx, chainId, contractAddress }));
}

async function getTxListByAccount(chainType: ChainType, query: object): Promise<ServerTx[]> {
  const host = getBlockchainHost(chainType);
  return (await jsonrpc.get<ServerTx[] | null>(host, 'wallet.getTxListByAccount', [query], 20000)) ?? [];
}

export const txsApi = { createTx, getTxByHash, getTxListByAddress, getTxListByAccount };
