/*
 * Stores network records unique by id, along with migrated data and a migration flag. Upserts
 * normalize numeric chain ids before storing them, while deletion takes a list of ids and ignores
 * unknown ones.
 */
import type { NetworkRecord } from '@/store/models/types';
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { MigratedNetwork, NetworkState } from '@/store/state';

export const DELETE_NETWORKS = 'DELTETE_NETWORKS';

/**
 * Digits alone count, so "137" becomes 137 while "cosmoshub-4" and an empty string stay strings.
 */
const isNumeric = (chainId: unknown) => typeof chainId === 'string' && /^\d+$/.test(chainId);

const withNumericChainId = (network: NetworkRecord) =>
  isNumeric(network.chainId) ? { ...network, chainId: Number(network.chainId) } : network;

export const initialNetworkState: NetworkState = {
  networks: [],
  migrated: [],
  settings: { isNewMigrate: false },
};

export const networkReducer = makeReducer(initialNetworkState, {
  [DELETE_NETWORKS]: (state, { payload }: Payload<string[]>) => ({
    ...state,
    networks: state.networks.filter(({ id }) => !payload.includes(id)),
  }),
  UPSERT_NETWORKS: (state, { payload }: Payload<NetworkRecord[]>) => {
    // A Map keeps the position of an existing id, so an updated network stays in place and a new
    // one goes to the end. The record is replaced, not merged.
    const networks = new Map(state.networks.map((network) => [network.id, network]));
    for (const network of payload) networks.set(network.id, withNumericChainId(network));
    return { ...state, networks: [...networks.values()] };
  },
  UPDATE_MIGRATED_DATA: (state, { payload }: Payload<MigratedNetwork[]>) => ({ ...state, migrated: payload }),
  UPDATE_IS_NEW_MIGRATE: (state, { payload }: Payload<boolean>) => ({
    ...state,
    settings: { ...state.settings, isNewMigrate: payload },
  }),
});
