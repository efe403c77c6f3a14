/*
 * Fetches one page of a token's history from the service that fits the wallet's chain. requestPage
 * looks the chain up in sources, falls back to askWalletServer, and brings both forms of answer, a
 * bare list or a page with a fingerprint, into one. Nothing is kept between calls: the caller
 * passes the place to go on from, and an empty place asks for the first page.
 */
import { getPropertyIdFromAddress } from '@/base/addresses/addresses';
import type { ChainType } from '@/base/chainTypes';
import { chainClients } from '@/chains/chainClients';
import { normalizeTx } from '@/chains/cosmos/history';
import { txsApi } from '@/services/api/txs';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import type { Tx } from '@/store/transactions/txRecord';

export const PAGE_SIZE = 50;

export interface AssetAccount {
  wallet: WalletRecord;
  network: NetworkRecord;
  token: AssetTokenRecord;
}

/** Where a history goes on; Tron numbers its pages, or names the end of the last one. */
export interface HistoryPlace {
  /**
   * The last record the caller has; the sources that read it send null when there is none.
   */
  rowId?: Tx['rowId'];
  pageIndex?: number;
  fingerprint?: string;
}

interface PageRequest extends AssetAccount {
  /** "SEND" or "RECEIVE" alone. */
  direction?: string;
  status?: string;
  place: HistoryPlace;
}

interface HistoryPage {
  txs: Tx[];
  /**
   * Given back by the caller in the next place, so a page that has one can be followed even if it
   * is short.
   */
  fingerprint?: string;
}

/**
 * A bare list is for sources that go on by rowId and have nothing else to report.
 */
type Ask = (request: PageRequest) => Promise<HistoryPage | Tx[]>;

/** The chains whose history doesn't come from the common service. */
const sources: Partial<Record<ChainType, Ask>> = {
  COSMOS: async ({ wallet: { address }, network, token, direction, status, place }) => {
    const query = { address, rowId: place.rowId ?? null, symbols: [token.address], direction, status };
    const entries = await chainClients.COSMOS.getTxListByAddress(query);
    return entries.map((entry) => normalizeTx(entry, token, address, network.chainId));
  },
  TRON: async ({ wallet: { address }, network: { chainId }, token, place }) => {
    return chainClients.TRON.getTransactions({
      address,
      start: place.pageIndex ?? 0,
      limit: PAGE_SIZE,
      fingerprint: place.fingerprint,
      contractAddress: token.address,
      chainId,
    });
  },
  FILECOIN: async ({ wallet, network: { chainId }, direction, status, place }) => {
    const query = { addresses: [wallet.address], rowId: place.rowId ?? null, direction, status, chainId };
    return chainClients.FILECOIN.getTxListByAddress(query);
  },
  TEZOS: async ({ wallet: { address }, network: { chainId }, direction, status, place }) => {
    const query = { address, rowId: place.rowId ?? null, direction, status, chainId };
    const txs = await chainClients.TEZOS.getTxListByAddress([query]);
    // Turns a timestamp such as "1700000000" into a number, and leaves one that is a number as it
    // is.
    return txs.map((tx) => ({ ...tx, timestamp: Number(tx.timestamp) }));
  },
};

const askWalletServer: Ask = async ({ wallet, network, token, direction, status, place }) => {
  const { address, encXPub, segWit, chainType } = wallet;
  const txs = await txsApi.getTxListByAddress(chainType, {
    contractAddress: token.address,
    rowId: place.rowId ?? null,
    direction,
    status,
    addresses: [address],
    encXPub,
    propertyId: getPropertyIdFromAddress(token.address),
    segWit,
    chainId: network.chainId,
  });
  // Not every chain's server repeats what it was asked for.
  const known = { address, decimal: token.decimal, symbol: token.symbol };
  // The record's own fields come after the known ones and win over them. A record without a hash
  // is dropped, as flatMap adds nothing for an empty list.
  return txs.flatMap(({ txHash, ...tx }) => (txHash ? { ...known, ...tx, txHash } : []));
};

/** One page of a token's history, newest first. */
export async function requestPage(request: PageRequest): Promise<HistoryPage> {
  // Errors of a source pass through to the caller. A missing answer, or one without txs, becomes
  // an empty page.
  const answer = await (sources[request.wallet.chainType] ?? askWalletServer)(request);
  return Array.isArray(answer) ? { txs: answer } : { ...answer, txs: answer?.txs ?? [] };
}
