/*
 * Keeps one record per chain type, whose `block` field maps a network's caip2 to its heights. The
 * action creators write these records and the selectors find them by chain type, token or
 * transaction, giving null when a link is absent. A height update asks a node first, then compares
 * the answer with the stored height, and dispatches only when they differ.
 */
import { type ChainType, findByChain, type WalletChainType } from '@/base/chainTypes';
import { chainClients } from '@/chains/chainClients';
import { createEthClient } from '@/services/http/ethRpcClient';
import { CREATE_CHAIN, DELETE_CHAIN, UPDATE_CHAIN } from '@/store/models/models';
import type { ChainRecord, NetworkRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { newSessionSelector } from '@/store/selectors';
import type { Thunk } from '@/store/state';

export const createChain = (chain: ChainRecord) => ({ type: CREATE_CHAIN, payload: chain });
/** Merges the fields; each given entry of `block` takes the place of its network's whole entry. */
export const updateChain = (fields: ChainRecord) => ({ type: UPDATE_CHAIN, payload: fields });
export const deleteChain = (id: string) => ({ type: DELETE_CHAIN, payload: { id } });

export const selectAllChains = newSessionSelector(({ Chain }) => Chain.all().toRefArray());

export const selectChainById = newSessionSelector(
  ({ Chain }, chainType: ChainType | null | undefined) => (chainType && Chain.withId(chainType)?.ref) || null,
);

/**
 * Goes from the token to its chain type and on to the chain's record; a gap at either step gives
 * null.
 */
export const selectChainByAssetToken = newSessionSelector(({ AssetToken, Chain }, assetTokenId: string) => {
  const token = AssetToken.withId(assetTokenId)?.ref;
  return (token && Chain.withId(token.chainType)?.ref) || null;
});

export const selectChainByTx = newSessionSelector(({ Tx, Chain }, txId: string) => {
  const chainType = Tx.withId(txId)?.ref.chainType;
  return (chainType && Chain.withId(chainType)?.ref) || null;
});

/** Heights are asked of the network's own node where the client lets one name it. */
const heightReaders: Record<WalletChainType, (rpcUrl: string | undefined) => Promise<unknown>> = {
  // Without a selected URL the client gets undefined and not a node made from an empty address.
  ETHEREUM: (rpcUrl) => chainClients.ETHEREUM.getBlockNumber(rpcUrl ? createEthClient(rpcUrl) : undefined),
  FILECOIN: () => chainClients.FILECOIN.getBlockNumber(),
  BITCOIN: (rpcUrl) => chainClients.BITCOIN.getBlockNumber(rpcUrl),
  EOS: () => chainClients.EOS.getBlockNumber(),
  COSMOS: (rpcUrl) => chainClients.COSMOS.getBlockNumber(rpcUrl),
  LITECOIN: (rpcUrl) => chainClients.LITECOIN.getBlockNumber(rpcUrl),
  TRON: () => chainClients.TRON.getBlockNumber(),
  BITCOINCASH: (rpcUrl) => chainClients.BITCOINCASH.getBlockNumber(rpcUrl),
  NERVOS: (rpcUrl) => chainClients.NERVOS.getBlockNumber(rpcUrl),
  KUSAMA: () => chainClients.KUSAMA.getBlockNumber(),
  POLKADOT: () => chainClients.POLKADOT.getBlockNumber(),
  TEZOS: (rpcUrl) => chainClients.TEZOS.getBlockNumber(rpcUrl),
};

async function readHeight(chainType: ChainType, network: NetworkRecord): Promise<number | undefined> {
  try {
    // A chain without a reader gives NaN, and both NaN and 0 become undefined, so neither is ever
    // stored as a height. For example "17" becomes 17.
    return Number(await findByChain(heightReaders, chainType)?.(getSelectedRpcUrl(network))) || undefined;
  } catch {
    return undefined;
  }
}

/** Stores the network's latest height; resolves with it, or with nothing when no node answered. */
export const updateBlockHeightChunk =
  (chainType: ChainType, network: NetworkRecord): Thunk<Promise<number | undefined>> =>
  async (dispatch) => {
    const latest = await readHeight(chainType, network);
    // Read after the await, so that the comparison sees a height that was stored while the node
    // was answering.
    const stored = selectChainById(chainType)?.block?.[network.caip2]?.latest;
    // Any different height is stored, also a lower one. The new entry holds `latest` alone, so a
    // stored `safe` of this network is dropped with the old entry.
    if (latest !== undefined && latest !== stored) {
      dispatch(updateChain({ id: chainType, block: { [network.caip2]: { latest } } }));
    }
    // Callers get the height also when it equals the stored one and nothing was dispatched.
    return latest;
  };
